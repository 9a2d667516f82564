#pragma once

#include "core/board/generic_list.h"
#include "core/rules/match_config.h"

#include <cstdint>
#include <memory>

namespace Core::GameShared {

class Cell;
class Grid;
class TileInstance;
enum class MatchGroup : int32_t;

// Finds every match that stands on the board and classifies it. Reads the board, changes nothing.
class MatchFinder {
public:
    class Match {
    public:
        explicit Match(const GenericList<TileInstance*>& tiles, MatchGroup group, MatchType type = MatchType::None);

        const GenericList<TileInstance*>& Tiles() const { return m_tiles; }
        // Where each tile stood when the match was found, in the order of the tiles.
        const GenericList<Cell*>& Cells() const { return m_cells; }
        GameShared::MatchGroup MatchGroup() const { return m_matchGroup; }
        MatchType Type() const { return m_type; }
        bool IsMultiColor() const;
        bool MatchesWith(const Match& other) const;

    private:
        GenericList<TileInstance*> m_tiles;
        GenericList<Cell*> m_cells;
        GameShared::MatchGroup m_matchGroup;
        MatchType m_type;
    };

    explicit MatchFinder(Grid* grid);

    // Both rows are included.
    void SetVerticalRange(int32_t yMin, int32_t yMax);

    // Appends all matches: squares first, then lines and crossings.
    void FindMatches(GenericList<std::shared_ptr<const Match>>& matches);

private:
    Grid* m_grid;
    int32_t m_yMin;
    int32_t m_yMax;
};

} // namespace Core::GameShared
