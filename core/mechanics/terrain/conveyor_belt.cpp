/*
 * Fills in the neighbours that the level data leaves open, working from the order of the cells and
 * the enabled warps. Coordinates given in the data stay, except that a warp overrides them at its
 * end of the belt.
 */
#include "core/mechanics/terrain/conveyor_belt.h"

#include "core/board/runtime/bounded_math.h"
#include "core/board/runtime/debug_util.h"

namespace Core::GameShared {

void ConveyorBelt::BuildFlow() {
    constexpr int32_t Missing = -1;
    for (int32_t i = 0; i < flowTiles.Count(); ++i) {
        FlowTile& tile = flowTiles[i];
        if (i < flowTiles.Count() - 1) {
            if (tile.outX == Missing) tile.outX = flowTiles[i + 1].x;
            if (tile.outY == Missing) tile.outY = flowTiles[i + 1].y;
        } else if (HasExit()) {
            tile.outX = warpOut->point.x;
            tile.outY = warpOut->point.y;
        }

        if (i > 0) {
            if (tile.inX == Missing) tile.inX = flowTiles[i - 1].x;
            if (tile.inY == Missing) tile.inY = flowTiles[i - 1].y;
        } else if (HasEntry()) {
            tile.inX = warpIn->point.x;
            tile.inY = warpIn->point.y;
        } else if (tile.inX == Missing && tile.inY == Missing) {
            // Straight on from where nothing is.
            tile.inX = BoundedDifference(BoundedProduct(tile.x, 2), tile.outX);
            // The output must be known by now, as the input is its mirror image: a cell at y 3
            // that hands on to y 4 receives from 2 * 3 - 4 = 2.
            tile.inY = BoundedDifference(BoundedProduct(tile.y, 2), tile.outY);
        }
        if (tile.inX == tile.outX && tile.inY == tile.outY) {
            throw Exception("Conveyor input is the same as output");
        }
    }
}

} // namespace Core::GameShared
