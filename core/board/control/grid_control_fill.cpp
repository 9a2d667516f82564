/*
 * Lays the starting content of a board, or of an area that has just opened. Layers and predefined
 * tiles go first, then tiles with a minimum, then random tiles, and the non-matching cells last.
 * GetMissingTileCells works through the predefined lists and sorts the leftover cells into two
 * lists, which FillRandomCells fills and RevertRandomCells empties again when no move came out.
 * The steps share the limit counts, so a tile is booked when it is placed and given back when an
 * attempt is undone. The random matchable types must be mapped before the predefined tile list is
 * built, as the list building looks them up.
 */
#include "core/board/config/level_configuration.h"
#include "core/board/control/grid_control.h"
#include "core/board/control/grid_object_factory.h"
#include "core/board/model/cell.h"
#include "core/board/model/grid.h"
#include "core/board/model/tile_instance.h"
#include "core/rules/gamelogic.h"

namespace Core::GameShared {

namespace {

// Bounds the retries, so that a layout which offers no move cannot keep FillGrid in its loop.
constexpr int32_t MaxFillAttempts = 10;

// Nothing inside a descriptor without a child is replaced. `None` leaves the innermost frame empty.
std::shared_ptr<const GroupedTileType> ReplaceBottomChild(const std::shared_ptr<const GroupedTileType>& descriptor,
                                                          const GroupedTileType& replacement) {
    // The caller gets its own pointer back here, not a copy.
    if (!descriptor->child) return descriptor;
    auto copy = std::make_shared<GroupedTileType>(*descriptor);
    // The walk stops at the level whose child has no child of its own. In A holding B holding C it
    // stops at B, and C is exchanged.
    GroupedTileType* parent = copy.get();
    while (parent->child->child) parent = parent->child.get();
    // The composite id is not renewed here. CreateTile does that later through
    // RecomputeCompositeTileTypeId.
    parent->child = replacement.type == TileType::None ? nullptr : std::make_shared<GroupedTileType>(replacement);
    return copy;
}

} // namespace

// Fills the whole board, or the cells of an area that has just been revealed. The random cells are filled anew until
// the player has a move.
void GridControl::FillGrid(const ExpansionArea* area) {
    GenericList<Cell*> randomCells;
    GenericList<Cell*> nonMatchingCells;
    // Also places the predefined tiles, which therefore stand before the first random tile is
    // chosen.
    GetMissingTileCells(randomCells, nonMatchingCells, area);

    // A new sliding board is judged by its top rows, where play begins. The window of a running one stays.
    const bool showTop = IsSlidingGrid() && !area;
    // With a level height of 20 and a visible height of 9 the offset becomes 11 and the range rows
    // 11 to 19. This has to come before the booster cells are picked and moves are searched, since
    // both go by that range.
    if (showTop) SetSlideOffset(m_levelHeight - m_visibleHeight);

    GenericList<Cell*> cells = randomCells;
    cells.AddRange(nonMatchingCells);
    // The list is replaced on each call. After a fill for an area it holds cells of that area
    // alone.
    m_validPreGameBoosterCells =
        cells.FindAll([this](const Cell* cell) { return cell->Y() >= m_yMin && cell->Y() <= m_yMax; });
    for (int32_t attempt = 0; attempt < MaxFillAttempts; ++attempt) {
        FillRandomCells(randomCells, nonMatchingCells);
        if (m_moveFinder->HasAvailableMoves()) break;
        // Both lists are emptied, as the next attempt fills both again. Tiles placed by
        // GetMissingTileCells are in neither list and stay through all attempts.
        RevertRandomCells(cells);
    }
    // Has to wait for the loop, because it judges the tiles that stand in the end.
    RemoveInvalidPreGameBoosterCells();
    // LoadSingleGrid slides to the top starting from offset 0. If the offset stayed at 11 of 20
    // rows, that slide would take it to 22.
    if (showTop) SetSlideOffset(0);
}

// One attempt. Tiles with a minimum pick their places first, the tile filler gets what is left,
// and the non-matching cells are drawn when their neighbours already stand.
void GridControl::FillRandomCells(const GenericList<Cell*>& randomCells, const GenericList<Cell*>& nonMatchingCells) {
    GenericList<FillPlace> places;
    // A null descriptor marks a plain random cell: the chosen tile is placed as it is, without a
    // frame around it.
    for (Cell* cell : randomCells) places.Add({cell, nullptr});
    FillOnScreenLimited(places);
    // The cells are collected only now, because FillOnScreenLimited has removed the places it
    // used.
    GenericList<Cell*> remainingCells;
    for (const FillPlace& place : places) remainingCells.Add(place.cell);
    m_tileFiller->FillTiles(remainingCells);

    for (Cell* cell : nonMatchingCells) {
        Descriptor descriptor =
            m_tileFactory->GetNonMatchingTileType(*cell, {.avoidMatchOpportunities = true}, SpawnType::Init);
        // When no tile fits without a match, any random tile will do, even one that matches.
        if (descriptor->type == TileType::None) descriptor = m_tileFactory->GetRandomNewTileType(SpawnType::Init);
        // There is no TileAdded here, since the draw has booked the tile and a second booking
        // would count it twice. If the fallback gives nothing either, the cell stays empty.
        if (descriptor->type != TileType::None) TileCreated(CreateTile(cell, descriptor), cell->Position());
    }
}

void GridControl::RevertRandomCells(const GenericList<Cell*>& cells) {
    for (Cell* cell : cells) {
        TileInstance* tile = cell->Tile();
        if (!tile) continue;
        // TileRemoved gives back the on-grid share but not the total one. With a total limit of 5
        // and three tiles drawn, the next attempt would start at 2 without this line. The
        // descriptor has to be read before ClearTile disposes of the tile.
        if (const GroupedTileType* descriptor = tile->GroupedTile().get())
            AddTilesToTotalLimit(tile->Type(), descriptor->CompositeTileTypeIdOnSpawn(), 1);
        ClearTile(*cell);
    }
}

void GridControl::RemoveInvalidPreGameBoosterCells() {
    const auto isValid = [this](const Cell* cell) {
        const TileInstance* tile = cell->Tile();
        // An empty cell stays in the list.
        if (!tile) return true;
        return !tile->Tile()->BlocksCascade() && !tile->IsBreakable() && !tile->IsBooster() &&
               !IsObjectiveTileCell(*cell, false) && cell->LayerAllowsTileInputFrom(*cell);
    };
    m_validPreGameBoosterCells = m_validPreGameBoosterCells.FindAll(isValid);
}

// Places what the level lays down and tells which cells still need a random tile. Every cell uses up one entry of the
// predefined lists, also where nothing is placed.
void GridControl::GetMissingTileCells(GenericList<Cell*>& randomCells, GenericList<Cell*>& nonMatchingCells,
                                      const ExpansionArea* area) {
    // Frames with a random tile inside are held back until all cells have been visited, so that
    // tiles with a minimum can choose among all of them.
    GenericList<FillPlace> childTiles;
    const auto fillCell = [&](Cell* cell, PreDefinedTiles& tiles, PreDefinedLayers& layers) {
        // Runs for each cell, even one that takes no tile, so that the layer list moves on in step
        // with the tile list.
        FillLayer(cell, true, layers);
        const FillTileResult result = FillTile(cell, childTiles, tiles);
        if (result == FillTileResult::FillRandom) randomCells.Add(cell);
        if (result == FillTileResult::FillRandomNonMatching) nonMatchingCells.Add(cell);
    };
    if (area) {
        // Both lists hold one entry for each index of the area, in the same order as the loop
        // below. Changing one order without the other would shift the tiles to wrong cells.
        PreDefinedTiles tiles = GetAreaTiles(*area);
        PreDefinedLayers layers = GetAreaLayers(*area);
        for (int32_t index : area->area) fillCell(m_grid->Get(index), tiles, layers);
    } else {
        // Top row first and left to right, the order in which ToLayoutIndex numbers the cells and
        // the lists are stored.
        for (int32_t y = m_grid->Height() - 1; y >= 0; --y)
            for (int32_t x = 0; x < m_grid->Width(); ++x)
                fillCell(m_grid->Get(x, y), m_preDefinedTiles, m_preDefinedLayers);
    }
    // Takes the places it fills out of the list, so the next line does not fill them a second
    // time.
    FillOnScreenLimited(childTiles);
    for (const FillPlace& place : childTiles) FillTile(place.cell, place.descriptor);
}

// Needs a sub-grid for the current number, which RevealExpansionArea asserts before it gets here.
GridControl::PreDefinedTiles GridControl::GetAreaTiles(const ExpansionArea& area) const {
    const GenericList<int32_t>& layoutTiles = GetCurrentSubGrid()->grid.value().tiles;
    GenericList<Descriptor> tiles;
    for (int32_t index : area.area) {
        const int32_t layoutIndex = ToLayoutIndex(m_grid->ToPoint(index));
        // A cell beyond the end of the layout gets a default descriptor instead of being skipped,
        // which keeps one entry for each cell.
        tiles.Add(layoutIndex < layoutTiles.Count() ? m_tileTypes[layoutTiles[layoutIndex]]
                                                    : std::make_shared<const GroupedTileType>());
    }
    return PreDefinedTiles(std::move(tiles));
}

GridControl::PreDefinedLayers GridControl::GetAreaLayers(const ExpansionArea& area) const {
    const GenericList<LayerStack>& layoutStacks = GetCurrentSubGrid()->grid.value().layerStacks;
    GenericList<LayerTypeStack> layers;
    for (int32_t index : area.area) {
        const int32_t layoutIndex = ToLayoutIndex(m_grid->ToPoint(index));
        // An empty stack keeps the place of a cell that the layout does not cover.
        layers.Add(layoutIndex < layoutStacks.Count() ? GetLayerTypes(layoutStacks[layoutIndex]) : LayerTypeStack());
    }
    return PreDefinedLayers(std::move(layers));
}

GridControl::FillTileResult GridControl::FillTile(Cell* cell, GenericList<FillPlace>& childTiles,
                                                  PreDefinedTiles& tiles) {
    // With an empty list the descriptor is null and its type counts as None, so a free cell that
    // exists is filled at random.
    const Descriptor descriptor = tiles.Count() > 0 ? tiles.Get() : nullptr;
    const TileType type = descriptor ? descriptor->type : TileType::None;
    // Such an entry is just the covered part of a larger tile. CreateCoveredParts makes it
    // together with that tile.
    if (type == TileType::Reference && !descriptor->child) return FillTileResult::Filled;
    if (!cell || !cell->Exists() || type == TileType::Empty) return FillTileResult::Filled;
    // The cell may already hold a part of a larger tile placed earlier. A reference with a child
    // may still go on and take the place of that part.
    if (cell->Tile() && type != TileType::Reference) return FillTileResult::Filled;

    if (type == TileType::None || type == TileType::MatchableRandom) return FillTileResult::FillRandom;
    if (type == TileType::MatchableRandomNonMatching) return FillTileResult::FillRandomNonMatching;
    // The outer tile is fixed here and just its innermost level is random, so the whole descriptor
    // is kept for later.
    if (IsRandomTile(descriptor->GetBottomTileType())) {
        childTiles.Add({cell, descriptor});
        return FillTileResult::RandomChildTile;
    }
    FillTile(cell, descriptor);
    return FillTileResult::Filled;
}

void GridControl::FillTile(Cell* cell, const Descriptor& descriptor) {
    int32_t replacedReference = -1;
    if (TileInstance* replaced = cell->Tile()) {
        // Read before the disposal. The new part must point to the same large tile as the one it
        // replaces.
        replacedReference = replaced->Reference();
        replaced->OnBeforeDispose(&m_gamelogic);
        m_tileFactory->DisposeTile(replaced, false);
    }
    TileInstance* tile = CreateTile(cell, DrawNonMatchingChild(*cell, descriptor));
    if (replacedReference >= 0 && descriptor->type == TileType::Reference) tile->SetReference(replacedReference);
    // Has to come before TileCreated, which reports the hit points and objective values to the
    // view.
    ApplyTileOverrides(*tile);
    TileCreated(tile, cell->Position());
    TileAdded(*descriptor); // a drawn child has been booked by its draw
}

GridControl::Descriptor GridControl::DrawNonMatchingChild(const Cell& cell, const Descriptor& descriptor) {
    // Other descriptors pass through unchanged, including those with a MatchableRandom inside.
    if (descriptor->GetBottomTileType() != TileType::MatchableRandomNonMatching) return descriptor;
    Descriptor child = m_tileFactory->GetNonMatchingTileType(cell, {.checkInsideFrames = true}, SpawnType::Init);
    // The fallback may match. If it finds nothing as well, the frame is left empty.
    if (child->type == TileType::None) child = m_tileFactory->GetRandomNewTileType(SpawnType::Init, &cell);
    return ReplaceBottomChild(descriptor, *child);
}

void GridControl::FillLayer(Cell* cell, bool initial, PreDefinedLayers& layers) {
    if (layers.Count() == 0) return;
    // Taken before the cell is checked, so that a skipped cell still uses up its entry.
    const LayerTypeStack stack = layers.Get();
    if (!cell || (!initial && cell->HasAnyLayer())) return;
    for (LayerType type : stack) {
        if (type == LayerType::None) continue;
        const LayerObjectConfig& config = m_tileFactory->GetLayerConfig(type);
        // In a hidden cell such a layer is held back. It comes with the reveal, through
        // GetAreaLayers.
        const bool mayLieOutside = config.mayExistOutsideBounds && !IsHiddenByExpansionArea(*cell);
        if (cell->Exists() || config.ignored || mayLieOutside) LayerCreated(CreateLayer(cell, type), cell->Position());
    }
}

// Gives layers only to cells that have none, as it passes false for initial. The walk has the same
// order as the list.
void GridControl::FillLayers() {
    if (m_preDefinedLayers.Count() == 0) return;
    for (int32_t y = m_grid->Height() - 1; y >= 0; --y)
        for (int32_t x = 0; x < m_grid->Width(); ++x) FillLayer(m_grid->Get(x, y), false, m_preDefinedLayers);
}

// Places the tiles of which a fill must hold a minimum. The places they take leave the list.
void GridControl::FillOnScreenLimited(GenericList<FillPlace>& places) {
    const GenericList<RandomTileGroup>& tileGroups = m_tileFactory->TileGroups();
    for (int32_t group = 0; group < tileGroups.Count(); ++group) {
        for (const AllowedNewTile& tile : tileGroups[group].tiles) {
            // A failed try changes neither the places nor the limits, so another one would fail as
            // well. The minimum is therefore a goal: with an initialMin of 3 and two fitting
            // places, two tiles are placed.
            for (int32_t placed = 0; placed < tile.initialMin; ++placed)
                if (!FillOnScreenLimitedTile(places, group, tile)) break;
        }
    }
}

bool GridControl::FillOnScreenLimitedTile(GenericList<FillPlace>& places, int32_t tileGroup,
                                          const AllowedNewTile& tile) {
    if (!CanSpawnTile(*tile.runtimeGroupedTile, 1)) return false;
    const MatchGroup color = GridObjectFactory::GroupFromDescriptor(*tile.runtimeGroupedTile);
    GenericList<int32_t> candidates;
    for (int32_t i = 0; i < places.Count(); ++i) {
        const Cell& cell = *places[i].cell;
        if (cell.InitTileGroup() != tileGroup) continue;
        // The one colour is offered to the check. An empty answer means that it would make a match
        // in this cell. A tile without a colour cannot match and may go to any cell of its group.
        const bool makesMatch =
            color != MatchGroup::None && m_tileFactory->GetNonMatchingGroups(cell, false, {color}).IsEmpty();
        if (!makesMatch) candidates.Add(i);
    }
    if (candidates.IsEmpty()) return false;

    const int32_t chosen = candidates[m_gamelogic.Random().Range(0, candidates.Count())];
    // Copied, because RemoveAt on the next line takes the entry out of the list.
    const FillPlace place = places[chosen];
    places.RemoveAt(chosen);
    const Descriptor descriptor =
        place.descriptor ? ReplaceBottomChild(place.descriptor, *tile.runtimeGroupedTile) : tile.runtimeGroupedTile;
    TileCreated(CreateTile(place.cell, descriptor), place.cell->Position());
    // This tile was picked from the group directly and not by a booking draw, so it is booked
    // here, frame included.
    TileAdded(*descriptor);
    return true;
}

// Each random matchable type of a tile group stands for one tile of the group, a different one for each type, on all
// boards of the level.
void GridControl::InitRandomMatchableGroups() {
    const GenericList<RandomTileGroup>& tileGroups = m_tileFactory->TileGroups();
    m_randomMatchableGroups = GenericList<RandomMatchableGroup>::Filled(tileGroups.Count(), {});
    for (const Descriptor& descriptor : m_tileTypes) {
        if (!IsRandomMatchableGroup(*descriptor)) continue;
        // Collects the types in use with an empty slot for each. A type that occurs in several
        // descriptors gets one slot.
        GetRandomMatchableGroup(*descriptor).mapping[descriptor->GetBottomTileType()] = nullptr;
    }
    for (int32_t i = 0; i < tileGroups.Count(); ++i) {
        GenericList<Descriptor> candidates;
        for (const AllowedNewTile& tile : tileGroups[i].tiles)
            if (tile.spawnType != SpawnType::Cascade) candidates.Add(tile.runtimeGroupedTile);
        for (auto& entry : m_randomMatchableGroups[i].mapping) {
            // Reached when a group uses more random types than it has tiles outside the cascade.
            // Three candidates and four types throw at the fourth.
            if (candidates.IsEmpty())
                throw Exception("More random matchable groups than there are allowed new tiles in the tile group");
            const int32_t chosen = m_gamelogic.Random().Range(0, candidates.Count());
            entry.second = candidates[chosen];
            // Without the removal two types could end up as the same tile.
            candidates.RemoveAt(chosen);
        }
    }
}

bool GridControl::IsRandomMatchableGroup(const GroupedTileType& descriptor) {
    const TileType type = descriptor.GetBottomTileType();
    // Relies on the four group types following one another in the enum.
    return type >= TileType::MatchableRandomGroup1 && type <= TileType::MatchableRandomGroup4;
}

GridControl::RandomMatchableGroup& GridControl::GetRandomMatchableGroup(const GroupedTileType& descriptor) {
    // The list has one entry for each tile group once InitRandomMatchableGroups has run. Before
    // that any index is refused.
    if (descriptor.tileGroup < 0 || descriptor.tileGroup >= m_randomMatchableGroups.Count())
        throw Exception("Invalid random matchable group tile group: " + descriptor.ToString());
    return m_randomMatchableGroups[descriptor.tileGroup];
}

GridControl::Descriptor GridControl::MapRandomMatchableGroup(const Descriptor& descriptor) {
    const auto& mapping = GetRandomMatchableGroup(*descriptor).mapping;
    const auto entry = mapping.find(descriptor->GetBottomTileType());
    if (entry == mapping.end()) throw Exception("Missing random matchable group mapping: " + descriptor->ToString());
    // A frame is kept and just its innermost level is exchanged; without a frame the mapped tile
    // itself is returned.
    return descriptor->child ? ReplaceBottomChild(descriptor, *entry->second) : entry->second;
}

// The tile's own colour wins. Otherwise the levels inside are searched from the outside in, and
// the first one with a colour counts.
MatchGroup GridControl::GetUnderlyingGroup(const TileInstance& tile) const {
    if (tile.Group() != MatchGroup::None) return tile.Group();
    const Descriptor child = tile.Child();
    for (const GroupedTileType* level = child.get(); level; level = level->child.get())
        if (GridObjectFactory::GroupFromDescriptor(*level) != MatchGroup::None)
            return GridObjectFactory::GroupFromDescriptor(*level);
    return MatchGroup::None;
}

} // namespace Core::GameShared
