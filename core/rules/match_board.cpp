/*
 * Copies the grid, cell by cell, into a bordered array and notes what each tile may do in a match
 * or a swap. ExchangeTiles works on that copy, so it needs a Read first, and the same call made
 * twice restores the copy.
 */
#include "core/rules/match_board.h"

#include "core/board/cell.h"
#include "core/board/grid.h"
#include "core/board/tile_instance.h"

#include <utility>

namespace Core::GameShared {

void MatchBoard::Read(const Grid& grid) {
    if (m_width != grid.Width() || m_height != grid.Height()) {
        m_width = grid.Width();
        m_height = grid.Height();
        // Read writes the inner places only, so the border keeps these defaults, with no group,
        // until the size changes.
        m_places.assign(RowStep() * (m_height + 2 * Margin), Place{});
    }
    m_hasBoosters = false;
    for (int32_t y = 0, cellIndex = 0; y < m_height; ++y) {
        Place* place = &m_places[IndexOf(0, y)];
        for (int32_t x = 0; x < m_width; ++x, ++cellIndex, ++place) {
            *place = Place{.cell = grid.Get(cellIndex)};
            if (!place->cell) continue;
            const bool exists = place->cell->Exists();
            // An empty cell can take a tile; if it holds one, that tile's type decides below.
            place->canEnter = exists;
            place->tile = place->cell->Tile();
            if (!place->tile) continue;

            const Tile& type = *place->tile->Tile();
            if (type.CanBeMatched()) place->group = place->tile->Group();
            place->isMultiColor = type.IsMultiColor();
            place->takesPart = exists && place->group != MatchGroup::None && !place->tile->IsMatchingPrevented();
            place->canLeave = place->canEnter = exists && type.IsMovableDuringMatch();
            place->isBooster = exists && place->tile->IsBooster();
            m_hasBoosters |= place->isBooster;
        }
    }
}

void MatchBoard::ExchangeTiles(int32_t a, int32_t b) {
    std::swap(m_places[a], m_places[b]);
    // Gives each cell back to its place: the tile and its flags move, the cell does not.
    std::swap(m_places[a].cell, m_places[b].cell);
}

} // namespace Core::GameShared
