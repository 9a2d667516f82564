/*
 * Creates a booster tile in a cell in three ordered steps: create, colour, report.
 */
#include "core/mechanics/boosters/booster_spawning.h"

#include "core/board/control/grid_control.h"
#include "core/board/model/cell.h"
#include "core/board/model/tile_instance.h"

namespace Core::GameShared {

TileInstance* SpawnBoosterTile(GridControl& gridControl, Cell* cell, TileType type, MatchGroup group) {
    TileInstance* tile = gridControl.CreateTile(cell, type);
    // The group is set before TileCreated, so the tile is reported with its final colour.
    if (tile->Tile()->CanChangeGroup()) tile->SetGroup(group);
    gridControl.TileCreated(tile, cell->Position());
    return tile;
}

} // namespace Core::GameShared
