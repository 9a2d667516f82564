/*
 * Tests what the state manager does beyond plain moves: replaying an input log, packing it for an
 * error, scripted moves, failing rules, cheats and Tessik. Most tests start from the same level
 * and seed, so that a state hash can tell whether two boards are equal or whether anything has
 * changed. Moves go straight to the state manager, not through touches, and untilTurn() or single
 * steps decide how far the playback is when the next input comes.
 */
#include "base/pack/crypto.h"
#include "client/common.h"
#include "client/data/player.h"
#include "client/framework/platform/build_info.h"
#include "client/framework/support/gzip_stream_util.h"
#include "client/framework/views/popup_host.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/level/level_state_manager.h"
#include "client/level_ui/popups/level_completed_popup.h"
#include "client/level_ui/popups/out_of_moves_popup.h"
#include "client/playback/game_action_handler.h"
#include "client/support/level_app.h"
#include "client/world/level_tutorials/tutorial_finger.h"
#include "core/board/config/power_up_config.h"
#include "engine/interface/canvas.h"

#include <gtest/gtest.h>

using namespace Dunmere;

namespace {

// A game of saga/01 with seed 3 that already waits for the player. Other tests rely on that 3 when
// they check the seed of a log or of the game.
class ReplayApp : public LevelApp {
public:
    ReplayApp() {
        open("saga/01", 3);
        untilTurn();
    }
    static Ref<GameStateManager> game() { return GameScene::Instance()->GameStateManager(); }
    void makeMove() {
        const auto move = engine().GetSuggestedMove(false);
        game()->Move(move->source, move->target);
    }
    // Walks to the right along y = 0 until it finds a pair that may be tried but makes no valid
    // move. That row has to hold such a pair, for nothing else ends the search.
    void makeDud() { // which the engine refuses
        Point from(0, 0);
        const auto makesNothing = [&] {
            const Point to = from + Point(1, 0);
            return game()->CanMove(from, to) && !game()->IsValidMove(from, to);
        };
        while (!makesNothing()) ++from.x;
        game()->Move(from, from + Point(1, 0));
    }
};

} // namespace

// Also a move that was made while the board still fell comes at its moment, and one that was refused is taken back.
TEST(Replay, ComesToTheSameEndOnTheBoard) {
    ReplayApp app;
    for (int turn = 0; turn < 3; ++turn) {
        app.makeMove();
        // The second move should fall into the running turn: the wait ends at engine step 3, or
        // earlier if the playback is done. The dud in the second round comes on top while that
        // turn may still run.
        const auto playback = GameScene::Instance()->GameActionHandler();
        while (playback->IsBusy() && app.engine().StepCount() < 3) app.step();
        if (const auto move = app.engine().GetSuggestedMove(false)) app.game()->Move(move->source, move->target);
        if (turn == 1) app.makeDud();
        app.untilTurn();
    }
    // The way through JSON makes sure that the replay uses only what a stored log keeps. Log and
    // hash are both taken before Run() starts the game over.
    const InputLog log = InputLog::FromJson(app.game()->Inputs().ToJson());
    const int hash = app.engine().GetCurrentStateHash();
    const auto isInTurn = [](const InputLog::Input& input) { return input.step > 0; };
    // A step above 0 marks an input from within a turn. If there were none, the replay would prove
    // nothing about their timing.
    ASSERT_TRUE(std::any_of(log.inputs.begin(), log.inputs.end(), isInTurn));

    ASSERT_TRUE(app.game()->Run(log));
    app.untilReplayed(log.inputs.Count() * 2); // they are written down again
    EXPECT_EQ(app.engine().GetCurrentStateHash(), hash);
    EXPECT_TRUE(GameScene::Instance()->IsInputLocked()) << "the player only watches";
    app.run(0.5f);
    app.expectBoardShowsEngine();
}

TEST(Replay, ALogThatCannotBePlayedChangesNothing) {
    ReplayApp app;
    app.makeMove();
    app.untilTurn();
    const int hash = app.engine().GetCurrentStateHash();
    InputLog log = app.game()->Inputs();
    // The log is a copy, so only its own configuration is replaced and the running game keeps the
    // right one.
    log.masterConfig = std::make_shared<MasterConfiguration>(); // without luck
    EXPECT_FALSE(app.game()->Run(log));
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "The input log has no luck configuration"));

    // From here on even the game's own valid log has to be refused. The cheats and Tessik get a
    // second to act, and then the hash must be the old one and the input still free.
    setCheats(false); // as in a shipped game
    EXPECT_FALSE(app.game()->Run(app.game()->Inputs()));
    app.game()->CheatWin();
    app.game()->CheatLose();
    app.game()->CheatSetSeed(8);
    app.game()->SetIsTessikEnabled(true);
    app.run(1);
    EXPECT_EQ(app.engine().GetCurrentStateHash(), hash);
    EXPECT_FALSE(GameScene::Instance()->IsInputLocked());
}

TEST(Replay, TheLogOfAnErrorIsSmallAndWhole) {
    ReplayApp app;
    app.makeMove();
    const std::string packed = app.game()->GetCompressedMinimalInputLogBase64();
    EXPECT_LT(packed.size(), 1000u);
    // Undoes the packing in reverse: Base64, then gzip, then JSON. Inputs and seed must survive,
    // while the level and master configurations are left out, which keeps the text below 1000
    // characters.
    const InputLog log = InputLog::FromJson(GZipStreamUtil::Decompress(Base::Pack::fromBase64(packed)));
    EXPECT_EQ(log.inputs.Count(), app.game()->Inputs().inputs.Count());
    EXPECT_EQ(log.sessionConfig.randomSeed, 3);
    EXPECT_FALSE(log.levelConfig || log.masterConfig);
}

TEST(ForcedMoves, AFingerShowsThemOnce) {
    LevelApp app;
    app.open("mechanics/scripted_moves", 1);
    app.untilTurn();
    const auto game = GameScene::Instance()->GameStateManager();
    const auto move = game->ForcedMove();
    ASSERT_TRUE(move);
    EXPECT_TRUE(app.find<TutorialFinger>());
    EXPECT_TRUE(game->CanMove(move->source, move->target));
    EXPECT_FALSE(game->CanMove({0, 0}, {1, 0})) << "no other move is allowed";
    game->Move(move->source, move->target);
    // One frame after the scripted move the finger has to be gone, without waiting for the end of
    // the turn.
    app.step();
    EXPECT_FALSE(app.find<TutorialFinger>());
}

// Nobody has to stay in a level whose rules have failed.
TEST(Replay, AFailureIsToldWithItsInputsAndTheButtonsStayOpen) {
    ReplayApp app;
    const auto scene = GameScene::Instance();
    const auto unknown = PowerUpType(99);
    // No power-up has the type 99, so the engine fails while it carries out the command and not
    // before.
    app.game()->RunCommand(std::make_shared<Core::GameShared::ActivatePowerUpCommand>(unknown, 0, 0), true);
    app.run(1);
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "The rules have failed: Missing power-up config"));
    EXPECT_TRUE(scene->IsInputLocked());
    // The lock on the board remains after the failure, but the group around the pause button must
    // still react, as it is the way out.
    EXPECT_TRUE(scene->PauseButton()->getInParents<Engine::CanvasGroup>()->isInteractable);
}

// After another seed it is another board, and the player goes on with it.
TEST(Cheats, ChangeTheBoard) {
    ReplayApp app;
    app.makeMove();
    app.game()->CheatSetSeed(8);
    EXPECT_EQ(app.game()->RandomSeed(), 3) << "it waits for the end of the turn";
    while (app.game()->RandomSeed() == 3) app.step();
    for (int turn = 0; turn < 2; ++turn) {
        app.untilTurn();
        // The board check wants views at rest, and some may still move when the turn is already
        // the player's.
        app.run(0.4f);
        app.expectBoardShowsEngine();
        app.makeMove();
    }
}

TEST(Cheats, WinAndLose) {
    for (const bool wins : {true, false}) {
        ReplayApp app;
        // The cheat comes right after a move, so it also has to cope with a turn that is still
        // being played.
        app.makeMove();
        wins ? app.game()->CheatWin() : app.game()->CheatLose();
        for (int frame = 0; frame < 60 * 30 && !Kesmar::UI::PopupHost::TopmostPopup(); ++frame) app.step();
        // Both popups are checked in both rounds: the right one has to be there and the other one
        // must not. If none shows up within 1800 frames, one of the two checks fails.
        EXPECT_EQ(bool(Kesmar::UI::PopupHost::Get<LevelCompletedPopup>()), wins);
        EXPECT_EQ(bool(Kesmar::UI::PopupHost::Get<OutOfMovesPopup>()), !wins);
    }
}

TEST(Tessik, PlaysTheLevelToItsEnd) {
    ReplayApp app;
    // A fixed seed makes each run choose the same moves. The loop gives it up to 600 seconds of
    // game time and checks after each that the player's input stays locked.
    app.game()->SetTessikSeed(5);
    app.game()->SetIsTessikEnabled(true);
    for (int second = 0; second < 600 && !app.isOver(); ++second) {
        app.run(1);
        EXPECT_TRUE(GameScene::Instance()->IsInputLocked());
    }
    EXPECT_TRUE(app.isOver());
    EXPECT_GT(app.game()->Inputs().inputs.Count(), 5);
}
