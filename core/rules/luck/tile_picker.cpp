/*
 * Chooses a descriptor for each cell that is to receive a new tile. Predefined tiles come first;
 * without them, a cascade lets the factory assign its on-screen limited tiles, and PickTile
 * decides on the cells still open. The two pickers differ in that last step: one draws freely, the
 * other avoids matches where it can.
 */
#include "core/rules/luck/tile_picker.h"

#include "core/board/config/tile_descriptor.h"
#include "core/board/control/grid_control.h"
#include "core/board/control/grid_object_factory.h"
#include "core/board/model/cell.h"
#include "core/board/model/tile_instance.h"

namespace Core::GameShared {

TilePicker::TilePicker(GridControl& gridControl, bool canGenerateMatches)
    : m_factory(gridControl.GridObjectFactory()), m_gridControl(gridControl), m_canGenerateMatches(canGenerateMatches) {
}

void TilePicker::SetPreDefinedTiles(std::shared_ptr<RingBuffer<Descriptor>> tiles) {
    m_preDefinedTiles = std::move(tiles);
}

// Both lists run in parallel, so there must be a source for each cell. A null entry marks a cell
// as undecided, which is why the list is filled with nulls before the factory sees it.
void TilePicker::GetNewTileTypes(const GenericList<Cell*>& cells, const GenericList<Cell*>& sources,
                                 SpawnType spawnType, GenericList<Descriptor>& types) {
    types.Clear();
    for (int32_t i = 0; i < cells.Count(); ++i) types.Add(nullptr);
    if (spawnType == SpawnType::Cascade && !HasPreDefinedTiles())
        m_factory.AssignRandomOnScreenLimitedNewTiles(spawnType, cells, sources, types, m_canGenerateMatches);
    for (int32_t i = 0; i < cells.Count(); ++i) {
        if (types[i]) continue;
        types[i] = HasPreDefinedTiles() ? GetPreDefinedTile() : PickTile(cells[i], sources[i], spawnType);
    }
}

// The factory books what it draws; this is not drawn.
TilePicker::Descriptor TilePicker::GetPreDefinedTile() {
    Descriptor type = m_preDefinedTiles->Get();
    // An entry of type None brings no tile and is not counted.
    if (type->type != TileType::None) m_gridControl.TileAdded(*type);
    return type;
}

TilePicker::Descriptor RandomTilePicker::PickTile(Cell*, const Cell* source, SpawnType spawnType) {
    return m_factory.GetRandomNewTileType(spawnType, source);
}

// The cell must already hold a tile object, whose group is set here. If no type avoids a match, a
// free draw follows, and that one may complete a match.
TilePicker::Descriptor CascadeLimitingTilePicker::PickTile(Cell* cell, const Cell* source, SpawnType spawnType) {
    Descriptor type = m_factory.GetNonMatchingTileType(*cell, {}, spawnType, source);
    if (type->type == TileType::None) type = m_factory.GetRandomNewTileType(spawnType, source);
    // The next cells must see the colour to avoid it, before the tile itself is there.
    if (type) cell->Tile()->SetGroup(GridObjectFactory::GroupFromDescriptor(*type));
    return type;
}

} // namespace Core::GameShared
