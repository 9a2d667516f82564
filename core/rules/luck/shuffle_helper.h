#pragma once

#include "core/board/config/piece_types.h"
#include "core/board/runtime/generic_list.h"

#include <cstdint>

namespace Core::GameShared {

class Cell;
class Gamelogic;
class Grid;
class TileInstance;

// The tiles and cells of one shuffle. Lifts every matchable tile that can move off the board, and keeps account of
// what has been laid out again.
class ShuffleHelper {
public:
    // Both rows are included. `fillEmpty`: cells that were empty before get tiles too.
    ShuffleHelper(Gamelogic& gamelogic, int32_t yMin, int32_t yMax, bool fillEmpty);

    // Puts everything back and lifts it anew.
    void Reset(bool fillEmpty);

    // The cells that still wait for a tile.
    const GenericList<Cell*>& CellsToFill() const { return m_remainingCells; }
    bool IsEmpty() const { return m_itemsToShuffle.IsEmpty(); }
    GenericList<MatchGroup> GetAvailableGroups() const;
    TileInstance* GetTile(MatchGroup group) const;
    // Those of the most frequent colour, if they are enough for a match.
    GenericList<TileInstance*> GetMatchOpportunityTiles();

    // The tile has been laid into its cell.
    void Consume(TileInstance* tile, bool isMatch);
    // Disposes what found no cell, and tells the board about all others.
    void FinalizeTiles();

private:
    struct ShuffledTile {
        TileInstance* instance = nullptr;
        Cell* source = nullptr;
    };
    struct ConsumedTile {
        TileInstance* instance = nullptr;
        bool isMatch = false;
    };
    struct TileList {
        MatchGroup group{};
        GenericList<TileInstance*> tiles;
    };

    void FindItemsToShuffleAndCellsToFill(bool fillEmpty);
    void AddToTileList(TileInstance* tile);
    TileInstance* ReplaceNonMatchConsumedTile(TileInstance* tile);
    void ReportCascaded(const TileInstance& tile);
    void DisposeTile(TileInstance* tile);

    Gamelogic& m_gamelogic;
    Grid& m_grid;
    int32_t m_yMin;
    int32_t m_yMax;
    GenericList<TileList> m_itemsToShuffle; // one for each colour that is left
    GenericList<ShuffledTile> m_shuffledTiles;
    GenericList<ConsumedTile> m_consumedTiles;
    GenericList<Cell*> m_cellsToFill;
    GenericList<Cell*> m_remainingCells;
};

} // namespace Core::GameShared
