#pragma once

#include "core/board/generic_list.h"
#include "core/board/point.h"
#include "core/rules/game_event_manager.h"

#include <cstdint>
#include <optional>

namespace Core::GameShared {

enum class LayerType : int32_t;
enum class TileType : int32_t;
struct ConveyorBelt;
struct GroupedTileType;
class Cell;
class Gamelogic;
class Grid;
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
    // What left the last cell of a belt and comes back at the first.
    struct Warping {
        TileInstance* tile = nullptr;
        Cell* tileOrigin = nullptr;
        GenericList<LayerInstance*> layers;
    };

    void UpdateBelt(const ConveyorBelt& belt);
    Cell* GetBeltCell(int32_t x, int32_t y) const;
    const GroupedTileType* GetFeedTile(const ConveyorBelt& belt) const;
    LayerType GetFeedLayer(const ConveyorBelt& belt) const;
    void LeaveThroughExit(const ConveyorBelt& belt, Cell* cell, const GroupedTileType* feedTile, Warping& warping);
    void FlowTile(TileInstance* tile, Cell* target);
    void FlowLayers(Cell* from, Cell* target);
    void WarpLayers(Cell* from, GenericList<LayerInstance*>& warpingLayers, const std::optional<Point>& exit);
    void FeedTile(const ConveyorBelt& belt, const Warping& warping, const GroupedTileType* feedTile);
    void FeedLayers(const ConveyorBelt& belt, const Warping& warping, LayerType feedLayer);
    static bool CanMove(const LayerInstance& layer);
    int32_t CountTiles(const ConveyorBelt& belt, TileType type) const;
    int32_t CountLayers(const ConveyorBelt& belt, LayerType type) const;

    Gamelogic& m_gamelogic;
    Grid& m_grid;
    GenericList<ConveyorBelt>* m_belts = nullptr;
    bool m_hasUpdatedThisMove = true; // nothing moves before the first move
    GenericList<LayerInstance*> m_layerBuffer;
};

} // namespace Core::GameShared
