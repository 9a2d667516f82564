/*
 * Picks the cells a butterfly flies to by sorting the visible candidates into lists of falling
 * worth and drawing at random from the best list that is not empty. Choose fills the lists once
 * through FindCandidates, then calls PickNext until m_missing is used up. Once the lists run dry,
 * ordinary tiles and at last a single booster fill in. The picks share the caller's reserved list
 * and the count of hits left on tiles of several cells.
 */
#include "core/mechanics/boosters/butterfly_targets.h"

#include "core/board/config/object_config.h"
#include "core/board/config/tile_descriptor.h"
#include "core/board/control/grid_control.h"
#include "core/board/control/grid_object_factory.h"
#include "core/board/model/grid.h"
#include "core/board/model/layer_instance.h"
#include "core/board/model/tile_instance.h"
#include "core/mechanics/boosters/booster_butterfly_component.h"
#include "core/mechanics/boosters/booster_chain_resolver.h"
#include "core/mechanics/paths/tile_path_component.h"
#include "core/mechanics/terrain/carpet.h"
#include "core/mechanics/terrain/elevator.h"
#include "core/mechanics/terrain/water.h"
#include "core/rules/gamelogic.h"
#include "core/rules/goals/end_condition.h"

#include <algorithm>
#include <limits>

namespace Core::GameShared {

namespace {

TileType InnermostType(const TileInstance& tile) {
    const auto child = tile.Child();
    return child ? child->GetBottomTileType() : tile.Type();
}

bool HoldsTypeOf(const TileInstance& tile, const GenericList<TileType>& types) {
    if (types.Contains(tile.Type())) return true;
    for (auto inside = tile.Child(); inside; inside = inside->child) {
        if (types.Contains(inside->type)) return true;
    }
    return false;
}

bool HasLayerOf(const Cell& cell, const GenericList<LayerType>& types) {
    const auto& layers = cell.Layers();
    return std::any_of(layers.begin(), layers.end(),
                       [&](const LayerInstance* layer) { return types.Contains(layer->Type()); });
}

} // namespace

// m_grid, m_yMin and m_yMax are read from m_gridControl, so it has to stay declared before them.
// The gamelogic, the butterfly and the reserved list are held by reference and must outlive this
// object.
ButterflyTargets::ButterflyTargets(Gamelogic& gamelogic, const BoosterButterflyComponent& butterfly,
                                   GenericList<Cell*>& reserved, int32_t randomSeed)
    : m_gamelogic(gamelogic), m_gridControl(gamelogic.GridControl()), m_grid(m_gridControl.Grid()),
      m_butterfly(butterfly), m_reserved(reserved), m_random(randomSeed), m_yMin(m_gridControl.VisibleGridMinY()),
      m_yMax(m_gridControl.VisibleGridMaxY()) {}

// A count of zero gives an empty list. m_targets isn't cleared here, so each search needs an
// object of its own.
GenericList<Cell*> ButterflyTargets::Choose(int32_t count) {
    FindCandidates();
    m_missing = count;
    while (m_missing > 0) PickNext();
    return m_targets;
}

void ButterflyTargets::FindCandidates() {
    m_grid.FindCellsWithBlocks(true, m_yMin, m_yMax, m_cellsWithBlocks);
    m_grid.FindCellsWithObjectives(
        m_gamelogic.Objectives(),
        {.checkInsideFrames = true, .gamelogic = &m_gamelogic, .yMin = m_yMin, .yMax = m_yMax}, m_cellsWithObjectives);
    RefreshExpansionAreaObjectives();
    const auto isLeft = [&](const Cell* cell) {
        const TileInstance* tile = MainTile(*cell);
        return !tile || !tile->Tile()->CanBeDamaged() || !tile->IsDestroyed();
    };
    m_cellsWithBlocks = m_cellsWithBlocks.FindAll(isLeft);
    m_cellsWithObjectives = m_cellsWithObjectives.FindAll(isLeft);

    // SortObjectives reads both flags through its helpers, so they are set first. Water at 12 of
    // 12 is no longer needed, and no mud is held back for it.
    const ObjectiveStatus* water = m_gamelogic.GetObjectiveStatus(ObjectiveType::Water);
    m_needsCarpet = m_grid.HasSpreadObjective(m_gamelogic.Objectives());
    m_needsWater = m_grid.HasWaterObjective(m_gamelogic.Objectives()) && water && water->current < water->target;
    // SortBlocks subtracts the lists filled by SortObjectives, and SortCarpets starts from the
    // carpet cells that SortBlocks leaves, so the order is fixed.
    SortObjectives();
    SortBlocks();
    SortCarpets();
}

// What a hidden area on screen asks for is worth as much as the level's own objectives.
void ButterflyTargets::RefreshExpansionAreaObjectives() {
    GenericList<TileType> tileTypes;
    GenericList<LayerType> layerTypes;
    for (const ExpansionAreaState& state : m_gridControl.ExpansionAreaStates()) {
        if (!state.expansionArea->IsOnScreen(m_grid.Width(), m_yMin, m_yMax)) continue;
        for (const Objective& objective : state.expansionArea->objectives) {
            const TileType tileType = Objective::TileFromObjective(objective.type);
            const LayerType layerType = Objective::LayerFromObjective(objective.type);
            if (tileType != TileType::None) tileTypes.Add(tileType);
            if (layerType != LayerType::None) layerTypes.Add(layerType);
        }
    }
    if (tileTypes.IsEmpty() && layerTypes.IsEmpty()) return;
    // The + 1 makes row m_yMax part of the range: with a width of 9 and rows 2 to 4, the loop
    // covers the indices 18 to 44.
    for (int32_t i = m_yMin * m_grid.Width(); i < (m_yMax + 1) * m_grid.Width(); ++i) {
        Cell* cell = m_grid.Get(i);
        const bool isWanted = (cell->Tile() && HoldsTypeOf(*cell->Tile(), tileTypes)) || HasLayerOf(*cell, layerTypes);
        if (isWanted && !m_cellsWithObjectives.Contains(cell)) m_cellsWithObjectives.Add(cell);
    }
}

void ButterflyTargets::SortObjectives() {
    // The loop runs backwards because RemoveAt shifts only the entries behind i, which have been
    // visited already.
    for (int32_t i = m_cellsWithObjectives.Count() - 1; i >= 0; --i) {
        Cell* cell = m_cellsWithObjectives[i];
        Cells* list = ListFor(*cell);
        // A plate leaves the ordinary objectives, but one that sits under something worthier, such
        // as a block with a rescue item, stays on both lists.
        if (IsLowPriorityPlate(*cell)) {
            m_cellsWithLowPriorityPlates.Add(cell);
            if (list == &m_cellsWithObjectives) list = nullptr;
        }
        if (list == &m_cellsWithObjectives) continue;
        m_cellsWithObjectives.RemoveAt(i);
        if (list) list->Add(cell);
    }
}

// The first check that fits decides, so their order ranks the cell. The tile standing here may
// resolve to a different main tile, and damage and contents are judged on that one.
ButterflyTargets::Cells* ButterflyTargets::ListFor(const Cell& cell) {
    const TileInstance* tile = cell.Tile();
    if (!tile) return ListForOpenCell(cell);
    const TileInstance* main = MainTile(cell);
    if (!main) return nullptr;
    const Tile& type = *main->Tile();
    const TileType innermost = InnermostType(*main);
    const bool holdsDetectable = IsDetectableTileType(innermost);
    const bool detectablesMatter = !m_butterfly.lowerDetectablePriority;

    if (tile->IsRescuable() || (tile->IsDetectable() && detectablesMatter)) {
        return HasBlockBelow(cell) ? &m_cellsWithRescuablesWithBlocksBeneath : &m_cellsWithRescuables;
    }
    if (innermost == TileType::RescueItem || (holdsDetectable && detectablesMatter)) return &m_cellsWithRescuableBlocks;
    if (tile->Type() == TileType::ElevatingBalloon) {
        // A balloon stopped by a block that takes hits is filed for that block; one stopped by
        // something else is of no use as a target.
        if (HasElevationBlockAbove(cell)) return &m_cellsWithElevatorsWithBlocksAbove;
        return ElevatorComponent::CanMoveUpFrom(m_gridControl, cell) ? ListForOpenCell(cell) : nullptr;
    }
    if (innermost == TileType::ElevatingBalloon) return &m_cellsWithElevatorBlocks;
    if (!detectablesMatter && (main->IsDetectable() || holdsDetectable)) return &m_cellsWithLowPriorityDetectables;

    const bool takesHits = type.CanBeDamaged() && main->IsValidDamageTarget();
    const bool passesHitsOn = !main->IsBreakable() && cell.HasHitConsumingLayer();
    if (!takesHits && !passesHitsOn) return nullptr;
    if (!main->IsBreakable() && !(type.BlocksCascade() && type.CanBeMatched())) return ListForOpenCell(cell);
    const bool holdsColor = GridObjectFactory::GroupFromTileType(innermost) != MatchGroup::None;
    return holdsColor && m_gridControl.IsObjective(innermost, true) ? &m_cellsWithMatchableObjectivesInBlocks
                                                                    : &m_cellsWithObjectives;
}

// Nothing in the cell has to be broken, so it may be there for the sake of carpet alone.
ButterflyTargets::Cells* ButterflyTargets::ListForOpenCell(const Cell& cell) {
    return m_needsCarpet && !cell.HasObjectiveCarpet() ? &m_cellsWithOnlyCarpetObjectives : &m_cellsWithObjectives;
}

// Mud counts as low priority only while water is needed, off the water's best path, and where no
// tile keeps hits from getting through.
bool ButterflyTargets::IsLowPriorityPlate(const Cell& cell) const {
    if (!m_needsWater) return false;
    const LayerInstance* plate = cell.TopLayer();
    if (!plate || plate->Layer()->ObjectiveAlias() != LayerType::Mud) return false;
    const TileInstance* tile = cell.Tile();
    if (tile && (!tile->Tile()->CanBeDamaged() || tile->Tile()->TakesZeroDamage())) return false;
    return !m_gridControl.WaterControl().IsOnOptimalPath(cell);
}

void ButterflyTargets::SortBlocks() {
    for (const Cells* worthier :
         {&m_cellsWithObjectives, &m_cellsWithRescuableBlocks, &m_cellsWithElevatorBlocks, &m_cellsWithRescuables,
          &m_cellsWithRescuablesWithBlocksBeneath, &m_cellsWithElevatorsWithBlocksAbove,
          &m_cellsWithLowPriorityDetectables, &m_cellsWithMatchableObjectivesInBlocks}) {
        m_cellsWithBlocks.Remove(*worthier);
    }
    // This comes before the filter below, so a carpet cell whose block takes no damage ends up on
    // neither list.
    m_cellsWithOnlyCarpetObjectives.Remove(m_cellsWithBlocks);
    m_cellsWithBlocks = m_cellsWithBlocks.FindAll([](const Cell* cell) {
        const Tile& type = *cell->Tile()->Tile();
        return type.CanBeDamaged() && !type.TakesZeroDamage();
    });
}

// A butterfly with carpet goes where it brings better carpet, and has no business where it does not.
void ButterflyTargets::SortCarpets() {
    if (!m_butterfly.SpreadsCarpet()) return;
    const LayerType own = m_butterfly.SpreadsCarpetType();
    m_cellsWithIdealCarpetObjectives = m_cellsWithOnlyCarpetObjectives.FindAll([own](const Cell* cell) {
        const LayerType present = cell->GetCarpetType();
        return present != own && Carpet::GetCarpetSpreadPrecedence(present, own) == own;
    });
    m_cellsWithOnlyCarpetObjectives.Clear();
}

// The rows are tried from the top on each call, so a list is used only while all lists above it
// are empty, and moving a row changes what the butterfly prefers. Elevators and rescuables have
// methods of their own because the hit may go to another cell in their column.
void ButterflyTargets::PickNext() {
    struct Priority {
        Cells& cells;
        void (ButterflyTargets::*pick)(Cells&);
    };
    const Priority priorities[] = {
        {m_cellsWithRescuableBlocks, &ButterflyTargets::DamageRandomCell},
        {m_cellsWithElevatorBlocks, &ButterflyTargets::DamageRandomCell},
        {m_cellsWithElevatorsWithBlocksAbove, &ButterflyTargets::DamageRandomElevator},
        {m_cellsWithRescuablesWithBlocksBeneath, &ButterflyTargets::DamageRandomRescuable},
        {m_cellsWithRescuables, &ButterflyTargets::DamageRandomRescuable},
        {m_cellsWithObjectives, &ButterflyTargets::DamageRandomCell},
        {m_cellsWithMatchableObjectivesInBlocks, &ButterflyTargets::DamageRandomCell},
        {m_cellsWithIdealCarpetObjectives, &ButterflyTargets::DamageRandomCell},
        {m_cellsWithLowPriorityDetectables, &ButterflyTargets::DamageRandomRescuable},
        {m_cellsWithBlocks, &ButterflyTargets::DamageRandomCell},
        {m_cellsWithOnlyCarpetObjectives, &ButterflyTargets::DamageRandomCell},
        {m_cellsWithLowPriorityPlates, &ButterflyTargets::DamageRandomCell},
    };
    for (const Priority& priority : priorities) {
        if (!priority.cells.IsEmpty()) return (this->*priority.pick)(priority.cells);
    }
    PickOtherCell();
}

void ButterflyTargets::DamageRandomCell(Cells& cells) {
    Cell* cell = Draw(FilterHighPriorityCellsByTileHitPoints(cells));
    // Removed before the checks, so that the list shrinks even when no target comes of it.
    cells.Remove(cell);
    // The nearest-cell search skips reserved cells itself, so only a cell kept as drawn is checked
    // against m_reserved.
    if (!CanSpawnBooster(*cell)) {
        cell = GetNearestValidTargetCell(cell);
        if (!cell) return;
    } else if (m_reserved.Contains(cell)) {
        return;
    }
    // The cell stays reserved even if it is turned down next. temporarilyIndestructible is tested
    // first because each yes from IsValidLargeTarget uses up a hit.
    m_reserved.Add(cell);
    const TileInstance* tile = MainTile(*cell);
    if (!tile || (!tile->temporarilyIndestructible && IsValidLargeTarget(*tile))) Take(cell);
}

// A successful elevator stays on the list. Take reserves its block, so the next draw looks past
// it, and once the column offers nothing more the elevator is dropped.
void ButterflyTargets::DamageRandomElevator(Cells& cells) {
    Cell* elevator = Draw(cells);
    if (Cell* block = FindValidBlockInDirection(*elevator, 1)) {
        Take(block);
    } else {
        cells.Remove(elevator);
    }
}

// A rescuable that takes hits is the target itself. Otherwise the hit goes to a cell under it, and
// with none left there the rescuable is dropped.
void ButterflyTargets::DamageRandomRescuable(Cells& cells) {
    Cell* rescuable = Draw(cells);
    const TileInstance* tile = rescuable->Tile();
    const bool canBeHit = tile->Tile()->CanBeDamaged() && tile->IsValidDamageTarget();
    if (Cell* target = canBeHit ? rescuable : FindValidBlockInDirection(*rescuable, -1)) {
        Take(target);
    } else {
        cells.Remove(rescuable);
    }
}

// Any tile will do; without one, a single booster.
void ButterflyTargets::PickOtherCell() {
    if (!m_otherValidCells) m_otherValidCells = FindOtherCells();
    if (!m_otherValidCells->IsEmpty()) {
        PickFreeCell(*m_otherValidCells);
        return;
    }
    if (!m_boosterTiles) {
        m_boosterTiles.emplace();
        for (const TileInstance* booster : m_grid.GetBoosters(m_yMin, m_yMax)) m_boosterTiles->Add(booster->Cell());
    }
    // One booster ends the whole search, however many targets are missing. If PickFreeCell turns
    // one down, m_missing is kept and the next call tries another.
    if (m_boosterTiles->IsEmpty() || PickFreeCell(*m_boosterTiles)) m_missing = 0;
}

bool ButterflyTargets::PickFreeCell(Cells& cells) {
    Cell* cell = Draw(cells);
    cells.Remove(cell);
    const TileInstance* tile = MainTile(*cell);
    if (!tile || tile->temporarilyIndestructible || m_reserved.Contains(cell)) return false;
    Take(cell);
    return true;
}

void ButterflyTargets::Take(Cell* cell) {
    if (!m_reserved.Contains(cell)) m_reserved.Add(cell);
    if (!m_targets.Contains(cell)) m_targets.Add(cell);
    // Counts down even for a cell that is a target already, so the result can be shorter than the
    // number asked for.
    --m_missing;
}

// Of the tiles that a hit would reach, those with the fewest hit points, and all cells where a layer takes the hit.
GenericList<Cell*> ButterflyTargets::FilterHighPriorityCellsByTileHitPoints(const Cells& cells) const {
    Cells weakest;
    Cells others;
    int32_t fewest = std::numeric_limits<int32_t>::max();
    for (Cell* cell : cells) {
        const TileInstance* tile = MainTile(*cell);
        if (!tile || (m_gridControl.CanDamageLayerThroughTile(tile) && cell->NextHitReceivingLayer())) {
            others.Add(cell);
            continue;
        }
        // A new minimum throws out what was gathered before: for 3, 1, 2, 1 hit points the 3 is
        // cleared, the 2 skipped, and both cells with 1 stay.
        if (tile->HitPoints() < fewest) {
            fewest = tile->HitPoints();
            weakest.Clear();
        }
        if (tile->HitPoints() == fewest) weakest.Add(cell);
    }
    weakest.AddRange(others);
    return weakest;
}

GenericList<Cell*> ButterflyTargets::FindOtherCells() const {
    Cells cells;
    m_grid.FindCellsWithCollectableTiles(m_yMin, m_yMax, cells);
    cells.Remove(m_reserved);
    // Hidden tiles are left out, unless there are too few others.
    for (int32_t i = cells.Count() - 1; i >= 0 && cells.Count() >= m_missing; --i) {
        if (cells[i]->LayerPreventsTargeting()) cells.RemoveAt(i);
    }
    if (m_butterfly.ReplacementBooster() == BoosterType::None) return cells;
    // With a replacement booster, what is left of a tile after one hit would still fill the cell,
    // so just tiles with at most one hit point and nothing inside qualify.
    return cells.FindAll([](const Cell* cell) { return cell->Tile()->HitPoints() <= 1 && !cell->Tile()->Child(); });
}

const TileInstance* ButterflyTargets::MainTile(const Cell& cell) const {
    return m_gridControl.ResolveTile(cell.Tile());
}

// The walk goes on below the screen, where FindValidBlockInDirection stops, so a rescuable ranked
// for a block down there can still be dropped later.
bool ButterflyTargets::HasBlockBelow(const Cell& cell) const {
    for (int32_t y = cell.Y() - 1; y >= 0; --y) {
        if (Cell::HasBlock(m_grid.Get(cell.X(), y))) return true;
    }
    return false;
}

bool ButterflyTargets::HasElevationBlockAbove(const Cell& cell) const {
    const Cell* above = ElevatorComponent::NextCellUpFrom(m_gridControl, cell);
    return above && !ElevatorComponent::IsValidForElevation(*above) && above->ReceivesHits();
}

bool ButterflyTargets::IsDetectableTileType(TileType type) const {
    return m_gridControl.GridObjectFactory().GetTileConfig(type).HasComponent(ComponentType::Detectable);
}

// A tile that takes no damage would keep a new booster from standing there.
bool ButterflyTargets::CanSpawnBooster(const Cell& cell) const {
    return !cell.Tile() || m_butterfly.ReplacementBooster() == BoosterType::None ||
           !cell.Tile()->Tile()->TakesZeroDamage();
}

// With wholePaths the result may be a different cell, drawn from what is left of the path. If the
// path offers none, the checks below go on with the cell itself.
Cell* ButterflyTargets::GetValidTargetCell(Cell* cell, bool wholePaths) {
    if (!cell || !cell->Exists() || !cell->Tile() || m_gridControl.IsOffScreen(cell->Position())) return nullptr;
    if (!cell->Tile()->IsValidDamageTarget()) {
        if (!wholePaths) return nullptr;
        Cells pathCells;
        if (auto* path = cell->Tile()->GetComponent<ITilePathComponent>()) {
            path->GetValidTargetCells(&m_gamelogic, pathCells);
        }
        if (!pathCells.IsEmpty()) return pathCells[m_gamelogic.Random().Range(0, pathCells.Count())];
    }
    const TileInstance* tile = MainTile(*cell);
    if (!tile || tile->IsRescuable() || !tile->Tile()->CanBeDamaged() || tile->IsDestroyed()) return nullptr;
    if (!IsValidLargeTarget(*tile) || !CanSpawnBooster(*cell)) return nullptr;
    auto* booster = tile->GetComponent<BoosterComponent>();
    const bool isFiring =
        booster && (booster->IsTriggered() || m_gridControl.BoosterChainResolver().IsActiveBooster(booster));
    return isFiring ? nullptr : cell;
}

// The nearest block in the column; without one, the nearest other cell that can be hit.
Cell* ButterflyTargets::FindValidBlockInDirection(const Cell& cell, int32_t ySign) {
    // Going up from row 2, a plain tile in row 3 is only remembered: a block in row 5 still wins,
    // and without one row 3 is returned.
    Cell* firstOther = nullptr;
    for (int32_t y = cell.Y() + ySign; m_grid.Get(cell.X(), y) && !m_gridControl.IsOffScreen(cell.X(), y); y += ySign) {
        Cell* target = GetValidTargetCell(m_grid.Get(cell.X(), y), true);
        if (!target || m_reserved.Contains(target)) continue;
        const TileInstance* tile = target->Tile();
        const bool isBreakable = tile && tile->IsBreakable();
        if (isBreakable && !tile->Tile()->TakesZeroDamage()) return target;
        if (!isBreakable && !firstOther) firstOther = target;
    }
    return firstOther;
}

Cell* ButterflyTargets::GetNearestValidTargetCell(Cell* start) {
    // visited is the record of seen cells and the queue in one. It grows while the loop runs, so
    // the loop goes by index and asks for Count each time.
    Cells visited = {start};
    Cell* nearest = nullptr;
    // Gaps in the board cause detours, so a cell found earlier can lie farther away and distances
    // have to be compared. Equal distances go to the lower grid index.
    const auto isNearer = [&](const Cell& a, const Cell& b) {
        const int32_t distanceA = Point::ManhattanDistance(a.Position(), start->Position());
        const int32_t distanceB = Point::ManhattanDistance(b.Position(), start->Position());
        if (distanceA != distanceB) return distanceA < distanceB;
        return m_grid.ToIndex(a.X(), a.Y()) < m_grid.ToIndex(b.X(), b.Y());
    };
    for (int32_t i = 0; i < visited.Count(); ++i) {
        Cell* cell = visited[i];
        if (GetValidTargetCell(cell, false) && !m_reserved.Contains(cell)) {
            // A valid cell at most one step away ends the search, and so does an objective farther
            // off, even if a nearer ordinary cell is known. The tile can't be null, as
            // GetValidTargetCell refuses empty cells.
            const bool isBeside = Point::ManhattanDistance(cell->Position(), start->Position()) <= 1;
            if (isBeside || m_gridControl.IsObjective(*cell->Tile(), true)) return cell;
            if (!nearest || isNearer(*cell, *nearest)) nearest = cell;
        }
        for (const Point& step : StepsToNeighbors()) {
            Cell* neighbor = m_grid.Get(cell->Position() + step);
            if (!neighbor || m_gridControl.IsOffScreen(neighbor->Position()) || visited.Contains(neighbor)) continue;
            visited.Add(neighbor);
        }
    }
    return nearest;
}

// A line cleaner is as good anywhere on its line.
std::span<const Point> ButterflyTargets::StepsToNeighbors() const {
    // first(2) and last(2) rely on this order, with the steps along the row before those along the
    // column. The array is static because the returned span points into it.
    static constexpr Point Steps[] = {{-1, 0}, {1, 0}, {0, 1}, {0, -1}};
    const std::span<const Point> all(Steps);
    if (m_butterfly.ReplacementBooster() != BoosterType::LineCleaner) return all;
    switch (m_butterfly.LineCleanerDirection()) {
    case BoosterActivationDirection::Horizontal:
        return all.first(2);
    case BoosterActivationDirection::Vertical:
        return all.last(2);
    default:
        return {};
    }
}

bool ButterflyTargets::IsValidLargeTarget(const TileInstance& tile) {
    if (tile.Width() <= 1 && tile.Height() <= 1) return true;
    // try_emplace stores the hit points only for an id not seen before; later calls get the
    // remainder. A 2 by 2 tile with 2 hit points gets yes, yes, then no.
    int32_t& hitPoints = m_largeTileRemainingHitPoints.try_emplace(tile.Id(), tile.HitPoints()).first->second;
    if (hitPoints <= 0) return false;
    --hitPoints;
    return true;
}

} // namespace Core::GameShared
