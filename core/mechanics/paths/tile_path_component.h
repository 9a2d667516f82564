#pragma once

#include "core/board/runtime/generic_list.h"
#include "core/board/runtime/point.h"

namespace Core::GameShared {

class Cell;
class Gamelogic;
class GridObjectInstance;

// The component of a tile that owns, or belongs to, a path of further tiles.
class ITilePathComponent {
public:
    virtual ~ITilePathComponent() = default;

    virtual GridObjectInstance* Parent() const = 0;
    // Ties the tiles on the path to this one; answers the path.
    virtual GenericList<Point> InitPathTiles(Gamelogic* gamelogic) = 0;
    // Appends the cells of the whole path that may still be hit.
    virtual void GetValidTargetCells(Gamelogic* gamelogic, GenericList<Cell*>& cells) = 0;
};

} // namespace Core::GameShared
