/*
 * Applies three tools to the board: a hit on one cell, hits along a row and a column, and a swap.
 * Each Activate first reports itself to the action handler, then changes the board and ends the
 * action, so the changes fall within that report. The two hitting tools share Finish, which also
 * sets off queued boosters and starts the cascade. Activate does not check the place again and
 * relies on a CanActivate that has answered true.
 */
#include "core/mechanics/power_ups/power_ups.h"

#include "core/board/control/grid_control.h"
#include "core/board/model/cell.h"
#include "core/board/model/grid.h"
#include "core/board/model/layer_instance.h"
#include "core/board/model/tile_instance.h"
#include "core/mechanics/boosters/booster_chain_resolver.h"
#include "core/mechanics/terrain/carpet.h"
#include "core/rules/gamelogic.h"
#include "core/rules/grid_action_handler.h"

namespace Core::GameShared {

namespace {

// Ends the report of a power-up and lets the board settle.
void Finish(Gamelogic& gamelogic) {
    // The boosters go off while the action is still open, and the state changes only after it has
    // ended.
    gamelogic.GridControl().TriggerQueuedBoosters();
    gamelogic.GridActionHandler().EndAction();
    gamelogic.ChangeState(GamelogicState::Cascading);
}

// Hits what lies in the cell, carries carpet into it and answers the carpet to carry on.
LayerType HitCell(GridControl& gridControl, Cell& cell, LayerType carried, MatchConfig::Direction direction,
                  const Point& origin) {
    // Worked out before the hits, because they can change the carpet of the cell.
    const LayerType carriedOn = Carpet::GetCarpetSpreadPrecedence(cell.GetCarpetType(), carried);
    bool takesCarpet = carried != LayerType::None;
    if (cell.CanHitTileDirectly()) {
        if (BoosterChainResolver::PreventsCarpetSpread(cell.Tile())) takesCarpet = false;
        gridControl.DamageTile(cell.Tile());
    }
    // The first hit can open the way to the layers.
    if (!cell.CanHitTileDirectly() && cell.HasLayer()) {
        // A top layer that is no carpet keeps the carried carpet out of this cell, yet the arm
        // still goes on with carriedOn.
        if (!Carpet::IsCarpet(cell.TopLayer()->Type())) takesCarpet = false;
        gridControl.DamageLayer(cell.NextHitReceivingLayer(), true);
    }
    if (takesCarpet) gridControl.SpreadCarpet({origin, &cell, carried});
    gridControl.DamageWallsAroundCell(&cell, nullptr, direction);
    return carriedOn;
}

} // namespace

bool HammerPowerUp::CanActivate(Gamelogic& gamelogic, int32_t x, int32_t y) const {
    const Cell* cell = gamelogic.GridControl().Grid().Get(x, y);
    if (!cell) return false;
    // Either is enough, a tile or a top layer that can be damaged. A cell with neither is refused,
    // so no hammer is spent on it.
    if (cell->Tile() && cell->Tile()->Tile()->CanBeDamaged()) return true;
    return cell->HasLayer() && cell->TopLayer()->Layer()->CanBeDamaged();
}

void HammerPowerUp::Activate(Gamelogic& gamelogic, int32_t x, int32_t y) {
    GridControl& gridControl = gamelogic.GridControl();
    const Cell& cell = *gridControl.Grid().Get(x, y);
    gamelogic.GridActionHandler().PowerUpActivated(Type(), x, y);
    if (cell.CanHitTileDirectly()) gridControl.DamageTile(cell.Tile());
    // The first hit can open the way to the layers.
    if (!cell.CanHitTileDirectly() && cell.HasLayer()) gridControl.DamageLayer(cell.NextHitReceivingLayer(), true);
    Finish(gamelogic);
}

bool SledgehammerPowerUp::CanActivate(Gamelogic& gamelogic, int32_t x, int32_t y) const {
    return gamelogic.GridControl().Grid().Exists(x, y);
}

void SledgehammerPowerUp::Activate(Gamelogic& gamelogic, int32_t x, int32_t y) {
    using Direction = MatchConfig::Direction;
    GridControl& gridControl = gamelogic.GridControl();
    const Grid& grid = gridControl.Grid();
    const Point origin(x, y);
    gamelogic.GridActionHandler().PowerUpActivated(Type(), x, y);

    // Read before the origin is hit, since that hit can alter the carpet that all four arms start
    // with.
    const LayerType carpet = grid.Get(origin)->GetCarpetType();
    HitCell(gridControl, *grid.Get(origin), LayerType::None, Direction::AnyDirection, origin);

    // Outwards in pairs, each arm with the carpet that it has come across.
    const auto hitArms = [&](const Point& first, const Point& second, int32_t length, Direction direction) {
        LayerType carried[] = {carpet, carpet};
        const Point steps[] = {first, second};
        // Starts at 1 because the origin has had its hit. With a width of 9 and x at 0, distances
        // up to 8 reach the far edge, while the arm to the left finds no cells.
        for (int32_t distance = 1; distance < length; ++distance) {
            for (int32_t arm = 0; arm < 2; ++arm) {
                const Point position(x + steps[arm].x * distance, y + steps[arm].y * distance);
                if (!grid.Exists(position)) continue;
                // A skipped cell leaves the carried carpet as it was, so it passes over gaps.
                if (direction == Direction::Vertical && gridControl.IsOffScreen(position)) continue;
                carried[arm] = HitCell(gridControl, *grid.Get(position), carried[arm], direction, origin);
            }
        }
    };
    hitArms({-1, 0}, {1, 0}, grid.Width(), Direction::Horizontal);
    // Both ends count: rows 0 to 8 make 9, which gives the distances 1 to 8.
    const int32_t visibleRows = gridControl.VisibleGridMaxY() - gridControl.VisibleGridMinY() + 1;
    hitArms({0, 1}, {0, -1}, visibleRows, Direction::Vertical);
    Finish(gamelogic);
}

bool GlovePowerUp::CanActivate(Gamelogic& gamelogic, int32_t fromX, int32_t fromY, int32_t toX, int32_t toY) const {
    return gamelogic.GridControl().CanSwap(fromX, fromY, toX, toY, true);
}

void GlovePowerUp::Activate(Gamelogic& gamelogic, int32_t fromX, int32_t fromY, int32_t toX, int32_t toY) {
    gamelogic.GridActionHandler().PowerUpActivated(Type(), fromX, fromY, toX, toY);
    gamelogic.GridControl().SwapTiles(fromX, fromY, toX, toY, false);
    // Finish is not used here, so this method itself neither triggers queued boosters nor changes
    // the state.
    gamelogic.GridActionHandler().EndAction();
}

} // namespace Core::GameShared
