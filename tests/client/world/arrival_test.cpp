/*
 * Brings a player into the world scene in different ways and checks what is shown and signalled
 * there. The first test loads the scene directly with each level result, the second ends the
 * program in the middle of a level and starts it again on the same data, and the third demands an
 * update while the player lands. They steer the game through `CareerApp` and then read signals,
 * log, popups and the active state of objects, so the log is cleared before an arrival whose lines
 * are counted or must be missing.
 */
#include "client/data/player.h"
#include "client/framework/signals/game_events.h"
#include "client/level/flows/end_of_content_popups.h"
#include "client/scenes/scene_manager.h"
#include "client/support/career_app.h"
#include "client/support/world_app.h"
#include "client/world/force_update.h"
#include "client/world/hud/meta_hud.h"
#include "client/world/world_scene.h"
#include "core/meta/managers/meta_game_cheats.h"
#include "engine/device/browser.h"
#include "engine/device/device.h"
#include "support/test_folder.h"

#include <algorithm>
#include <gtest/gtest.h>

using namespace Dunmere;
using Highfold::MetaHUD;
using Kesmar::UI::PopupHost;

namespace {

TEST(Arrival, TellsWhatWasPlayedAndThenShowsTheBars) {
    struct Case {
        const char* what;
        LevelEndReason reason;
        bool isEndOfContent;
        std::vector<std::string> signals; // between the start and `WorldSceneLoaded`
    };
    const Case cases[] = {
        {"first visit", LevelEndReason::None, false, {"WorldSceneLoadingFinished"}},
        {"win", LevelEndReason::Completed, false, {"WorldSceneLevelCompleteFinished"}},
        {"loss", LevelEndReason::Failed, false, {}},
        {"exit", LevelEndReason::Exited, false, {}},
        {"end of content", LevelEndReason::Completed, true, {"WorldSceneLevelCompleteFinished"}},
    };
    CareerApp app;
    // `barsTooEarly` adds one for each reward bar that is already active when `WorldSceneLoaded`
    // comes. It is not reset between the cases, unlike `levelWon`, so one early bar fails its own
    // case and those after it.
    int levelWon = 0, barsTooEarly = 0;
    Signals::Register<GameEvents::WorldSceneLevelCompleteFinished>([&](int level) { levelWon = level; });
    Signals::Register<GameEvents::WorldSceneLoaded>([&] {
        for (const auto& bar : app.find<MetaHUD>()->RewardItems()) barsTooEarly += bar->object()->isActive();
    });
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        const int progress = c.isEndOfContent ? app.config().clientConfig.endOfContentLevelLimit : 6;
        Player::Instance()->GetMetaGame()->Cheats().SetSagaProgress(progress);
        const auto data = std::make_shared<WorldScene::Data>();
        data->levelEndReason = c.reason;
        levelWon = 0;
        app.log().clear();
        SceneManager::LoadScene<WorldScene>(data);
        app.run(2.5f);

        std::vector<std::string> expected = c.signals, signals = app.signals();
        // The frame common to all cases is put around the signals of the case. A win thus expects
        // OnStart, LevelCompleteFinished, Loaded, Ready, and a loss the same without the second.
        // Comparing whole lists catches a wrong order and a repeated signal too.
        expected.insert(expected.begin(), "WorldScene.WorldSceneOnStart");
        expected.insert(expected.end(), {"WorldSceneLoaded", "WorldSceneReady"});
        std::erase_if(signals, [](const std::string& signal) { return !signal.starts_with("WorldScene"); });
        EXPECT_EQ(signals, expected);
        EXPECT_EQ(levelWon, c.reason == LevelEndReason::Completed ? progress : 0);
        EXPECT_EQ(std::ranges::count(app.log().texts(Engine::Log::Info), "[ClientOperationManager] Triggering flush"),
                  1);
        EXPECT_EQ(barsTooEarly, 0);
        EXPECT_TRUE(app.find<MetaHUD>()->Coin()->IsOnScreen());
        EXPECT_EQ(app.find("HUD/Safe/Play")->get<PlayButton>()->Button()->isInteractable(), !c.isEndOfContent);
        EXPECT_EQ(app.find("HUD/Safe/PlayAfterEnd/Body")->isActive(), c.isEndOfContent);
        EXPECT_EQ(PopupHost::IsOpen<EndOfContentStartPopUp>(), c.isEndOfContent);
    }
}

TEST(Arrival, TellsWhoClosedTheWindowInALevelOfTheLostHeart) {
    const TestFolder folder;
    const auto isTold = [](CareerApp& app) { return below(app.find<MetaHUD>(), "Safe/Notes/LostHeart")->isActive(); };
    const auto playATurn = [](CareerApp& app) {
        app.untilLevel();
        app.makeMove();
        app.untilTurn();
    };
    {
        // This program ends with its block, after a move and with no way out taken, and must be
        // gone before the next one opens the same folder.
        CareerApp app(GameOptions{.data = folder.path()});
        EXPECT_FALSE(isTold(app));
        playATurn(app);
    }
    CareerApp app(GameOptions{.data = folder.path(), .secondsLater = 600});
    EXPECT_TRUE(isTold(app));
    app.run(10);
    EXPECT_FALSE(isTold(app));
    // The counterpart: a level left through the game itself brings no note.
    playATurn(app);
    app.leave();
    untilWorldShowsPlayButton(app);
    EXPECT_FALSE(isTold(app));
}

TEST(Arrival, ADemandedUpdateHoldsTheLandingForGood) {
    CareerApp app;
    app.config().forceUpdate = true;
    app.log().clear();
    app.standBefore(2);
    const auto popup = app.waitFor<ForceUpdatePopup>();
    // From here on come the things that might end the wait or open a second popup: a repeated
    // ready call, the back key, a tap beside the panel, `Close` and the answer itself. The answer
    // opens the store page once, yet the popup has to stay.
    WorldScene::Instance()->OnWorldSceneReady();

    app.key(Engine::Key::Back);
    app.tap({40, 40});
    popup->Close();
    app.answer("Panel/Yes");
    EXPECT_EQ(Engine::Browser::opened(), std::vector{"market://details?id=" + Engine::device().appId});
    EXPECT_EQ(PopupHost::PopupCount(), 1);
    EXPECT_TRUE(popup);
    EXPECT_FALSE(app.log().has(Engine::Log::Info, "[LandingLoop] Ending"));
}

} // namespace
