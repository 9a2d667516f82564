/*
 * Exchanges the tiles of two cells, either of which may be empty; doing the same exchange again
 * restores the start.
 */
#include "core/board/model/trial_swap.h"

#include "core/board/model/cell.h"
#include "core/board/model/tile_instance.h"

namespace Core::GameShared {

namespace {

void Place(TileInstance* tile, Cell& cell) {
    cell.SetTile(tile);
    if (tile) tile->ResetCell(&cell);
}

} // namespace

void TrialSwap::Exchange() {
    TileInstance* first = m_first.Tile();
    Place(m_second.Tile(), m_first);
    Place(first, m_second);
}

} // namespace Core::GameShared
