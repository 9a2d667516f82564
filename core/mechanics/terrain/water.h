#pragma once

#include "core/board/model/game_component.h"
#include "core/board/runtime/generic_list.h"
#include "core/board/runtime/ring_buffer.h"
#include "core/mechanics/terrain/grid_path_finder.h"
#include "core/rules/game_event_manager.h"

#include <cstdint>
#include <vector>

namespace Core::GameShared {

class IGridActionHandler;
class WaterDrainComponent;
class WaterSourceComponent;

// Floods outwards from the sources through every cell that lets water pass, and keeps for each drain the way that
// costs the player the fewest hits.
class WaterControl : public GameEventManager::IEventListener {
public:
    explicit WaterControl(Gamelogic& gamelogic);
    void Dispose();

    void WaterSourceCreated(WaterSourceComponent* source);
    void WaterSourceDisposed(WaterSourceComponent* source);
    void WaterDrainCreated(WaterDrainComponent* drain);
    void WaterDrainDisposed(WaterDrainComponent* drain);
    void WaterDrainSubmerged(WaterDrainComponent* drain);

    // Forgets the water of a board that goes. Drains leave by themselves.
    void Reset();
    // Floods all that can be reached now; answers whether that was anything.
    bool Spread();
    // Whether the cell lies on the best way to a visible drain.
    bool IsOnOptimalPath(const Cell& cell) const;
    void OnEvent(const GameEventManager::Event& event) override;

private:
    struct QueuedCell {
        Cell* source = nullptr;
        Cell* cell = nullptr;
        int32_t distance = 0; // rings from the water that was there
    };
    struct OptimalPath {
        WaterDrainComponent* drain = nullptr;
        GenericList<Cell*> path; // from source to drain
        GenericList<WaterSourceComponent*> unreachableSources;
    };
    // A way costs the hits on the mud that covers it.
    class WaterPathHeuristic : public GridPathFinder::IHeuristic {
    public:
        void SetTarget(const Cell& target) override { m_target = &target; }
        int32_t GetScoreEstimate(const Cell& cell) const override;
        int32_t GetStepScore(const Cell& from, const Cell& to) const override;
        bool IsValid(const Cell& cell) const override;

    private:
        const Cell* m_target = nullptr;
    };

    void QueueAdjacentCells(Cell* cell, int32_t distance);
    bool QueueCell(Cell* source, int32_t x, int32_t y, int32_t distance);
    bool FloodQueuedCells();
    bool Flood(const QueuedCell& queued);
    void CreateWaterLayer(Cell* cell);
    void UpdateOptimalPaths();
    void UpdateOptimalPath(OptimalPath& optimalPath);

    Gamelogic& m_gamelogic;
    IGridActionHandler& m_actionHandler;
    Grid& m_grid;
    GenericList<WaterSourceComponent*> m_sources;
    RingBuffer<QueuedCell> m_queue;
    std::vector<bool> m_visitedCells;    // in the running flood, by cell index
    GenericList<Cell*> m_connectedWater; // in the order of joining
    GridPathFinder m_pathFinder;
    WaterPathHeuristic m_pathHeuristic;
    GenericList<OptimalPath> m_optimalPaths; // one for each drain that is still dry
    GenericList<Cell*> m_tempPath;
    bool m_hasCalculatedInitialPaths = true;
};

// A layer from which water spreads.
class WaterSourceComponent : public GameComponent {
public:
    void Dispose(Gamelogic* gamelogic) override;
    void OnCreated(Gamelogic* gamelogic) override;
    ComponentType GetComponentType() const override { return ComponentType::WaterSource; }
};

// Counts for the water objective once, when water reaches it.
class WaterDrainComponent : public GameComponent, public GameEventManager::IEventListener {
public:
    void Dispose(Gamelogic* gamelogic) override;
    void OnCreated(Gamelogic* gamelogic) override;
    ComponentType GetComponentType() const override { return ComponentType::WaterDrain; }
    void OnEvent(const GameEventManager::Event& event) override;

    bool IsConnected() const { return m_isConnected; }

private:
    Gamelogic* m_gamelogic = nullptr;
    bool m_isConnected = false;
};

} // namespace Core::GameShared
