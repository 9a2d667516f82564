/*
 * Opens a level, waits for the player's turn, and then lets a test work on the board's views
 * directly instead of through moves. Views are found by their type and cell, and tasks run as
 * coroutines on the board's own object.
 */
#pragma once

#include "client/board_view/grid_view.h"
#include "client/board_view/views/layer_view.h"
#include "client/board_view/views/tile_view.h"
#include "client/common.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/level/game_scene.h"
#include "client/level_ui/hud/hud_objective_list.h"
#include "client/support/level_app.h"
#include "core/board/config/object_config.h"
#include "core/board/config/objective.h"
#include "engine/drawing/scene/sprite_renderer.h"

#include <string>

namespace Dunmere {

// A level at rest, whose views are told of things that the rules have not done.
class StagedLevel : public LevelApp {
public:
    explicit StagedLevel(const std::string& level, Engine::Drawing drawing = Engine::Drawing::Off) : LevelApp(drawing) {
        open(level, 1);
        untilTurn();
        // Taken only now, because the grid view is reached through the GameScene that opening the
        // level brings up.
        board = GameScene::Instance()->GridView();
    }

    Ref<TileView> tileAt(Point cell) const { return board->GetGridObjectView<TileView>(cell.x, cell.y); }
    Ref<LayerView> layerAt(Point cell) const { return board->GetGridObjectView<LayerView>(cell.x, cell.y); }
    Ref<LayerView> addLayer(LayerType type, Point cell) {
        // Each added layer gets an id of its own, 100000 for the first and 100001 for the next.
        return board->CreateLayerView(m_nextId++, type, type, cell, {});
    }
    Running start(Task task) const { return RunGameGridCoroutine(board->object(), std::move(task)); }
    // Reads the number from the objective's item in the view, so it shows what the views have
    // counted.
    std::int64_t counted(ObjectiveType type) const { return board->GetObjectiveItem(type)->Status().current; }

    Ref<GridView> board;

private:
    int m_nextId = 100000;
};

} // namespace Dunmere
