#pragma once

#include "core/board/types.h"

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
    struct Place {
        Cell* cell = nullptr;
        TileInstance* tile = nullptr;
        MatchGroup group = MatchGroup::None; // None also for a tile whose type cannot be matched
        bool isMultiColor = false;           // by its type; such a tile never decides the colour of a match
        bool takesPart = false;              // has a group, and nothing prevents it from matching
        bool canLeave = false;               // holds a tile that a swap may move
        bool canEnter = false;               // holds such a tile or none
        bool isBooster = false;

        bool MatchesWith(const Place& other) const { return GroupsMatch(group, other.group); }
    };

    static bool GroupsMatch(MatchGroup a, MatchGroup b) {
        if (a == MatchGroup::None || b == MatchGroup::None) return false;
        return a == b || a == MatchGroup::MultiColor || b == MatchGroup::MultiColor;
    }

    void Read(const Grid& grid);

    int32_t Width() const { return m_width; }
    int32_t Height() const { return m_height; }
    int32_t IndexOf(int32_t x, int32_t y) const { return (y + Margin) * RowStep() + x + Margin; }
    int32_t RowStep() const { return m_width + 2 * Margin; } // from a place to the one above it
    bool HasBoosters() const { return m_hasBoosters; }
    const Place& operator[](int32_t index) const { return m_places[index]; }

    void ExchangeTiles(int32_t a, int32_t b);

private:
    static constexpr int32_t Margin = 2;

    int32_t m_width = 0;
    int32_t m_height = 0;
    bool m_hasBoosters = false;
    std::vector<Place> m_places;
};

} // namespace Core::GameShared
