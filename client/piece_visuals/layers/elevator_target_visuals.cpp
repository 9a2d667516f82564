/*
 * Gives an elevator target another picture if the spawner group of its cell has a tile to show in
 * a generator. PostInit starts a coroutine that tries once a frame until the cell has a view, and
 * the choice is then made once.
 */
#include "client/piece_visuals/layers/elevator_target_visuals.h"

#include "client/board_view/grid_view.h"
#include "client/board_view/views/cell_view.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "core/board/config/level_configuration.h"
#include "core/board/config/tile_groups.h"

#include <algorithm>

namespace Dunmere {

// Numbers that the level does not have show nothing.
static bool ShowsGenerator(const LevelConfiguration& level, int spawnerGroup) {
    // Only the upper end is checked here; the caller keeps negative numbers out. With three
    // groups, 3 is already too high.
    if (!level.spawnerGroups || spawnerGroup >= level.spawnerGroups->Count()) return false;
    const auto anyShown = [](const auto& tiles) {
        return std::any_of(tiles.begin(), tiles.end(), [](const auto& tile) { return tile.showInGenerator; });
    };
    const auto& spawner = (*level.spawnerGroups)[spawnerGroup];
    // The spawner's own tiles decide alone if it has any; its tile groups count only when it has
    // none.
    if (!spawner.tiles.IsEmpty()) return anyShown(spawner.tiles);
    return std::any_of(spawner.tileGroups.begin(), spawner.tileGroups.end(), [&](const auto& entry) {
        // An entry with a wrong number is skipped, and the search goes on.
        const bool exists = level.tileGroups && entry.group >= 0 && entry.group < level.tileGroups->Count();
        return exists && anyShown((*level.tileGroups)[entry.group].tiles);
    });
}

void ElevatorTargetVisuals::PostInit(MatchGroup group) {
    SpriteVisuals::PostInit(group);
    RunGameGridCoroutine(object(), CoSetUp());
}

Task ElevatorTargetVisuals::CoSetUp() {
    while (!SetupAlternativeSprite()) co_yield nullptr;
}

bool ElevatorTargetVisuals::SetupAlternativeSprite() {
    const Ref<GridView> board = m_view->GridView();
    const Ref<CellView> cell = board->GetCellView(m_view->Position());
    if (!cell) return false;
    if (cell->SpawnerGroup() >= 0 && ShowsGenerator(board->LevelConfig(), cell->SpawnerGroup())) {
        alternativeSpriteRenderer->sprite = alternativeSprite;
    }
    // True means that the question is settled, even if the picture stayed as it was.
    return true;
}

} // namespace Dunmere
