/*
 * Shifts the tiles and movable layers of each belt by one cell and reports every shift to the
 * action handler. Init has to run first, since it completes the flow and builds the descriptors
 * that feeding uses. A MoveStarted event then arms UpdateBelts, which works once until the next
 * such event. Within a belt, feed candidates are drawn first, the cells are emptied from last to
 * first, and the first cell is filled at the end. A Warping record carries what left the last cell
 * over to that final step.
 */
#include "core/mechanics/terrain/conveyor_belt_control.h"

#include "core/board/control/grid_control.h"
#include "core/board/model/grid.h"
#include "core/board/model/layer_instance.h"
#include "core/board/model/tile_instance.h"
#include "core/board/runtime/debug_util.h"
#include "core/board/runtime/weighted_draw.h"
#include "core/rules/gamelogic.h"
#include "core/rules/grid_action_handler.h"

namespace Core::GameShared {

ConveyorBeltControl::ConveyorBeltControl(Gamelogic& gamelogic)
    : m_gamelogic(gamelogic), m_actionHandler(gamelogic.GridActionHandler()), m_grid(gamelogic.GridControl().Grid()) {
    gamelogic.EventManager().RegisterEventCallback(GameEventType::MoveStarted, this);
}

void ConveyorBeltControl::Dispose() {
    m_gamelogic.EventManager().UnregisterEventCallback(GameEventType::MoveStarted, this);
}

// Only a pointer to the list is kept, so the list must outlive its use here. Ids follow the list
// order and start at 1.
void ConveyorBeltControl::Init(GenericList<ConveyorBelt>& belts) {
    m_belts = &belts;
    for (int32_t i = 0; i < belts.Count(); ++i) {
        ConveyorBelt& belt = belts[i];
        belt.id = i + 1;
        belt.BuildFlow();
        // The returned cell is dropped; the call is made for its assertion that the cell exists.
        for (const ConveyorBelt::FlowTile& tile : belt.flowTiles) GetBeltCell(tile);
        if (!belt.feedTiles) continue;
        for (ConveyorBelt::AllowedFeedTile& feed : *belt.feedTiles) {
            // GetFeedTile dereferences this descriptor without a check, so it has to be built
            // before the first update.
            feed.runtimeGroupedTile = feed.tile.BuildHierarchy();
        }
    }
}

bool ConveyorBeltControl::HasBelt(const Cell& cell) const {
    if (!m_belts) return false;
    for (const ConveyorBelt& belt : *m_belts) {
        for (const ConveyorBelt::FlowTile& tile : belt.flowTiles) {
            if (tile.x == cell.X() && tile.y == cell.Y()) return true;
        }
    }
    return false;
}

bool ConveyorBeltControl::UpdateBelts() {
    // The flag starts as true, so this also answers false until the first MoveStarted event.
    if (!m_belts || m_belts->IsEmpty() || m_hasUpdatedThisMove) return false;
    // The group stays open around all belts, and each UpdateBelt opens and closes its own action
    // inside it.
    m_actionHandler.GroupActions();
    for (const ConveyorBelt& belt : *m_belts) UpdateBelt(belt);
    m_actionHandler.EndAction();
    m_hasUpdatedThisMove = true;
    return true;
}

// MoveStarted is the only event registered, which is why the type isn't looked at.
void ConveyorBeltControl::OnEvent(const GameEventManager::Event&) { m_hasUpdatedThisMove = false; }

void ConveyorBeltControl::UpdateBelt(const ConveyorBelt& belt) {
    if (belt.flowTiles.IsEmpty()) return;
    m_actionHandler.ConveyorBeltUpdated(belt.id);
    std::optional<Point> entry;
    Descriptor feedTile;
    LayerType feedLayer = LayerType::None;
    // Both draws happen before anything moves, so the limits still count what is about to leave
    // the belt. They are made even if returning content later takes the entry and the result goes
    // unused. Tile and layer share one random source, so swapping the calls would change the
    // outcome.
    if (belt.HasEntry()) {
        entry = belt.warpIn->point;
        feedTile = GetFeedTile(belt);
        feedLayer = GetFeedLayer(belt);
    }

    // From the end on, so that every cell is empty before something flows into it.
    Cell* first = GetBeltCell(belt.flowTiles[0]);
    const int32_t last = belt.flowTiles.Count() - 1;
    Warping warping;
    // With three cells, cell 2 gives up its content first, then 1 flows into 2 and 0 into 1, which
    // leaves cell 0 for the feeding below.
    for (int32_t i = last; i >= 0; --i) {
        Cell* cell = GetBeltCell(belt.flowTiles[i]);
        Cell* target = m_grid.Get(belt.flowTiles[i].outX, belt.flowTiles[i].outY);
        // A closed loop is recognised before any exit is considered. Its content gets no exit
        // point, so only the arrival at the first cell is reported.
        if (i == last && target == first) {
            WarpTile(cell, {}, feedTile, warping);
            WarpLayers(cell, {}, warping);
        } else if (i == last && belt.HasExit()) {
            WarpTile(cell, belt.warpOut->point, feedTile, warping);
            WarpLayers(cell, belt.warpOut->point, warping);
        } else if (target && target->Exists()) {
            FlowTile(cell, target);
            FlowLayers(cell, target);
        } else {
            // The output is no existing cell, so the content has nowhere to flow and is given up
            // to GridControl instead.
            m_gamelogic.GridControl().ReplaceTile(cell);
            m_gamelogic.GridControl().ReplaceLayers(cell, false);
        }
    }
    // This must follow the loop, because the first cell hands on its own content in the last pass.
    // A loop without an entry also needs these calls to get its warping content back.
    FeedTile(first, entry, feedTile, warping);
    FeedLayer(first, entry, feedLayer, warping);
    m_actionHandler.EndAction();
}

Cell* ConveyorBeltControl::GetBeltCell(const ConveyorBelt::FlowTile& tile) const {
    Cell* cell = m_grid.Get(tile.x, tile.y);
    DebugUtil::AssertTrue(cell && cell->Exists(), "Conveyor belt flow includes a non-existent cell");
    return cell;
}

ConveyorBeltControl::Descriptor ConveyorBeltControl::GetFeedTile(const ConveyorBelt& belt) const {
    if (!belt.feedTiles) return {};
    const bool isWon = m_gamelogic.IsRunningLevelComplete();
    const auto weight = [&](const ConveyorBelt::AllowedFeedTile& feed) {
        const GroupedTileType& tile = *feed.runtimeGroupedTile;
        // A limit of 2 with two such tiles on the belt gives weight 0; a limit of 0 never
        // restricts.
        if (feed.limit > 0 && CountTiles(belt, tile.type) >= feed.limit) return 0;
        // Once the level is won, boosters get weight 0 and are no longer fed.
        return isWon && m_gamelogic.GridControl().IsBoosterType(tile) ? 0 : feed.probability;
    };
    const int32_t drawn = DrawByWeight(*belt.feedTiles, m_gamelogic.Random(), weight);
    // A negative index means that nothing was drawn, and FeedTile takes the null descriptor as no
    // new tile.
    return drawn < 0 ? nullptr : (*belt.feedTiles)[drawn].runtimeGroupedTile;
}

LayerType ConveyorBeltControl::GetFeedLayer(const ConveyorBelt& belt) const {
    if (!belt.feedLayers) return LayerType::None;
    const auto weight = [&](const ConveyorBelt::AllowedFeedLayer& feed) {
        return feed.limit > 0 && CountLayers(belt, feed.layerType) >= feed.limit ? 0 : feed.probability;
    };
    const int32_t drawn = DrawByWeight(*belt.feedLayers, m_gamelogic.Random(), weight);
    return drawn < 0 ? LayerType::None : (*belt.feedLayers)[drawn].layerType;
}

int32_t ConveyorBeltControl::CountTiles(const ConveyorBelt& belt, TileType type) const {
    int32_t count = 0;
    for (const ConveyorBelt::FlowTile& flowTile : belt.flowTiles) {
        // Only the type of the tile itself is compared; a child inside it isn't counted.
        const TileInstance* tile = GetBeltCell(flowTile)->Tile();
        if (tile && tile->Type() == type) ++count;
    }
    return count;
}

int32_t ConveyorBeltControl::CountLayers(const ConveyorBelt& belt, LayerType type) const {
    int32_t count = 0;
    for (const ConveyorBelt::FlowTile& flowTile : belt.flowTiles) {
        for (const LayerInstance* layer : GetBeltCell(flowTile)->Layers()) {
            if (layer->Type() == type) ++count;
        }
    }
    return count;
}

void ConveyorBeltControl::FlowTile(Cell* from, Cell* target) {
    TileInstance* tile = from->Tile();
    if (!tile) return;
    // Whatever the target still holds has to give way before the move. If the source has no tile,
    // the target is left as it is.
    m_gamelogic.GridControl().ReplaceTile(target);
    MoveTile(tile, from, target, {});
}

void ConveyorBeltControl::FlowLayers(Cell* from, Cell* target) {
    // The layers are collected in a list of their own, since MoveTo can change the one of the cell
    // during the loop.
    const GenericList<LayerInstance*> layers = from->Layers().FindAll(CanMove);
    if (!layers.IsEmpty()) m_gamelogic.GridControl().ReplaceLayers(target, false);
    for (LayerInstance* layer : layers) {
        layer->MoveTo(target);
        ReportMove(*layer, target->Position());
    }
}

void ConveyorBeltControl::WarpTile(Cell* from, const std::optional<Point>& exit, const Descriptor& feedTile,
                                   Warping& warping) {
    TileInstance* tile = from->Tile();
    if (!tile) return;
    GridControl& gridControl = m_gamelogic.GridControl();
    // The tile is given up only if a new one is ready to take its place, it is a regular matchable
    // and no objective needs it. In any other case it returns at the entry and the drawn tile is
    // dropped.
    const bool makesRoom = exit && feedTile && feedTile->type != TileType::None && tile->IsRegularMatchable() &&
                           !gridControl.IsObjective(*tile, false);
    if (makesRoom) {
        m_actionHandler.ConveyorBeltGridObjectMoved(tile->Id(), *exit, {});
        // Replaced between the report and EndAction, so the removal belongs to the move towards
        // the exit. As warping.tile stays null, FeedTile will create the new tile.
        gridControl.ReplaceTile(tile);
        m_actionHandler.EndAction();
        return;
    }
    tile->MoveTo(nullptr);
    if (exit) ReportMove(*tile, *exit);
    warping.tile = tile;
    // The tile has no cell from here on, but the edge check in MoveTile still needs to know where
    // it came from.
    warping.tileOrigin = from;
}

void ConveyorBeltControl::WarpLayers(Cell* from, const std::optional<Point>& exit, Warping& warping) {
    // Unlike tiles, layers never make room: all movable ones come back at the first cell.
    warping.layers = from->Layers().FindAll(CanMove);
    for (LayerInstance* layer : warping.layers) {
        layer->MoveTo(nullptr);
        if (exit) ReportMove(*layer, *exit);
    }
}

void ConveyorBeltControl::FeedTile(Cell* target, const std::optional<Point>& entry, const Descriptor& feedTile,
                                   const Warping& warping) {
    if (warping.tile) {
        MoveTile(warping.tile, warping.tileOrigin, target, entry);
    } else if (feedTile && feedTile->type != TileType::None) {
        GridControl& gridControl = m_gamelogic.GridControl();
        TileInstance* tile = gridControl.CreateTile(target, feedTile);
        // The entry is set whenever a feed tile exists, because UpdateBelt draws one only for a
        // belt with an entry.
        gridControl.TileCreated(tile, *entry);
        gridControl.TileAdded(*feedTile);
        ReportMove(*tile, target->Position());
    }
}

void ConveyorBeltControl::FeedLayer(Cell* target, const std::optional<Point>& entry, LayerType feedLayer,
                                    const Warping& warping) {
    for (LayerInstance* layer : warping.layers) {
        layer->MoveTo(target);
        ReportMove(*layer, target->Position(), entry);
    }
    // A single returning layer is enough to keep the drawn layer out.
    if (warping.layers.IsEmpty() && feedLayer != LayerType::None) {
        LayerInstance* layer = m_gamelogic.GridControl().CreateLayer(target, feedLayer);
        m_gamelogic.GridControl().LayerCreated(layer, *entry);
        ReportMove(*layer, target->Position());
    }
}

void ConveyorBeltControl::MoveTile(TileInstance* tile, Cell* from, Cell* target, const std::optional<Point>& entry) {
    tile->MoveTo(target);
    m_actionHandler.ConveyorBeltGridObjectMoved(tile->Id(), target->Position(), entry);
    // The check runs before EndAction, so what a crossing sets off, such as a detector's hit, is
    // nested in this move.
    m_gamelogic.GridControl().CheckEdgeCrossing(tile, from, target, true);
    m_actionHandler.EndAction();
}

void ConveyorBeltControl::ReportMove(const GridObjectInstance& object, const Point& position,
                                     const std::optional<Point>& entry) {
    m_actionHandler.ConveyorBeltGridObjectMoved(object.Id(), position, entry);
    m_actionHandler.EndAction();
}

// Layers that fail this test stay in their cell while the belt carries the others away.
bool ConveyorBeltControl::CanMove(const LayerInstance* layer) {
    return layer->Type() != LayerType::Water && layer->Layer()->ObjectiveAlias() != LayerType::BlindersHz &&
           !layer->Layer()->IsIgnored();
}

} // namespace Core::GameShared
