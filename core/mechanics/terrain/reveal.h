#pragma once

#include "core/board/model/game_component.h"
#include "core/board/runtime/generic_list.h"
#include "core/rules/game_event_manager.h"

#include <cstdint>

namespace Core::GameShared {

class LayerInstance;
class RevealComponent;

// How much of a hidden object has been found, for whoever shows it.
struct RevealStatus {
    int32_t id = -1;
    int32_t pieceCount = 0;
    int32_t piecesCollected = 0;
};

// Collects a hidden object as soon as no dust or mud covers any of its cells.
class RevealControl : public GameEventManager::IEventListener {
public:
    explicit RevealControl(Gamelogic& gamelogic);
    void Dispose();

    void RevealCreated(RevealComponent* reveal);
    void RevealDisposed(RevealComponent* reveal);
    void OnEvent(const GameEventManager::Event& event) override;

private:
    bool IsRevealed(const RevealComponent& reveal, const LayerInstance& collected) const;

    Gamelogic& m_gamelogic;
    GenericList<RevealComponent*> m_revealComponents; // in the order of joining
};

// Sits on the layer of a hidden object, which covers several cells.
class RevealComponent : public GameComponent {
public:
    void Dispose(Gamelogic* gamelogic) override;
    void OnCreated(Gamelogic* gamelogic) override;
    ComponentType GetComponentType() const override { return ComponentType::Reveal; }
};

} // namespace Core::GameShared
