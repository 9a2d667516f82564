#pragma once

#include "core/board/runtime/generic_list.h"

#include <cstdint>
#include <vector>

namespace Core::GameShared {

class Cell;
class Grid;
class TileInstance;

// The board as matching sees it: read once into a plain array, then searched many times. Swaps are tried here, so
// the level's cells and tiles never learn of them. Two empty places around the board let patterns look past the edge.
class MatchBoard {
public:
    // A set of colours, one bit for each. Tiles match when they have one in common.
    using Colours = uint16_t;
    static constexpr Colours EveryColour = 0x1FE;

    struct Place {
        Cell* cell = nullptr;
        TileInstance* tile = nullptr;
    };

    void Read(const Grid& grid);

    int32_t Width() const { return m_width; }
    int32_t Height() const { return m_height; }
    int32_t IndexOf(int32_t x, int32_t y) const { return (y + Margin) * RowStep() + x + Margin; }
    int32_t RowStep() const { return m_width + 2 * Margin; } // from a place to the one above it
    const Place& operator[](int32_t index) const { return m_places[index]; }
    // The places of all boosters, the bottom row first.
    const GenericList<int32_t>& Boosters() const { return m_boosters; }

    // The colours of the tile in each place; none when its type cannot be matched. Plain arrays, because the searches
    // spend their time here.
    const Colours* TileColours() const { return m_tileColours.data(); }
    // The same, but none also while something keeps the tile from matching.
    const Colours* MatchingColours() const { return m_matchingColours.data(); }

    void ExchangeTiles(int32_t a, int32_t b);

private:
    static constexpr int32_t Margin = 2;

    int32_t m_width = 0;
    int32_t m_height = 0;
    std::vector<Place> m_places;
    std::vector<Colours> m_tileColours;
    std::vector<Colours> m_matchingColours;
    GenericList<int32_t> m_boosters;
};

} // namespace Core::GameShared
