#pragma once

#include "core/board/config/piece_types.h"
#include "core/board/runtime/generic_list.h"
#include "core/board/runtime/point.h"

#include <cstdint>

namespace Core::GameShared {

class Cell;
class GameRandom;
class Grid;
class GridObjectFactory;
class LuckControl;
class ShuffleHelper;
class TileInstance;

// Lays out tiles that one swap completes to a match: new ones in a fill, those of the old board in a shuffle.
class MatchOpportunityGenerator {
public:
    MatchOpportunityGenerator(LuckControl& luckControl, Grid& grid, GridObjectFactory& factory, GameRandom& random)
        : m_luckControl(luckControl), m_grid(grid), m_tileFactory(factory), m_random(random) {}

    // The cells that receive tiles leave the list. Answers whether there were any.
    bool FillMatchOpportunityTiles(GenericList<Cell*>& cells, int32_t progress, ShuffleHelper* helper);
    // One opportunity of three new tiles. Answers their cells.
    GenericList<Cell*> FillForcedMatchOpportunity(GenericList<Cell*>& cells);

private:
    struct Request;

    // The cells of a row or column, on both sides of the one in the middle, that can take tiles.
    struct Axis {
        Point step; // right or up
        int32_t cellsAhead = 0;
        int32_t cellsBehind = 0;
        int32_t opportunitySize = 0; // tiles of a match that find room here, with the one in the middle

        int32_t CellCount() const { return cellsBehind + 1 + cellsAhead; }
    };

    // Room for a match around the cell where its last tile will come by a swap.
    struct PotentialMatch {
        Cell* origin = nullptr;
        Axis horizontal;
        Axis vertical;
        GenericList<TileType> validTileTypes;
        int32_t maxSize = 0;

        bool IsPotentialMatchOpportunity() const;
    };

    // What could lie in a cell without completing a match there.
    struct CellOptions {
        bool isFillable = false;
        GenericList<TileType> tileTypes;
        GenericList<MatchGroup> shuffledGroups;
    };

    GenericList<Cell*> FillSingleMatchOpportunity(GenericList<Cell*>& cells, Request request);

    PotentialMatch FindBestPotentialMatch(const GenericList<Cell*>& cells, const Request& request);
    void ReadCellOptions(const GenericList<Cell*>& cells, const Request& request);
    PotentialMatch GetPotentialMatch(Cell* origin) const;
    Axis GetAxis(const Cell& origin, const Point& step) const;
    void RecalculateOpportunitySize(PotentialMatch& match) const;
    bool CheckValidInitialMatchCell(const Cell& cell, const GenericList<TileType>& types,
                                    GenericList<TileType>& invalidTiles) const;

    GenericList<Cell*> CreateMatchOpportunity(const PotentialMatch& match, TileType type, Request& request);
    const Axis& RandomizeMatchAxis(const PotentialMatch& match, int32_t size);
    int32_t GetMainAxisLength(const Axis& main, const Axis& cross, int32_t size);
    void FillMatchTiles(GenericList<Cell*>& filledCells, const Cell& origin, const Axis& axis, TileType type,
                        int32_t length, Request& request);
    bool CanTakeTile(const Cell& cell, TileType type) const;

    LuckControl& m_luckControl;
    Grid& m_grid;
    GridObjectFactory& m_tileFactory;
    GameRandom& m_random;
    GenericList<CellOptions> m_cellOptions; // by cell index, while room for one match is sought
};

} // namespace Core::GameShared
