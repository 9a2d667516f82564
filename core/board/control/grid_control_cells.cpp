/*
 * Draws random cells from the visible rows and answers which tiles and layers the level's
 * objectives ask for. The public getters scan the rows m_yMin to m_yMax into a candidate list,
 * then either draw single cells from it or let FindRandomArea grow a connected area around a
 * random seed. Filter classes decide which cells qualify; the matchable one calls back into
 * IsObjective, which reads objectives and progress from the game logic. Results depend on the
 * order of the candidates as well as on the random generator, so changing the scan order changes
 * which cells a given seed picks.
 */
#include "core/board/config/objective.h"
#include "core/board/control/grid_control.h"
#include "core/board/control/grid_object_factory.h"
#include "core/board/model/cell.h"
#include "core/board/model/grid.h"
#include "core/board/model/layer_instance.h"
#include "core/board/model/tile_instance.h"
#include "core/rules/gamelogic.h"
#include "core/rules/goals/end_condition.h"

namespace Core::GameShared {

// Random choice of cells, and what the objectives of the level want.

namespace {

// The list must not be empty. Removing the drawn entry is what keeps repeated calls from returning
// it again.
Cell* TakeRandomCell(GenericList<Cell*>& cells, GameRandom& random) {
    const int32_t index = random.Range(0, cells.Count());
    Cell* cell = cells[index];
    cells.RemoveAt(index);
    return cell;
}

// Returns null when the list holds nothing but the origin. The strict comparison lets the earlier
// cell win a tie.
Cell* FindNearestOther(const GenericList<Cell*>& cells, const Cell* origin) {
    Cell* nearest = nullptr;
    for (Cell* cell : cells) {
        if (cell == origin) continue;
        const auto distance = [origin](const Cell* other) {
            return Point::ManhattanDistance(other->Position(), origin->Position());
        };
        if (!nearest || distance(cell) < distance(nearest)) nearest = cell;
    }
    return nearest;
}

// Nearest to the origin first.
class CellDistanceCompare final : public ICompare<Cell*> {
public:
    explicit CellDistanceCompare(const Cell& origin) : m_origin(origin.Position()) {}

    // Equal distances are settled by column, then row, so the result does not hinge on how the
    // sort treats ties: (2,5) gives 2005 and comes before (3,0) with 3000. This holds while rows
    // stay below 1000.
    int32_t Compare(Cell* a, Cell* b) const override {
        const int32_t distanceToA = Point::ManhattanDistance(a->Position(), m_origin);
        const int32_t distanceToB = Point::ManhattanDistance(b->Position(), m_origin);
        if (distanceToA != distanceToB) return distanceToA - distanceToB;
        return (a->X() * 1000 + a->Y()) - (b->X() * 1000 + b->Y());
    }

private:
    Point m_origin;
};

// Accepts plain coloured tiles that neither an open objective nor the scripted move needs.
class RegularMatchableCellFilter final : public IFilter<Cell*> {
public:
    // The scripted move is looked up once, here, so a filter is good only for the board as it
    // stands now.
    explicit RegularMatchableCellFilter(GridControl& gridControl)
        : m_gridControl(gridControl), m_forcedMove(gridControl.GetForcedMoveSuggestion()) {}

    bool Filter(Cell* cell) const override {
        if (!cell->Exists() || !cell->Tile() || !cell->Tile()->IsRegularMatchable()) return false;
        if (validCells && !validCells->Contains(cell)) return false;
        // Only unmet objectives count, so tiles of a finished objective become available again.
        if (m_gridControl.IsObjective(*cell->Tile(), true)) return false;
        if (!m_forcedMove) return true;
        // Both swapped cells and the cells of the resulting match are spared, as changing one of
        // them could spoil the scripted move.
        return cell != m_forcedMove->source && cell != m_forcedMove->target &&
               !m_forcedMove->match->Cells().Contains(cell);
    }

    // Not owned; the list has to outlive each call of Filter that uses it.
    const GenericList<Cell*>* validCells = nullptr; // none: every cell

private:
    const GridControl& m_gridControl;
    std::shared_ptr<const MoveFinder::Move> m_forcedMove;
};

// Accepts cells whose tile no objective of the level wants.
class NonObjectiveCellFilter final : public IFilter<Cell*> {
public:
    // Progress is not considered, so tiles of an objective already met stay excluded. Objectives
    // that map to no tile are left out of the list.
    explicit NonObjectiveCellFilter(const GenericList<Objective>& objectives) {
        for (const Objective& objective : objectives) {
            const TileType type = Objective::TileFromObjective(objective.type);
            if (type != TileType::None) m_objectiveTiles.Add(type);
        }
    }

    void AllowEmptyCells() { m_allowEmptyCells = true; }

    bool Filter(Cell* cell) const override {
        if (!cell->Exists()) return false;
        if (!cell->Tile()) return m_allowEmptyCells;
        if (m_objectiveTiles.Contains(cell->Tile()->Type())) return false;
        const GroupedTileType* descriptor = cell->Tile()->GroupedTile().get();
        // The outer type was checked above, so the walk starts at the child. A tile that carries a
        // wanted one at a deeper level is rejected too.
        for (const GroupedTileType* level = descriptor ? descriptor->child.get() : nullptr; level;
             level = level->child.get())
            if (m_objectiveTiles.Contains(level->type)) return false;
        return true;
    }

private:
    GenericList<TileType> m_objectiveTiles;
    bool m_allowEmptyCells = false;
};

} // namespace

// Fewer when the cells run out.
GenericList<Cell*> GridControl::TakeRandomCells(GenericList<Cell*>& cells, int32_t count, GameRandom& random) {
    // Drawn cells also leave the caller's list. A count of zero or less takes nothing.
    GenericList<Cell*> taken;
    while (taken.Count() < count && !cells.IsEmpty()) taken.Add(TakeRandomCell(cells, random));
    return taken;
}

template<class Filter> GenericList<Cell*> GridControl::FindVisibleCells(const Filter& accepts) const {
    GenericList<Cell*> cells;
    for (int32_t x = 0; x < m_grid->Width(); ++x) {
        // m_yMax is itself a visible row, hence the inclusive bound.
        for (int32_t y = m_yMin; y <= m_yMax; ++y) {
            Cell* cell = m_grid->Get(x, y);
            if (accepts(cell)) cells.Add(cell);
        }
    }
    return cells;
}

// Tries the seeds in random order until one lies in a connected area that is large enough.
GenericList<Cell*> GridControl::FindRandomArea(GenericList<Cell*> seeds, int32_t count, const IFilter<Cell*>& filter,
                                               GameRandom& random, GenericList<Cell*>* triedSeeds) {
    // The seeds are a copy, so using them up leaves the caller's list intact. Each failed seed is
    // gone for good, which ends the loop.
    while (!seeds.IsEmpty()) {
        Cell* seed = TakeRandomCell(seeds, random);
        if (triedSeeds) triedSeeds->Add(seed);
        GenericList<Cell*> area = m_grid->GetFloodFillArea(seed->Position(), filter);
        if (area.Count() < count) continue;
        // Sorting before cutting keeps the chosen cells close to the seed: of an area of 7 with a
        // count of 3, the three nearest remain.
        area.Sort(CellDistanceCompare(*seed));
        return area.Range(0, count);
    }
    return {};
}

GenericList<Cell*> GridControl::FindMatchableCells(const IFilter<Cell*>& filter) const {
    return FindVisibleCells([&filter](Cell* cell) { return filter.Filter(cell); });
}

GenericList<Cell*> GridControl::GetRandomCellsWithMatchable(int32_t count, GameRandom& random) {
    RegularMatchableCellFilter filter(*this);
    GenericList<Cell*> candidates = FindMatchableCells(filter);
    return TakeRandomCells(candidates, count, random);
}

GenericList<Cell*> GridControl::FindRandomMatchableArea(const GenericList<Cell*>& cells, int32_t count) {
    RegularMatchableCellFilter filter(*this);
    // Keeps the fill from spreading to matchable cells outside the given list.
    filter.validCells = &cells;
    return FindRandomArea(cells, count, filter, m_gamelogic.Random());
}

GenericList<Cell*> GridControl::GetRandomAdjacentCellsWithMatchable(int32_t count,
                                                                    const GenericList<Cell*>* preferredCells,
                                                                    GameRandom& random, bool fallBackToNearestPair) {
    RegularMatchableCellFilter filter(*this);
    // Looks for a full area first. If that fails and the fallback is on, it settles for two cells,
    // whatever the count, and they need not touch.
    const auto choose = [&](const GenericList<Cell*>& candidates, const GenericList<Cell*>* validCells) {
        GenericList<Cell*> triedSeeds;
        filter.validCells = validCells;
        GenericList<Cell*> cells = FindRandomArea(candidates, count, filter, random, &triedSeeds);
        // The filter is shared with the later search of the whole board, which would otherwise
        // still be confined to the preferred cells.
        filter.validCells = nullptr;
        if (!cells.IsEmpty() || !fallBackToNearestPair || candidates.Count() < 2) return cells;
        // When no area was large enough, every candidate has been tried, so this picks among all
        // of them.
        Cell* seed = triedSeeds[random.Range(0, triedSeeds.Count())];
        return GenericList<Cell*>{seed, FindNearestOther(candidates, seed)};
    };
    // A fallback pair from the preferred cells already counts as success, even if a full area
    // exists elsewhere.
    if (preferredCells) {
        GenericList<Cell*> cells = choose(*preferredCells, preferredCells);
        if (!cells.IsEmpty()) return cells;
    }
    return choose(FindMatchableCells(filter), nullptr);
}

// Empty cells in which a tile would stay.
GenericList<Cell*> GridControl::FindStableEmptyCells() const {
    return FindVisibleCells([this](const Cell* cell) {
        if (!cell->Exists() || cell->Tile()) return false;
        const Cell* below = m_grid->Get(cell->X(), cell->Y() - 1);
        // The tile would rest on the board's edge, on a missing cell or on a tile that blocks the
        // cascade. Above any other tile the cell does not qualify.
        return !below || !below->Exists() || (below->Tile() && below->Tile()->Tile()->BlocksCascade());
    });
}

GenericList<Cell*> GridControl::FindNonObjectiveCells(const IFilter<Cell*>& filter) const {
    return FindVisibleCells([&filter](Cell* cell) {
        const TileInstance* tile = cell->Tile();
        // Empty cells are refused here whatever the filter allows; FindStableEmptyCells supplies
        // those.
        if (!tile) return false;
        const bool isSpecial = tile->Reference() > 0 || tile->Width() > 1 || tile->Height() > 1 ||
                               tile->IsBreakable() || tile->IsBooster();
        return !isSpecial && filter.Filter(cell);
    });
}

GenericList<Cell*> GridControl::GetRandomCellsWithNoObjective(int32_t count, GameRandom& random) {
    GenericList<Cell*> candidates = FindNonObjectiveCells(NonObjectiveCellFilter(m_gamelogic.Objectives()));
    GenericList<Cell*> cells = TakeRandomCells(candidates, count, random);
    GenericList<Cell*> emptyCells = FindStableEmptyCells();
    // Empty cells only make up the shortfall: with a count of 5 and 3 suitable tiles, up to 2 are
    // added.
    cells.AddRange(TakeRandomCells(emptyCells, count - cells.Count(), random));
    return cells;
}

// Returns either the full count or nothing, unlike the variant without adjacency.
GenericList<Cell*> GridControl::GetRandomAdjacentCellsWithNoObjective(int32_t count, GameRandom& random) {
    NonObjectiveCellFilter filter(m_gamelogic.Objectives());
    GenericList<Cell*> cells = FindRandomArea(FindNonObjectiveCells(filter), count, filter, random);
    if (!cells.IsEmpty()) return cells;
    // Must follow the first search, whose areas consist of occupied cells only. The second starts
    // from empty cells but may also spread over tiles that no objective wants.
    filter.AllowEmptyCells();
    return FindRandomArea(FindStableEmptyCells(), count, filter, random);
}

GenericList<Cell*> GridControl::GetRandomEmptyOrMatchableCells(int32_t count, GameRandom& random) {
    // What is being matched or has just been collected is still to be counted and shown.
    const auto isFree = [this](const TileInstance* tile) {
        return tile->IsRegularMatchable() && !tile->temporarilyIndestructible && !IsTileDisposed(tile);
    };
    GenericList<Cell*> candidates =
        FindVisibleCells([&](const Cell* cell) { return cell->Exists() && (!cell->Tile() || isFree(cell->Tile())); });
    return TakeRandomCells(candidates, count, random);
}

bool GridControl::IsOpenObjective(ObjectiveType type) const {
    const ObjectiveStatus* status = m_gamelogic.GetObjectiveStatus(type);
    // An objective without a status counts as not open. With a target of 10 it is open at 9 and
    // closed at 10.
    return status && status->current < status->target;
}

bool GridControl::IsObjective(TileType type, bool onlyIncomplete) const {
    // TileFromObjective can return None as well, so without this check an objective that has no
    // tile would match.
    if (type == TileType::None) return false;
    for (const Objective& objective : m_gamelogic.Objectives()) {
        if (Objective::TileFromObjective(objective.type) != type) continue;
        // A met objective does not end the search, since a later one may map to the same tile and
        // still be open.
        if (!onlyIncomplete || IsOpenObjective(objective.type)) return true;
    }
    return false;
}

bool GridControl::IsObjective(LayerType type, bool onlyIncomplete) const {
    if (type == LayerType::None) return false;
    for (const Objective& objective : m_gamelogic.Objectives()) {
        if (Objective::LayerFromObjective(objective.type) != type) continue;
        if (!onlyIncomplete || IsOpenObjective(objective.type)) return true;
    }
    return false;
}

bool GridControl::IsObjective(const TileInstance& tile, bool onlyIncomplete) const {
    // The alias decides, not the tile's own type.
    return IsObjective(tile.Tile()->ObjectiveAlias(), onlyIncomplete);
}

bool GridControl::IsObjective(const GroupedTileType& descriptor, bool onlyIncomplete) const {
    // Answers before the factory is asked for a tile of type None.
    if (descriptor.type == TileType::None) return false;
    return IsObjective(m_tileFactory->GetTile(descriptor.type)->ObjectiveAlias(), onlyIncomplete);
}

bool GridControl::IsObjective(const Layer& layer, bool onlyIncomplete) const {
    return IsObjective(layer.Type(), onlyIncomplete);
}

bool GridControl::IsObjective(const LayerInstance& layer, bool onlyIncomplete) const {
    return IsObjective(layer.Type(), onlyIncomplete);
}

bool GridControl::IsObjectiveTileCell(const Cell& cell, bool onlyIncomplete) const {
    if (!cell.Tile()) return false;
    if (IsObjective(*cell.Tile(), onlyIncomplete)) return true;
    // Holding the shared pointer keeps the chain alive while raw pointers walk down it.
    const std::shared_ptr<const GroupedTileType> child = cell.Tile()->Child();
    for (const GroupedTileType* level = child.get(); level; level = level->child.get())
        if (IsObjective(*level, onlyIncomplete)) return true;
    return false;
}

// Looks only at whether the level has such an objective, so it stays true after that one is met.
bool GridControl::HasRescueObjective() const {
    return m_gamelogic.Objectives().FindIndex(
               [](const Objective& objective) { return objective.type == ObjectiveType::Rescue; }) >= 0;
}

} // namespace Core::GameShared
