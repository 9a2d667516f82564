/*
 * Keeps the scene in step with a level's data by comparing each cell with what it showed last.
 * Show and ShowRow call Resize first, since ShowCells relies on m_size and m_cells fitting the
 * layout, and they clear the marks as a whole. Markers and the ids of tile and layer views are
 * entered in a Shown, through which Remove takes them away again. Tiles and layers are made cell
 * by cell; detector edges and paths follow after the last cell, because they look up the views of
 * other cells.
 */
#include "client/devtools/level_editor/editor_board.h"

#include "client/board_view/grid_blueprint_mapping.h"
#include "client/board_view/grid_view.h"
#include "client/board_view/views/cell_view.h"
#include "client/board_view/views/layer_view.h"
#include "client/board_view/views/tile_path_view.h"
#include "client/board_view/views/tile_view.h"
#include "client/data/configuration/game_data.h"
#include "client/devtools/level_editor/level_editor_toolbars.h"
#include "client/devtools/level_editor/markers.h"
#include "client/devtools/level_editor/names.h"
#include "client/piece_visuals/paths/tile_path_visuals.h"
#include "client/piece_visuals/sprites/consumer_visuals.h"
#include "core/board/control/grid_object_factory.h"
#include "core/board/model/cell.h"
#include "core/board/model/grid.h"
#include "core/board/model/tile_instance.h"
#include "engine/drawing/scene/sprite_renderer.h"

#include <algorithm>
#include <cmath>

namespace Dunmere::LevelEditor {

using Core::GameShared::Cell;

// Where the texts of a cell stand. Its tile group has the lower right corner.
static constexpr Vector2 HitPointsPlace{0.33f, 0.31f}, AreaPlace{-0.31f, 0.31f}, BoosterPlace{0, 0},
    ModifierPlace{-0.31f, -0.31f};

Vector3 EditorBoard::PositionOf(Point cell) const {
    // PointToPosition counts in the board's own space, so the board's transform is applied on top.
    // AddObject uses the same value as a local position.
    return transform()->toWorld().point(Parts().gridView->PointToPosition(cell));
}

Point EditorBoard::CellAt(Vector3 position) const {
    const Vector3 place = transform()->toWorld().inverse().point(position) * (1 / Parts().gridView->CellSize());
    // Rounds to the nearest cell centre. Truncating would pull -0.6 to column 0, while rounding
    // gives -1, which is beside the board.
    return {int(std::lround(place.x)), int(std::lround(place.y))};
}

void EditorBoard::Select(std::optional<Point> cell) {
    m_selection->setActive(cell.has_value());
    if (cell) m_selection->transform()->setPosition(PositionOf(*cell));
}

void EditorBoard::Show(const LevelEditorLevelData& level, int board) {
    Resize(level.grid.width, level.grid.height);
    ShowCells(level.subGrids[board].grid.value());
    Remove(m_marks);
    // Belts and marks are not compared with the last state; they are made anew on each call, after
    // the old ones are gone.
    AddBelts(level.subGrids[board].conveyorBeltConfigs);
    AddMarks(level, board);
}

void EditorBoard::ShowRow(const GenericList<CompositeGroupedTileType>& tiles) {
    Layout row{.tiles = tiles};
    // The added empty tile is the free place: three tiles give a row of 4 by 1.
    row.tiles.Add(CompositeGroupedTileType(TileType::Empty));
    // ShowCells reads a layer list for each tile, so the row needs as many empty lists as it has
    // places.
    row.layers = GenericList<GenericList<LayerType>>::Filled(row.tiles.Count(), {});
    Resize(row.tiles.Count(), 1);
    ShowCells(row);
    Remove(m_marks);
}

void EditorBoard::Resize(int width, int height) {
    // With the same size the cells keep their state, and ShowCells can compare against it.
    if (width == m_size.width && height == m_size.height) return;
    for (ShownCell& cell : m_cells) {
        Remove(cell.ofTile);
        Remove(cell.ofLayers);
    }
    Parts().gridView->ClearGrid();
    // Held in a member, so that the configuration passed on by reference outlives this call.
    m_rules = Data::GameData::Get()->GetStaticConfiguration();
    Parts().gridView->InitForEditor(*m_rules, width, height);
    m_size = {width, height};
    // Cells without a tile value differ from whatever tile comes next, so the following ShowCells
    // builds each of them.
    m_cells.assign(std::size_t(width * height), {});
}

void EditorBoard::Remove(Shown& shown) {
    for (const int id : shown.views) Parts().gridView->DestroyGridObjectView(id);
    for (const SceneObject& object : shown.objects) Engine::destroy(object);
    // Forgetting the ids and objects makes a second call harmless and leaves the group ready to be
    // filled again.
    shown = {};
}

EditorBoard::SceneObject EditorBoard::AddObject(SceneObject blueprint, Point point, Shown& shown) const {
    const SceneObject made =
        blueprint ? Engine::instantiate(blueprint, transform()) : Engine::make("Marker", transform());
    made->transform()->setLocalPosition(Parts().gridView->PointToPosition(point));
    // The object is entered in the group as well as returned, so the caller need not keep it for
    // Remove.
    return shown.objects.emplace_back(made);
}

void EditorBoard::AddText(const std::string& text, SceneObject marker, Vector2 offset) const {
    const auto label = Engine::instantiate(Parts().modifierTextBlueprint, marker->transform());
    // The label is a child of the marker, so the offset counts from the marker's centre.
    label->transform()->setLocalPosition(offset);
    label->setText(text);
}

// Cells

void EditorBoard::ShowCells(const Layout& layout) {
    // Compared before the loop, which overwrites the remembered layers on its way.
    const bool haveLayersChanged = !std::ranges::equal(m_cells, layout.layers, {}, &ShownCell::layers);
    bool haveTilesChanged = false, hasShapeChanged = false;
    for (int i = 0; i < layout.tiles.Count(); ++i) {
        ShownCell& cell = m_cells[std::size_t(i)];
        const Point point = m_size.ToPoint(i);
        bool hasNewGround = false;
        if (cell.tile != layout.tiles[i]) {
            cell.tile = layout.tiles[i];
            haveTilesChanged = true;
            // The ground is settled before the tile view is made on it.
            hasNewGround = ShowGround(point, *cell.tile);
            Remove(cell.ofTile);
            AddTile(point, *cell.tile, cell.ofTile);
        }
        hasShapeChanged = hasShapeChanged || hasNewGround;
        // A blinder looks at its chain only when it is made.
        const bool mayHaveNewChain = haveLayersChanged && std::ranges::any_of(cell.layers, IsBlinder);
        // The test for blinders reads the old layers. A blinder that has just been added is caught
        // by the comparison here, since its list differs; an old one is made anew even if its own
        // list is the same and only another cell's layers have changed.
        if (hasNewGround || mayHaveNewChain || cell.layers != layout.layers[i]) {
            cell.layers = layout.layers[i];
            Remove(cell.ofLayers);
            AddLayers(point, cell.layers, cell.ofLayers);
        }
    }
    if (hasShapeChanged) Parts().gridView->CreateGridFrame(::Grid(m_size.width, m_size.height), false, false);
    // New ground also counts, because it causes the layer views of its cell to be remade, and
    // their edges have to be set again.
    if (hasShapeChanged || haveLayersChanged) ShowDetectorEdges();
    // Waits for the loop to end, as a path may finish at a tile in a later cell.
    if (haveTilesChanged) ShowPaths();
}

// True when the cell has come or gone.
bool EditorBoard::ShowGround(Point point, const CompositeGroupedTileType& tile) {
    const bool exists = !tile.tiles.IsEmpty() && Cell::TileTypeToExists(&tile.tiles[0], false);
    const Ref<CellView> ground = Parts().gridView->GetCellView(point);
    // A cell without a view yet falls through and gets its first one, whether it exists or not.
    if (ground && ground->Exists() == exists) return false;
    Parts().gridView->DestroyCellView(point);
    Parts().gridView->CreateCellView(point, exists, false, -1);
    return true;
}

// The game has no picture for what only says how the board is filled.
static bool IsInstruction(TileType type) {
    using enum TileType;
    return (type >= MatchableRandomGroup1 && type <= MatchableRandomGroup4) || type == MatchableRandom ||
           type == MatchableRandomNonMatching || type == Placeholder || type == EmptyCascadeBlocker ||
           type == CascadeSource || type == Empty;
}

// What the views cannot show is left out: unknown types, and more hit points than there are pictures for.
static std::shared_ptr<GroupedTileType> ShowableChain(CompositeGroupedTileType tile, const GridView& board) {
    // Unknown types go first, so that the loop below can use each config without a null check.
    tile.tiles.KeepAll([&](const GroupedTileType& level) { return board.GetConfig(level.type) != nullptr; });
    for (GroupedTileType& level : tile.tiles) {
        // With pictures for 3 hit points, 7 becomes 3 and 0 becomes 1. The inner max keeps the
        // upper bound from falling below 1, for which std::clamp is undefined.
        level.hp = std::clamp(level.hp, 1, std::max(1, board.GetConfig(level.type)->maxHitPoints));
    }
    return tile.BuildHierarchy();
}

void EditorBoard::AddTile(Point point, const CompositeGroupedTileType& tile, Shown& shown) {
    const TileType type = OuterType(tile);
    if (type == TileType::None || type == TileType::Reference) return;
    const SceneObject object = AddObject(m_tileMarker->object(), point, shown);
    const Ref<LevelEditorTile> marker = object->get<LevelEditorTile>();
    // The marker takes the whole chain with its real hit points; only the view gets the reduced
    // one. A tile with 7 hit points and 3 pictures thus still reads 7.
    marker->tileType = *tile.BuildHierarchy();
    marker->position = point;
    if (marker->tileType.tileGroup >= 0) object->get<EditorTileGroup>()->SetTileGroup(marker->tileType.tileGroup);
    if (marker->tileType.hp > 1) AddText(std::to_string(marker->tileType.hp), object, HitPointsPlace);

    GridView& board = *Parts().gridView;
    // Instructions get a toolbar icon on the marker itself and no view, so the cell's list of
    // views stays empty.
    if (IsInstruction(type)) {
        object->get<Engine::SpriteRenderer>()->sprite =
            LevelEditorToolbars::FindIcon(Parts().toolbars->tileIcons, type).icon;
    } else if (const auto chain = ShowableChain(tile, board)) {
        const MatchGroup colour = Core::GameShared::GridObjectFactory::GroupFromDescriptor(*chain);
        // Ids count up from 1 and are not reused after a removal. ShowPaths relies on this id
        // being the first in the cell's list.
        const int id = shown.views.emplace_back(++m_lastViewId);
        ShowContents(*board.CreateTileView(id, chain, TileType::None, colour, point, {.hitPoints = chain->hp}));
    }
}

// In a play the rules say what a consumer wants, and draw what a frame holds.
void EditorBoard::ShowContents(const TileView& view) const {
    const GroupedTileType& tile = *view.GroupedTile();
    if (const auto consumer = view.GetVisual<IConsumerVisuals>(); consumer && !tile.consumes.IsEmpty()) {
        consumer->SetTarget(tile.consumes[0].type, tile.consumes[0].target);
    }
    // The last view found counts as the innermost. If it is an instruction, it gets the toolbar
    // icon, just as AddTile does for one without a frame.
    const Ref<TileView> innermost = view.getAllInChildren<TileView>().back();
    const TileType type = innermost->GroupedTile()->type;
    if (const auto picture = innermost->getInChildren<Engine::SpriteRenderer>(); picture && IsInstruction(type)) {
        picture->sprite = LevelEditorToolbars::FindIcon(Parts().toolbars->tileIcons, type).icon;
    }
}

void EditorBoard::AddLayers(Point point, const GenericList<LayerType>& layers, Shown& shown) {
    GridView& board = *Parts().gridView;
    for (const LayerType type : layers) {
        const GridObjectConfig* rules = board.GetConfig(type);
        // Unlike an unknown tile, an unknown layer gets no marker either.
        if (!rules || type == LayerType::Reference) continue;
        const auto marker = AddObject(nullptr, point, shown)->add<LevelEditorLayer>();
        marker->layerType = type;
        marker->position = point;
        // Counted before this layer's id is added. A large layer that comes first in its cell gets
        // 0 and a one-cell layer that comes first gets 1, so it lies above a large layer reaching
        // over from a neighbour.
        const int indexInCell = int(shown.views.size()) + (rules->width * rules->height == 1); // above covered parts
        board.CreateLayerView(shown.views.emplace_back(++m_lastViewId), type, LayerType::None, point,
                              {.hitPoints = rules->hitPoints, .indexInCell = indexInCell});
    }
}

void EditorBoard::ShowDetectorEdges() {
    const auto isDetector = [](const LayerView& layer) { return layer.GetLayerType() == LayerType::Detector; };
    const auto detectorAt = [&](int x, int y) {
        // Places outside the board hold no detector, so an area that touches the rim is closed
        // there.
        return m_size.Contains({x, y}) ? Parts().gridView->GetGridObjectView<LayerView>(x, y, isDetector) : nullptr;
    };
    for (int i = 0; i < int(m_cells.size()); ++i) {
        const Point point = m_size.ToPoint(i);
        const auto detector = detectorAt(point.x, point.y);
        if (!detector) continue;
        const auto endsAt = [&](int dx, int dy) { return !detectorAt(point.x + dx, point.y + dy); };
        const auto turnsAt = [&](int dx, int dy) {
            // A corner is drawn where both sides end, or where both go on but the diagonal cell is
            // missing. If just one side ends, the edge runs straight on and needs no corner.
            return endsAt(dx, 0) == endsAt(0, dy) && (endsAt(dx, 0) || endsAt(dx, dy));
        };
        // The order is fixed: four sides, then four corners. A detector standing alone has all
        // eight active.
        detector->SetEdgesActive({endsAt(-1, 0), endsAt(1, 0), endsAt(0, 1), endsAt(0, -1), turnsAt(-1, 1),
                                  turnsAt(1, 1), turnsAt(-1, -1), turnsAt(1, -1)});
    }
}

void EditorBoard::ShowPaths() {
    Remove(m_paths);
    const Ref<GridView> board = Parts().gridView;
    for (const ShownCell& shown : m_cells) {
        // Empty places and instructions have no view and cannot be the head of a path.
        const auto head =
            shown.ofTile.views.empty() ? nullptr : board->GetGridObjectView<TileView>(shown.ofTile.views[0]);
        if (!head || !head->Config()->HasComponent(ComponentType::Path)) continue;
        const auto visuals = head->GetVisual<ITilePathVisuals>();
        // Heads without pieces of their own fall back to the shared config set by the scene.
        const auto config = head->get<TilePathViewConfig>() ? head->get<TilePathViewConfig>() : m_withoutPathPieces;
        if (!visuals) continue;

        // The visuals expect a tile instance as in play, so one is built for this call with the id
        // of the view. The cell is declared first and therefore outlives the instance that points
        // to it.
        Cell cell(head->Position(), true, false, false);
        Core::GameShared::TileInstance instance;
        instance.SetId(head->id);
        instance.ResetCell(&cell);
        const GenericList<Point>& path = head->GroupedTile()->path;
        // A head without a path is its own end.
        const Point last = path.IsEmpty() ? head->Position() : path[path.Count() - 1];
        const auto end = board->GetGridObjectView<TileView>(last.x, last.y);
        visuals->CreateEditorVisuals(instance, path, *config, end ? end->object() : nullptr, transform(),
                                     m_paths.objects, [board](Point point) { return board->PointToPosition(point); });
    }
}

// What lies over the cells

void EditorBoard::AddBelts(const GenericList<LevelEditorLevelData::ConveyorBeltConfig>& belts) {
    const GridBlueprintMapping& pieces = *Parts().blueprints;
    for (int index = 0; index < belts.Count(); ++index) {
        const auto& config = belts[index];
        // The first and last flow tiles are read below, so a belt without any is passed over.
        if (config.flowTiles.IsEmpty()) continue;
        ConveyorBelt belt = LevelEditorLevelData::GetConveyorBelts({config})[0];
        try {
            belt.BuildFlow();
        } catch (const std::exception&) { // half typed; the pieces that have no picture show it
        }

        // Taken after BuildFlow, from the belt that was built and not from the config.
        const int last = belt.flowTiles.Count() - 1;
        for (int i = 0; i <= last; ++i) {
            const ConveyorBelt::FlowTile& tile = belt.flowTiles[i];
            const SceneObject blueprint = pieces.FindConveyorBeltBlueprint(tile);
            const SceneObject object = AddObject(blueprint, {tile.x, tile.y}, m_marks);
            // Without a picture the marker is an empty object, and the text makes it visible.
            if (!blueprint) AddText("belt?", object, {});
            const auto marker = object->add<LevelEditorConveyor>();
            marker->conveyorBelt = config;
            // The position in the level's list: skipped belts still count, so with an empty second
            // belt the third one carries 2.
            marker->conveyorIndex = index;
            marker->flowIndex = i;
            marker->flowTile = tile;
            if (i == 0) marker->warpIn = config.warpIn;
            // On a belt of one tile the same marker carries both warps.
            if (i == last) marker->warpOut = config.warpOut;
        }
        if (const auto entry = pieces.FindConveyorBeltInputBlueprint(belt.flowTiles[0], belt.warpIn)) {
            // The piece stands on the warp's own point, not on the first flow tile. The warp is
            // read only once a piece has been found for it.
            AddObject(entry, belt.warpIn->point, m_marks);
        }
        if (const auto exit = pieces.FindConveyorBeltOutputBlueprint(belt.flowTiles[last], belt.warpOut)) {
            AddObject(exit, belt.warpOut->point, m_marks);
        }
    }
}

void EditorBoard::AddMarks(const LevelEditorLevelData& level, int board) {
    const auto& areas = level.subGrids[board].expansionAreas;
    for (int i = 0; i < areas.Count(); ++i) {
        for (const Point point : areas[i].area) {
            const SceneObject veil = AddObject(Parts().editorBlueprints->GetExpansionAreaView(), point, m_marks);
            // Shown from 1, while the list counts from 0: the first area reads A1.
            AddText("A" + std::to_string(i + 1), veil, AreaPlace);
        }
    }
    // Placements belong to the level and not to one board, so they appear whichever board is
    // shown. They are stored as cell indices, which m_size turns into points; it must already have
    // the level's size.
    for (const auto& placement : level.config.preGameBoosterPlacement) {
        for (const int cell : placement.points) {
            AddText(BoosterInitials(placement.id), AddObject(m_placementMark, m_size.ToPoint(cell), m_marks),
                    BoosterPlace);
        }
    }
    // Also kept for the whole level, but as points.
    for (const Point point : level.respawningTiles) {
        const auto modifier = AddObject(nullptr, point, m_marks)->add<Modifier>();
        modifier->position = point;
        modifier->ModifierType = Modifier::Type::RespawningTile;
        AddText("R", modifier->object(), ModifierPlace);
    }
}

} // namespace Dunmere::LevelEditor
