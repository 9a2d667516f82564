/*
 * Finds room for tiles of one type that a single swap turns into a match, and lays them there.
 * Each attempt goes through FillSingleMatchOpportunity: the listed cells are read into
 * m_cellOptions, the room around each possible gap is measured both ways, one place is chosen, and
 * tiles are laid along a main and a crossing axis. A fill creates its tiles through the luck
 * control, while a shuffle lays those its helper has lifted and books them with Consume.
 * m_cellOptions is rebuilt for each attempt and has to be read before anything is measured.
 */
#include "core/rules/luck/match_opportunity_generator.h"

#include "core/board/control/grid_object_factory.h"
#include "core/board/model/cell.h"
#include "core/board/model/grid.h"
#include "core/board/model/tile_instance.h"
#include "core/rules/luck/luck_control.h"
#include "core/rules/luck/shuffle_helper.h"

#include <algorithm>

namespace Core::GameShared {

namespace {

using LuckBehaviour = LuckControl::LuckBehaviour;

constexpr int32_t MinMatchSize = 3;
constexpr int32_t MaxMatchSize = 7;
constexpr int32_t LongestLine = 5;
constexpr int32_t MaxExtent = 2; // tiles on one side of the gap

// How far the tiles of a match can reach from the gap to both sides.
struct Extents {
    int32_t ahead = 0;
    int32_t behind = 0;

    int32_t Length() const { return ahead + behind; }
    bool IsOneSided() const { return ahead == 0 || behind == 0; }
    bool IsFull() const { return ahead == MaxExtent && behind == MaxExtent; }
    // Such an arm of a crossing gives up one tile.
    bool IsShortened() const { return ahead == behind || std::abs(ahead - behind) == MaxExtent; }
};

Point operator*(const Point& step, int32_t count) { return {step.x * count, step.y * count}; }

} // namespace

// Belongs to a single attempt. FillMatchTiles takes laid tiles off the list, so the next attempt
// needs a new request with what the helper still has.
struct MatchOpportunityGenerator::Request {
    // Chooses both the cells and the tile types.
    LuckBehaviour behaviour = LuckBehaviour::None;
    int32_t size = MinMatchSize;
    bool fillOrigin = true;
    ShuffleHelper* helper = nullptr;
    GenericList<TileInstance*> tiles; // of a shuffle; the last one is laid first
};

bool MatchOpportunityGenerator::FillMatchOpportunityTiles(GenericList<Cell*>& cells, int32_t progress,
                                                          ShuffleHelper* helper) {
    const int32_t count = m_luckControl.GetMatchCount();
    int32_t goalCount = 0;
    bool hasFilled = false;
    for (int32_t i = 0; i < count; ++i) {
        Request request{.helper = helper};
        if (helper) request.tiles = helper->GetMatchOpportunityTiles();
        // No group has three tiles left, and no later round could change that.
        if (helper && request.tiles.IsEmpty()) break;

        // A shuffle begins with a small match of its most frequent colour, which is the easiest to place.
        const bool isFirstOfShuffle = helper && !hasFilled;
        LuckBehaviour behaviour = m_luckControl.GetBehaviour(progress);
        if (behaviour != LuckBehaviour::GoalMatches && behaviour != LuckBehaviour::NonGoalMatches && !helper) continue;
        if (isFirstOfShuffle || behaviour != LuckBehaviour::NonGoalMatches) behaviour = LuckBehaviour::GoalMatches;
        if (behaviour == LuckBehaviour::GoalMatches && goalCount >= m_luckControl.MaxGoalMatchOpportunities())
            behaviour = LuckBehaviour::NonGoalMatches;

        request.size = m_luckControl.GetMatchSize();
        if (request.size < MinMatchSize || request.size > MaxMatchSize)
            throw Exception("Invalid match opportunity size in probability configuration: " +
                            std::to_string(request.size));
        request.behaviour = m_luckControl.GetBehaviour(progress);
        // Keeps to the tiles at hand, which are at least three here: a drawn 5 with four tiles
        // becomes 4.
        if (helper) request.size = std::min(request.size, request.tiles.Count());
        if (isFirstOfShuffle) {
            request.size = MinMatchSize;
            request.behaviour = LuckBehaviour::GoalMatches;
        }
        if (behaviour == LuckBehaviour::GoalMatches && request.behaviour == LuckBehaviour::GoalMatches)
            request.behaviour = LuckBehaviour::None;

        if (FillSingleMatchOpportunity(cells, std::move(request)).IsEmpty()) continue;
        hasFilled = true;
        if (behaviour == LuckBehaviour::GoalMatches) ++goalCount;
    }
    return hasFilled;
}

// The size stays at MinMatchSize. The gap is not filled, so its cell remains in the list for the
// caller.
GenericList<Cell*> MatchOpportunityGenerator::FillForcedMatchOpportunity(GenericList<Cell*>& cells) {
    return FillSingleMatchOpportunity(cells, {.behaviour = LuckBehaviour::GoalMatches, .fillOrigin = false});
}

GenericList<Cell*> MatchOpportunityGenerator::FillSingleMatchOpportunity(GenericList<Cell*>& cells, Request request) {
    const PotentialMatch match = FindBestPotentialMatch(cells, request);
    if (!match.origin) return {};
    TileType type = m_luckControl.GetRandomMatchableType(match.validTileTypes, request.size);
    // In a shuffle the list holds just the type of the lifted tiles, and they must be laid even if
    // the luck control picks none. A fill gives up instead.
    if (type == TileType::None && request.helper)
        type = match.validTileTypes[m_random.Range(0, match.validTileTypes.Count())];
    if (type == TileType::None) return {};

    const GenericList<Cell*> filledCells = CreateMatchOpportunity(match, type, request);
    for (Cell* cell : filledCells) {
        cells.Remove(cell);
        // Consume reads the cell of the tile, so the two must be joined before. Booked as part of
        // a match, the tile is not exchanged in FinalizeTiles.
        if (request.helper) request.helper->Consume(cell->Tile(), true);
    }
    return filledCells;
}

// Finding room

// One of the smallest places that are large enough, so that the larger ones are left for larger matches.
MatchOpportunityGenerator::PotentialMatch
MatchOpportunityGenerator::FindBestPotentialMatch(const GenericList<Cell*>& cells, const Request& request) {
    ReadCellOptions(cells, request);
    GenericList<PotentialMatch> smallest;
    for (int32_t i = cells.Count() - 1; i >= 0; --i) {
        PotentialMatch match = GetPotentialMatch(cells[i]);
        if (!match.IsPotentialMatchOpportunity()) continue;
        if (request.helper)
            match.validTileTypes.Add(request.tiles[0]->Type());
        else
            match.validTileTypes =
                m_luckControl.GetValidMatchTileTypes(request.behaviour, cells[i]->InitTileGroup(), request.size);
        // Also removes types, so the test for an empty list has to follow it.
        RecalculateOpportunitySize(match);
        if (match.validTileTypes.IsEmpty() || match.maxSize < request.size) continue;

        // With a request for 4 and places of 6, 4, 3 and 4, the first 4 drives out the 6, the 3
        // has been passed over as too small, and chance decides between the two 4s.
        if (!smallest.IsEmpty() && match.maxSize > smallest[0].maxSize) continue;
        if (!smallest.IsEmpty() && match.maxSize < smallest[0].maxSize) smallest.Clear();
        smallest.Add(std::move(match));
    }
    return smallest.IsEmpty() ? PotentialMatch{} : smallest[m_random.Range(0, smallest.Count())];
}

void MatchOpportunityGenerator::ReadCellOptions(const GenericList<Cell*>& cells, const Request& request) {
    // Cells outside the list keep the default, which is not fillable, and so GetAxis stops at
    // them.
    m_cellOptions = GenericList<CellOptions>::Filled(m_grid.Width() * m_grid.Height(), {});
    for (const Cell* cell : cells) {
        CellOptions& options = m_cellOptions[m_grid.ToIndex(cell->X(), cell->Y())];
        options.isFillable = m_luckControl.CanFillTile(*cell, request.behaviour);
        for (const AllowedNewTile* tile : m_tileFactory.GetNonMatchingInitialTileTypes(*cell, false, false))
            options.tileTypes.Add(tile->runtimeGroupedTile->type);
        if (request.helper)
            options.shuffledGroups =
                m_tileFactory.GetNonMatchingGroups(*cell, false, request.helper->GetAvailableGroups());
    }
}

MatchOpportunityGenerator::PotentialMatch MatchOpportunityGenerator::GetPotentialMatch(Cell* origin) const {
    return {.origin = origin, .horizontal = GetAxis(*origin, {1, 0}), .vertical = GetAxis(*origin, {0, 1})};
}

// Counts the unbroken run of fillable cells on each side. If 0 to 4 of a row can be filled, an
// origin at x = 2 gets 2 ahead and 2 behind.
MatchOpportunityGenerator::Axis MatchOpportunityGenerator::GetAxis(const Cell& origin, const Point& step) const {
    const auto countFillable = [&](int32_t direction) {
        int32_t count = 0;
        while (true) {
            const Point next = origin.Position() + step * (direction * (count + 1));
            if (!m_grid.Get(next) || !m_cellOptions[m_grid.ToIndex(next.x, next.y)].isFillable) return count;
            ++count;
        }
    };
    return {.step = step, .cellsAhead = countFillable(1), .cellsBehind = countFillable(-1)};
}

// Asks for the gap and three more cells: four in one line, or three in one and two in the other,
// which share the gap.
bool MatchOpportunityGenerator::PotentialMatch::IsPotentialMatchOpportunity() const {
    const int32_t across = horizontal.CellCount();
    const int32_t upright = vertical.CellCount();
    return across > 3 || upright > 3 || (across > 2 && upright > 1) || (upright > 2 && across > 1);
}

// Measures the match that fits, and drops the types that would complete one at once.
void MatchOpportunityGenerator::RecalculateOpportunitySize(PotentialMatch& match) const {
    const Point origin = match.origin->Position();
    GenericList<TileType> invalidTiles;
    // Checks the gap and up to two cells on one side, all of them counted by GetAxis and thus on
    // the grid. A type that fails in one of them is filtered out below, so those that remain suit
    // each cell checked. Where none fits, the place loses all its types and is passed over.
    const auto getExtent = [&](const Point& step, int32_t cellCount) {
        const int32_t extent = std::min(cellCount, MaxExtent);
        for (int32_t i = 0; i <= extent; ++i)
            if (!CheckValidInitialMatchCell(*m_grid.Get(origin + step * i), match.validTileTypes, invalidTiles))
                return i;
        return extent;
    };
    const auto invalidateTile = [&](const Point& position) {
        const Cell* cell = m_grid.Get(position);
        if (cell && cell->Tile()) invalidTiles.Add(cell->Tile()->Type());
    };
    const auto getExtents = [&](const Axis& axis) {
        if (axis.CellCount() < 2) return Extents{};
        const Extents extents{getExtent(axis.step, axis.cellsAhead), getExtent(axis.step * -1, axis.cellsBehind)};
        if (extents.Length() >= 2) {
            // Looks one cell past both ends. With a reach of 2 and 0 these are the third cell
            // ahead and the one just behind; two laid tiles beside a third of their type would
            // already be a match.
            invalidateTile(origin + axis.step * (extents.ahead + 1));
            invalidateTile(origin - axis.step * (extents.behind + 1));
        }
        return extents;
    };
    const Extents horizontal = getExtents(match.horizontal);
    const Extents vertical = getExtents(match.vertical);
    match.validTileTypes = match.validTileTypes.FindAll([&](TileType type) { return !invalidTiles.Contains(type); });

    int32_t across = horizontal.Length();
    int32_t upright = vertical.Length();
    // The shorter arm is the crossing one, on a tie the vertical. Beside a vertical 2 and 1, a
    // horizontal 1 and 1 drops from 2 to 1. An arm of 0 and 0 also counts as shortened, so without
    // the test for zero it would become -1.
    if (across < upright) {
        if (across > 0 && horizontal.IsShortened()) --across;
    } else if (upright > 0 && vertical.IsShortened()) {
        --upright;
    }
    // A full line without a crossing has no tile that could come in from the side. One of its own
    // must move into the gap, and A A _ A A becomes A _ A A A, a match of only three.
    const bool isLine = (upright == 0 && horizontal.IsFull()) || (across == 0 && vertical.IsFull());
    const bool isSmall = isLine || (across >= upright ? horizontal : vertical).IsOneSided();
    // Horizontal 2 and 1 with vertical 1 and 0 gives 3 + 1 = 4. The opportunity sizes below
    // include the gap and are 4 and 2 in this case.
    match.maxSize = isSmall ? std::min(across + upright, MinMatchSize) : across + upright;
    match.horizontal.opportunitySize = across + 1;
    match.vertical.opportunitySize = upright + 1;
}

// Whether any of the types could lie here. The others join the invalid ones.
bool MatchOpportunityGenerator::CheckValidInitialMatchCell(const Cell& cell, const GenericList<TileType>& types,
                                                           GenericList<TileType>& invalidTiles) const {
    const CellOptions& options = m_cellOptions[m_grid.ToIndex(cell.X(), cell.Y())];
    bool isValid = false;
    for (TileType type : types) {
        if (options.tileTypes.Contains(type) || options.shuffledGroups.Contains(m_tileFactory.GetTile(type)->Group()))
            isValid = true;
        else
            invalidTiles.Add(type);
    }
    return isValid;
}

// Laying tiles

GenericList<Cell*> MatchOpportunityGenerator::CreateMatchOpportunity(const PotentialMatch& match, TileType type,
                                                                     Request& request) {
    // Must remain a reference into the match, because the next line tells the axes apart by their
    // address.
    const Axis& main = RandomizeMatchAxis(match, request.size);
    const Axis& cross = &main == &match.horizontal ? match.vertical : match.horizontal;
    const int32_t mainLength = GetMainAxisLength(main, cross, request.size);
    // Both arms share the gap, hence the + 1. Size 5 with a main length of 3 leaves 3: the main
    // axis then gets two tiles, and the crossing gets three, one of which is there to be swapped
    // in.
    const int32_t rest = request.size + 1 - mainLength;
    int32_t crossCount = std::min(mainLength, rest);
    int32_t mainCount = std::max(mainLength, rest);
    if (crossCount == 1) mainCount = std::min(mainCount, std::min(request.size, LongestLine)) + 1;
    if (request.helper) {
        const int32_t tileCount = request.tiles.Count();
        if (tileCount < crossCount + mainCount) {
            mainCount = tileCount - 1;
            crossCount = 1;
        }
        // Three tiles have been split into 2 and 1 above, and a main count of 2 would be skipped
        // below. Raised to 4, it asks the main axis for three tiles. If only two fit there, the
        // third goes to the crossing.
        if (mainCount <= 2 && crossCount == 1 && tileCount > 2) mainCount = tileCount + 1;
    }

    GenericList<Cell*> filledCells;
    if (mainCount > 2) FillMatchTiles(filledCells, *match.origin, main, type, mainCount - 1, request);
    // Keeps FillMatchTiles from taking tiles off an empty list.
    if (request.helper && request.tiles.Count() < crossCount) return filledCells;
    FillMatchTiles(filledCells, *match.origin, cross, type, crossCount, request);
    if (!request.helper && request.fillOrigin) {
        m_luckControl.FillNonMatchingTile(match.origin);
        filledCells.Add(match.origin);
    }
    return filledCells;
}

const MatchOpportunityGenerator::Axis& MatchOpportunityGenerator::RandomizeMatchAxis(const PotentialMatch& match,
                                                                                     int32_t size) {
    // Drawn before the early returns, so each call takes exactly one number from the generator.
    const int32_t drawn = m_random.Range(0, 2);
    // From five on, a match may consist of two shorter arms, so three will do. A match of 4 needs
    // the whole length on one axis: of 5 across and 3 upright, the horizontal is taken.
    const int32_t shortest = size >= LongestLine ? MinMatchSize : size;
    const int32_t across = match.horizontal.opportunitySize;
    const int32_t upright = match.vertical.opportunitySize;
    if (across < shortest || match.horizontal.CellCount() < 2) return match.vertical;
    if (upright < shortest || match.vertical.CellCount() < 2) return match.horizontal;
    const bool isHorizontal = across == upright ? drawn == 0 : across > upright;
    return isHorizontal ? match.horizontal : match.vertical;
}

int32_t MatchOpportunityGenerator::GetMainAxisLength(const Axis& main, const Axis& cross, int32_t size) {
    const int32_t longest = std::min(size, LongestLine);
    int32_t shortest = size;
    // Smaller sizes leave the draw a single outcome. For size 6 and a crossing of 3, the main axis
    // must hold at least 6 - 3 + 1 = 4, so 4 or 5 is drawn.
    if (size >= LongestLine)
        shortest =
            cross.opportunitySize + 2 >= size ? MinMatchSize : std::min(longest, size - cross.opportunitySize + 1);
    const int32_t length = m_random.Range(shortest, longest + 1);
    return std::min(length, main.CellCount());
}

// Outwards from the gap, to either side by chance.
void MatchOpportunityGenerator::FillMatchTiles(GenericList<Cell*>& filledCells, const Cell& origin, const Axis& axis,
                                               TileType type, int32_t length, Request& request) {
    // Answers null where the room or the reach ends, and where the type would now complete a
    // match. The count of that side then stands still, so an arm never skips a cell.
    const auto getNext = [&](int32_t filled, int32_t room, int32_t direction) -> Cell* {
        if (filled == std::min(room, MaxExtent)) return nullptr;
        Cell* cell = m_grid.Get(origin.Position() + axis.step * (direction * (filled + 1)));
        return CanTakeTile(*cell, type) ? cell : nullptr;
    };
    int32_t ahead = 0;
    int32_t behind = 0;
    while (ahead + behind < length) {
        Cell* next = getNext(ahead, axis.cellsAhead, 1);
        Cell* previous = getNext(behind, axis.cellsBehind, -1);
        // Laying fewer tiles than asked is allowed; filledCells tells the caller which cells got
        // one.
        if (!next && !previous) break;
        const int32_t drawn = m_random.Range(0, 2);
        const bool goesBack = !next || (previous && drawn == 1);
        ++(goesBack ? behind : ahead);

        Cell* cell = goesBack ? previous : next;
        if (request.helper) {
            TileInstance* tile = request.tiles[request.tiles.Count() - 1];
            request.tiles.RemoveAt(request.tiles.Count() - 1);
            // Cell and tile are linked directly here. MoveTo follows for shuffled tiles in
            // FinalizeTiles, when the layout is settled.
            cell->SetTile(tile);
            tile->ResetCell(cell);
        } else {
            m_luckControl.FillTileOfType(cell, type);
        }
        filledCells.Add(cell);
    }
}

// The board is asked anew for each tile, since those laid just before count as neighbours by now.
bool MatchOpportunityGenerator::CanTakeTile(const Cell& cell, TileType type) const {
    if (cell.Tile()) return false;
    const MatchGroup group = m_tileFactory.GetTile(type)->Group();
    return group == MatchGroup::None || !m_tileFactory.GetNonMatchingGroups(cell, false, {group}).IsEmpty();
}

} // namespace Core::GameShared
