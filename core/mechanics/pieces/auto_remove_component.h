#pragma once

#include "core/board/config/objective.h"
#include "core/board/model/game_component.h"
#include "core/rules/game_event_manager.h"

namespace Core::GameShared {

// Hits the tile in its first cell after every cascade, if it has the configured type.
class AutoRemoveComponent final : public GameComponent, public GameEventManager::IEventListener {
public:
    void SetInstanceConfig(const CoreConfiguration& coreConfig, const PrimitiveHashtable& config) override;
    void Dispose(Gamelogic* gamelogic) override;
    void OnCreated(Gamelogic* gamelogic) override;
    ComponentType GetComponentType() const override { return ComponentType::AutoRemover; }
    void OnEvent(const GameEventManager::Event& event) override;

private:
    void CascadeEnded();
    void ObjectiveUpdated(const ObjectiveCondition& objective);

    Gamelogic* m_gamelogic = nullptr;
    Cell* m_currentCell = nullptr;
    TileType m_collectType = TileType::None;
    // No setting fills these two yet: the objective that counts what was removed, and the layer that goes with it.
    ObjectiveType m_objectiveType = ObjectiveType::None;
    LayerType m_layerType = LayerType::None;
};

} // namespace Core::GameShared
