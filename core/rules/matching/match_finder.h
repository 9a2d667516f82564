#pragma once

#include "core/board/config/match_config.h"
#include "core/board/runtime/generic_list.h"
#include "core/rules/matching/match_board.h"

#include <cstdint>
#include <memory>
#include <vector>

namespace Core::GameShared {

class Cell;
class Grid;
class TileInstance;

// Finds every match that stands on the board and classifies it. Reads the board, changes nothing.
class MatchFinder {
public:
    class Match {
    public:
        explicit Match(GenericList<TileInstance*> tiles, MatchGroup group, MatchType type = MatchType::None);

        const GenericList<TileInstance*>& Tiles() const { return m_tiles; }
        GenericList<int32_t> TileIds() const;
        // Where each tile stood when the match was found, in the order of the tiles.
        const GenericList<Cell*>& Cells() const { return m_cells; }
        GameShared::MatchGroup MatchGroup() const { return m_matchGroup; }
        MatchType Type() const { return m_type; }
        bool IsMultiColor() const { return m_matchGroup == GameShared::MatchGroup::MultiColor; }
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

    // Reads the board for any number of trial swaps. The copy serves until the next search.
    const MatchBoard& PrepareTrials();
    // The first match that holds the tile of place `from` once it has changed places with `to`; none when it has no
    // more than `moreThan` tiles.
    std::shared_ptr<const Match> TrySwap(int32_t from, int32_t to, int32_t moreThan);

private:
    // Columns and rows to search, both ends included.
    struct Area {
        int32_t xMin;
        int32_t xMax;
        int32_t yMin;
        int32_t yMax;
    };

    // Neighbouring tiles of one colour in a column or a row.
    struct Run {
        int32_t first;
        int32_t step; // negative when the places are listed backwards
        int32_t count;
        MatchBoard::Colours colours; // that all its tiles go with
        bool isUsed = false;

        int32_t Place(int32_t index) const { return first + index * step; }
        int32_t IndexOf(int32_t place) const; // -1: not in the run
    };

    struct Shape {
        GenericList<int32_t> places;
        MatchBoard::Colours colours; // of squares only
        MatchType type;
        bool isDropped;

        // Looks at the first so many of its own places only.
        bool SharesPlaceWith(const Shape& other, int32_t firstPlaces) const;
        void AddMissing(const Shape& other);
    };

    // Keeps its shapes, and the memory of their places, when it is emptied.
    class ShapeList {
    public:
        Shape& Add(MatchType type);
        void Clear() { m_count = 0; }
        int32_t Count() const { return m_count; }
        Shape& operator[](int32_t index) { return m_shapes[index]; }
        Shape* begin() { return m_shapes.data(); }
        Shape* end() { return m_shapes.data() + m_count; }

    private:
        std::vector<Shape> m_shapes;
        int32_t m_count = 0;
    };

    Area WholeArea() const;
    bool MayHaveMatches() const;
    Area AreaOf(int32_t from, int32_t to) const;
    void FindShapes(const Area& area);
    const Shape* FindShapeAt(int32_t place);

    int32_t FindRuns(const Area& area, int32_t shortest);
    int32_t FindRunsInLine(int32_t first, int32_t step, int32_t length, int32_t shortest);
    void CombineLinearMatches();
    void CombineRun(int32_t itemIndex);
    void TakeFromOtherRuns(const Shape& shape);
    bool RemoveLinearMatchTile(int32_t runIndex, int32_t index);
    const Shape& AddLine(const Run& run, const Run* crossing, MatchType type);

    void FindSquareMatches(const Area& area);
    void CombineSquaresWithLines();
    void CombineSquareMatches();

    GameShared::MatchGroup ColourOf(const Shape& shape) const;
    std::shared_ptr<const Match> MakeMatch(const Shape& shape);

    Grid* m_grid;
    int32_t m_yMin;
    int32_t m_yMax;

    MatchBoard m_board;
    bool m_boardMayHaveMatches = false;
    GenericList<Run> m_runs;
    GenericList<int32_t> m_candidates; // indexes of runs
    ShapeList m_lines;
    ShapeList m_squares;
};

} // namespace Core::GameShared
