/*
 * Plays power-ups through the interface and compares engine, views and playback at three moments:
 * before the tool, while it is in the air, and after the turn. Tiles are followed by their ids,
 * because the cells are filled again once a tile is gone. The second test leaves out buttons and
 * playback and drives the visuals of the sledgehammer directly, to see which cells of a tall level
 * they light.
 */
#include "client/board_view/grid_view.h"
#include "client/board_view/views/cell_view.h"
#include "client/board_view/views/tile_view.h"
#include "client/board_view/visuals/power_up_activation_visuals.h"
#include "client/common.h"
#include "client/data/player.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/level_ui/hud/power_up_button_view.h"
#include "client/level_ui/inventory/power_up_data.h"
#include "client/playback/game_action_handler.h"
#include "client/support/level_app.h"
#include "client/support/text_level.h"
#include "core/board/config/level_configuration.h"
#include "core/board/model/cell.h"
#include "core/board/model/grid.h"
#include "core/board/model/tile_instance.h"
#include "core/meta/managers/meta_game_cheats.h"
#include "engine/drawing/scene/camera.h"

#include <gtest/gtest.h>

using namespace Core::GameShared;
using namespace Dunmere;

// A button, a touch of the board, and the tool comes down. Only then something happens to the tiles.
TEST(PowerUps, StrikeWhereTheyAreAimed) {
    // The board is 8 wide and 7 high, so the sledgehammer's list holds its target and both ends of
    // row 3 and of column 3. The glove takes nothing: swapping R and B in the row POGRBORG makes
    // no match.
    const struct {
        PowerUpType type;
        Point target;
        std::vector<Point> gone; // tiles that it takes
    } cases[] = {
        {PowerUpType::Hammer, {3, 3}, {{3, 3}}},
        {PowerUpType::Sledgehammer, {3, 3}, {{3, 3}, {0, 3}, {7, 3}, {3, 0}, {3, 6}}},
        {PowerUpType::Glove, {4, 3}, {}},
    };
    for (const auto& [type, target, gone] : cases) {
        SCOPED_TRACE(int(type));
        LevelApp app;
        Player::Instance()->GetMetaGame()->Cheats().SetSagaProgress(20); // all of them are open
        app.open(textLevel({"RGBPORGB", "GBPORGBP", "BPORGPBO", "POGRBORG", "ORGPBORG", "RGBPORGB", "GBPORGBP"}), 1);
        app.untilTurn();
        const auto board = GameScene::Instance()->GridView();
        const auto& handler = *GameScene::Instance()->GameActionHandler();
        const auto idAt = [&app](Point cell) { return app.engine().GetGridCopy()->Get(cell.x, cell.y)->Tile()->Id(); };
        const auto onScreen = [](Vector3 place) { return Vector2(Engine::Camera::main()->worldToScreen(place)); };
        const auto onCell = [&](Point cell) {
            return onScreen(board->transform()->toWorld().point(board->PointToPosition(cell)));
        };
        // The ids have to be read before the tool is used. Afterwards the same cells hold other
        // tiles, and a lookup by cell would find those.
        std::vector<int> hit;
        for (const Point cell : gone) hit.push_back(idAt(cell));
        const int dragged = idAt({3, 3});

        const auto buttons = app.find("HUD/Safe/Right/PowerUps")->getAllInChildren<PowerUpButtonView>();
        // The buttons are expected in the order of the enum, whose first tool has the value 1. A
        // missing button makes at() throw.
        app.tap(onScreen(buttons.at(std::size_t(type) - 1)->transform()->position()));
        if (type == PowerUpType::Glove) {
            // The glove needs a drag from one cell to the other, with a frame after the press and
            // after the move, while the hammers need only a tap.
            app.press(onCell({3, 3}));
            app.step();
            app.move(onCell(target));
            app.step();
            app.release();
        } else {
            app.tap(onCell(target));
        }

        // Nothing below resets this reference, yet it must be false at the end: it is expected to
        // notice that the visuals are gone.
        Ref<PowerUpActivationVisuals> tool;
        for (int i = 0; i < 60 && !tool; ++i) {
            app.step();
            tool = app.find<PowerUpActivationVisuals>();
        }
        ASSERT_TRUE(tool);
        EXPECT_TRUE(handler.HasUpcomingPowerUpActivations());
        app.run(0.2f); // it is still in the air
        for (const int id : hit) EXPECT_FALSE(board->GetGridObjectView<TileView>(id)->IsCollected());

        app.untilTurn();
        app.run(1.5f);
        EXPECT_FALSE(tool);
        EXPECT_FALSE(handler.HasUpcomingPowerUpActivations());
        for (const int id : hit) EXPECT_FALSE(board->GridObjectExists(id));
        // With the glove the dragged tile now lies at the target. For the hammers the target is
        // (3, 3) itself, so the same line demands that another tile has taken the place of the
        // struck one.
        EXPECT_EQ(idAt(target) == dragged, type == PowerUpType::Glove);
        EXPECT_EQ(GameScene::Instance()->GameStateManager()->GetTurnsLeft(), 20); // it costs no move
        app.expectBoardShowsEngine();
    }
}

TEST(PowerUps, TheSledgehammerLightsTheWholeColumnOfATallBoard) {
    LevelApp app;
    app.open("saga/38", 1);
    app.untilTurn();
    const auto board = GameScene::Instance()->GridView();
    const auto lights = [](const Ref<CellView>& cell) {
        const auto all = cell->getAllInChildren<Engine::SpriteRenderer>();
        return std::count_if(all.begin(), all.end(), [](const auto& renderer) { return renderer->enabled(); });
    };
    const int x = board->GridWidth() / 2;
    std::vector<std::pair<Ref<CellView>, std::ptrdiff_t>> unlit;
    // The loop goes by the height of the whole level, since GridHeight() is smaller here. Cells
    // that do not exist or are off screen are left out, and the number of enabled renderers is
    // kept for each of the others.
    for (int y = 0; y < board->LevelConfig().height; ++y) {
        const auto cell = board->GetCellView(x, y);
        if (cell && cell->Exists() && !board->IsOffScreen(x, y)) unlit.emplace_back(cell, lights(cell));
    }
    // The column must reach rows at or above GridHeight(), or the level would not show whether the
    // light follows the visible part of a tall board.
    ASSERT_GE(unlit.back().first->Position().y, board->GridHeight());

    const auto tool = Engine::instantiate(Data::PowerUpData::Find(PowerUpType::Sledgehammer)->Visuals());
    tool->Activate(board, x, unlit.front().first->Position().y, {});
    // The hit is called by hand and no frame passes in between, so a change in the counts comes
    // from these two calls. Each visible cell must gain exactly one enabled renderer.
    tool->AnimationHit();
    for (const auto& [cell, before] : unlit) EXPECT_EQ(lights(cell), before + 1) << cell->Position().ToString();
}
