#pragma once

#include "core/board/config/match_config.h"

namespace Core::GameShared {

class BoosterComponent;
class Cell;
class Grid;
class GridControl;
class Layer;
class LayerInstance;

// Walls stand on the left or bottom edge of their cell. Only hits that cross that edge damage them.
class Walls {
public:
    static bool IsWall(const Layer& layer);

    // Whether a hit on this cell, by a booster or none, damages the wall.
    static bool FilterDamage(const Cell& damagedCell, const LayerInstance& wall, const BoosterComponent* source,
                             MatchConfig::Direction direction, const GridControl& gridControl);
    static bool IsUnderExpansionArea(const LayerInstance& wall, const GridControl& gridControl);
    static bool DamageBlocked(const Cell& damagedCell, const LayerInstance& wall);

    // Whether a wall stands on any edge of the cell that a hit in this direction would cross.
    static bool HasAdjacentWall(const Cell& cell, const Grid& grid, MatchConfig::Direction direction);
    static bool HasWall(const Cell* cell, bool left, bool down);
};

} // namespace Core::GameShared
