/*
 * Shows on a generator small views of the tiles that its spawner may give. PostInit reads the
 * spawner group of the cell from a copy of the grid, collects the tiles marked for showing and
 * places a view for each on an anchor. These views stay out of the grid, so this class keeps them
 * in m_views and has to dispose of them itself.
 */
#include "client/piece_visuals/sprites/spawner_group_generator_visuals.h"

#include "client/board_view/grid_view.h"
#include "client/board_view/views/tile_view.h"
#include "client/framework/components/scene_object_pool.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/piece_visuals/boosters/booster_blocker_view.h"
#include "core/board/config/level_configuration.h"
#include "core/board/config/tile_groups.h"
#include "core/board/control/grid_object_factory.h"
#include "core/board/model/cell.h"
#include "core/board/model/grid.h"

namespace Dunmere {

using namespace Core::GameShared;

using Descriptor = std::shared_ptr<const GroupedTileType>;

// What the spawner above a cell shows of what it gives.
static std::vector<Descriptor> ShownTiles(GameStateManager& level, Point point) {
    // The cell has no view yet when its pieces get theirs.
    const auto grid = level.GetGridCopy();
    const auto* cell = grid->Get(point.x, point.y);
    // A cell that is not there counts as one without a spawner, and nothing is shown.
    const int spawner = cell ? cell->SpawnerGroup() : -1;
    if (spawner < 0) return {}; // a level has put the generator where nothing comes from above, or lets it fall in
    const auto spawners = TileSpawnerGroup::InitGroups(level.LevelConfiguration().spawnerGroups);
    const auto groups = RandomTileGroup::InitGroups(level.LevelConfiguration().tileGroups);
    std::vector<Descriptor> shown;
    const auto addShown = [&shown](const GenericList<AllowedNewTile>& tiles) {
        for (const AllowedNewTile& tile : tiles) {
            if (tile.showInGenerator) shown.push_back(tile.runtimeGroupedTile);
        }
    };
    // The tiles of the spawner itself come first, then those of its groups, so the groups are the
    // first to lose tiles when room runs out. A tile listed in both is shown twice.
    addShown(spawners[spawner].tiles);
    for (const auto& entry : spawners[spawner].tileGroups) addShown(groups[entry.group].tiles);
    return shown;
}

void SpawnerGroupGeneratorVisuals::PostInit(MatchGroup group) {
    SpriteVisuals::PostInit(group);
    if (const Ref<GameScene> scene = GameScene::Instance()) {
        auto shown = ShownTiles(*scene->GameStateManager(), m_view->Position());
        if (shown.size() > m_itemAnchors.size()) shown.resize(m_itemAnchors.size()); // there is no room for more
        // The layout depends on how many are shown: three tiles use the entry at index 2. With no
        // tiles the loop does not run, so the index never falls below zero.
        for (const auto& tile : shown) AddGeneratedTile(tile, m_itemAnchors[shown.size() - 1]);
    }
    SetSortingLayer("GridGenerators");
    // On the same layer the small tiles are given 1, 2, 3 and so on, which leaves the sprites of
    // the generator far beneath them.
    SetSortingOrder(-10000);
}

void SpawnerGroupGeneratorVisuals::AddGeneratedTile(const Descriptor& tile, const AnchorConfig& anchors) {
    // Counted from the views made so far, which picks the anchor and the order; it starts at 0
    // only if m_views was empty.
    const int index = int(m_views.size());
    const Ref<TileView> view =
        m_view->GridView()->CreateTileView(0, tile, TileType::None, GridObjectFactory::GroupFromDescriptor(*tile),
                                           m_view->Position(), {.hitPoints = tile->hp, .addToGrid = false});
    const Ref<Engine::Transform> place = view->transform();
    // A layout needs an anchor for each of its tiles, as at() throws when the index is past the
    // end.
    place->setParent(anchors.anchors.at(std::size_t(index)), Engine::Keep::Local);
    place->setLocalPosition({});
    place->setLocalAngles({});
    place->setLocalScale({1, 1, 1});
    if (const auto blocker = view->get<BoosterBlockerView>()) blocker->setEnabled(false);
    view->SetSortingLayer("GridGenerators");
    view->SetSortingOrder(index + 1);
    m_views.push_back(view);
}

void SpawnerGroupGeneratorVisuals::Dispose(bool immediate) {
    for (const auto& view : m_views) {
        view->Dispose(immediate);
        Kesmar::SceneObjectPool::Dispose(view->object(), immediate);
    }
    // Without this a later PostInit would count on from views that are already disposed of.
    m_views.clear();
    SpriteVisuals::Dispose(immediate);
}

} // namespace Dunmere
