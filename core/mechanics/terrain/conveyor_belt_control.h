#pragma once

#include "core/board/runtime/generic_list.h"
#include "core/board/runtime/point.h"
#include "core/mechanics/terrain/conveyor_belt.h"
#include "core/rules/game_event_manager.h"

#include <cstdint>
#include <memory>
#include <optional>

namespace Core::GameShared {

class Cell;
class Gamelogic;
class Grid;
class GridObjectInstance;
class IGridActionHandler;
class LayerInstance;
class TileInstance;

// Moves everything on the belts one cell further, once per move of the player.
class ConveyorBeltControl : public GameEventManager::IEventListener {
public:
    explicit ConveyorBeltControl(Gamelogic& gamelogic);
    void Dispose();

    // Takes the belts of the current board out of the level record, where they stay, and completes them.
    void Init(GenericList<ConveyorBelt>& belts);
    bool HasBelt(const Cell& cell) const;
    // Answers whether the belts moved.
    bool UpdateBelts();
    void OnEvent(const GameEventManager::Event& event) override;

private:
    using Descriptor = std::shared_ptr<const GroupedTileType>;

    // What left the last cell of a belt and comes back at the first.
    struct Warping {
        TileInstance* tile = nullptr;
        Cell* tileOrigin = nullptr;
        GenericList<LayerInstance*> layers;
    };

    void UpdateBelt(const ConveyorBelt& belt);
    Cell* GetBeltCell(const ConveyorBelt::FlowTile& tile) const;

    // What the entry lets in if nothing comes back there.
    Descriptor GetFeedTile(const ConveyorBelt& belt) const;
    LayerType GetFeedLayer(const ConveyorBelt& belt) const;
    int32_t CountTiles(const ConveyorBelt& belt, TileType type) const;
    int32_t CountLayers(const ConveyorBelt& belt, LayerType type) const;

    void FlowTile(Cell* from, Cell* target);
    void FlowLayers(Cell* from, Cell* target);
    // A loop has no exit. An ordinary tile that leaves through one makes room for the new tile.
    void WarpTile(Cell* from, const std::optional<Point>& exit, const Descriptor& feedTile, Warping& warping);
    void WarpLayers(Cell* from, const std::optional<Point>& exit, Warping& warping);
    void FeedTile(Cell* target, const std::optional<Point>& entry, const Descriptor& feedTile, const Warping& warping);
    void FeedLayer(Cell* target, const std::optional<Point>& entry, LayerType feedLayer, const Warping& warping);
    void MoveTile(TileInstance* tile, Cell* from, Cell* target, const std::optional<Point>& entry);
    void ReportMove(const GridObjectInstance& object, const Point& position, const std::optional<Point>& entry = {});
    static bool CanMove(const LayerInstance* layer);

    Gamelogic& m_gamelogic;
    IGridActionHandler& m_actionHandler;
    Grid& m_grid;
    GenericList<ConveyorBelt>* m_belts = nullptr;
    bool m_hasUpdatedThisMove = true; // nothing moves before the first move
};

} // namespace Core::GameShared
