#include "client/board_view/grid_view.h"
#include "client/common.h"
#include "client/framework/views/message_popup.h"
#include "client/framework/views/popup_host.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/scenes/scene_manager.h"
#include "client/support/splash_app.h"
#include "client/support/world_app.h"
#include "content.h"
#include "core/board/config/level_configuration.h"
#include "engine/content/assets.h"
#include "engine/drawing/scene/camera.h"
#include "engine/drawing/scene/sprite_renderer.h"
#include "engine/math/random.h"
#include "support/accepted_picture.h"

#include <algorithm>
#include <gtest/gtest.h>

using namespace Dunmere;

// The scenes, the state manager, the playback and the interface wait for one another here.
TEST(LevelOpening, GoesFromTheFirstSceneToThePlayersTurn) {
    LevelApp app;
    app.load("Splash");
    enterLevelFromWorld(app);
    std::vector<std::string> locks; // each time that they change
    for (int frame = 0; frame < 900; ++frame) {
        app.step();
        if (!GameScene::Instance()) continue;
        std::string now;
        for (const std::string& tag : GameScene::Instance()->InputLocks()) now += tag + " ";
        if (locks.empty() || locks.back() != now) locks.push_back(now);
    }
    const std::string start = "GameView_GameStart ", manager = "GameStateManager_SetInputEnabled ";
    const std::string script = "GameStateManager_ForcedMove "; // the first level has scripted moves
    EXPECT_EQ(locks,
              (std::vector<std::string>{manager + start, manager, script + "GameStateManager_RunCommand " + manager,
                                        script + manager, ""}));
    app.expectBoardShowsEngine();

    std::vector<std::string> level;
    for (const std::string& signal : app.signals()) {
        if (signal.starts_with("Scene") || signal.starts_with("Ingame.Level") ||
            signal.starts_with("Ingame.RunActions"))
            level.push_back(signal);
    }
    EXPECT_EQ(level, (std::vector<std::string>{
                         "SceneChanged", "SceneStarted", "SceneWillChange", // the title screen
                         "SceneChanged", "SceneStarted", "SceneWillChange", // the world tells the flows first
                         "Ingame.RunActionsStarted", "Ingame.LevelLoaded", "SceneChanged", "SceneStarted",
                         "Ingame.RunActionsEnded", "Ingame.RunActionsStarted", "Ingame.RunActionsStarted",
                         "Ingame.RunActionsEnded", // boosters
                     }));
}

// Whatever the shape of the level, its pieces are there before the player hears of it, and then he can make a move.
TEST(LevelOpening, EndsWithTheFirstMoveInEveryKindOfLevel) {
    for (const char* level : {"saga/01", "mechanics/tall_board", "mechanics/three_boards"}) {
        SCOPED_TRACE(level);
        LevelApp app;
        app.open(level, 1);
        app.log().clear(); // without a first scene the scene manager has told of a start at once
        app.untilTurn();
        app.run(0.4f);
        app.expectBoardShowsEngine();
        std::vector<std::string> order;
        for (const std::string& signal : app.signals()) {
            const bool isNews = signal == "Ingame.LevelLoaded" || signal == "SceneStarted" ||
                                signal == "Ingame.HideObjectivesBanner" || signal == "Ingame.LevelStarted";
            if (isNews) order.push_back(signal);
        }
        EXPECT_EQ(order,
                  (std::vector<std::string>{"Ingame.LevelLoaded", "SceneStarted", "Ingame.HideObjectivesBanner"}));

        const auto move = app.engine().GetSuggestedMove(true);
        ASSERT_TRUE(move);
        GameScene::Instance()->GameStateManager()->Move(move->source, move->target);
        app.untilTurn();
        EXPECT_EQ(app.engine().GamePlayMovesMade, 1);
        app.run(0.4f);
        app.expectBoardShowsEngine();
    }
}

// A question mark is the look of what only the rules know. One that still lies under dust would be uncovered.
TEST(LevelOpening, ShowsNoQuestionMarkInAnyLevel) {
    LevelApp app;
    const auto questionMark = Engine::Assets::get<Engine::Sprite>("/art/icons/Unknown");
    for (const std::string& level : Content::LevelOrder()) {
        const auto isLoaded = [&level] {
            const auto game = GameScene::Instance() ? GameScene::Instance()->GameStateManager() : nullptr;
            return game && game->IsLevelLoaded() && game->LevelConfiguration().name == level;
        };
        app.open(std::make_shared<LevelConfiguration>(Content::Read<LevelConfiguration>(level)), 1);
        ASSERT_TRUE(runUntil(app, isLoaded, 10, 0.1f)) << level;
        const auto pictures = GameScene::Instance()->GridView()->getAllInChildren<Engine::SpriteRenderer>();
        EXPECT_EQ(std::ranges::count(pictures, questionMark, &Engine::SpriteRenderer::sprite), 0) << level;
    }
}

// Nobody has to stay where there is no level.
TEST(LevelOpening, LetsThePlayerLeaveWhenTheRulesRefuseTheLevel) {
    LevelApp app;
    auto level = std::make_shared<LevelConfiguration>();
    level->width = level->height = 5; // but no moves
    app.open(level, 1);
    for (int frame = 0; frame < 600 && !Kesmar::UI::PopupHost::Get<MessagePopup>(); ++frame) app.step();
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "The rules have failed: "));
    EXPECT_FALSE(SceneManager::Instance()->IsChangingScene());
    const auto popup = Kesmar::UI::PopupHost::Get<MessagePopup>();
    ASSERT_TRUE(popup);
    app.run(2);
    popup->Close();
    enterLevelFromWorld(app);
    app.untilTurn(); // the world leads to the player's own level
}

// All of the board shows, whatever the form of the screen.
TEST(LevelOpening, FitsEveryScreen) {
    for (const int width : {1000, 1334, 1666}) {
        LevelApp app(Engine::Drawing::InMemory, Vector2(float(width), 750));
        Engine::Random::seed(1); // which background it is
        app.open("saga/01", 1);
        while (!GameScene::Instance() || GameScene::Instance()->IsInputLocked()) app.step(0.1f);
        while (GameScene::Instance()->IsObjectivesBannerVisible()) app.step(0.1f);
        const auto board = GameScene::Instance()->GridView();
        const auto toScreen = [&](float x, float y) {
            return Vector2(Engine::Camera::main()->worldToViewport(board->transform()->toWorld().point({x, y})));
        };
        const Vector2 low = toScreen(-0.5f, -0.5f);
        const Vector2 high = toScreen(float(board->GridWidth()) - 0.5f, float(board->GridHeight()) - 0.5f);
        EXPECT_TRUE(low.x > 0 && low.y > 0 && high.x < 1 && high.y < 1) << width;
        EXPECT_NEAR(low.x + high.x, 1, 1e-3f);
        EXPECT_NEAR(low.y + high.y, 1, 1e-3f);
        expectAccepted(*app.picture(), "level_" + std::to_string(width));
    }
}
