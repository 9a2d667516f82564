#pragma once

#include "core/board/config/piece_types.h"

namespace Core::GameShared {

class Cell;
class GridControl;
class TileInstance;

// Puts a booster tile into a cell for another booster, in that one's colour if the type can have any, and reports it.
// It fires once it is destroyed.
TileInstance* SpawnBoosterTile(GridControl& gridControl, Cell* cell, TileType type, MatchGroup group);

} // namespace Core::GameShared
