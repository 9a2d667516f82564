/*
 * Searches a copied board in stages: FindRuns cuts columns and rows into runs of one colour,
 * CombineRuns turns these into lines and crossings from the longest down, and squares are then
 * found and weighed against those lines. Losing shapes stay in their lists, marked as dropped.
 * Runs, candidates and shapes live in members that each search refills, so a Shape pointer lasts
 * until the next search. FindMatches works alone; TrySwap needs PrepareTrials first, and again
 * whenever the grid has changed.
 */
#include "core/rules/match_finder.h"

#include "core/board/grid.h"
#include "core/board/tile_instance.h"

#include <algorithm>
#include <array>
#include <cstdlib>

namespace Core::GameShared {

namespace {

// Lengths count places. A stub includes the place that it shares with the run, so a run of five
// with one covers 5 + 2 - 1 = 6 places.
constexpr int32_t ShortestMatch = 3;
constexpr int32_t ShortestWithStub = 5;
constexpr int32_t StubLength = 2;

MatchType LineType(int32_t length) {
    switch (length) {
    case 3:
        return MatchType::MatchLinear3;
    case 4:
        return MatchType::MatchLinear4;
    case 5:
        return MatchType::MatchLinear5;
    case 6:
        return MatchType::MatchLinear6;
    // Seven and everything longer; the callers pass no length below three.
    default:
        return MatchType::MatchLinear7;
    }
}

MatchType CrossingType(int32_t longer, int32_t shorter) {
    if (longer == 3) return MatchType::MatchCross3;
    if (longer == 4) return MatchType::MatchCross4;
    return shorter == StubLength ? MatchType::MatchCross5Stub : MatchType::MatchCross5;
}

} // namespace

MatchFinder::Match::Match(const GenericList<TileInstance*>& tiles, GameShared::MatchGroup group, MatchType type)
    : m_tiles(tiles), m_cells(GenericList<Cell*>::WithCapacity(tiles.Count())), m_matchGroup(group), m_type(type) {
    // Asks each tile for its cell in the level. A trial swap moves no tiles there, so a match from
    // TrySwap lists a swapped tile under the cell it still stands on.
    for (const TileInstance* tile : tiles) m_cells.Add(tile->Cell());
}

GenericList<int32_t> MatchFinder::Match::TileIds() const {
    auto ids = GenericList<int32_t>::WithCapacity(m_tiles.Count());
    for (const TileInstance* tile : m_tiles) ids.Add(tile->Id());
    return ids;
}

MatchFinder::MatchFinder(Grid* grid) : m_grid(grid), m_yMin(0), m_yMax(grid->Height() - 1) {}

// The rows are taken as they are: both have to lie on the board, with yMin not above yMax.
void MatchFinder::SetVerticalRange(int32_t yMin, int32_t yMax) {
    m_yMin = yMin;
    m_yMax = yMax;
}

void MatchFinder::FindMatches(GenericList<std::shared_ptr<const Match>>& matches) {
    m_board.Read(*m_grid);
    FindShapes(WholeArea());
    for (ShapeList* shapes : {&m_squares, &m_lines})
        for (const Shape& shape : *shapes)
            if (!shape.isDropped) matches.Add(MakeMatch(shape));
}

const MatchBoard& MatchFinder::PrepareTrials() {
    m_board.Read(*m_grid);
    // Also true for runs or squares of multi-coloured tiles alone, which FindMatches does not
    // report. The trials then search the whole area.
    m_boardHadMatches = FindShapes(WholeArea());
    return m_board;
}

std::shared_ptr<const MatchFinder::Match> MatchFinder::TrySwap(int32_t from, int32_t to, int32_t moreThan) {
    m_board.ExchangeTiles(from, to);
    // On a board without matches, whatever a swap makes goes through one of its two places.
    FindShapes(m_boardHadMatches ? WholeArea() : AreaOf(from, to));
    // Looks at one place alone. A match that goes through from but not through to is ignored.
    const Shape* shape = FindShapeAt(to);
    std::shared_ptr<const Match> match;
    // Strictly more: with moreThan 3, a line of three gives null and a line of four a match. The
    // match has to be made before the swap is undone, since it takes its tiles from the swapped
    // copy.
    if (shape && shape->places.Count() > moreThan) match = MakeMatch(*shape);
    m_board.ExchangeTiles(from, to);
    return match;
}

const MatchFinder::Shape* MatchFinder::FindShapeAt(int32_t place) {
    for (ShapeList* shapes : {&m_squares, &m_lines})
        for (const Shape& shape : *shapes)
            if (!shape.isDropped && shape.places.Contains(place)) return &shape;
    return nullptr;
}

MatchFinder::Area MatchFinder::WholeArea() const { return {0, m_board.Width() - 1, m_yMin, m_yMax}; }

MatchFinder::Area MatchFinder::AreaOf(int32_t from, int32_t to) const {
    // Both places need a cell. A swap of (3,4) and (4,4) gives columns 3 and 4 and row 4: three
    // lines to search instead of the 18 of a 9 by 9 board. If both rows lie on the same side
    // outside the range, yMin ends above yMax and no row is searched.
    const Point a = m_board[from].cell->Position();
    const Point b = m_board[to].cell->Position();
    return {std::min(a.x, b.x), std::max(a.x, b.x), std::max(std::min(a.y, b.y), m_yMin),
            std::min(std::max(a.y, b.y), m_yMax)};
}

// Answers whether there was anything that could be a match.
bool MatchFinder::FindShapes(const Area& area) {
    m_lines.Clear();
    m_squares.Clear();
    // Two tiles beside a run of five can be its stub. Apart from that, runs of two change nothing.
    if (FindRuns(area, ShortestMatch) >= ShortestWithStub) FindRuns(WholeArea(), StubLength);
    CombineRuns();
    FindSquares(area);
    const bool foundAny = !m_runs.IsEmpty() || m_squares.Count() > 0;
    // Comes before CombineSquares, so that a square that loses to a bigger line is gone before
    // another square could take it in.
    CombineSquaresWithLines();
    CombineSquares();
    return foundAny;
}

// Columns first, then rows. Returns the length of the longest run.
int32_t MatchFinder::FindRuns(const Area& area, int32_t shortest) {
    // A second pass for stubs covers the whole area, because a stub can stand in a line that the
    // swap did not touch: if the swapped tile completes a row at x 0 to 4 by landing on x 4, the
    // stub is in column 2.
    m_runs.Clear();
    int32_t longest = 0;
    for (int32_t x = area.xMin; x <= area.xMax; ++x) {
        // Columns are read over the full range even when the area is small, so that a run keeps
        // its whole length.
        const int32_t bottom = m_board.IndexOf(x, m_yMin);
        longest = std::max(longest, CutIntoRuns(bottom, m_board.RowStep(), m_yMax - m_yMin + 1, shortest));
    }
    for (int32_t y = area.yMin; y <= area.yMax; ++y)
        longest = std::max(longest, CutIntoRuns(m_board.IndexOf(0, y), 1, m_board.Width(), shortest));
    return longest;
}

int32_t MatchFinder::CutIntoRuns(int32_t first, int32_t step, int32_t length, int32_t shortest) {
    const auto at = [&](int32_t index) -> const MatchBoard::Place& { return m_board[first + index * step]; };
    int32_t longest = 0;
    int32_t start = 0;
    // Gives the run its colour: the first tile that is not multi-coloured, until then the first tile.
    const MatchBoard::Place* reference = nullptr;

    // The extra step past the end, where next is null, closes a run that reaches the edge.
    for (int32_t i = 0; i <= length; ++i) {
        const MatchBoard::Place* next = i < length && at(i).takesPart ? &at(i) : nullptr;
        if (reference && next && reference->MatchesWith(*next)) {
            // Without this, a multi-coloured first tile would match whatever follows, and * R R B
            // would be one run of four.
            if (reference->isMultiColor && !next->isMultiColor) reference = next;
            continue;
        }

        if (reference && i - start >= shortest) {
            m_runs.Add({.first = first + start * step,
                        .step = step,
                        .count = i - start,
                        .group = reference->isMultiColor ? MatchGroup::MultiColor : reference->group});
            longest = std::max(longest, i - start);
        }
        if (!next) {
            start = i + 1;
            reference = nullptr;
            continue;
        }
        // The multi-coloured tiles at the end of a run begin the next one as well.
        int32_t tail = i;
        while (tail > start && at(tail - 1).isMultiColor) --tail;
        // In R R * B B the run of R covers 0 to 2. At the first B, tail goes back to 2, so the run
        // of B covers 2 to 4 and shares the multi-coloured tile.
        start = tail;
        reference = next->isMultiColor ? &at(start) : next;
    }
    return longest;
}

void MatchFinder::CombineRuns() {
    m_candidates.Clear();
    for (int32_t i = 0; i < m_runs.Count(); ++i)
        if (m_runs[i].count >= ShortestMatch) m_candidates.Add(i);
    // Longest first, so that a run of five picks its partner before a run of three can claim it.
    // Runs of two are not in this list and serve as partners only.
    m_candidates.Sort([&](int32_t a, int32_t b) { return m_runs[b].count - m_runs[a].count; });
    for (int32_t i = 0; i < m_candidates.Count(); ++i) // grows when a run is split
        if (!m_runs[m_candidates[i]].isUsed) CombineRun(m_candidates[i]);
}

// Makes a line of the run, or a crossing together with the longest run that meets it.
void MatchFinder::CombineRun(int32_t itemIndex) {
    // Marked first, so that the run cannot become its own partner. The copy below stays good when
    // a split adds to m_runs.
    m_runs[itemIndex].isUsed = true;
    const Run item = m_runs[itemIndex];

    Run* partner = nullptr;
    int32_t origin = 0;
    for (int32_t i = 0; i < item.count; ++i) {
        for (Run& run : m_runs) {
            // A later run has to be longer to win; among equals the first one met stays.
            if (run.isUsed || (partner && run.count <= partner->count)) continue;
            if (!MatchBoard::GroupsMatch(run.group, item.group) || run.IndexOf(item.Place(i)) < 0) continue;
            partner = &run;
            origin = item.Place(i);
        }
    }
    if (!partner) {
        AddLine(item, nullptr, LineType(item.count));
        return;
    }

    // The partner can be the longer one, because a run that lost places keeps its turn in
    // m_candidates.
    const Run& longer = item.count < partner->count ? *partner : item;
    const int32_t shorterCount = std::min(item.count, partner->count);
    if (shorterCount == StubLength) {
        const int32_t index = longer.IndexOf(origin);
        // Two places are needed on each side: of five, index 2 will do; of seven, 2 to 4.
        // Otherwise the run stays a plain line and the stub is left out.
        const bool isAtMiddle = index >= 2 && index <= longer.count - 3;
        if (longer.count < ShortestWithStub || !isAtMiddle) {
            AddLine(item, nullptr, LineType(item.count));
            return;
        }
    }

    partner->isUsed = true;
    TakeFromOtherRuns(AddLine(item, partner, CrossingType(longer.count, shorterCount)));
}

void MatchFinder::TakeFromOtherRuns(const Shape& shape) {
    // Colour plays no part here: a multi-coloured tile that the crossing uses is also taken from a
    // run of another colour.
    for (int32_t i = 0; i < m_runs.Count(); ++i) { // grows when a run is split
        for (const int32_t place : shape.places) {
            if (m_runs[i].isUsed) break;
            const int32_t index = m_runs[i].IndexOf(place);
            if (index >= 0 && !TakeFromRun(i, index)) m_runs[i].isUsed = true;
        }
    }
}

// Answers whether enough of the run is left. A long run taken in its middle falls into two.
bool MatchFinder::TakeFromRun(int32_t runIndex, int32_t index) {
    Run& run = m_runs[runIndex];
    if (run.count <= ShortestMatch) return false;
    // Keeps what lies behind the place: of six, index 2 leaves three; of five, index 2 leaves two,
    // and the run is spent.
    if (index < ShortestMatch) {
        run.first = run.Place(index + 1);
        run.count -= index + 1;
        return run.count >= ShortestMatch;
    }
    const int32_t behind = run.count - index - 1;
    // Seven with index 3 give a front of three and a back of three. The back starts at the far end
    // and runs towards the taken place. Its start is worked out before run.count shrinks.
    const Run back = {.first = run.Place(run.count - 1), .step = -run.step, .count = behind, .group = run.group};
    run.count = index;
    if (behind >= ShortestMatch) {
        // Without an entry of its own, the back would not get a turn in CombineRuns.
        m_candidates.Add(m_runs.Count());
        m_runs.Add(back);
    }
    return true;
}

const MatchFinder::Shape& MatchFinder::AddLine(const Run& run, const Run* crossing, MatchType type) {
    Shape& line = m_lines.Add(type);
    for (int32_t i = 0; i < run.count; ++i) line.places.Add(run.Place(i));
    for (int32_t i = 0; crossing && i < crossing->count; ++i)
        if (run.IndexOf(crossing->Place(i)) < 0) line.places.Add(crossing->Place(i));
    line.isDropped = ColourOf(line) == MatchGroup::None;
    return line;
}

void MatchFinder::FindSquares(const Area& area) {
    // The corner is the lower left place, so it stays one column short of the edge and one row
    // short of the range. It starts one place left of the area and one below, to catch squares
    // that only reach into it.
    const int32_t right = std::min(area.xMax, m_board.Width() - 2);
    const int32_t top = std::min(area.yMax, m_yMax - 1);
    for (int32_t y = std::max(area.yMin - 1, m_yMin); y <= top; ++y) {
        for (int32_t x = std::max(area.xMin - 1, 0); x <= right; ++x) {
            const int32_t corner = m_board.IndexOf(x, y);
            const int32_t above = corner + m_board.RowStep();
            const std::array places = {corner, corner + 1, above, above + 1};
            if (!IsSquare(places)) continue;
            Shape& square = m_squares.Add(MatchType::MatchSquare4);
            for (const int32_t place : places) square.places.Add(place);
            const MatchGroup colour = ColourOf(square);
            // Four multi-coloured tiles can join a neighbour of any colour. If the square has
            // still found no colour by then, CombineSquares drops it.
            square.group = colour == MatchGroup::None ? MatchGroup::MultiColor : colour;
        }
    }
}

bool MatchFinder::IsSquare(const std::array<int32_t, 4>& places) const {
    const MatchBoard::Place* reference = nullptr;
    for (const int32_t index : places) {
        const MatchBoard::Place& place = m_board[index];
        if (!place.takesPart || (reference && !reference->MatchesWith(place))) return false;
        // Until a coloured tile comes up, multi-coloured ones pass without a comparison; from then
        // on the rest is compared with that tile.
        if (!reference && !place.isMultiColor) reference = &place;
    }
    return true;
}

// Bigger lines win over the squares that they touch; lines of three go into the first square that touches them.
void MatchFinder::CombineSquaresWithLines() {
    for (const Shape& line : m_lines) {
        // A crossing of two threes counts as bigger too. One shared place is enough, whatever the
        // colours.
        if (line.isDropped || line.type == MatchType::MatchLinear3) continue;
        for (Shape& square : m_squares)
            square.isDropped = square.isDropped || square.SharesPlaceWith(line, square.places.Count());
    }
    for (Shape& square : m_squares) {
        if (square.isDropped) continue;
        for (int32_t i = m_lines.Count() - 1; i >= 0; --i) {
            Shape& line = m_lines[i];
            if (line.isDropped || line.type != MatchType::MatchLinear3 ||
                !square.SharesPlaceWith(line, square.places.Count()))
                continue;
            square.AddMissing(line);
            line.isDropped = true;
        }
    }
}

// Each square takes in the later ones of its colour that touch it, but none that only touch what it took in.
void MatchFinder::CombineSquares() {
    for (int32_t i = 0; i < m_squares.Count(); ++i) {
        Shape& square = m_squares[i];
        if (square.isDropped) continue;
        // Fixed before the loop, with lines of three already included. In a block two high and
        // three wide, the first square has taken both rows, six places; the second square adds
        // none and is dropped, so one match is left.
        const int32_t ownPlaces = square.places.Count();
        for (int32_t j = i + 1; j < m_squares.Count(); ++j) {
            Shape& other = m_squares[j];
            if (other.isDropped || !MatchBoard::GroupsMatch(square.group, other.group)) continue;
            if (!square.SharesPlaceWith(other, ownPlaces)) continue;
            square.AddMissing(other);
            other.isDropped = true;
        }
        square.isDropped = ColourOf(square) == MatchGroup::None;
    }
}

// None when all its tiles are multi-coloured: such a shape is no match.
MatchGroup MatchFinder::ColourOf(const Shape& shape) const {
    for (const int32_t place : shape.places)
        if (!m_board[place].isMultiColor) return m_board[place].group;
    return MatchGroup::None;
}

std::shared_ptr<const MatchFinder::Match> MatchFinder::MakeMatch(const Shape& shape) {
    m_matchTiles.Clear();
    // The list is scratch space, filled anew for each match, while the Match holds a list of its
    // own.
    for (const int32_t place : shape.places) m_matchTiles.Add(m_board[place].tile);
    return std::make_shared<const Match>(m_matchTiles, ColourOf(shape), shape.type);
}

int32_t MatchFinder::Run::IndexOf(int32_t place) const {
    // Works in both directions. With first 41, step 13 and count 3 the places are 41, 54 and 67:
    // 54 gives 1, while 55 leaves a remainder and 80 lies too far, so both give -1.
    const int32_t distance = step > 0 ? place - first : first - place;
    const int32_t length = std::abs(step);
    if (distance < 0 || distance > length * (count - 1) || distance % length != 0) return -1;
    return distance / length;
}

bool MatchFinder::Shape::SharesPlaceWith(const Shape& other, int32_t firstPlaces) const {
    for (int32_t i = 0; i < firstPlaces; ++i)
        if (other.places.Contains(places[i])) return true;
    return false;
}

void MatchFinder::Shape::AddMissing(const Shape& other) {
    for (const int32_t place : other.places)
        if (!places.Contains(place)) places.Add(place);
}

MatchFinder::Shape& MatchFinder::ShapeList::Add(MatchType type) {
    // Shapes from earlier searches are used again. Their group is not reset here, so FindSquares
    // sets it for each square.
    if (m_count == static_cast<int32_t>(m_shapes.size())) m_shapes.emplace_back();
    Shape& shape = m_shapes[m_count++];
    shape.places.Clear();
    shape.type = type;
    shape.isDropped = false;
    return shape;
}

} // namespace Core::GameShared
