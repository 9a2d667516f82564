/*
 * Answers questions about a board's layout and feeds its contents to a hash. SubGrid::Hash passes
 * the hash on to GridLayout::Hash, so both add to one running value. The order of the inputs is
 * part of the result: reordering the loops changes the hash of every non-trivial board.
 */
#include "core/board/config/sub_grid.h"

#include "core/board/model/cell.h"
#include "core/board/runtime/fnv_hash32.h"

namespace Core::GameShared {

const Override* GridLayout::GetComponentOverrides(const Cell& cell) const {
    for (const Override& override : componentOverrides)
        if (Point(override.x, override.y) == cell.Position()) return &override;
    return nullptr;
}

// Covers tiles and layers only; spawners and overrides do not affect the value.
void GridLayout::Hash(FNVHash32& hash) const {
    for (const int32_t tile : tiles) hash.InputInt(tile);
    for (const LayerStack& stack : layerStacks)
        for (const int32_t layer : stack) hash.InputInt(layer);
}

bool ExpansionArea::IsOnScreen(int32_t gridWidth, int32_t yMin, int32_t yMax) const {
    for (const int32_t cell : area) {
        // Cells count row by row: with a width of 9, cell 20 gives y = 2. Both bounds are
        // inclusive, and one visible cell is enough.
        const int32_t y = cell / gridWidth;
        if (y >= yMin && y <= yMax) return true;
    }
    return false;
}

void SubGrid::Hash(FNVHash32& hash) const {
    hash.InputInt(number);
    if (grid) grid->Hash(hash);
    for (const int32_t tile : cascade) hash.InputInt(tile);
    for (const ForcedMoveGroup& group : forcedMoves) {
        for (const ForcedMove& move : group.moves) {
            hash.InputInt(move.fromX);
            hash.InputInt(move.fromY);
            hash.InputInt(move.toX);
            hash.InputInt(move.toY);
        }
    }
}

} // namespace Core::GameShared
