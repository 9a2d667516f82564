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

Cell* TakeRandomCell(GenericList<Cell*>& cells, GameRandom& random) {
    const int32_t index = random.Range(0, cells.Count());
    Cell* cell = cells[index];
    cells.RemoveAt(index);
    return cell;
}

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

} // namespace

// Fewer when the cells run out.
GenericList<Cell*> GridControl::TakeRandomCells(GenericList<Cell*>& cells, int32_t count, GameRandom& random) {
    GenericList<Cell*> taken;
    while (taken.Count() < count && !cells.IsEmpty()) taken.Add(TakeRandomCell(cells, random));
    return taken;
}

int32_t GridControl::CellDistanceCompare::Compare(Cell* a, Cell* b) const {
    const int32_t distanceToA = Point::ManhattanDistance(a->Position(), m_origin->Position());
    const int32_t distanceToB = Point::ManhattanDistance(b->Position(), m_origin->Position());
    if (distanceToA != distanceToB) return distanceToA - distanceToB;
    return (a->X() * 1000 + a->Y()) - (b->X() * 1000 + b->Y());
}

template<class Filter> GenericList<Cell*> GridControl::FindVisibleCells(const Filter& accepts) const {
    GenericList<Cell*> cells;
    for (int32_t x = 0; x < m_grid->Width(); ++x) {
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
    while (!seeds.IsEmpty()) {
        Cell* seed = TakeRandomCell(seeds, random);
        if (triedSeeds) triedSeeds->Add(seed);
        GenericList<Cell*> area = m_grid->GetFloodFillArea(seed->Position(), filter);
        if (area.Count() < count) continue;
        m_cellDistanceCompare.SetOrigin(seed);
        area.Sort(m_cellDistanceCompare);
        return area.Range(0, count);
    }
    return {};
}

GenericList<Cell*> GridControl::FindRandomMatchableArea(const GenericList<Cell*>& seeds, int32_t count,
                                                        const GenericList<Cell*>* validCells, GameRandom& random,
                                                        GenericList<Cell*>* triedSeeds) {
    struct Restriction {
        RegularMatchableCellFilter& filter;
        ~Restriction() { filter.validCells = nullptr; }
    };
    const Restriction restriction{m_regularMatchableCellFilter};
    m_regularMatchableCellFilter.validCells = validCells;
    return FindRandomArea(seeds, count, m_regularMatchableCellFilter, random, triedSeeds);
}

bool GridControl::RegularMatchableCellFilter::Filter(Cell* cell) const {
    if (!cell->Exists() || !cell->Tile() || !cell->Tile()->IsRegularMatchable()) return false;
    if (validCells && !validCells->Contains(cell)) return false;
    if (m_gridControl.IsObjective(*cell->Tile(), true)) return false;
    if (!forcedMove) return true;
    return cell != forcedMove->source && cell != forcedMove->target && !forcedMove->match->Cells().Contains(cell);
}

GenericList<Cell*> GridControl::FindMatchableCells() const {
    return FindVisibleCells([this](Cell* cell) { return m_regularMatchableCellFilter.Filter(cell); });
}

GenericList<Cell*> GridControl::GetRandomCellsWithMatchable(int32_t count, GameRandom& random) {
    m_regularMatchableCellFilter.forcedMove = GetForcedMoveSuggestion();
    GenericList<Cell*> candidates = FindMatchableCells();
    return TakeRandomCells(candidates, count, random);
}

GenericList<Cell*> GridControl::GetRandomAdjacentCellsWithMatchable(int32_t count,
                                                                    const GenericList<Cell*>* preferredCells,
                                                                    GameRandom& random, bool fallBackToNearestPair) {
    m_regularMatchableCellFilter.forcedMove = GetForcedMoveSuggestion();
    const auto choose = [&](const GenericList<Cell*>& candidates, const GenericList<Cell*>* validCells) {
        GenericList<Cell*> triedSeeds;
        GenericList<Cell*> cells = FindRandomMatchableArea(candidates, count, validCells, random, &triedSeeds);
        if (!cells.IsEmpty() || !fallBackToNearestPair || candidates.Count() < 2) return cells;
        Cell* seed = triedSeeds[random.Range(0, triedSeeds.Count())];
        return GenericList<Cell*>{seed, FindNearestOther(candidates, seed)};
    };
    if (preferredCells) {
        GenericList<Cell*> cells = choose(*preferredCells, preferredCells);
        if (!cells.IsEmpty()) return cells;
    }
    return choose(FindMatchableCells(), nullptr);
}

GridControl::NonObjectiveCellFilter::NonObjectiveCellFilter(const GenericList<Objective>& objectives) {
    for (const Objective& objective : objectives) {
        const TileType type = Objective::TileFromObjective(objective.type);
        if (type != TileType::None) m_objectiveTiles.Add(type);
    }
}

bool GridControl::NonObjectiveCellFilter::Filter(Cell* cell) const {
    if (!cell->Exists()) return false;
    if (!cell->Tile()) return m_allowEmptyCells;
    if (m_objectiveTiles.Contains(cell->Tile()->Type())) return false;
    const GroupedTileType* descriptor = cell->Tile()->GroupedTile().get();
    for (const GroupedTileType* level = descriptor ? descriptor->child.get() : nullptr; level;
         level = level->child.get())
        if (m_objectiveTiles.Contains(level->type)) return false;
    return true;
}

// Empty cells in which a tile would stay.
GenericList<Cell*> GridControl::FindStableEmptyCells() const {
    return FindVisibleCells([this](const Cell* cell) {
        if (!cell->Exists() || cell->Tile()) return false;
        const Cell* below = m_grid->Get(cell->X(), cell->Y() - 1);
        return !below || !below->Exists() || (below->Tile() && below->Tile()->Tile()->BlocksCascade());
    });
}

GenericList<Cell*> GridControl::FindNonObjectiveCells(const NonObjectiveCellFilter& filter) const {
    return FindVisibleCells([&filter](Cell* cell) {
        const TileInstance* tile = cell->Tile();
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
    cells.AddRange(TakeRandomCells(emptyCells, count - cells.Count(), random));
    return cells;
}

GenericList<Cell*> GridControl::GetRandomAdjacentCellsWithNoObjective(int32_t count, GameRandom& random) {
    NonObjectiveCellFilter filter(m_gamelogic.Objectives());
    GenericList<Cell*> cells = FindRandomArea(FindNonObjectiveCells(filter), count, filter, random);
    if (!cells.IsEmpty()) return cells;
    filter.SetAllowEmptyCells(true);
    return FindRandomArea(FindStableEmptyCells(), count, filter, random);
}

GenericList<Cell*> GridControl::GetRandomEmptyOrMatchableCells(int32_t count, GameRandom& random) {
    GenericList<Cell*> candidates = FindVisibleCells(
        [](const Cell* cell) { return cell->Exists() && (!cell->Tile() || cell->Tile()->IsRegularMatchable()); });
    return TakeRandomCells(candidates, count, random);
}

bool GridControl::IsOpenObjective(ObjectiveType type) const {
    const ObjectiveStatus* status = m_gamelogic.GetObjectiveStatus(type);
    return status && status->current < status->target;
}

bool GridControl::IsObjective(TileType type, bool onlyIncomplete) const {
    if (type == TileType::None) return false;
    for (const Objective& objective : m_gamelogic.Objectives()) {
        if (Objective::TileFromObjective(objective.type) != type) continue;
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
    return IsObjective(tile.Tile()->ObjectiveAlias(), onlyIncomplete);
}

bool GridControl::IsObjective(const GroupedTileType& descriptor, bool onlyIncomplete) const {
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
    const std::shared_ptr<const GroupedTileType> child = cell.Tile()->Child();
    for (const GroupedTileType* level = child.get(); level; level = level->child.get())
        if (IsObjective(*level, onlyIncomplete)) return true;
    return false;
}

bool GridControl::HasRescueObjective() const {
    return m_gamelogic.Objectives().FindIndex(
               [](const Objective& objective) { return objective.type == ObjectiveType::Rescue; }) >= 0;
}

} // namespace Core::GameShared
