/*
 * Lifts the movable, matchable tiles of a range of rows off the board, sorts them by group and
 * keeps the books while others lay them out again. A tile is first put into its cell and then
 * passed to Consume, which takes it out of its group and its cell out of the remaining ones. Reset
 * undoes a failed layout and may be repeated. FinalizeTiles ends the shuffle: it settles the
 * left-over tiles and moves the laid ones in for good.
 */
#include "core/rules/luck/shuffle_helper.h"

#include "core/board/control/grid_control.h"
#include "core/board/control/grid_object_factory.h"
#include "core/board/model/cell.h"
#include "core/board/model/grid.h"
#include "core/board/model/tile_instance.h"
#include "core/board/runtime/enum_text.h"
#include "core/rules/gamelogic.h"
#include "core/rules/grid_action_handler.h"

namespace Core::GameShared {

ShuffleHelper::ShuffleHelper(Gamelogic& gamelogic, int32_t yMin, int32_t yMax, bool fillEmpty)
    : m_gamelogic(gamelogic), m_grid(gamelogic.GridControl().Grid()), m_yMin(yMin), m_yMax(yMax) {
    FindItemsToShuffleAndCellsToFill(fillEmpty);
}

// Has to come before FinalizeTiles, since m_shuffledTiles would still name the tiles disposed
// there.
void ShuffleHelper::Reset(bool fillEmpty) {
    // All cells are emptied before the first tile returns. In a single pass, a restored tile could
    // be wiped out again.
    for (Cell* cell : m_cellsToFill) cell->SetTile(nullptr);
    for (const ShuffledTile& shuffled : m_shuffledTiles) {
        shuffled.source->SetTile(shuffled.instance);
        shuffled.instance->ResetCell(shuffled.source);
    }
    FindItemsToShuffleAndCellsToFill(fillEmpty);
}

void ShuffleHelper::FindItemsToShuffleAndCellsToFill(bool fillEmpty) {
    m_itemsToShuffle.Clear();
    m_shuffledTiles.Clear();
    m_consumedTiles.Clear();
    m_cellsToFill.Clear();
    for (int32_t y = m_yMin; y <= m_yMax; ++y) {
        for (int32_t x = 0; x < m_grid.Width(); ++x) {
            Cell* cell = m_grid.Get(x, y);
            if (!cell || !cell->Exists()) continue;
            TileInstance* tile = cell->Tile();
            // Such tiles stay where they are, and their cells are not offered for filling.
            if (tile && (!tile->Tile()->CanBeMatched() || !tile->Tile()->IsMovableDuringMatch())) continue;
            if (!tile && !fillEmpty) continue;
            m_cellsToFill.Add(cell);
            if (!tile) continue;
            // The source cell is noted before MoveTo takes the tile off it; Reset depends on this.
            m_shuffledTiles.Add({tile, cell});
            AddToTileList(tile);
            tile->MoveTo(nullptr);
        }
    }
    // Consume shortens this list alone. Reset needs m_cellsToFill whole to clear what was laid.
    m_remainingCells = m_cellsToFill;
}

void ShuffleHelper::AddToTileList(TileInstance* tile) {
    const MatchGroup group = tile->Group();
    int32_t index = m_itemsToShuffle.FindIndex([group](const TileList& list) { return list.group == group; });
    if (index < 0) {
        index = m_itemsToShuffle.Count();
        m_itemsToShuffle.Add({group, {}});
    }
    m_itemsToShuffle[index].tiles.Add(tile);
}

GenericList<MatchGroup> ShuffleHelper::GetAvailableGroups() const {
    GenericList<MatchGroup> groups;
    for (const TileList& list : m_itemsToShuffle) groups.Add(list.group);
    return groups;
}

TileInstance* ShuffleHelper::GetTile(MatchGroup group) const {
    const int32_t index = m_itemsToShuffle.FindIndex([group](const TileList& list) { return list.group == group; });
    return index >= 0 ? m_itemsToShuffle[index].tiles[0] : nullptr;
}

// Sorts the groups themselves, largest first, so the first one alone shows whether a match of
// three is possible. Equal counts are ordered by name, which keeps the result independent of the
// order before.
GenericList<TileInstance*> ShuffleHelper::GetMatchOpportunityTiles() {
    constexpr int32_t MinMatchSize = 3;
    m_itemsToShuffle.Sort([](const TileList& a, const TileList& b) {
        const int32_t difference = b.tiles.Count() - a.tiles.Count();
        return difference != 0 ? difference : EnumText(a.group).compare(EnumText(b.group));
    });
    if (m_itemsToShuffle.IsEmpty() || m_itemsToShuffle[0].tiles.Count() < MinMatchSize) return {};
    return m_itemsToShuffle[0].tiles;
}

void ShuffleHelper::Consume(TileInstance* tile, bool isMatch) {
    for (int32_t i = 0; i < m_itemsToShuffle.Count(); ++i) {
        if (!m_itemsToShuffle[i].tiles.Remove(tile)) continue;
        // No empty list may remain: GetTile reads the first tile unchecked, and IsEmpty only
        // counts the lists.
        if (m_itemsToShuffle[i].tiles.IsEmpty()) m_itemsToShuffle.RemoveAt(i);
        break;
    }
    m_consumedTiles.Add({tile, isMatch});
    m_remainingCells.Remove(tile->Cell());
    ReportCascaded(*tile);
}

void ShuffleHelper::FinalizeTiles() {
    for (const TileList& list : m_itemsToShuffle) {
        GenericList<TileInstance*> leftOver = list.tiles;
        // Each slot ends up with the tile to be disposed, either the left-over one or the one it
        // has replaced.
        for (int32_t i = leftOver.Count() - 1; i >= 0; --i) leftOver[i] = ReplaceNonMatchConsumedTile(leftOver[i]);
        for (TileInstance* tile : leftOver) DisposeTile(tile);
    }
    m_itemsToShuffle.Clear();
    // The tile has left its old cell when it was lifted; now it only enters.
    for (const ConsumedTile& consumed : m_consumedTiles) {
        Cell* cell = consumed.instance->Cell();
        consumed.instance->ResetCell(nullptr);
        consumed.instance->MoveTo(cell);
    }
    m_consumedTiles.Clear();
}

// A tile that the level asks for takes the place of one that it does not. Answers the tile that is left over.
TileInstance* ShuffleHelper::ReplaceNonMatchConsumedTile(TileInstance* tile) {
    const GridControl& gridControl = m_gamelogic.GridControl();
    if (!gridControl.IsObjective(*tile, false)) return tile;
    // Tiles of a laid match are spared, as an exchange would destroy the opportunity. Once
    // exchanged, an entry holds an objective and is not found again.
    const int32_t index = m_consumedTiles.FindLastIndex([&](const ConsumedTile& consumed) {
        return !consumed.isMatch && !gridControl.IsObjective(*consumed.instance, false);
    });
    if (index < 0) return tile;

    TileInstance* replaced = std::exchange(m_consumedTiles[index].instance, tile);
    // Read before ResetCell cuts the link, because the new tile needs this cell.
    Cell* cell = replaced->Cell();
    replaced->ResetCell(nullptr);
    cell->SetTile(tile);
    tile->ResetCell(cell);
    ReportCascaded(*tile);
    return replaced;
}

// The tile must lie in a cell, as its position is dereferenced. Each report is closed as an action
// of its own.
void ShuffleHelper::ReportCascaded(const TileInstance& tile) {
    m_gamelogic.GridActionHandler().TileCascaded(tile.Id(), *tile.Position());
    m_gamelogic.GridActionHandler().EndAction();
}

void ShuffleHelper::DisposeTile(TileInstance* tile) {
    // Reported first, while the tile still exists and its id can be read.
    m_gamelogic.GridActionHandler().TileReplaced(tile->Id());
    m_gamelogic.GridActionHandler().EndAction();
    m_gamelogic.GridControl().GridObjectFactory().DisposeTile(tile);
}

} // namespace Core::GameShared
