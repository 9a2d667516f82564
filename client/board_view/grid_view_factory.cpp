/*
 * Builds the views of cells, tiles, layers, belts and expansion areas from pooled objects, enters
 * them in the board's containers and takes them down again. A new view gets its transform reset,
 * is initialised, given its data and finished with PostInit; grid objects share one builder for
 * the common part. Taking one down first removes it from the record of what lies in which cell,
 * then disposes of it and hands the object to the pool. Erasing it from the container that owns it
 * is left to the caller. Preloading fills the pools according to the static data and to the layers
 * already on the board.
 */
#include "client/board_view/grid_blueprint_mapping.h"
#include "client/board_view/grid_view.h"
#include "client/board_view/views/cell_view.h"
#include "client/board_view/views/expansion_area_view.h"
#include "client/board_view/views/layer_view.h"
#include "client/board_view/views/tile_view.h"
#include "client/board_view/visuals/visuals.h"
#include "client/common.h"
#include "client/data/configuration/game_data.h"
#include "client/framework/support/scene_object_extensions.h"
#include "client/level/game_state_manager.h"
#include "client/piece_visuals/boosters/booster_blocker_view.h"
#include "client/piece_visuals/layers/conveyor_view.h"
#include "client/piece_visuals/layers/tiled_layer_visuals.h"
#include "client/piece_visuals/objectives/meta_collectible_visuals.h"
#include "core/board/config/sub_grid.h"
#include "core/board/model/cell.h"
#include "core/board/model/grid.h"
#include "core/mechanics/terrain/conveyor_belt.h"

#include <stdexcept>

// Makes and removes the views of the board. All of them come from pools.

namespace Dunmere {

using Kesmar::SceneObjectPool;

template<class Map, class Key, class Value> static void Register(Map& map, const Key& key, const Value& value) {
    // emplace leaves an existing entry alone, so a second view with the same key throws instead of
    // pushing out the first, which could then no longer be found for removal.
    if (!map.emplace(key, value).second) throw std::logic_error("A view is registered twice: " + std::to_string(key));
}

// Position, scale and angles are all set because a pooled object keeps those of its last use. The
// position is relative to the grid's parent.
template<class T> Ref<T> GridView::NewElementView(SceneObject blueprint, Vector3 position) {
    const SceneObject instance = SceneObjectPool::New(blueprint);
    const auto place = instance->transform();
    place->setParent(m_gridParent);
    place->setLocalPosition(position);
    place->setLocalScale({1, 1, 1});
    place->setLocalAngles({});
    return instance->get<T>();
}

// The part that tiles and layers have in common. Init comes before the visuals, hit points and
// position are set. visuals may be null for a type without any, and config for a type without
// settings. A view that is not added to the grid is missing from m_gridObjects, so neither
// DestroyGridObjectView nor Clear finds it and its maker has to give it back.
template<class T, class Config>
Ref<T> GridView::NewGridObjectView(SceneObject blueprint, int id, Point position, const TileViewOptions& options,
                                   const VisualsBlueprints* visuals, const Config* config) {
    const Ref<T> view = NewElementView<T>(blueprint, PointToPosition(position));
    if (options.addToGrid) Register(m_gridObjects, id, view->object());
    view->object()->setName("[" + std::to_string(id) + "] " + std::string(Base::shortTypeName<T>()));
    view->id = id;
    view->SetIsOnGrid(options.addToGrid);
    view->Init(this);
    view->SetObjectiveValue(options.objectiveValue);
    view->SetChildObjectiveValue(options.childObjectiveValue);
    if (visuals) {
        for (const Ref<Visuals>& look : *visuals) view->AddVisuals(look);
    }
    view->SetHitPoints(options.hitPoints);
    view->SetPosition(position);
    view->SetConfig(config);
    return view;
}

Ref<TileView> GridView::CreateTileView(int id, const GroupedTile& groupedTile, TileType objectiveAlias,
                                       MatchGroup group, Point position, const TileViewOptions& options) {
    const auto data = Data::GameData::Get()->staticConfig->GetTileData(groupedTile->type);
    const auto view =
        NewGridObjectView<TileView>(data->View()->object(), id, position, options,
                                    GetTileVisuals(groupedTile->type, group), GetConfig(groupedTile->type));
    view->SetTile(groupedTile, objectiveAlias, group);
    // Get or add, because a pooled object may still carry the component from an earlier life.
    if (options.isBoosterBlocker) Kesmar::GetOrAddComponent<BoosterBlockerView>(view->object());
    view->SetSortingOrder(0);
    view->PostInit(group);
    // Fired last, so listeners see a finished view, and not at all for tiles that stand outside
    // the grid.
    if (options.addToGrid) OnTileViewCreated.fire(view);
    return view;
}

Ref<LayerView> GridView::CreateLayerView(int id, LayerType type, LayerType objectiveAlias, Point position,
                                         const LayerViewOptions& options) {
    const auto data = Data::GameData::Get()->staticConfig->GetLayerData(type);
    // Puts the layer's options in the form the shared builder takes; fields not named here keep
    // their defaults.
    const TileViewOptions common{options.hitPoints, options.objectiveValue, 0};
    const auto view = NewGridObjectView<LayerView>(data->View()->object(), id, position, common, GetLayerVisuals(type),
                                                   GetConfig(type));
    view->SetLayer(type, objectiveAlias, options.indexInCell);
    view->SetSortingOrder(0);
    view->PostInit(MatchGroup::None);
    OnLayerViewCreated.fire(view);
    return view;
}

// The view lets go of its own things while it still has its object; after that the object belongs
// to the pool and must not be used through the old reference.
static void GiveBack(const Ref<ElementView>& view, bool immediate) {
    view->Dispose(immediate);
    SceneObjectPool::Dispose(view->object(), immediate);
}

// No cell may know it any longer: its next life is in another one.
void GridView::Remove(Ref<ElementView> view, bool immediate) {
    // Has to come before GiveBack, as it needs the position the view still has. The empty third
    // argument means that there is no new place.
    ElementMoved(view, view->Position(), {});
    GiveBack(view, immediate);
}

void GridView::DestroyGridObjectView(int id) {
    const auto view = GetGridObjectView<GridObjectView>(id);
    // An unknown id is ignored, so destroying something twice does no harm.
    if (!view) return;
    Remove(view, false);
    m_gridObjects.erase(id);
}

// A cell that does not exist gets a view as well, from a blueprint of its own. Code that looks for
// real cells must therefore ask Exists and not just whether there is a view.
Ref<CellView> GridView::CreateCellView(Point position, bool exists, bool isRescueExit, int spawnerGroup) {
    const auto view =
        NewElementView<CellView>(m_blueprintMapping->FindCellBlueprint(exists), PointToPosition(position));
    view->Init(this);
    view->SetCell(position, exists, spawnerGroup);
    view->SetRescueExit(isRescueExit);
    // Places the cell again with its depth added, since the builder was given the plain board
    // position.
    view->transform()->setLocalPosition(PointToPosition(position) + Vector3(0, 0, CELL_Z));
    Register(m_cells, PointToCellIndex(position), view);
    view->PostInit(MatchGroup::None);
    return view;
}

void GridView::DestroyCellView(Point position) {
    const auto found = m_cells.find(PointToCellIndex(position));
    if (found == m_cells.end()) return;
    // Copied before the erase, which destroys the map entry that found points to.
    const Ref<CellView> view = found->second;
    m_cells.erase(found);
    Remove(view, false);
}

void GridView::CreateGridFrame(bool openTop, bool openBottom) {
    CreateGridFrame(*m_gameStateManager->GetGridCopy(), openTop, openBottom);
}

// Tells every cell which of its eight neighbours exist. It reads the cell views, so it must run
// after they have been made, and again when cells are added or removed.
void GridView::CreateGridFrame(const Grid& grid, bool openTop, bool openBottom) {
    const auto exists = [this](int x, int y) {
        const auto cell = GetCellView(x, y);
        return cell && cell->Exists();
    };
    for (const auto& [index, cell] : m_cells) {
        const auto [x, y] = CellIndexToPoint(index);
        // An open edge counts as if the board went on beyond it. With a height of 9 and openTop, a
        // cell in row 8 is told that its three upper neighbours exist.
        const bool top = openTop && y + 1 == grid.Height();
        const bool bottom = openBottom && y == 0;
        // The order is the upper three from left to right, then left and right, then the lower
        // three from left to right. Beyond the board there is no view, which counts as not
        // existing.
        cell->SetBorder({exists(x - 1, y + 1) || top, exists(x, y + 1) || top, exists(x + 1, y + 1) || top,
                         exists(x - 1, y), exists(x + 1, y), exists(x - 1, y - 1) || bottom, exists(x, y - 1) || bottom,
                         exists(x + 1, y - 1) || bottom});
    }
}

void GridView::CreateExpansionAreaView(const ExpansionArea& area) {
    if (GetExpansionAreaViews(area)) throw std::logic_error("An area is registered twice");
    std::vector<Point> points;
    // Collected in full before the first view is made, because each view is given the whole area
    // along with its own point.
    for (const int index : area->area) points.push_back(CellIndexToPoint(index));
    // The entry is added before its views are filled in. The reference stays valid as long as
    // nothing else is added to m_expansionAreaViews inside the loop.
    auto& views = m_expansionAreaViews.emplace_back(area, std::vector<Ref<ExpansionAreaView>>()).second;
    for (const Point point : points) {
        const auto view =
            NewElementView<ExpansionAreaView>(m_blueprintMapping->GetExpansionAreaView(), PointToPosition(point));
        view->Init(this);
        view->SetPosition(point);
        view->SetExpansionArea(points, area->objectives, point);
        view->PostInit(MatchGroup::None);
        views.push_back(view);
    }
}

void GridView::DestroyExpansionAreaView(const ExpansionArea& area) {
    const auto* views = GetExpansionAreaViews(area);
    if (!views) return;
    // views points into the entry, so the entry may be erased only after this loop.
    for (const auto& view : *views) Remove(view, false);
    std::erase_if(m_expansionAreaViews, [&](const auto& entry) { return entry.first == area; });
}

void GridView::DestroyConveyorBelts(bool immediate) {
    if (!m_conveyors) return;
    for (const ConveyorViewGroup& group : *m_conveyors) {
        for (const auto& view : group.views) Remove(view, immediate);
        for (const auto& end : {group.input, group.output}) {
            // makeEnd leaves an end null when its blueprint is missing, and a belt without entry
            // or exit has none.
            if (end) Remove(end, immediate);
        }
    }
    m_conveyors.reset();
}

// Replaces whatever belts there are. Null just removes them and leaves m_conveyors without a
// value, while an empty list leaves it with an empty one.
void GridView::CreateConveyorBelts(const GenericList<ConveyorBelt>* belts) {
    DestroyConveyorBelts(false);
    if (!belts) return;
    m_conveyors.emplace();
    for (const ConveyorBelt& belt : *belts) m_conveyors->push_back(CreateConveyor(belt));
}

GridView::ConveyorViewGroup GridView::CreateConveyor(const ConveyorBelt& belt) {
    ConveyorViewGroup group{.id = belt.id};
    for (const ConveyorBelt::FlowTile& tile : belt.flowTiles) {
        const SceneObject blueprint = m_blueprintMapping->FindConveyorBeltBlueprint(tile);
        if (!blueprint) { // the level's belt jumps here
            Engine::Log::error("Missing conveyor belt piece at " + Point(tile.x, tile.y).ToString());
            continue;
        }
        // Gives each piece a depth of its own: a smaller z lies further in front, so lower rows
        // cover higher ones and, within a row, right covers left. Leaving out CONVEYOR_Z, (0, 2)
        // gets 20 and (9, 3) gets 30 - 9 = 21, so rows stay apart for columns 0 to 9.
        const float depth = 10 * float(tile.y) + CONVEYOR_Z - float(tile.x);
        const auto view =
            NewElementView<ConveyorView>(blueprint, PointToPosition(tile.x, tile.y) + Vector3(0, 0, depth));
        view->Init(this);
        view->PostInit(MatchGroup::None);
        view->SetPosition({tile.x, tile.y});
        group.views.push_back(view);
    }
    // Makes the piece at either end of a belt. A missing blueprint is logged and gives null, so
    // the rest of the belt is still built.
    const auto makeEnd = [this](SceneObject blueprint, Point point) -> Ref<ElementView> {
        if (!blueprint) {
            Engine::Log::error("Missing conveyor belt end at " + point.ToString());
            return nullptr;
        }
        const auto view =
            NewElementView<ElementView>(blueprint, PointToPosition(point) + Vector3(0, 0, CONVEYOR_Z + float(point.y)));
        view->Init(this);
        view->PostInit(MatchGroup::None);
        // The order is set first and then passed on to the renderers below; the other way round
        // they would keep the old one.
        view->Sorting().order = GetSortingOrder(point.x, point.y) + 99;
        view->SetPosition(point);
        view->ApplySortingToChildRenderers();
        return view;
    };
    // The entry's look depends on the first piece and the exit's on the last one, so a belt that
    // has either must have at least one flow tile.
    if (belt.HasEntry()) {
        group.input = makeEnd(m_blueprintMapping->FindConveyorBeltInputBlueprint(belt.flowTiles[0], belt.warpIn),
                              belt.warpIn->point);
    }
    if (belt.HasExit()) {
        const auto& last = belt.flowTiles[belt.flowTiles.Count() - 1];
        group.output =
            makeEnd(m_blueprintMapping->FindConveyorBeltOutputBlueprint(last, belt.warpOut), belt.warpOut->point);
    }
    return group;
}

// Adds a collectible's look to an object that is already on the board. If the object or the look
// is missing, this is logged and nothing changes. The last argument is not used.
void GridView::CreateMetaCollectible(int id, const std::string& type, std::int64_t) {
    const auto view = GetGridObjectView<GridObjectView>(id);
    if (!view) {
        return Engine::Log::error("Cannot add a meta collectible to a non-existent object: " + std::to_string(id));
    }
    const auto blueprint = m_blueprintMapping->FindMetaCollectibleVisualsBlueprint(type);
    if (!blueprint) return Engine::Log::error("Missing meta collectible visuals: " + type);
    // The type is stored on the look because DestroyMetaCollectible finds it again by that type.
    Engine::as<MetaCollectibleVisuals>(view->AddVisuals(blueprint))->SetType(type);
    view->SetSortingOrder(0);
}

void GridView::DestroyMetaCollectible(int id, const std::string& type) {
    const auto view = GetGridObjectView<GridObjectView>(id);
    if (!view) {
        return Engine::Log::error("Cannot destroy a meta collectible from a non-existent object: " +
                                  std::to_string(id));
    }
    const auto isIt = [&type](const Ref<Visuals>& visuals) {
        // The cast gives null for looks of another kind, so the object's ordinary visuals are not
        // matched.
        const auto collectible = Engine::as<MetaCollectibleVisuals>(visuals);
        return collectible && collectible->Type() == type;
    };
    view->DisposeVisuals(isIt, true);
}

// The template of the board says of what there are many. Of whatever else a level may come up with, there are a few.
void GridView::PreLoad() {
    // A set, because many tiles share a view or a look; each blueprint is then asked for once with
    // a count of 5, and not 5 for each tile that uses it.
    std::unordered_set<SceneObject> pieces;
    const auto add = [&pieces](const auto& view, const VisualsBlueprints& looks) {
        if (view) pieces.insert(view->object());
        for (const auto& look : looks) {
            if (look) pieces.insert(look->object()); // a missing one is reported by the view that needs it
        }
    };
    const auto data = Data::GameData::Get()->staticConfig;
    for (const auto& tile : data->tileData) {
        if (!tile) continue; // said when the data was read
        for (const auto& entry : tile->AllVisuals()) add(tile->View(), entry.visuals);
    }
    for (const auto& layer : data->layerData) {
        if (layer) add(layer->View(), layer->Visuals());
    }

    std::vector<SceneObjectPool::PreloadConfig> preloads = m_preloads;
    for (const SceneObject& piece : pieces) preloads.push_back({piece, 5});

    // A surface that lies on the board may grow over all of it.
    std::unordered_set<LayerType> surfaces;
    // Includes the types a surface merges with, even if none of them is on the board yet. On a
    // board of 81 cells, each look of such a type is preloaded 81 times.
    for (const auto& layer : GetGridObjectViews<LayerView>()) {
        const auto surface = layer->GetVisual<TiledLayerVisuals>();
        if (!surface) continue;
        surfaces.insert(layer->GetLayerType());
        surfaces.insert(surface->MergeWithTypes().begin(), surface->MergeWithTypes().end());
    }
    for (const LayerType type : surfaces) {
        for (const auto& look : *GetLayerVisuals(type)) preloads.push_back({look->object(), int(m_cells.size())});
    }
    SceneObjectPool::PreLoad(preloads);
}

// Takes one tile with its visuals from the pools and leaves it inactive in view. The result is
// true if at least one pool had no instance to offer, so something new had to be made. Without
// data or a view for the type it returns false and view is null. The tile is not registered, so
// the caller has to return it through FreePreLoaded.
bool GridView::PreLoad(const GroupedTileType& groupedTile, Ref<TileView>& view) {
    view = nullptr;
    const auto data = Data::GameData::Get()->staticConfig->GetTileData(groupedTile.type);
    if (!data || !data->View()) return false;

    // Asked before New, which may take the last instance; the same goes for the looks and
    // AddVisuals below.
    bool isNew = !SceneObjectPool::HasInstances(data->View()->object());
    view = SceneObjectPool::New(data->View()->object())->get<TileView>();
    view->Init(this);
    if (const VisualsBlueprints* looks = GetTileVisuals(groupedTile.type, MatchGroup::None)) {
        for (const Ref<Visuals>& look : *looks) {
            isNew = isNew || (look && !SceneObjectPool::HasInstances(look->object()));
            view->AddVisuals(look);
        }
    }
    view->object()->setActive(false);
    return isNew;
}

// Goes past Remove because PreLoad gave the tile no place on the board, so there is no cell to
// take it from.
void GridView::FreePreLoaded(Ref<TileView> view) { GiveBack(view, true); }

// Empties the board for good: running tweens, views, locks and queued work. ClearGrid at the end
// does the cells and belts.
void GridView::Clear() {
    Engine::Tweens::cancelAll(object());
    // exchange empties the member before the first view is disposed of, so code called meanwhile
    // finds no half-removed objects and cannot upset the loop. GiveBack is enough here, as the
    // record by cell is cleared in one go afterwards.
    for (const auto& [id, object] : std::exchange(m_gridObjects, {})) GiveBack(object->get<GridObjectView>(), true);
    m_elementsByCell.clear();
    for (const auto& [area, views] : std::exchange(m_expansionAreaViews, {})) {
        for (const auto& view : views) Engine::destroy(view->object());
    }
    m_lockedTiles.clear();
    m_elevationTweens.clear();
    m_objectiveTweens.clear();
    m_pendingEffectPermissions.clear();
    m_lightningActivationPreLoadQueue.clear();
    if (m_cameraObject) {
        // Cancelled before the position is restored, or a running slide would carry the camera
        // away again.
        Engine::Tweens::cancelAll(m_cameraObject);
        m_cameraObject->transform()->setLocalPosition(m_cameraOriginalPosition);
    }
    ClearGrid();
}

// Takes down cells, belts and expansion areas but leaves tiles and layers alone, so after calling
// it by itself m_gridObjects is as it was.
void GridView::ClearGrid() {
    for (const auto& [index, cell] : std::exchange(m_cells, {})) Remove(cell, true);
    DestroyConveyorBelts(true);
    for (const auto& [area, views] : std::exchange(m_expansionAreaViews, {})) {
        for (const auto& view : views) Remove(view, true);
    }
}

// Null means that the type has no data; the builder then adds no visuals.
const GridView::VisualsBlueprints* GridView::GetTileVisuals(TileType type, MatchGroup group) const {
    const auto data = Data::GameData::Get()->staticConfig->GetTileData(type);
    return data ? data->GetTileVisuals(group) : nullptr;
}

const GridView::VisualsBlueprints* GridView::GetLayerVisuals(LayerType type) const {
    const auto data = Data::GameData::Get()->staticConfig->GetLayerData(type);
    // Points into the static data: the list is not copied and must not be freed.
    return data ? &data->Visuals() : nullptr;
}

const GridObjectConfig* GridView::GetConfig(TileType type) const {
    // Looked up with find, as many types may have no entry and null is a valid answer that is
    // passed on to SetConfig.
    const auto found = m_tileConfigs.find(type);
    return found != m_tileConfigs.end() ? found->second : nullptr;
}

const GridObjectConfig* GridView::GetConfig(LayerType type) const {
    const auto found = m_layerConfigs.find(type);
    return found != m_layerConfigs.end() ? found->second : nullptr;
}

} // namespace Dunmere
