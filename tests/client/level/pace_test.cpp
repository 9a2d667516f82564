/*
 * Measures in frames how long the board takes to fall after a swap by finger. Each case opens a
 * fresh level, drags a piece onto (1, 1) and then watches the playback's count of upcoming cascade
 * steps rise and return to zero.
 */
#include "client/board_view/grid_view.h"
#include "client/common.h"
#include "client/level/game_scene.h"
#include "client/playback/game_action_handler.h"
#include "client/support/level_app.h"
#include "client/support/text_level.h"
#include "engine/drawing/scene/camera.h"

#include <gtest/gtest.h>

using namespace Dunmere;

// A player waits for nothing: matched pieces leave, or become a booster, and the board falls at once.
TEST(Pace, TheBoardFallsSoonAfterASwap) {
    // The last string is y = 0. Dragging the R from (0, 1) to (1, 1) turns RGRRO into GRRRO, and
    // the R from (1, 2) makes it RRRRO.
    const std::vector<std::string> rows = {"GBPOG", "BRGPB", "RGRRO", "OPBGP"};
    const struct {
        const char* what;
        Point from;
        float seconds; // from the finger's move to the fall; the swap alone takes 0.2
    } cases[] = {{"three", {0, 1}, 0.6f}, {"four, which become a booster", {1, 2}, 0.73f}};
    for (const auto& one : cases) {
        SCOPED_TRACE(one.what);
        LevelApp app;
        app.open(textLevel(rows), 1);
        app.untilTurn();
        const auto on = [](Point cell) {
            const auto board = GameScene::Instance()->GridView();
            return Engine::Camera::main()->worldToScreen(
                board->transform()->toWorld().point(board->PointToPosition(cell)));
        };
        app.press(on(one.from));
        app.step();
        app.move(on({1, 1}));
        app.release();
        const auto playback = GameScene::Instance()->GameActionHandler();
        int frames = 0;
        // Both loops share one count. If no cascade comes, it ends at 120 frames, which is 2
        // seconds and fails; a limit of 0.6 lets 35 frames pass but not 36.
        for (; frames < 120 && playback->UpcomingCascadeSteps() == 0; ++frames) app.step();
        for (; frames < 120 && playback->UpcomingCascadeSteps() > 0; ++frames) app.step();
        EXPECT_LT(float(frames) / 60, one.seconds);
    }
}
