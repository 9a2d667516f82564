/*
 * Finds matches with bit masks: places match when the AND of their colours is not zero, and a
 * run's mask narrows as it grows. MayHaveMatches turns away a board at rest with a few ANDs for
 * each place. Otherwise FindShapes finds runs, joins them into lines and crossings, then finds
 * squares and merges or drops shapes that share places. Those lists are members that each search
 * refills, so a Shape pointer is good until the next search. For trials, call PrepareTrials once
 * for each state of the grid, then TrySwap as often as needed.
 */
#include "core/rules/matching/match_finder.h"

#include "core/board/model/grid.h"
#include "core/board/model/tile_instance.h"

#include <algorithm>
#include <bit>
#include <cstdlib>
#include <utility>

namespace Core::GameShared {

namespace {

constexpr int32_t ShortestMatch = 3;
constexpr int32_t ShortestWithStub = 5;
// Counts the place shared with the longer run, so a stub adds one place to a match.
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
    default:
        return MatchType::MatchLinear7;
    }
}

// A stub gets here only with a run of five or more, so three and four need no look at the shorter
// run.
MatchType CrossingType(int32_t longer, int32_t shorter) {
    if (longer == 3) return MatchType::MatchCross3;
    if (longer == 4) return MatchType::MatchCross4;
    return shorter == StubLength ? MatchType::MatchCross5Stub : MatchType::MatchCross5;
}

} // namespace

// The size for m_cells comes from m_tiles, because the parameter has been moved from by then. For
// this m_tiles has to be declared before m_cells.
MatchFinder::Match::Match(GenericList<TileInstance*> tiles, GameShared::MatchGroup group, MatchType type)
    : m_tiles(std::move(tiles)), m_cells(GenericList<Cell*>::WithCapacity(m_tiles.Count())), m_matchGroup(group),
      m_type(type) {
    for (const TileInstance* tile : m_tiles) m_cells.Add(tile->Cell());
}

GenericList<int32_t> MatchFinder::Match::TileIds() const {
    auto ids = GenericList<int32_t>::WithCapacity(m_tiles.Count());
    for (const TileInstance* tile : m_tiles) ids.Add(tile->Id());
    return ids;
}

bool MatchFinder::Match::MatchesWith(const Match& other) const {
    return TileInstance::MatchGroupsMatch(m_matchGroup, other.m_matchGroup);
}

// The whole height is in range until SetVerticalRange narrows it. The grid is asked at once, so it
// cannot be null.
MatchFinder::MatchFinder(Grid* grid) : m_grid(grid), m_yMin(0), m_yMax(grid->Height() - 1) {}

void MatchFinder::SetVerticalRange(int32_t yMin, int32_t yMax) {
    m_yMin = yMin;
    m_yMax = yMax;
}

void MatchFinder::FindMatches(GenericList<std::shared_ptr<const Match>>& matches) {
    m_board.Read(*m_grid);
    if (!MayHaveMatches()) return;
    FindShapes(WholeArea());
    for (ShapeList* shapes : {&m_squares, &m_lines})
        for (const Shape& shape : *shapes)
            if (!shape.isDropped) matches.Add(MakeMatch(shape));
}

const MatchBoard& MatchFinder::PrepareTrials() {
    m_board.Read(*m_grid);
    // Can be true without a match to report, through multi-coloured tiles alone or tiles above the
    // range. The trials then search the whole area instead of the lines around the swap.
    m_boardMayHaveMatches = MayHaveMatches();
    return m_board;
}

std::shared_ptr<const MatchFinder::Match> MatchFinder::TrySwap(int32_t from, int32_t to, int32_t moreThan) {
    // The swap lives in the copy alone and is undone before the return, so that the next trial
    // starts from the same board.
    m_board.ExchangeTiles(from, to);
    // On a board without matches, whatever a swap makes goes through one of its two places.
    FindShapes(m_boardMayHaveMatches ? WholeArea() : AreaOf(from, to));
    const Shape* shape = FindShapeAt(to);
    std::shared_ptr<const Match> match;
    // A match of exactly moreThan places gives null, so a caller can pass the size of its best
    // match so far and get bigger ones only.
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
    // Both places need a cell. For a swap of (2,5) and (2,6) the result is column 2 with rows 5
    // and 6. Rows outside the range are cut off, but the column is still searched within it.
    const Point a = m_board[from].cell->Position();
    const Point b = m_board[to].cell->Position();
    return {std::min(a.x, b.x), std::max(a.x, b.x), std::max(std::min(a.y, b.y), m_yMin),
            std::min(std::max(a.y, b.y), m_yMax)};
}

// A quick look for three tiles in a line or four in a square, because most boards that are searched are at rest. It
// also sees those that reach out of the rows in range.
bool MatchFinder::MayHaveMatches() const {
    const MatchBoard::Colours* board = m_board.MatchingColours();
    const int32_t up = m_board.RowStep();
    const int32_t last = m_board.IndexOf(m_board.Width() - 1, m_yMax);
    MatchBoard::Colours found = 0;
    // Runs straight on from row to row. On a board nine wide the bottom row is 28 to 36 and the
    // next starts at 41; the border places between them are zero and add nothing. The border also
    // takes the reads up to two places to the right or above.
    for (int32_t place = m_board.IndexOf(0, m_yMin); place <= last; ++place) {
        const MatchBoard::Colours row = board[place] & board[place + 1];
        const MatchBoard::Colours column = board[place] & board[place + up];
        // With R as 0x002, B as 0x004 and a multi-coloured tile as 0x1FE, the row R * R leaves
        // 0x002, while R * B leaves 0: each neighbouring pair matches, but the three do not.
        found |= (row & board[place + 2]) | (column & board[place + 2 * up]) | (row & column & board[place + up + 1]);
    }
    return found != 0;
}

void MatchFinder::FindShapes(const Area& area) {
    m_lines.Clear();
    m_squares.Clear();
    // Two tiles beside a run of five can be its stub. Apart from that, runs of two change nothing.
    if (FindRuns(area, ShortestMatch) >= ShortestWithStub) FindRuns(WholeArea(), StubLength);
    // Lines come before squares, since the steps below decide by the finished lines which squares
    // stay.
    CombineLinearMatches();
    FindSquareMatches(area);
    CombineSquaresWithLines();
    CombineSquareMatches();
}

// Columns first, then rows. Returns the length of the longest run.
int32_t MatchFinder::FindRuns(const Area& area, int32_t shortest) {
    // Throws away the first pass when FindShapes asks again for runs of two. That pass covers the
    // whole area, because the stub of a new run of five can lie in a column or row away from the
    // swap.
    m_runs.Clear();
    int32_t longest = 0;
    for (int32_t x = area.xMin; x <= area.xMax; ++x) {
        const int32_t bottom = m_board.IndexOf(x, m_yMin);
        longest = std::max(longest, FindRunsInLine(bottom, m_board.RowStep(), m_yMax - m_yMin + 1, shortest));
    }
    for (int32_t y = area.yMin; y <= area.yMax; ++y)
        longest = std::max(longest, FindRunsInLine(m_board.IndexOf(0, y), 1, m_board.Width(), shortest));
    return longest;
}

int32_t MatchFinder::FindRunsInLine(int32_t first, int32_t step, int32_t length, int32_t shortest) {
    const MatchBoard::Colours* board = m_board.MatchingColours();
    int32_t longest = 0;
    // The shortest run has to fit between the start and the end of the line, so no run reaches
    // into rows beyond the range.
    for (int32_t i = 0, place = first; i + shortest <= length; ++i, place += step) {
        MatchBoard::Colours colours = board[place] & board[place + step];
        if (shortest == ShortestMatch) colours &= board[place + 2 * step];
        if (!colours) continue;

        Run run{.first = place, .step = step, .count = shortest, .colours = colours};
        const int32_t rest = length - i;
        // Each place narrows the colours: * * R starts as 0x1FE and ends as the bit of R alone, so
        // a B behind it ends the run.
        while (run.count < rest && (run.colours & board[run.Place(run.count)]))
            run.colours &= board[run.Place(run.count++)];
        m_runs.Add(run);
        longest = std::max(longest, run.count);

        // Go on behind the run. Multi-coloured tiles at its end begin the next one as well.
        int32_t last = run.count - 1;
        // In R R * B B the first run covers 0 to 2 and last goes back to 1, so the search resumes
        // at 2 and finds * B B. It stops inside the run: had all its tiles been multi-coloured,
        // the next tile would have joined it.
        while (run.count < rest && board[run.Place(run.count)] && board[run.Place(last)] == MatchBoard::EveryColour)
            --last;
        // The loop's own step then leads to the place behind last.
        i += last;
        place = run.Place(last);
    }
    return longest;
}

void MatchFinder::CombineLinearMatches() {
    m_candidates.Clear();
    for (int32_t i = 0; i < m_runs.Count(); ++i)
        if (m_runs[i].count >= ShortestMatch) m_candidates.Add(i);
    // The longest runs choose first. The list holds indices, which stay right while m_runs grows.
    m_candidates.Sort([&](int32_t a, int32_t b) { return m_runs[b].count - m_runs[a].count; });
    for (int32_t i = 0; i < m_candidates.Count(); ++i) // grows when a run is split
        if (!m_runs[m_candidates[i]].isUsed) CombineRun(m_candidates[i]);
}

// Makes a line of the run, or a crossing together with the longest run that meets it.
void MatchFinder::CombineRun(int32_t itemIndex) {
    m_runs[itemIndex].isUsed = true;
    // A copy, because the splits further down can add to m_runs while the run is still needed.
    const Run item = m_runs[itemIndex];

    Run* partner = nullptr;
    int32_t origin = 0;
    for (int32_t i = 0; i < item.count; ++i) {
        for (Run& run : m_runs) {
            // Equal length does not replace a partner, so the first of the longest runs wins.
            if (run.isUsed || (partner && run.count <= partner->count)) continue;
            if (!(run.colours & item.colours) || run.IndexOf(item.Place(i)) < 0) continue;
            partner = &run;
            origin = item.Place(i);
        }
    }
    if (!partner) {
        AddLine(item, nullptr, LineType(item.count));
        return;
    }

    // The run in hand can be the shorter one: places taken by an earlier crossing shorten it, but
    // it keeps its turn.
    const Run& longer = item.count < partner->count ? *partner : item;
    const int32_t shorterCount = std::min(item.count, partner->count);
    if (shorterCount == StubLength) {
        const int32_t index = longer.IndexOf(origin);
        // Of five places only index 2 qualifies, of six 2 and 3. A stub nearer to an end does not
        // count, and the run becomes a plain line.
        const bool isAtMiddle = index >= 2 && index <= longer.count - 3;
        if (longer.count < ShortestWithStub || !isAtMiddle) {
            AddLine(item, nullptr, LineType(item.count));
            return;
        }
    }

    partner->isUsed = true;
    // After this call partner may no longer point to its run, since a split adds to m_runs.
    TakeFromOtherRuns(AddLine(item, partner, CrossingType(longer.count, shorterCount)));
}

void MatchFinder::TakeFromOtherRuns(const Shape& shape) {
    for (int32_t i = 0; i < m_runs.Count(); ++i) { // grows when a run is split
        // Places are taken whatever the run's colour, so a multi-coloured tile in a crossing is
        // also lost to a run of another colour.
        for (const int32_t place : shape.places) {
            if (m_runs[i].isUsed) break;
            const int32_t index = m_runs[i].IndexOf(place);
            if (index >= 0 && !RemoveLinearMatchTile(i, index)) m_runs[i].isUsed = true;
        }
    }
}

// Answers whether enough of the run is left. A long run taken in its middle falls into two.
bool MatchFinder::RemoveLinearMatchTile(int32_t runIndex, int32_t index) {
    Run& run = m_runs[runIndex];
    // A run of three cannot spare a place, so the caller marks it as used.
    if (run.count <= ShortestMatch) return false;
    // The front would be too short, so it is given up: of seven, index 2 leaves the four behind
    // it; of five, index 2 leaves two, which is too few.
    if (index < ShortestMatch) {
        run.first = run.Place(index + 1);
        run.count -= index + 1;
        return run.count >= ShortestMatch;
    }
    const int32_t behind = run.count - index - 1;
    // Built before run.count is cut, because it starts at the old last place. With eight places
    // and index 4, the front keeps four and the back has three, read from the far end.
    const Run back = {.first = run.Place(run.count - 1), .step = -run.step, .count = behind, .colours = run.colours};
    run.count = index;
    if (behind >= ShortestMatch) {
        m_candidates.Add(m_runs.Count());
        m_runs.Add(back);
    }
    return true;
}

const MatchFinder::Shape& MatchFinder::AddLine(const Run& run, const Run* crossing, MatchType type) {
    Shape& line = m_lines.Add(type);
    for (int32_t i = 0; i < run.count; ++i) line.places.Add(run.Place(i));
    // The place where the runs cross is in the list already, so a five and a three make seven
    // places.
    for (int32_t i = 0; crossing && i < crossing->count; ++i)
        if (run.IndexOf(crossing->Place(i)) < 0) line.places.Add(crossing->Place(i));
    line.isDropped = ColourOf(line) == MatchGroup::None;
    return line;
}

void MatchFinder::FindSquareMatches(const Area& area) {
    // A corner is the lower left place of its square, so corners one to the left of the area and
    // one below still reach into it.
    const int32_t left = std::max(area.xMin - 1, 0);
    const int32_t right = std::min(area.xMax, m_board.Width() - 2);
    const int32_t top = std::min(area.yMax, m_yMax - 1);
    const int32_t up = m_board.RowStep();
    const MatchBoard::Colours* board = m_board.MatchingColours();
    for (int32_t y = std::max(area.yMin - 1, m_yMin); y <= top; ++y) {
        const int32_t last = m_board.IndexOf(right, y);
        for (int32_t corner = m_board.IndexOf(left, y); corner <= last; ++corner) {
            const MatchBoard::Colours colours =
                board[corner] & board[corner + 1] & board[corner + up] & board[corner + up + 1];
            if (!colours) continue;
            Shape& square = m_squares.Add(MatchType::MatchSquare4);
            // Four multi-coloured tiles keep all colours here, so such a square can join a
            // neighbour of any colour.
            square.colours = colours;
            for (const int32_t place : {corner, corner + 1, corner + up, corner + up + 1}) square.places.Add(place);
        }
    }
}

// Bigger lines win over the squares that they touch; lines of three go into the first square that touches them.
void MatchFinder::CombineSquaresWithLines() {
    for (const Shape& line : m_lines) {
        // Crossings count as bigger lines, even those of two threes. One shared place drops the
        // square, whatever its colour.
        if (line.isDropped || line.type == MatchType::MatchLinear3) continue;
        for (Shape& square : m_squares)
            square.isDropped = square.isDropped || square.SharesPlaceWith(line, square.places.Count());
    }
    for (Shape& square : m_squares) {
        if (square.isDropped) continue;
        // The square grows as it takes lines in, so a line that touches only an earlier one still
        // joins if its turn comes later.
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
void MatchFinder::CombineSquareMatches() {
    for (int32_t i = 0; i < m_squares.Count(); ++i) {
        Shape& square = m_squares[i];
        if (square.isDropped) continue;
        // Counts the lines of three taken in before, but not the squares that follow. In a block
        // three wide and two high, the first square already has six places, and the second one is
        // dropped into it without adding any.
        const int32_t ownPlaces = square.places.Count();
        for (int32_t j = i + 1; j < m_squares.Count(); ++j) {
            Shape& other = m_squares[j];
            if (other.isDropped || !(square.colours & other.colours)) continue;
            if (!square.SharesPlaceWith(other, ownPlaces)) continue;
            square.AddMissing(other);
            other.isDropped = true;
        }
        square.isDropped = ColourOf(square) == MatchGroup::None;
    }
}

// None when all its tiles are multi-coloured: such a shape is no match.
MatchGroup MatchFinder::ColourOf(const Shape& shape) const {
    for (const int32_t place : shape.places) {
        const MatchBoard::Colours colours = m_board.MatchingColours()[place];
        // The number of the lowest set bit is the group, the reverse of how the board made the
        // mask: 0x008 gives group 3.
        if (colours != MatchBoard::EveryColour) return static_cast<MatchGroup>(std::countr_zero(colours));
    }
    return MatchGroup::None;
}

std::shared_ptr<const MatchFinder::Match> MatchFinder::MakeMatch(const Shape& shape) {
    auto tiles = GenericList<TileInstance*>::WithCapacity(shape.places.Count());
    // Takes the tiles from the copy as it stands, so during a trial these are the swapped ones.
    for (const int32_t place : shape.places) tiles.Add(m_board[place].tile);
    return std::make_shared<const Match>(std::move(tiles), ColourOf(shape), shape.type);
}

int32_t MatchFinder::Run::IndexOf(int32_t place) const {
    const int32_t distance = step > 0 ? place - first : first - place;
    const int32_t length = std::abs(step);
    // With first 67, step -13 and count 3 the places are 67, 54 and 41. Place 41 lies 26 away and
    // gives 2; 53 lies 14 away, which is no multiple of 13, and gives -1.
    if (distance < 0 || distance > length * (count - 1) || distance % length != 0) return -1;
    return distance / length;
}

bool MatchFinder::Shape::SharesPlaceWith(const Shape& other, int32_t firstPlaces) const {
    // Compares only the first places of this shape, so that a caller can leave out those added
    // later.
    for (int32_t i = 0; i < firstPlaces; ++i)
        if (other.places.Contains(places[i])) return true;
    return false;
}

void MatchFinder::Shape::AddMissing(const Shape& other) {
    for (const int32_t place : other.places)
        if (!places.Contains(place)) places.Add(place);
}

MatchFinder::Shape& MatchFinder::ShapeList::Add(MatchType type) {
    // Adds a slot only when all are taken. A used slot keeps its old colours, so FindSquareMatches
    // sets them for each square.
    if (m_count == static_cast<int32_t>(m_shapes.size())) m_shapes.emplace_back();
    Shape& shape = m_shapes[m_count++];
    shape.places.Clear();
    shape.type = type;
    shape.isDropped = false;
    return shape;
}

} // namespace Core::GameShared
