#include "client/board_view/grid_view.h"
#include "client/level/game_scene.h"
#include "client/level/level_app.h"
#include "engine/drawing/camera.h"
#include "support/accepted_picture.h"

#include <gtest/gtest.h>

using namespace Dunmere;
using Engine::Vector2;
using Engine::Vector3;

// The scenes, the state manager, the playback and the interface wait for one another here.
TEST(LevelOpening, GoesFromTheFirstSceneToThePlayersTurn) {
    LevelApp app;
    app.untilTurn();
    EXPECT_EQ(app.signals().back(), "Ingame.LevelLoaded");
    app.expectBoardShowsEngine();
}

// All of the board shows, whatever the form of the screen.
TEST(LevelOpening, FitsEveryScreen) {
    for (const Vector2 screen : {Vector2{1000, 750}, Vector2{1334, 750}, Vector2{1666, 750}}) {
        LevelApp app(Engine::Drawing::Off, screen);
        app.untilTurn();
        const auto board = GameScene::Instance()->GridView();
        const auto camera = Engine::Camera::main();
        const auto toScreen = [&](Vector3 place) {
            return Vector2(camera->worldToViewport(board->transform()->toWorld().point(place)));
        };
        const Vector2 low = toScreen(board->PointToPosition(0, 0) - Vector3(0.5f, 0.5f));
        const Vector2 high = toScreen(board->PointToPosition(board->GridWidth(), board->GridHeight()) - Vector3(0.5f, 0.5f));
        EXPECT_TRUE(low.x > 0 && low.y > 0 && high.x < 1 && high.y < 1) << screen.x << ": " << low.x << " " << high.x;
        EXPECT_NEAR(low.x + high.x, 1, 1e-3f);
    }
}
