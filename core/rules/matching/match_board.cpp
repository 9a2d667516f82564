/*
 * Turns the grid into flat arrays that share one index: cell and tile, the tile's colours, and the
 * colours it can match with right now. A set of colours is a bit mask, so a plain AND tells
 * whether tiles match. Read rebuilds all of it, and ExchangeTiles then swaps entries in the copy
 * alone.
 */
#include "core/rules/matching/match_board.h"

#include "core/board/model/cell.h"
#include "core/board/model/grid.h"
#include "core/board/model/tile_instance.h"

#include <utility>

namespace Core::GameShared {

namespace {

MatchBoard::Colours ColoursOf(const TileInstance& tile) {
    const Tile& type = *tile.Tile();
    if (!type.CanBeMatched()) return 0;
    if (type.IsMultiColor() || tile.Group() == MatchGroup::MultiColor) return MatchBoard::EveryColour;
    // Group 3 becomes bit 3, 0x008. The mask keeps bits 1 to 8, so a group numbered 0 or 9 gives
    // no colour at all.
    return (1 << static_cast<int32_t>(tile.Group())) & MatchBoard::EveryColour;
}

} // namespace

void MatchBoard::Read(const Grid& grid) {
    if (m_width != grid.Width() || m_height != grid.Height()) {
        m_width = grid.Width();
        m_height = grid.Height();
        const size_t size = RowStep() * (m_height + 2 * Margin);
        // The border stays empty and its colours zero, so an AND that reaches past the edge finds
        // nothing.
        m_places.assign(size, {});
        m_tileColours.assign(size, 0);
        m_matchingColours.assign(size, 0);
    }
    m_boosters.Clear();
    Place* places = m_places.data();
    Colours* tileColours = m_tileColours.data();
    Colours* matchingColours = m_matchingColours.data();
    for (int32_t y = 0, cellIndex = 0; y < m_height; ++y) {
        for (int32_t index = IndexOf(0, y), end = index + m_width; index < end; ++index, ++cellIndex) {
            Cell* cell = grid.Get(cellIndex);
            TileInstance* tile = cell ? cell->Tile() : nullptr;
            const Colours colours = tile ? ColoursOf(*tile) : 0;
            const bool isInPlay = tile && cell->Exists();
            // A cell without layers settles the question; the tile is asked only when there are
            // some.
            const bool canMatch = isInPlay && (!cell->HasAnyLayer() || !tile->IsMatchingPrevented());
            places[index] = {cell, tile};
            tileColours[index] = colours;
            matchingColours[index] = canMatch ? colours : 0;
            if (isInPlay && tile->IsBooster()) m_boosters.Add(index);
        }
    }
}

// The list of boosters stays as Read left it, and fits again once the same swap is undone.
void MatchBoard::ExchangeTiles(int32_t a, int32_t b) {
    std::swap(m_places[a].tile, m_places[b].tile);
    std::swap(m_tileColours[a], m_tileColours[b]);
    std::swap(m_matchingColours[a], m_matchingColours[b]);
}

} // namespace Core::GameShared
