#pragma once

#include "core/board/model/game_component.h"
#include "core/rules/game_event_manager.h"

#include <cstdint>

namespace Core::GameShared {

class BoosterButterflyComponent;

// Detector layers side by side form a region. It catches detectable tiles that enter or leave it, and hits what carries
// one inside.
class DetectorComponent final : public GameComponent, public GameEventManager::IEventListener {
public:
    void Dispose(Gamelogic* gamelogic) override;
    void OnCreated(Gamelogic* gamelogic) override;
    void EditorInit(Grid* grid) override { InitEdges(*grid); }
    ComponentType GetComponentType() const override { return ComponentType::Detector; }
    void OnEvent(const GameEventManager::Event& event) override;

private:
    // Marks the border of the region in this cell.
    void InitEdges(const Grid& grid);
    bool IsDetectorColumn(const Grid& grid, int32_t dx) const;
    void TileCrossedEdge(const EdgeCrossingArg& crossing);
    bool HasChildDetectable(const TileInstance& tile) const;

    Gamelogic* m_gamelogic = nullptr;
};

// Once detected, the tile sends out a projectile at the end of the cascade and goes when that takes off.
class DetectableComponent final : public GameComponent, public GameEventManager::IEventListener {
public:
    void Dispose(Gamelogic* gamelogic) override;
    ComponentType GetComponentType() const override { return ComponentType::Detectable; }
    void OnEvent(const GameEventManager::Event& event) override;

    void Detected(Gamelogic* gamelogic);

private:
    void SpawnProjectile(Cell* cell);

    Gamelogic* m_gamelogic = nullptr;
    BoosterButterflyComponent* m_booster = nullptr; // of the projectile, until it takes off
};

} // namespace Core::GameShared
