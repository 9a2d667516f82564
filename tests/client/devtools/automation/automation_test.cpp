/*
 * Lets the automation play the game by itself and judges the outcome from outside: by the player's
 * level, the log, the requests at the test server and the files that a run leaves for success or
 * error. AutomatedApp prepares the build settings, loads the splash scene and logs in; a test then
 * moves time on with playUntil until its condition holds, the run pauses or the time is up. Tests
 * that need a special situation cheat or break something between two such calls. The last tests
 * check the analytics files without a run and play the whole content on request.
 */
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/devtools/automation/analytics_validation.h"
#include "client/devtools/automation/tessik_automation_hud.h"
#include "client/devtools/cheats/debug_popup.h"
#include "client/framework/platform/build_info.h"
#include "client/framework/signals/ingame_events.h"
#include "client/framework/views/popup_host.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/online/session/session_manager.h"
#include "client/online/startup/player_login_system.h"
#include "client/scenes/scene_manager.h"
#include "client/services/analytics/analytics.h"
#include "client/support/set_field.h"
#include "client/support/splash_app.h"
#include "client/support/test_server.h"
#include "client/support/world_app.h"
#include "client/world/world_scene.h"
#include "core/board/config/consumable_type.h"
#include "core/board/config/level_configuration.h"
#include "core/meta/managers/meta_game_cheats.h"
#include "engine/content/assets.h"
#include "engine/content/files.h"
#include "engine/interface/canvas.h"
#include "engine/interface/dropdown.h"
#include "engine/interface/image.h"
#include "engine/interface/toggle.h"

#include <cstdlib>
#include <gtest/gtest.h>

namespace Dunmere {

namespace {

using Engine::Files;
using Hud = TessikAutomationHUD;
using Element = TessikAutomationButton::Element;
using Kesmar::UI::PopupHost;
namespace Log = Engine::Log;

// These three settings overrule the caller's, while the others pass through, hasCheats among them.
// The login is not awaited here because AutomatedApp does that itself once its settings are in
// place.
GameOptions asNewDeveloper(GameOptions options) {
    options.waitsForLogin = options.acceptsTerms = false;
    options.showsCheats = true;
    return options;
}

// A game that was started as `./play --automate` starts it.
class AutomatedApp : public LevelApp {
public:
    AutomatedApp(const std::string& run, const GameOptions& options) : LevelApp(asNewDeveloper(options)) {
        // The settings go into the shared build info before the splash scene is loaded, so the
        // whole start already sees them. After the constructor the player is logged in.
        BuildInfo& build = const_cast<BuildInfo&>(*BuildInfo::Get());
        build.enableAutomation = true;
        build.automationConfig = run;
        build.automationSpeedIndex = 3;
        load("Splash");
        untilLoggedIn(*this);
    }

    // Or until the run stops, which it does at its end and at an error.
    bool playUntil(const std::function<bool()>& condition, float seconds) {
        // A paused run ends the wait at once, without asking the condition.
        const auto isOver = [&] { return Hud::Instance()->IsPaused() || condition(); };
        runUntil(*this, isOver, seconds, 1 / 15.f);
        // The condition is asked once more, so the result tells a goal that was reached from a
        // pause or a timeout. It must therefore give the same answer when it is asked twice in a
        // row.
        return condition();
    }
    bool playToEnd(float seconds) {
        return playUntil([] { return Files::exists(Hud::SuccessFile()); }, seconds);
    }
};

int levelNumber() { return Player::Instance()->CurrentLevelNumber(); }

// Progress counts the levels that are done, hence the one less: the last level is left to be
// played.
void skipToLastLevel() {
    const auto player = Player::Instance();
    player->GetMetaGame()->Cheats().SetSagaProgress(player->MasterConfig()->clientConfig.endOfContentLevelLimit - 1);
}

// Gives the first button of that kind that could be pressed at this moment, or null if there is
// none.
Ref<TessikAutomationButton> clickable(Element element) {
    for (const auto& button : Engine::findAll<TessikAutomationButton>()) {
        if (button->ElementType() == element && button->IsClickable()) return button;
    }
    return nullptr;
}

} // namespace

TEST(AutomationButton, IsPressedOnlyWhereAFingerCould) {
    WorldApp app;
    app.run(2);
    const auto play = clickable(Element::WorldPlay);
    ASSERT_TRUE(play);
    // A button that is in plain view but switched off must not count as clickable.
    play->get<Engine::Button>()->setInteractable(false);
    EXPECT_FALSE(play->IsClickable());
    play->get<Engine::Button>()->setInteractable(true);

    const auto cover = DebugPopup::Show("Over", "the world");
    app.run(1);
    // The button is switched on again, so only the popup on top of it can be the reason for the
    // refusal.
    EXPECT_FALSE(play->Click());
    EXPECT_FALSE(clickable(Element::PopupClose)) << "a developer's popup waits for the developer";
    cover->Close();
    app.run(1);
    EXPECT_TRUE(PopupHost::Empty());

    EXPECT_TRUE(play->Click());
    app.run(1);
    EXPECT_TRUE(clickable(Element::LevelStartPlay));
}

TEST(Automation, FindsANewPlayersWayThroughIntroLessonsAndGuide) {
    TestServer server(true);
    AutomatedApp app("Story", {.isTaught = true, .hasStory = true, .server = &server});
    ASSERT_TRUE(app.playUntil([] { return levelNumber() > 4; }, 600));
    EXPECT_GT(Player::Instance()->State().WatchedCutscenes.Count(), 2);
    EXPECT_TRUE(ValidateLevelSummaries());
    EXPECT_EQ(server.log(), std::vector<std::string>());
}

TEST(Automation, StoryEndsWithTheContent) {
    TestServer server(true);
    AutomatedApp app("Story", {.server = &server});
    skipToLastLevel();
    const int last = levelNumber();
    ASSERT_TRUE(app.playToEnd(300));
    // The last level has to be won too, not just reached, before the success file is written.
    EXPECT_GT(levelNumber(), last);
    EXPECT_EQ(Files::read(Hud::SuccessFile()), "Story");
    EXPECT_FALSE(Files::exists(Hud::ErrorFile()));
    EXPECT_TRUE(Files::exists(Analytics::AnalyticsLevelSummaryValidationFile())) << "else nothing was validated";
    EXPECT_EQ(server.log(), std::vector<std::string>());
}

TEST(Automation, EndlessBeginsAgain) {
    AutomatedApp app("Endless", {});
    skipToLastLevel();
    // After the last level the count falls back to 1. Reaching 2 afterwards shows that the run
    // really plays on, and the missing success file that it does not regard itself as finished.
    ASSERT_TRUE(app.playUntil([] { return levelNumber() == 1; }, 300));
    EXPECT_TRUE(app.playUntil([] { return levelNumber() == 2; }, 300));
    EXPECT_FALSE(Files::exists(Hud::SuccessFile()));
}

TEST(Automation, BotBuysMovesAndPlaysThem) {
    AutomatedApp app("Bot", {});
    int purchases = 0;
    Signals::Register<GameEvents::Ingame::MovesPurchased>([&] { ++purchases; });
    // The scene is asked for first, because there is no engine to count moves before a level is
    // open.
    const auto hasMoved = [&] { return GameScene::Instance() && app.engine().MovesMade() > 0; };
    ASSERT_TRUE(app.playUntil(hasMoved, 200));
    // Losing by cheat brings up the offer of more moves without having to play the level down to
    // it.
    GameScene::Instance()->GameStateManager()->CheatLose();
    ASSERT_TRUE(app.playUntil([&] { return purchases == 1; }, 60));
    // Counted after the purchase, so that any higher number is a move made with what was bought.
    const int moves = app.engine().MovesMade();
    ASSERT_TRUE(app.playUntil([&] { return app.engine().MovesMade() > moves; }, 60));

    Hud::Instance()->TogglePaused();
    // A move that is already under way may still finish in these two seconds; only after them must
    // the count stand still.
    app.run(2);
    const int movesInPause = app.engine().MovesMade();
    app.run(2);
    EXPECT_EQ(app.engine().MovesMade(), movesInPause);
    Hud::Instance()->TogglePaused();
    EXPECT_TRUE(app.playUntil([] { return levelNumber() == 2; }, 300));
}

TEST(Automation, BotIsNotHeldUpByALessonsQuestion) {
    AutomatedApp app("Bot", {.isTaught = true, .hasStory = true});
    EXPECT_TRUE(app.playUntil([] { return levelNumber() == 3; }, 400));
}

TEST(Automation, BotIsNotHeldUpByALessonsPowerUp) {
    AutomatedApp app("Bot", {});
    app.teachLessons();
    Player::Instance()->GetMetaGame()->Cheats().SetSagaProgress(4); // the hammer's lesson is next
    // Progress 4 puts level 5 next, so reaching 6 takes exactly one win, the one with the lesson.
    EXPECT_TRUE(app.playUntil([] { return levelNumber() == 6; }, 300));
}

TEST(Automation, AnErrorPausesTheRunAndSendsOneLog) {
    for (const bool isServerGone : {false, true}) {
        // The folder and the server are declared before the apps and so outlive them; both apps of
        // a round share them.
        const TestFolder folder;
        TestServer server(true);
        std::string oldSuccess;
        {
            // This app only leaves a success file behind, as an earlier run would. It has to be
            // gone before the next app starts on the same folder.
            LevelApp earlier({.data = folder.path(), .waitsForLogin = false, .server = &server});
            oldSuccess = Hud::SuccessFile();
            ASSERT_TRUE(Files::write(oldSuccess, "Story"));
        }
        AutomatedApp app("Story", {.screen = {400, 225}, .data = folder.path(), .server = &server});
        ASSERT_EQ(Hud::SuccessFile(), oldSuccess);
        // A new run clears the old result, or a failing one would look like a success.
        EXPECT_FALSE(Files::exists(oldSuccess));
        // Not before this point, because the constructor above needs the server for its login.
        if (isServerGone) server.fail("", TestServer::gone());
        Log::error("The first");
        // The step lets the first error be handled, so the second one arrives when the run has
        // already failed.
        app.step();
        Log::error("The second");
        // Not playUntil, which would give up at the pause, whether or not the file has been
        // written by then.
        ASSERT_TRUE(runUntil(
            app, [] { return Files::exists(Hud::ErrorFile()); }, 120));
        EXPECT_TRUE(Hud::Instance()->IsPaused());
        EXPECT_TRUE(app.log().has(Log::Error, "Automation encountered an error: The first"));
        EXPECT_TRUE(app.log().has(Log::Error, "The first"));
        EXPECT_TRUE(app.log().has(Log::Error, "The second"));
        EXPECT_EQ(Files::read(Hud::ErrorFile()),
                  isServerGone ? "Could not send error log" : SessionManager::GetGameLogURL(1));
        // Time for a second upload to show itself, if the second error had caused one.
        app.run(2);
        const auto isUpload = [](const auto& request) {
            return request.body.find("\"logItems\"") != std::string::npos;
        };
        if (!isServerGone) {
            EXPECT_EQ(std::ranges::count_if(server.requests(), isUpload), 1);
        }
    }
}

TEST(Automation, NoticesAChangeThatNoOperationExplains) {
    AutomatedApp app("Story", {});
    // With both switched off, the mismatch is only logged and the run is not stopped by it.
    Hud::Instance()->TogglePauseOnError(false);
    Hud::Instance()->ToggleSendLogOnError(false);
    ASSERT_TRUE(app.playUntil([] { return bool(WorldScene::Instance()); }, 60));
    auto cheats = Player::Instance()->GetMetaGame()->Cheats();
    cheats.SetConsumables(ConsumableType::Stars, 1);
    // The level is raised directly in the state, between two operations. The operation that
    // follows is the first whose check can find a value that none of them explains.
    Player::Instance()->State().XPLevel += 1;
    cheats.SetConsumables(ConsumableType::Stars, 2);
    EXPECT_TRUE(app.log().has(Log::Exception, "XPLevel mismatch"));

    Hud::Instance()->SetMetaGameOperationValidationEnabled(false);
    // The copy taken now already holds the raised level, so the next two operations agree with it.
    Hud::Instance()->SetMetaGameOperationValidationEnabled(true); // with a new copy
    cheats.SetConsumables(ConsumableType::Stars, 3);
    cheats.SetConsumables(ConsumableType::Stars, 4);
}

TEST(Automation, StallsAreErrors) {
    AutomatedApp app("Story", {});
    Hud::Instance()->ToggleSendLogOnError(false);
    // A developer's popup covers the scene and its button is not offered to the automation, so
    // nothing is left to press.
    DebugPopup::Show("Without", "a button to press");
    // The condition never holds, so only the pause or the 70 seconds can end this. The result is
    // always false and is not looked at.
    app.playUntil([] { return false; }, 70);
    EXPECT_TRUE(app.log().has(Log::Error, "Waiting for valid buttons timed out in scene: Splash"));
    EXPECT_TRUE(Hud::Instance()->IsPaused());
}

TEST(Automation, ALevelThatNeverEndsIsAnError) {
    AutomatedApp app("Bot", {});
    ASSERT_TRUE(app.playUntil([&] { return GameScene::Instance() && app.engine().MovesMade() > 0; }, 200));
    // Nobody makes a move from here on, so the level stays open for good.
    GameScene::Instance()->GameStateManager()->SetIsTessikEnabled(false);
    Hud::Instance()->SetSpeed(1);
    // No pause within 590 seconds but one within the 20 after them: the limit has to fall between
    // 590 and 610 seconds from here.
    app.playUntil([] { return false; }, 590);
    EXPECT_FALSE(Hud::Instance()->IsPaused()) << "at twice the speed it has twice the time";
    app.playUntil([] { return false; }, 20);
    EXPECT_TRUE(Hud::Instance()->IsPaused());
    EXPECT_TRUE(app.log().has(Log::Error, "Level timed out: levels/saga/01"));
}

TEST(Automation, AFixedLevelIsPlayedOverAndOver) {
    // Declared before the app, so that it is still there for any level that ends while the app is
    // being closed.
    std::vector<std::string> won;
    AutomatedApp app("Story", {});
    // A copy of the first run gets the fixed level and becomes the whole list. ConfigChanged is
    // then given 1 for the entry at index 0.
    Hud::Config run = Hud::Instance()->Configs().at(0);
    run.fixedLevelId = LevelId::Make(Core::GameShared::LevelPackOrderId::Saga, 6);
    setField(Hud::Instance(), "m_configs", std::vector{run});
    Hud::Instance()->ConfigChanged(1);
    Signals::Register<GameEvents::Ingame::LevelEnded>(
        [&](bool) { won.push_back(GameScene::Instance()->GameStateManager()->LevelConfiguration().name); });
    EXPECT_TRUE(app.playUntil([&] { return won.size() == 2; }, 200));
    EXPECT_EQ(won, std::vector<std::string>(2, "levels/lessons/two_boosters.json"));
    // Two levels have ended and the player still stands at the first: a fixed level does not count
    // as progress.
    EXPECT_EQ(levelNumber(), 1);
}

TEST(Automation, AGatewayThatFailsIsNoErrorOfTheRun) {
    TestServer server(true);
    AutomatedApp app("Story", {.server = &server});
    ASSERT_TRUE(app.playUntil([] { return bool(GameScene::Instance()); }, 60));
    // Three requests are answered with 502. The count starts again from zero below, so a fourth
    // request shows that the game went on asking, and playUntil would have returned false if the
    // run had paused.
    server.fail("/gameserver/", TestServer::answer(502), 3);
    server.forgetRequests();
    EXPECT_TRUE(app.playUntil([&] { return server.count("/gameserver/") > 3; }, 300));
}

TEST(Automation, ARunWaitsForItsPictures) {
    AutomatedApp app("Story", {.screen = {400, 225}});
    ASSERT_TRUE(app.playUntil([] { return levelNumber() == 2 && WorldScene::Instance(); }, 200));
    const auto hud = Hud::Instance();
    hud->SetActiveQuest(1001);
    // The coroutine holds a reference to this flag, so setting it later releases the picture.
    bool isDue = false;
    Engine::start(hud, hud->CoTakeScreenshot(
                           TessikScreenshotType::LevelComplete, [&] { return isDue; }, 2));
    const auto controls = app.find("AutomationHUD(Clone)/Safe/Controls");
    // The run gets 30 seconds in which it could start the next level and must not, as the picture
    // is still pending.
    app.playUntil([] { return bool(GameScene::Instance()); }, 30);
    EXPECT_FALSE(GameScene::Instance());
    EXPECT_FALSE(controls->isActiveSelf());
    isDue = true;
    EXPECT_TRUE(app.playUntil([] { return bool(GameScene::Instance()); }, 30));
    EXPECT_TRUE(controls->isActiveSelf());
    // The quest 1001 set above returns in the name as 01001, and 0001 is level 1 although the
    // player already stands at 2.
    EXPECT_EQ(Files::list(Engine::Folders::persistent() + "/TessikScreenshots"),
              std::vector<std::string>{"0001_01_01001_40_02.jpg"}); // of the level before
}

TEST(Automation, ALevelThatTheRulesRefuseFailsTheRun) {
    AutomatedApp app("Story", {});
    // An empty configuration is one that the rules do not accept.
    app.open(std::make_shared<LevelConfiguration>(), 1);
    EXPECT_TRUE(runUntil(app, [] { return Files::exists(Hud::ErrorFile()); }));
    untilSceneStands(app);
    EXPECT_TRUE(app.log().has(Log::Error, "The rules have failed"));
}

TEST(Automation, IsNotForPlayers) {
    // Automation is switched on in the build info all the same; the missing cheats alone have to
    // keep the HUD away.
    AutomatedApp app("Story", {.hasCheats = false});
    EXPECT_FALSE(Hud::IsInstantiated());
    // Even a HUD that is created by hand has to be gone after one step.
    Engine::instantiate(Engine::Assets::get<Hud>("/templates/devtools/AutomationHUD"));
    app.step();
    EXPECT_FALSE(Engine::find<Hud>());
}

TEST(Automation, ChecksTheFilesOfAnalytics) {
    // A null error marks a valid text. In a summary the fourth field is level_max and the fifth
    // level_attempts, each wrong in one case. Funnel lines must count up from 1, so 3 after 1 is
    // refused with 2 expected, and what follows an empty line is not read.
    const struct {
        bool isFunnel;
        const char *text, *error;
    } cases[] = {
        {false, "Start,False,1,1,1\nEnd,True,1,1,1\nStart,False,2,2,1\n", nullptr},
        {false, "Start,False,1,1,1\nStart,False,1,1,2\n", "Invalid level summary validation step: Start"},
        {false, "Start,False,1,1,1\nEnd,True,1,2,1\n", "Invalid level summary validation level_max: 2"},
        {false, "Start,False,1,1,1\nEnd,True,1,1,3\n", "Invalid level summary validation level_attempts: 3"},
        {true, "1_a\n2_b\n\nanything", nullptr},
        {true, "1_a\nb", "Invalid funnel file contents"},
        {true, "x_a", "Invalid funnel line index"},
        {true, "1_a\n3_b", "Invalid funnel step: 3_b, expected: 2"},
    };
    LevelApp app({.waitsForLogin = false});
    // Has to come before the loop, which leaves files behind.
    EXPECT_TRUE(ValidateLevelSummaries()) << "without a file";
    for (const auto& c : cases) {
        // Each case overwrites the file of the one before. The log is not emptied, which does no
        // harm since the expected errors all differ.
        Files::write(c.isFunnel ? Analytics::AnalyticsFunnelLogFile()
                                : Analytics::AnalyticsLevelSummaryValidationFile(),
                     c.text);
        EXPECT_EQ(c.isFunnel ? ValidateFunnelSteps() : ValidateLevelSummaries(), !c.error) << c.text;
        if (c.error) {
            EXPECT_TRUE(app.log().has(Log::Error, c.error)) << c.text;
        }
    }
}

class WholeRun : public testing::TestWithParam<const char*> {};

TEST_P(WholeRun, ComesToItsEnd) {
    // Any value switches the long tests on, even 0, because only the presence of the variable is
    // checked.
    if (!std::getenv("LONG_TESTS")) GTEST_SKIP() << "LONG_TESTS=1 plays every level";
    TestServer server(true);
    AutomatedApp app(GetParam(), {.isTaught = true, .hasStory = true, .server = &server});
    EXPECT_TRUE(app.playToEnd(20'000)) << "at level " << levelNumber();
    EXPECT_EQ(server.log(), std::vector<std::string>());
}
// The run's name becomes part of the test's name, which may hold only letters, digits and
// underscores.
INSTANTIATE_TEST_SUITE_P(Automation, WholeRun, testing::Values("Story", "Bot"),
                         [](const auto& run) { return std::string(run.param); });

} // namespace Dunmere
