// Whole boards: one that is captured from a play, one that is tested alone, and another size for all.
#include "client/data/configuration/game_data.h"
#include "client/devtools/level_editor/level_editor_level_data.h"
#include "core/board/model/cell.h"
#include "core/board/model/grid.h"
#include "core/board/model/layer_instance.h"
#include "core/board/model/tile_instance.h"
#include "core/mechanics/paths/path_component.h"
#include "core/mechanics/pieces/clear_line_on_collect_component.h"
#include "core/mechanics/pieces/consumer.h"
#include "core/mechanics/pieces/item_groups_component.h"
#include "engine/log/log.h"

#include <algorithm>

namespace Dunmere::LevelEditor {

namespace Stored = Core::GameShared;

// The pieces of hoses and blinders refer to others too, but each is a piece of its own, and would be lost.
static bool IsCoveredPart(const Stored::GridObjectInstance& instance, const Stored::GridObject& type) {
    // A part counts as covered if it refers to another instance and its type is larger than one
    // cell. In a piece of 2 by 2, the cells that refer to another become Reference; a piece of 1
    // by 1 that refers to another is captured as itself.
    return instance.Reference() >= 0 && (type.Width() > 1 || type.Height() > 1);
}

static CompositeGroupedTileType CaptureTile(const Stored::TileInstance* tile) {
    if (!tile) return CompositeGroupedTileType(TileType::None);
    if (IsCoveredPart(*tile, *tile->Tile())) return CompositeGroupedTileType(TileType::Reference);

    // Takes the state at this moment of the play, such as the hit points that are left, rather
    // than that of a fresh tile. The component values below are set only where the tile has the
    // component, and otherwise keep their defaults.
    GroupedTileType captured(tile->Type(), tile->Group(), tile->HitPoints());
    if (const auto child = tile->Child()) captured.child = std::make_shared<GroupedTileType>(*child);
    if (tile->TileGroup() >= 0) captured.tileGroup = tile->TileGroup();
    if (const auto* consumer = tile->GetComponent<Stored::ConsumerComponent>()) captured.consumes = consumer->Targets();
    if (const auto* items = tile->GetComponent<Stored::ItemGroupsComponent>()) captured.itemGroups = items->groups;
    if (const auto* path = tile->GetComponent<Stored::PathComponent>()) captured.path = path->points;
    if (const auto* effect = tile->GetComponent<Stored::ClearLineOnCollectComponent>()) {
        captured.effectDirection = effect->EffectDirection();
    }
    return CompositeGroupedTileType(captured);
}

// Stored layers have no hit points of their own, so a damaged layer is expressed by another type.
// If a layer that starts with 3 has 2 left, the variant with 2 is taken; without such a variant,
// the error is logged and the layer comes back undamaged.
static LayerType CaptureLayer(const Stored::LayerInstance& layer) {
    if (IsCoveredPart(layer, *layer.Layer())) return LayerType::Reference;
    const auto data = Data::GameData::Get()->staticConfig->GetLayerData(layer.Type());
    if (layer.HitPoints() == data->data.hitPoints) return layer.Type();
    if (const auto variant = data->GetHitPointVariant(layer.HitPoints())) return variant->data.type;
    Engine::Log::error("Could not find " + std::to_string(layer.HitPoints()) +
                       "hp variant for: " + std::string(Base::enumName(layer.Type())));
    return layer.Type();
}

LevelEditorLevelData::GridLayout LevelEditorLevelData::GetLayout(const ::Grid& gameGrid, const GridLayout* baseLayout,
                                                                 const GenericList<const Stored::Cell*>& spawnerCells) {
    GridLayout layout;
    for (int i = 0; i < gameGrid.Width() * gameGrid.Height(); ++i) {
        const Stored::Cell* cell = gameGrid.Get(i);
        const bool exists = cell && cell->Exists();
        layout.tiles.Add(CaptureTile(exists ? cell->Tile() : nullptr));
        // The empty list is added before missing cells are skipped, so that layers[i] and tiles[i]
        // stay the same cell.
        layout.layers.Add({});
        if (!exists) continue;
        for (const Stored::LayerInstance* layer : cell->Layers()) layout.layers[i].Add(CaptureLayer(*layer));
    }
    // The overrides are not read from the play but taken over from the base layout; without one
    // they stay empty.
    if (baseLayout) {
        layout.tileOverrides = baseLayout->tileOverrides;
        layout.componentOverrides = baseLayout->componentOverrides;
    }
    // The spawners follow the order of spawnerCells, and a cell without a tile gives -1.
    for (const Stored::Cell* cell : spawnerCells) layout.spawners.Add(cell->Tile() ? cell->Tile()->TileGroup() : -1);
    return layout;
}

LevelConfiguration LevelEditorLevelData::CreateSpinLevel(int gridId) const {
    // gridId is a position counted from 1, not the number of the sub-grid, and has to lie between
    // 1 and the count of boards. The registries are taken over whole, since the cells and the
    // cascade of the board hold positions in them. Conveyor belts, expansion areas and fixed seeds
    // are not taken over.
    const Stored::SubGrid& board = levelConfig.subGrids[gridId - 1];
    return {.width = levelConfig.width,
            .height = levelConfig.height,
            .tileTypes = levelConfig.tileTypes,
            .layerTypes = levelConfig.layerTypes,
            .tileGroups = levelConfig.tileGroups,
            .spawnerGroups = levelConfig.spawnerGroups,
            .subGrids = {{.number = 1, .grid = board.grid, .cascade = board.cascade, .forcedMoves = board.forcedMoves}},
            .turns = 2,
            .objectives = {{.type = ObjectiveType::Score, .target = 1'000'000}}};
}

Stored::GridLayout LevelEditorLevelData::ResizeGridLayout(const Stored::GridLayout& layout, int oldWidth, int oldHeight,
                                                          int width, int height) {
    // Cells keep their column and their height above the bottom, so a smaller board loses its
    // right columns and top rows, along with the overrides there.
    const auto stays = [=](const Override& entry) { return entry.x < width && entry.y < height; };
    Stored::GridLayout resized{.spawners = GenericList<int>::Filled(width, 0),
                               .tiles = GenericList<int>::Filled(width * height, 0),
                               .layerStacks = GenericList<Stored::LayerStack>::Filled(width * height, {}),
                               .tileOverrides = layout.tileOverrides.FindAll(stays),
                               .componentOverrides = layout.componentOverrides.FindAll(stays)};
    for (int x = 0; x < std::min(width, oldWidth); ++x) {
        if (x < layout.spawners.Count()) resized.spawners[x] = layout.spawners[x];
        for (int y = 0; y < std::min(height, oldHeight); ++y) {
            // Rows are stored from the top, so a cell moves in the arrays even if its place stays.
            // From 5 by 5 to 6 by 7, the cell 1, 0 goes from 1 + 5 * 4 = 21 to 1 + 6 * 6 = 37. The
            // arrays may end early, hence the checks below.
            const int from = x + oldWidth * (oldHeight - 1 - y), to = x + width * (height - 1 - y);
            if (from < layout.tiles.Count()) resized.tiles[to] = layout.tiles[from];
            if (from < layout.layerStacks.Count()) resized.layerStacks[to] = layout.layerStacks[from];
        }
    }
    return resized;
}

// Changes levelConfig alone; the editor's grid and subGrids keep the old size until
// LoadFromLevelConfig converts them again.
void LevelEditorLevelData::ResizeGrid(int oldWidth, int oldHeight, int width, int height) {
    const Grid before{oldWidth, oldHeight}, after{width, height};
    const auto keepPlaces = [&](GenericList<int>& cells) {
        // Cells outside the new size have to go before the rest is renumbered. From width 5 to 4,
        // cell 4 is the point 4, 0 and would otherwise become 4 again, now the point 0, 1. From 5
        // to 7, cell 6 at 1, 1 becomes 8.
        cells.KeepAll([&](int cell) { return after.Contains(before.ToPoint(cell)); });
        for (int& cell : cells) cell = after.ToIndex(before.ToPoint(cell));
    };
    for (Stored::SubGrid& subGrid : levelConfig.subGrids) {
        if (subGrid.grid) subGrid.grid = ResizeGridLayout(*subGrid.grid, oldWidth, oldHeight, width, height);
        for (Stored::ExpansionArea& area : subGrid.expansionAreas) keepPlaces(area.area);
    }
    for (Stored::PreGameBoosterPlacement& placement : levelConfig.preGameBoosterPlacement) keepPlaces(placement.points);
    levelConfig.width = width;
    levelConfig.height = height;
}

} // namespace Dunmere::LevelEditor
