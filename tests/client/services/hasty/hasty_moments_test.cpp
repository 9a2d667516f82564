// Presses and kills that come at just the wrong moment.
#include "client/data/player.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/online/sync/network_error_popup.h"
#include "client/scenes/scene_manager.h"
#include "client/services/events/event_badge.h"
#include "client/services/events/single_player_event_popup.h"
#include "client/support/shop_app.h"
#include "client/world/hud/main_hud.h"
#include "client/world/world_scene.h"
#include "core/rules/goals/economy.h"
#include "engine/device/store.h"
#include "support/test_folder.h"

#include <filesystem>
#include <gtest/gtest.h>

using namespace Dunmere;
using Kesmar::UI::PopupHost;

TEST(HastyMoments, TheBackKeyDoesNothingWhileTheSceneChanges) {
    // Each pass looks for a popup before it presses Back, so it judges the press of the pass
    // before. The press of the last pass goes unjudged, because by then the new scene may rightly
    // have answered it. An ASSERT in here returns from the lambda alone, and the test goes on.
    const auto expectNoQuestionOnTheWay = [](LevelApp& app) {
        ASSERT_TRUE(runUntil(app, [] { return SceneManager::Instance()->IsChangingScene(); }));
        while (SceneManager::Instance()->IsChangingScene()) {
            ASSERT_TRUE(PopupHost::Empty());
            app.key(Engine::Key::Back);
            app.step();
        }
        // Ending the game opens no popup, so the check in the loop would miss it.
        EXPECT_FALSE(Engine::App::isQuitting());
    };
    SplashApp app;
    pressPlayOnSplash(app);
    expectNoQuestionOnTheWay(app);
    PopupHost::CloseAll(); // the last press may have met the world
    enterLevelFromWorld(app);
    expectNoQuestionOnTheWay(app);
}

TEST(HastyMoments, TheWayOnFromAWinWaitsForThePopupOfTheBadge) {
    CareerApp app;
    app.startEvent(CareerApp::Stake::Tokens);
    app.untilLevel();
    const auto completed = app.win();
    app.run(1);
    app.answer("Tap");
    tapAt(app, completed->getInChildren<Highfold::Events::EventBadge>(), "Sign/Board");
    app.waitFor<Highfold::Events::SinglePlayerEventPopup>();
    // Six seconds leave the win time to go on by itself under the event popup. The reference to
    // the completed popup must still hold after them.
    app.run(6);
    EXPECT_TRUE(completed);

    // One Back closes the event popup. Nothing else is tapped, so the way to the world has to
    // continue by itself from here.
    app.key(Engine::Key::Back);
    untilWorldShowsPlayButton(app);
    EXPECT_TRUE(PopupHost::Empty());
}

TEST(HastyMoments, TheShopMayBeClosedInTheFrameInWhichAPurchaseWouldShow) {
    TestServer server;
    ShopApp app(server);
    app.openShop();
    // The finger goes down on the cross and stays there. The success comes between press and
    // release, so that showing it and closing the shop fall together.
    app.press(onScreen(below(app.shop(), "Safe/Close")));
    app.step();
    app.shop()->ProcessSuccess({}, nullptr, false);
    app.release();
    app.run(0.5f);
    EXPECT_FALSE(app.shop());
    // Comparing the texts with an empty list, instead of counting them, prints the errors when the
    // test fails.
    EXPECT_EQ(app.log().texts(Engine::Log::Error), std::vector<std::string>());
}

TEST(HastyMoments, TheShopMayBeClosedInTheFrameThatConfirmsAPurchase) {
    TestServer server(true);
    ShopApp app(server);
    // With no coins the extra moves cannot be paid for, so Buy leads to the shop. It also makes
    // the sum at the end plain.
    app.hold("Coins", 0);
    app.untilLevel();
    const auto offer = app.useUpMoves();
    app.answer("Panel/Buy");
    app.order("CoinPack1");
    app.untilShown("Success/Bought(Clone)/Confirm");
    // Two fingers, 0 and 1, go down before the same step and are lifted before the same next one.
    // Confirm and the cross are therefore released in one frame.
    app.press(onScreen(below(app.shop(), "Success/Bought(Clone)/Confirm")), 0);
    app.press(onScreen(below(app.shop(), "Safe/Close")), 1);
    app.step();
    app.release(0);
    app.release(1);
    app.run(1);
    EXPECT_FALSE(app.shop());
    EXPECT_TRUE(offer->canvas->enabled()) << "it would hold the game up for ever";
    app.flush();
    app.answer("Panel/GiveUp");
    tapAt(app, app.waitFor<LevelStartPopup>(), "Panel/Close");
    app.land();
    // From 0 coins, 500 means that the pack was granted once. A lost grant would leave 0, a double
    // one 1000.
    EXPECT_EQ(app.held("Coins"), 500);
}

// On the coins it opens the shop, and below its cross lie the settings.
TEST(HastyMoments, TheSecondHalfOfADoubleClickNeitherClosesTheShopNorOpensAnythingBelow) {
    TestServer server;
    ShopApp app(server);
    const auto clickTwice = [&](Ref<Engine::SceneObject> button) {
        // The point is taken once, before the first tap, since the second has to land on the same
        // spot whatever lies there by then.
        const Vector2 point = onScreen(button);
        app.tapHastily(point);
        app.run(0.1f);
        app.tapHastily(point);
        app.run(0.5f);
    };
    clickTwice(below(Highfold::MainHud::Instance()->Coin(), "Body/Button"));
    ASSERT_TRUE(app.shows("Title"));
    clickTwice(below(app.shop(), "Safe/Close"));
    EXPECT_TRUE(PopupHost::Empty());
}

TEST(HastyMoments, ARefusedPurchaseIsToldAlsoInTheFrameThatClosesTheShop) {
    // The store refuses after 0.5 seconds. The finger is lifted 0 to 4 sixtieths of a second
    // before that: early = 3 gives 0.45 seconds. The passes thus try the frames around the
    // refusal, since the exact one is hard to name.
    for (int early = 0; early < 5; ++early) {
        SCOPED_TRACE(early);
        TestServer server(true);
        ShopApp app(server);
        app.openShop();
        Engine::Store::setScript([](const auto&) {
            return Engine::Store::Scripted{Engine::Store::Outcome::Failed, 0.5f};
        });
        app.order("CoinPack1");
        app.press(onScreen(below(app.shop(), "Safe/Close")));
        app.run(0.5f - float(early) / 60);
        // This is asked before the release, because closing the shop takes its feedback panel away
        // too. If the panel was not there yet, the refusal has to appear in a popup of its own.
        const bool wasTold = app.shows("Feedback/Panel");
        app.release();
        app.run(0.5f);
        EXPECT_TRUE(app.log().has(Engine::Log::Error, "----- Error with "));
        EXPECT_TRUE(wasTold || PopupHost::IsOpen<NetworkErrorPopup>());
    }
}

// The store answers after a tap that ends what is on the screen, and the shop opens by itself above it.
TEST(HastyMoments, ALatePurchaseIsShownBeforeTheLevelIsLeft) {
    for (const bool isWon : {true, false}) {
        SCOPED_TRACE(isWon ? "won" : "lost");
        TestServer server(true);
        ShopApp app(server);
        app.untilLevel();
        if (isWon) {
            app.win();
        } else {
            app.useUpMoves();
            app.answer("Panel/GiveUp");
        }
        app.run(1);
        // The answer takes 1.2 seconds, long enough for the shop to be closed and the popup of the
        // level's end to be answered first.
        Engine::Store::setScript([](const auto&) { return Engine::Store::Scripted{.seconds = 1.2f}; });
        Highfold::MainHud::Instance()->ShopRequest(nullptr);
        app.order("Bundle1");
        app.closeShop();
        app.answer(isWon ? "Tap" : "Panel/Close");
        app.receive();
        // Three seconds outlast the answer of the store. The shop that then opens must hold the
        // game in the level, and closing it must set the interrupted way to the world going again
        // without another tap.
        app.run(3);
        EXPECT_TRUE(SceneManager::IsIn<GameScene>()) << "the shop would be carried into the world";
        app.closeShop();
        untilWorldShowsPlayButton(app);
        EXPECT_TRUE(PopupHost::Empty());
    }
}

TEST(HastyMoments, ALevelThatIsLeftTakesNoMoreMoves) {
    CareerApp app;
    app.untilLevel();
    const std::int64_t energy = app.held("Energy");
    // The engine itself suggests this move, so the swipe would count if the board still took it.
    // Both points are worked out now, while the level is still in play.
    const auto hint = app.engine().GetSuggestedMove(false);
    const Vector2 from = app.on(hint->source), to = app.on(hint->target);
    app.leave();
    // The swipe is repeated, with one frame each for press, move and release, until the scene
    // begins to change. That covers the whole time between leaving and the loss of the board.
    while (!SceneManager::Instance()->IsChangingScene()) { // the board is still there
        app.press(from);
        app.step();
        app.move(to);
        app.step();
        app.release();
        app.step();
    }
    untilWorldShowsPlayButton(app);
    EXPECT_EQ(app.held("Energy"), energy);
}

TEST(HastyMoments, TheLevelAfterAKillInTheFinaleIsAFirstAttempt) {
    const TestFolder running, killed;
    {
        CareerApp app(GameOptions{.data = running.path()});
        app.untilLevel();
        // The spare moves keep the level from being lost before its goals are met.
        app.engine().Economy().GainItem("Moves", 300, Core::GameShared::ConsumableGainType::Free);
        for (app.untilTurn(); !app.isOver() && !HasFailure(); app.untilTurn()) app.makeMove();
        // The level number rises before a popup tells of the win. The data folder is copied in
        // just that gap.
        ASSERT_TRUE(runUntil(app, [] { return Player::Instance()->CurrentLevelNumber() == 2; }));
        ASSERT_TRUE(PopupHost::Empty());
        // The copy is made while the game still runs, so it holds what a kill at this moment would
        // leave. Whatever the game writes when it ends goes into the other folder.
        std::filesystem::copy(running.path(), killed.path(), std::filesystem::copy_options::recursive);
    }
    CareerApp app(GameOptions{.data = killed.path(), .secondsLater = 900});
    ASSERT_EQ(Player::Instance()->CurrentLevelNumber(), 2);
    app.untilLevel();
    // The win must not leave its own attempt behind for level 2. The second entry below shows that
    // attempts do count up.
    EXPECT_EQ(Player::Instance()->LevelAttempts(), 1);

    app.leave();
    app.untilLevel();
    EXPECT_EQ(Player::Instance()->LevelAttempts(), 2);
}

// Whoever closes the window quits; a system that ends the game in the background only pauses it before.
TEST(HastyMoments, AWinCountsThatTheBoardHasNotShownYet) {
    // The first folder belongs to the game that is played through, the second is a copy of it as
    // of the last pause, and the third belongs to a game that is closed right after the winning
    // move.
    const TestFolder running, killed, closed;
    const auto makeMoves = [](CareerApp& app, int moves) {
        for (int i = 0; i < moves; ++i) app.makeMove();
        app.run(0.1f);
    };
    int moves = 0;
    {
        CareerApp app(GameOptions{.data = running.path()});
        app.untilLevel();
        // This first game finds out how many moves the win takes. The later games repeat that
        // number, which works only as long as the level and makeMove run the same way each time.
        for (; !app.isOver() && !HasFailure(); ++moves) {
            makeMoves(app, 1);
            app.pause();
            // The old copy has to go first, because a plain recursive copy fails on files that
            // already exist. The copy that remains at the end is from just after the winning move.
            std::filesystem::remove_all(killed.path());
            std::filesystem::copy(running.path(), killed.path(), std::filesystem::copy_options::recursive);
            app.pause(false);
            app.untilTurn();
            app.run(0.5f); // a new piece still shines
            app.expectBoardShowsEngine();
        }
        app.waitFor<LevelCompletedPopup>();
        EXPECT_EQ(Player::Instance()->CurrentLevelNumber(), 2) << "it is booked once";
    }
    {
        CareerApp app(GameOptions{.data = closed.path()});
        app.untilLevel();
        makeMoves(app, moves);
    }
    for (const TestFolder* folder : {&killed, &closed}) {
        CareerApp app(GameOptions{.data = folder->path(), .secondsLater = 900});
        EXPECT_EQ(Player::Instance()->CurrentLevelNumber(), 2);
        EXPECT_EQ(app.held("Energy"), Player::Instance()->GetMetaGame()->MaxEnergy());
    }

    CareerApp app;
    app.untilLevel();
    makeMoves(app, moves);
    GameScene::Instance()->GameStateManager()->Pause(); // it came in the frame of the win
    app.run(0.5f);
    // Leaving from the pause must still lead to the popup of the win, since the engine had decided
    // the level before the pause.
    app.answer("Panel/Leave");
    app.waitFor<LevelCompletedPopup>();
}

// The pause has come before the two tiles have changed places. Whoever leaves, or begins anew, has made no move.
TEST(HastyMoments, ASwipeThatThePauseInterruptsCostsNothing) {
    // Both ways out are tried: back to the world, and straight into the level again. Neither may
    // take energy for the broken swipe.
    for (const bool triesAgain : {false, true}) {
        CareerApp app;
        app.untilLevel();
        const std::int64_t energy = app.held("Energy");
        const auto hint = app.engine().GetSuggestedMove(false);
        app.press(app.on(hint->source));
        app.step();
        app.move(app.on(hint->target));
        app.step();
        app.release();
        app.pressPause();
        app.answer("Panel/Leave");
        app.answer("Panel/Leave");
        app.answer(triesAgain ? "Panel/Play" : "Panel/Close");
        app.run(3);
        EXPECT_EQ(app.held("Energy"), energy);
    }
}
