#pragma once

#include "core/board/config/piece_types.h"
#include "core/board/runtime/game_random.h"
#include "core/board/runtime/generic_list.h"
#include "core/board/runtime/point.h"

#include <cstdint>
#include <map>
#include <optional>
#include <span>

namespace Core::GameShared {

class BoosterButterflyComponent;
class Cell;
class Gamelogic;
class Grid;
class GridControl;
class TileInstance;

// One search for the cells on which a butterfly lands: those that matter most for the level first, and at random
// among equals.
class ButterflyTargets {
public:
    // The reserved cells are not chosen, and every chosen one joins them.
    ButterflyTargets(Gamelogic& gamelogic, const BoosterButterflyComponent& butterfly, GenericList<Cell*>& reserved,
                     int32_t randomSeed);

    // Fewer than asked for when the board has no more to offer.
    GenericList<Cell*> Choose(int32_t count);

private:
    using Cells = GenericList<Cell*>;

    void FindCandidates();
    void RefreshExpansionAreaObjectives();
    void SortObjectives();
    // Where an objective cell belongs; none when a hit there is of no use.
    Cells* ListFor(const Cell& cell);
    Cells* ListForOpenCell(const Cell& cell);
    bool IsLowPriorityPlate(const Cell& cell) const;
    void SortBlocks();
    void SortCarpets();

    // Every call takes a target or drops a candidate, so the search ends.
    void PickNext();
    void DamageRandomCell(Cells& cells);
    void DamageRandomElevator(Cells& cells);
    void DamageRandomRescuable(Cells& cells);
    void PickOtherCell();
    bool PickFreeCell(Cells& cells);
    Cell* Draw(const Cells& cells) { return cells[m_random.Range(0, cells.Count())]; }
    void Take(Cell* cell);
    Cells FilterHighPriorityCellsByTileHitPoints(const Cells& cells) const;
    Cells FindOtherCells() const;

    const TileInstance* MainTile(const Cell& cell) const;
    bool HasBlockBelow(const Cell& cell) const;
    bool HasElevationBlockAbove(const Cell& cell) const;
    bool IsDetectableTileType(TileType type) const;
    bool CanSpawnBooster(const Cell& cell) const;
    // With `wholePaths`, a piece that cannot be hit any more stands for the rest of its path.
    Cell* GetValidTargetCell(Cell* cell, bool wholePaths);
    Cell* FindValidBlockInDirection(const Cell& cell, int32_t ySign);
    Cell* GetNearestValidTargetCell(Cell* start);
    std::span<const Point> StepsToNeighbors() const;
    // A tile of several cells takes no more hits from one search than it has hit points. Every yes counts as a hit.
    bool IsValidLargeTarget(const TileInstance& tile);

    Gamelogic& m_gamelogic;
    GridControl& m_gridControl;
    const Grid& m_grid;
    const BoosterButterflyComponent& m_butterfly;
    Cells& m_reserved;
    GameRandom m_random; // so that the game's own draws stay as they are
    int32_t m_yMin;
    int32_t m_yMax;
    bool m_needsCarpet = false;
    bool m_needsWater = false;

    // The candidates, in the order of their worth
    Cells m_cellsWithRescuableBlocks; // blocks with something to rescue inside
    Cells m_cellsWithElevatorBlocks;  // blocks with a balloon inside
    Cells m_cellsWithElevatorsWithBlocksAbove;
    Cells m_cellsWithRescuablesWithBlocksBeneath;
    Cells m_cellsWithRescuables;
    Cells m_cellsWithObjectives;
    Cells m_cellsWithMatchableObjectivesInBlocks;
    Cells m_cellsWithIdealCarpetObjectives; // where the butterfly's carpet is better than what is there
    Cells m_cellsWithLowPriorityDetectables;
    Cells m_cellsWithBlocks;
    Cells m_cellsWithOnlyCarpetObjectives;
    Cells m_cellsWithLowPriorityPlates; // mud off the water's best way
    std::optional<Cells> m_otherValidCells;
    std::optional<Cells> m_boosterTiles;

    std::map<int32_t, int32_t> m_largeTileRemainingHitPoints; // by id
    Cells m_targets;
    int32_t m_missing = 0; // targets still to be taken
};

} // namespace Core::GameShared
