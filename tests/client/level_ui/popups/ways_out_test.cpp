// Every chain of popups in a level, left by button, cross and back key.
#include "client/data/player.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/level_ui/popups/level_exit_popup.h"
#include "client/level_ui/popups/pause_popup.h"
#include "client/scenes/scene_manager.h"
#include "client/support/career_app.h"
#include "client/world/hud/main_hud.h"
#include "client/world/level_tutorials/ftue.h"
#include "client/world/world_scene.h"

#include <algorithm>
#include <gtest/gtest.h>

using namespace Dunmere;
using Kesmar::UI::PopupHost;

namespace {

using Stake = CareerApp::Stake;
using Locks = std::set<std::string>;
enum class Way { Button, Cross, BackKey };

constexpr Way AllWays[] = {Way::Button, Way::Cross, Way::BackKey};
// int(stake) is the index into both arrays below, so their order has to follow the values of
// Stake. A new stake needs an entry here and in both of them.
constexpr Stake AllStakes[] = {Stake::Nothing, Stake::Tokens, Stake::Reward};
const std::string ExitQuestions[] = {"LevelExitPopup", "LevelExitEventPopup", "LevelExitEventRewardPopup"};
const std::string LossChain[] = {"OutOfMovesPopup", "LossAversionPopup", "LossAversionRewardPopup"};

// The button's path is read for Way::Button alone, so callers with another way may pass "" or
// nullptr. The back key gets 0.3 seconds to take effect before the caller looks at the result.
void take(CareerApp& app, Way way, const char* button) {
    if (way != Way::BackKey) return app.answer(way == Way::Button ? button : "Panel/Close");
    app.key(Engine::Key::Back);
    app.run(0.3f);
}

// Joins the type names with single spaces, so one comparison tells which popup is open and that no
// second one is: two would give "A B", none gives "".
std::string openPopups() {
    std::string names;
    for (const auto& popup : PopupHost::Instance()->GetAllOpen()) {
        names += (names.empty() ? "" : " ") + std::string(popup->type().shortName);
    }
    return names;
}

bool isGamePaused() { return GameTimeManager::GameClock()->IsPaused(); }

template<class Scene> void expectAtRestIn() {
    EXPECT_TRUE(SceneManager::IsIn<Scene>());
    EXPECT_EQ(openPopups(), "");
    EXPECT_FALSE(isGamePaused());
    EXPECT_EQ(FTUE::VisibilityLocks(), Locks{});
    const auto hud = Highfold::MainHud::Instance();
    // The coin and energy bars have to be on screen in the world and hidden in a level. The scene
    // is asked for here, so the bars are judged by where the game really is, not by the expected
    // Scene.
    const bool isWorld = SceneManager::IsIn<WorldScene>();
    EXPECT_EQ(hud->Coin()->IsOnScreen(), isWorld);
    EXPECT_EQ(hud->Energy()->IsOnScreen(), isWorld);
    EXPECT_FALSE(CareerApp::events()->TryGetBadgeForEvent("NightMarket"));
}

long countOf(CareerApp& app, const std::string& signal) { return std::ranges::count(app.signals(), signal); }

} // namespace

// The six rounds, three ways by two questions, share one level, so a popup, pause or lock left
// behind by one round would spoil the next.
TEST(WaysOut, ThePlayerGoesOnFromEveryQuestion) {
    CareerApp app;
    app.startEvent(Stake::Reward);
    app.untilLevel();
    for (const Way way : AllWays) {
        for (const bool leaves : {false, true}) {
            SCOPED_TRACE(testing::Message() << "way " << int(way) << ", leaves " << leaves);
            way == Way::BackKey ? take(app, way, "") : app.pressPause();
            if (leaves) app.answer("Panel/Leave");
            ASSERT_EQ(openPopups(), leaves ? ExitQuestions[int(Stake::Reward)] : "PausePopup");
            // The lock is named LevelExitPopup although LevelExitEventRewardPopup is the one open:
            // the lock keeps the plain name whatever the stake.
            EXPECT_EQ(FTUE::VisibilityLocks(), Locks{leaves ? "LevelExitPopup" : "PausePopup"});
            EXPECT_TRUE(isGamePaused());
            take(app, way, "Panel/GoOn");
            expectAtRestIn<GameScene>();
        }
    }
}

// A level is left or lost. Then the button tries it again; cross and back key lead to the world.
TEST(WaysOut, GivingUpLeadsToTheOfferOfASecondTry) {
    for (const bool isLost : {false, true}) {
        for (const bool hasMaren : {false, true}) {
            for (const Stake stake : AllStakes) {
                // The three ways share this app. The button's round ends in a retried level and
                // the cross's round in the world, so untilLevel has to reach a level from both,
                // and the counts below are taken anew in each round.
                CareerApp app;
                app.config().economyConfig.showMarenExpression = hasMaren;
                app.standBefore("saga/02");
                app.startEvent(stake);
                for (const Way way : AllWays) {
                    SCOPED_TRACE(testing::Message() << "lost " << isLost << ", Maren " << hasMaren << ", stake "
                                                    << int(stake) << ", way " << int(way));
                    app.untilLevel();
                    const std::int64_t energy = app.held("Energy");
                    const long ends = countOf(app, "Ingame.LevelEnded"), loads = countOf(app, "Ingame.LevelLoaded");
                    if (isLost) {
                        app.useUpMoves();
                    } else {
                        app.makeMove();
                        app.untilTurn();
                        app.pressPause();
                        app.answer("Panel/Leave");
                    }
                    // A loss names one stake after the other, leaving only the greatest.
                    for (int asked = isLost ? 0 : int(stake); asked <= int(stake); ++asked) {
                        // With Stake::Reward a loss runs through indexes 0, 1 and 2, from
                        // OutOfMovesPopup to LossAversionRewardPopup. Leaving starts at index 2
                        // and so meets LevelExitEventRewardPopup alone.
                        ASSERT_EQ(openPopups(), (isLost ? LossChain : ExitQuestions)[asked]);
                        EXPECT_EQ(FTUE::VisibilityLocks(), Locks{isLost ? LossChain[0] : ExitQuestions[0]});
                        EXPECT_EQ(Highfold::MainHud::Instance()->Coin()->IsOnScreen(), isLost);
                        // Cross and back key would answer an exit question by going on with the
                        // level, so leaving presses the button here and the way first matters in
                        // the start popup. A lost level can be given up in all three ways.
                        take(app, isLost ? way : Way::Button, isLost ? "Panel/GiveUp" : "Panel/Leave");
                    }
                    const auto retry = app.waitFor<LevelStartPopup>();
                    ASSERT_EQ(openPopups(), "LevelStartPopup");
                    EXPECT_EQ(below(retry, "Companion/Heart")->isActive(), hasMaren);
                    EXPECT_TRUE(Highfold::MainHud::Instance()->Energy()->IsOnScreen());

                    take(app, way, "Panel/Play");
                    app.run(4);
                    if (way == Way::Button) {
                        expectAtRestIn<GameScene>();
                    } else {
                        expectAtRestIn<WorldScene>();
                    }
                    // The comparisons count as 0 or 1. Play gives one LevelLoaded and no
                    // LevelEnded, cross and back key the reverse, so the end is signalled only
                    // when no new try follows. The energy falls by one in both cases.
                    EXPECT_EQ(countOf(app, "Ingame.LevelLoaded") - loads, way == Way::Button);
                    EXPECT_EQ(countOf(app, "Ingame.LevelEnded") - ends, way != Way::Button);
                    EXPECT_EQ(app.held("Energy"), energy - 1);
                }
            }
        }
    }
}

// Its scene stays until then.
TEST(WaysOut, AReplayCanBeLeftAlsoOnceItIsWon) {
    CareerApp app;
    app.untilLevel();
    const auto game = GameScene::Instance()->GameStateManager();
    ASSERT_TRUE(game->Run(game->Inputs()));
    app.run(8);
    app.engine().CheatWin();
    // No tap follows the win, and twelve seconds later the level must still be there with a
    // working pause button.
    app.run(12);
    app.pressPause();
    ASSERT_EQ(openPopups(), "PausePopup");
    app.answer("Panel/Leave");
    EXPECT_EQ(openPopups(), "LevelExitPopup");
}

TEST(WaysOut, NoPauseComesAlongIntoTheNextTry) {
    CareerApp app;
    app.untilLevel();
    app.useUpMoves();
    app.answer("Panel/GiveUp");
    tapAt(app, app.waitFor<LevelStartPopup>(), "Panel/Play");
    // The handle is const and not assigned again, so the loop ends when the old scene is destroyed
    // and the handle turns false. Until then the old level is paused in each step without an open
    // popup, which covers the whole change of scenes. A pause that outlived it would show in the
    // new level.
    for (const auto level = GameScene::Instance(); level; app.step()) {
        if (PopupHost::Empty()) level->GameStateManager()->Pause(); // by another finger
    }
    untilSceneStands(app);
    app.run(1);
    expectAtRestIn<GameScene>();
}

TEST(WaysOut, NoOfferComesAlongWhenACheatLeavesTheLevel) {
    CareerApp app;
    app.untilLevel();
    SceneManager::LoadScene<WorldScene>();
    // A single step starts the change but keeps the old GameScene alive, which the next line still
    // needs.
    app.step();
    GameScene::Instance()->GameStateManager()->OutOfMoves(); // the turn ends behind the loading screen
    untilSceneStands(app);
    app.run(1);
    expectAtRestIn<WorldScene>();
}

TEST(WaysOut, AWinLeadsToTheNextLevelOrToTheWorld) {
    const struct {
        const char* name;
        std::optional<Way> inStartPopup; // none: the player does not ask for the next level
        bool usesBackKey = false;
    } cases[] = {{"tap", {}},
                 {"back key", {}, true},
                 {"next, play", Way::Button},
                 {"next, cross", Way::Cross},
                 {"next, back key", Way::BackKey}};
    for (const auto& each : cases) {
        SCOPED_TRACE(each.name);
        CareerApp app;
        app.config().clientConfig.ftueConfig->playButtonLevel = 2;
        // The cross case runs without an event and the others with one, so the way to the world is
        // tried with and without tokens at stake.
        app.startEvent(each.inStartPopup == Way::Cross ? Stake::Nothing : Stake::Tokens);
        app.untilLevel();
        const long worlds = countOf(app, "WorldSceneReady");
        app.win();
        take(app, each.usesBackKey ? Way::BackKey : Way::Button, each.inStartPopup ? "Stage/Next" : "Tap");
        // In the first two cases this press must not open a start popup after the player has
        // chosen the world; in the others it must not disturb the one already asked for.
        app.answer("Stage/Next"); // too late to change anything
        if (each.inStartPopup) {
            EXPECT_EQ(textAt(app.waitFor<LevelStartPopup>(), "Panel/Title"), "Level 2");
            ASSERT_EQ(openPopups(), "LevelStartPopup");
            take(app, *each.inStartPopup, "Panel/Play");
        }
        app.run(5);
        if (each.inStartPopup == Way::Button) {
            expectAtRestIn<GameScene>();
        } else {
            expectAtRestIn<WorldScene>();
        }
        // Play goes from level to level without building the world, a difference of 0. The other
        // four cases reach the world exactly once.
        EXPECT_EQ(countOf(app, "WorldSceneReady") - worlds, each.inStartPopup != Way::Button);
    }
}

TEST(WaysOut, TheWorldGetsItsBarsBackFromTheStartPopup) {
    CareerApp app;
    // Way::Button is left out because play would start the level, so take can be given nullptr as
    // the path.
    for (const Way way : {Way::Cross, Way::BackKey}) {
        app.openStartPopup();
        EXPECT_FALSE(Highfold::MainHud::Instance()->Coin()->IsOnScreen());
        take(app, way, nullptr);
        app.run(1);
        expectAtRestIn<WorldScene>();
    }
}

TEST(WaysOut, TheQuestionsSayWhatIsAtStake) {
    CareerApp app;
    app.standBefore(8);
    app.startEvent(Stake::Reward);
    app.untilLevel();
    // Returns whether the pause popup and the exit question show their warning. It ends with going
    // on, so it can be called again in the same level.
    const auto warnings = [&app] {
        app.pressPause();
        const auto pause = PopupHost::Get<PausePopup>();
        EXPECT_EQ(textAt(pause, "Panel/Card/Level"), "Level 8");
        EXPECT_EQ(textAt(pause, "Panel/CustomerId"), "No player id yet");
        const bool inPause = below(pause, "Panel/Warning/Text")->isActive();
        app.answer("Panel/Leave");
        const bool inExit = below(PopupHost::TopmostPopup(), "Panel/Warning/Text")->isActive();
        app.answer("Panel/GoOn");
        return std::pair(inPause, inExit);
    };
    // Before the first move there is nothing to warn of. After a move both popups warn, and with
    // unlimited lives the warning goes away again although the move still stands.
    EXPECT_EQ(warnings(), std::pair(false, false));
    app.makeMove();
    app.untilTurn();
    EXPECT_EQ(warnings(), std::pair(true, true));
    Player::AddMinutesToUnlimitedLives(10);
    EXPECT_EQ(warnings(), std::pair(false, false));

    app.pressPause();
    app.answer("Panel/Leave");
    // No move is made between the two checks: the score runs up from 8 to 10 while the popup is
    // open, so the first check must come before any further waiting.
    EXPECT_EQ(textAt(PopupHost::TopmostPopup(), "Panel/Card/Progress/Score"), "8/10");
    app.run(2);
    EXPECT_EQ(textAt(PopupHost::TopmostPopup(), "Panel/Card/Progress/Score"), "10/10");
}
