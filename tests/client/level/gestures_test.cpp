/*
 * Plays a running level with synthetic fingers, keys and time, and checks which gestures turn into
 * moves. The fixture opens a level and waits for the turn; a test then picks swaps from the board
 * itself and either drags and taps or hands the move to the state manager directly. Many tests
 * start one move and bring a second action while its playback is still busy, because such an
 * action has to wait and may be void when its turn comes. The count of recorded inputs tells
 * whether a command was issued, and the board is compared with the engine once the playback has
 * ended.
 */
#include "client/board_view/grid_view.h"
#include "client/board_view/views/tile_view.h"
#include "client/common.h"
#include "client/data/player.h"
#include "client/framework/views/popup_host.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/level/grid_input.h"
#include "client/level_ui/popups/out_of_moves_popup.h"
#include "client/piece_visuals/animation/matchable_animation_visuals.h"
#include "client/piece_visuals/boosters/booster_view.h"
#include "client/playback/game_action_handler.h"
#include "client/support/career_app.h"
#include "client/support/level_app.h"
#include "client/support/text_level.h"
#include "core/board/config/consumable_type.h"
#include "core/board/config/power_up_config.h"
#include "core/board/config/static_configuration.h"
#include "core/meta/managers/meta_game_cheats.h"
#include "core/rules/goals/economy.h"
#include "engine/drawing/scene/sprite_renderer.h"
#include "engine/motion/clip_player.h"

#include <gtest/gtest.h>
#include <set>

using namespace Dunmere;

namespace {

class Gestures : public LevelApp {
public:
    // The order matters: a drag presses on `from`, and of two taps `from` gets the first.
    struct Swap {
        Point from, to;
    };

    // Leaves an open level at rest on the player's turn. A test that needs another board opens it
    // over this one and has to wait for the turn again.
    Gestures() {
        open("saga/01", 1);
        untilTurn();
    }

    // A swap whose columns are not among the others', so that these do not move its tiles.
    Swap swap(bool makesMatch, std::vector<Swap> others = {}) {
        // A column is taken when it is less than four away from both ends of another swap. A swap
        // of columns 3 and 4 takes 1 to 6 and leaves 0 and 7 free.
        const auto isFree = [&](int x) {
            return std::none_of(others.begin(), others.end(), [x](const Swap& other) {
                return std::abs(x - other.from.x) < 4 && std::abs(x - other.to.x) < 4;
            });
        };
        // Looking only at +x and +y finds each pair of neighbours once. At the last column or row
        // the second cell lies beyond the board, so CanMove is asked before IsValidMove.
        for (int cell = 0; cell < board()->GridWidth() * board()->GridHeight(); ++cell) {
            const Point from = board()->CellIndexToPoint(cell);
            for (const Point to : {from + Point(1, 0), from + Point(0, 1)}) {
                // CanMove has to hold for a dud as well: it is a swap that the player may try, but
                // that makes no match.
                if (isFree(from.x) && isFree(to.x) && game()->CanMove(from, to) &&
                    game()->IsValidMove(from, to) == makesMatch) {
                    return {from, to};
                }
            }
        }
        // Throwing ends the test here; a default swap would let it go on with cells that were
        // never checked.
        throw std::runtime_error("The board has no such swap");
    }

    // Both are looked up through the scene on each call, so they follow a test that opens a second
    // level.
    static Ref<GridView> board() { return GameScene::Instance()->GridView(); }
    static Ref<GameStateManager> game() { return GameScene::Instance()->GameStateManager(); }
    // The step after each event gives press, move and release a frame of their own. The finger
    // number lets a drag run while another finger is still down.
    void drag(Point from, Point to, int finger = 0) {
        press(on(from), finger);
        step();
        move(on(to), finger);
        step();
        release(finger);
        step();
    }
    // The inputs recorded so far in this level. Tests compare it before and after, since the
    // number itself includes earlier moves.
    int commands() const { return game()->Inputs().inputs.Count(); }

    // Gestures on the resting board, each with a swap that makes a match and one that makes none.
    void toTheNeighbour(Swap match, Swap) { drag(match.from, match.to); }
    // Goes on for two more cells in the same direction: from (2, 3) towards (3, 3) the finger ends
    // at (5, 3). The move is still expected to be that of the neighbour.
    void beyondTheNeighbour(Swap match, Swap) {
        drag(match.from, match.to + (match.to - match.from) + (match.to - match.from));
    }
    void withoutAMatch(Swap, Swap dud) { drag(dud.from, dud.to); }
    // The end differs in both coordinates, so it names no neighbour, although the finger starts on
    // a tile that could match.
    void acrossACorner(Swap match, Swap) { drag(match.from, match.from + Point(1, 1)); }
    void twoTaps(Swap match, Swap) {
        tap(on(match.from));
        run(0.1f);
        tap(on(match.to));
    }
    // Finger 0 rests on a tile throughout, so the drag of finger 1 must count for nothing, even
    // though its swap would match.
    void aSecondFinger(Swap match, Swap dud) {
        press(on(dud.from), 0);
        step();
        drag(match.from, match.to, 1);
        release(0);
    }
    // Finger 0 is never released. Losing the focus has to end its touch, or finger 1 would be
    // ignored as in the case of the second finger.
    void aReleaseThatNeverComes(Swap match, Swap dud) {
        press(on(dud.from), 0);
        step();
        focus(false);
        focus(true);
        drag(match.from, match.to, 1);
    }
    // The finger goes down before the pause and finishes its drag while the popup is up. The swap
    // is a dud, so the same pair of signals is expected as on the open board, and no move.
    void behindThePausePopup(Swap, Swap dud) {
        press(on(dud.from));
        step();
        game()->Pause();
        run(0.6f);
        move(on(dud.to));
        step();
        release();
        run(0.5f);
        key(Engine::Key::Back);
        run(1);
    }
    // Locking the target for one step cuts the first preview short after about 0.05 seconds. Were
    // its elapsed time carried over, the second preview would issue its command before the check
    // at the end. The move itself comes later, while the caller runs on.
    void aCancelledPreviewAndTheNext(Swap match, Swap dud) {
        const int before = commands();
        drag(dud.from, dud.to);
        run(0.05f);
        board()->LockTile(game()->GetTileId(dud.to));
        step();
        board()->LockedTiles().clear();
        step();
        drag(match.from, match.to);
        run(0.12f);
        EXPECT_EQ(commands(), before) << "the second preview takes its whole time";
    }
    // The lock stands in for the playback and is there before the finger comes down, so the drag
    // should not even start a swap.
    void onATileThatThePlaybackMoves(Swap match, Swap) {
        board()->LockTile(game()->GetTileId(match.from));
        drag(match.from, match.to);
        board()->LockedTiles().clear();
    }
    // Here the press still finds a free tile, and the lock comes between press and move. The lock
    // stays until after the release, so that no part of the drag sees the tile free again.
    void onATileThatThePlaybackTakesAway(Swap match, Swap) {
        press(on(match.from));
        step();
        board()->LockTile(game()->GetTileId(match.from));
        move(on(match.to));
        step();
        release();
        board()->LockedTiles().clear();
    }
};

} // namespace

TEST(Gestures, MakeMovesOrPutTheTilesBack) {
    const std::string started = "Ingame.SwapStarted", cancelled = "Ingame.SwapCanceled";
    // The signals are compared as a whole list, so a missing, additional or reordered one fails
    // the case.
    struct Case {
        const char* name;
        void (Gestures::*gesture)(Gestures::Swap match, Gestures::Swap dud);
        int moves;
        std::vector<std::string> signals;
    };
    // Moves and signals are independent: two taps make a move without a swap signal, while a
    // dragged dud gives both signals without a move.
    const Case cases[] = {
        {"to the neighbour", &Gestures::toTheNeighbour, 1, {started}},
        {"beyond the neighbour", &Gestures::beyondTheNeighbour, 1, {started}},
        {"without a match", &Gestures::withoutAMatch, 0, {started, cancelled}},
        {"across a corner", &Gestures::acrossACorner, 0, {}},
        {"two taps", &Gestures::twoTaps, 1, {}},
        {"a second finger", &Gestures::aSecondFinger, 0, {}},
        {"a release that never comes", &Gestures::aReleaseThatNeverComes, 1, {started}},
        {"behind the pause popup", &Gestures::behindThePausePopup, 0, {started, cancelled}},
        {"a cancelled preview", &Gestures::aCancelledPreviewAndTheNext, 1, {started, cancelled, started}},
        {"a tile that moves", &Gestures::onATileThatThePlaybackMoves, 0, {}},
        {"a tile that is taken away", &Gestures::onATileThatThePlaybackTakesAway, 0, {}},
    };
    // Each case gets its own app, since a move changes the board for whatever follows.
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        Gestures app;
        const int commands = app.commands();
        // Cleared after the level has opened, so that the log starts with the gesture.
        app.log().clear();
        (app.*each.gesture)(app.swap(true), app.swap(false));
        // Time for a preview to end and its command to be recorded, or for the tiles to turn back.
        app.run(0.5f);
        std::vector<std::string> signals;
        for (const std::string& signal : app.signals()) {
            if (signal.starts_with("Ingame.Swap")) signals.push_back(signal);
        }
        EXPECT_EQ(app.commands(), commands + each.moves);
        EXPECT_EQ(signals, each.signals);
        // Only now may the views be compared: a move must have been played to its end, and tiles
        // still need a moment to settle.
        app.untilTurn();
        app.run(0.4f);
        app.expectBoardShowsEngine();
    }
}

TEST(Gestures, TwoTapsMoveATileIntoAnEmptyCell) {
    // The first row of the text is the top one, so with seven rows the dot is cell (0, 6). Under
    // it lie R and R at (0, 5) and (0, 4), and the R from (1, 6) completes the three.
    const auto level = textLevel({".RGBPORG", "RBGPORBP", "RPORGPBO", "POGRBORG", "ORGPBORG", "RGBPORGB", "GBPORGBP"});
    // One entry for each column. The test depends on (0, 6) staying empty until it is tapped.
    level->subGrids[0].grid->spawners = GenericList<int32_t>::Filled(level->width, -1);
    for (const bool isShrinking : {false, true}) {
        Gestures app;
        app.open(level, 1);
        app.untilTurn();
        const int commands = app.commands();
        const auto matched = app.board()->GetGridObjectView<TileView>(7, 0);
        // Places the view of a tile from the far corner over the empty cell and lets it be
        // collected there. To the rules the cell is still empty, so the second tap must reach the
        // cell and not the shrinking view.
        if (isShrinking) {
            matched->SetPosition({0, 6});
            RunGameGridCoroutine(matched->object(), matched->CoCollected());
        }
        app.twoTaps({{1, 6}, {0, 6}}, {});
        app.run(0.5f);
        EXPECT_EQ(app.commands(), commands + 1) << isShrinking;
    }
}

// A swap that waits for the playback shows at once. If nothing comes of it, the tiles glide back.
TEST(Gestures, ASwapDuringThePlaybackIsMadeOrPutBack) {
    // Accepted makes a match, Refused is a dud, and Dropped loses its last move before its turn
    // comes.
    enum class Fate { Accepted, Refused, Dropped };
    for (const Fate fate : {Fate::Accepted, Fate::Refused, Fate::Dropped}) {
        SCOPED_TRACE(int(fate));
        Gestures app;
        const Gestures::Swap first = app.swap(true);
        const Gestures::Swap second = app.swap(fate == Fate::Accepted, {first});
        app.game()->Move(first.from, first.to);
        // Read after the first move, so that the differences below belong to the second swap
        // alone.
        const int commands = app.commands();
        const std::int64_t movesLeft = app.engine().MovesLeft();
        GameScene::Instance()->GridInput()->VisualizeSwap(second.from, second.to);
        app.run(0.25f);
        // If the playback were over by now, the second move would run at once and the test would
        // prove nothing about waiting.
        ASSERT_TRUE(GameScene::Instance()->GameActionHandler()->IsBusy());
        // Takes the moves from the engine directly, while the first swap is still being shown.
        if (fate == Fate::Dropped) {
            while (app.engine().MovesLeft() > 0) app.engine().Economy().ConsumeMove();
        }
        app.game()->Move(second.from, second.to);
        EXPECT_EQ(app.commands(), commands) << "it waits";
        app.untilTurn();
        app.run(0.4f);
        // A refused swap is recorded too, although it costs no move. Only the dropped one leaves
        // no input behind.
        EXPECT_EQ(app.commands(), commands + (fate == Fate::Dropped ? 0 : 1));
        if (fate == Fate::Dropped) {
            // The tile was shown on the other cell, so its local position tells whether it has
            // come all the way back.
            const auto tile = app.board()->GetGridObjectView<TileView>(second.from.x, second.from.y);
            EXPECT_EQ(tile->transform()->localPosition(), app.board()->PointToPosition(second.from));
        } else {
            EXPECT_EQ(app.engine().MovesLeft(), movesLeft - (fate == Fate::Accepted ? 1 : 0));
            app.expectBoardShowsEngine();
        }
    }
}

TEST(Gestures, OfTwoSwapsThatWaitOnlyOneGetsTheLastMove) {
    // Two moves remain: the first swap takes one, and the two requests after it compete for the
    // other.
    Gestures app;
    while (app.engine().MovesLeft() > 2) app.engine().Economy().ConsumeMove();
    const Gestures::Swap first = app.swap(true), second = app.swap(true, {first});
    app.game()->Move(first.from, first.to);
    const int commands = app.commands();
    app.game()->Move(second.from, second.to);
    // The same swap once more while the first request still waits. Only one may be recorded, or
    // the level would spend a move it does not have.
    app.game()->Move(second.from, second.to);
    app.untilTurn();
    app.run(2);
    EXPECT_EQ(app.commands(), commands + 1);
    EXPECT_TRUE(Kesmar::UI::PopupHost::Get<OutOfMovesPopup>());
}

// Combined boosters act as soon as the engine runs their swap.
TEST(Gestures, OfTwoSwapsThatWaitTheFirstMayWinTheLevel) {
    Gestures app;
    // The two stars lie above each other at (4, 4) and (4, 3), with an R on both sides of the
    // upper one. A single red piece is enough for the objective.
    const auto level = textLevel({"RGBPORGB", "GBPORGBP", "BPOR*RBO", "POGR*ORG", "ORGPBORG", "RGBPORGB", "GBPORGBP"});
    level->objectives = {{.type = ObjectiveType::Red, .target = 1}};
    app.open(level, 1);
    app.untilTurn();
    // Makes the playback busy before anything is swapped, so that both moves below have to wait.
    GameScene::Instance()->GameActionHandler()->RunActions();
    const int commands = app.commands();
    app.game()->Move({4, 3}, {4, 4});
    app.game()->Move({0, 0}, {1, 0});
    app.untilTurn();
    EXPECT_TRUE(app.engine().IsLevelCompleted());
    // The first swap completes the level, so the second must be discarded when its turn comes.
    EXPECT_EQ(app.commands(), commands + 1);
}

// The hammer strikes first, and what comes down then is not what the player has swapped.
TEST(Gestures, ASwapThatWaitsIsPutBackWhenOthersHaveComeToItsCells) {
    Gestures app;
    const Gestures::Swap first = app.swap(true), second = app.swap(true, {first});
    app.game()->Move(first.from, first.to);
    ASSERT_TRUE(GameScene::Instance()->GameActionHandler()->IsBusy());
    const PowerUpConfig& hammer = app.game()->StaticConfiguration().powerUps[0];
    // One consumable of the kind in which the hammer is priced, so that it can be paid for.
    Player::Instance()->GetMetaGame()->Cheats().SetConsumables(hammer.price.type, 1);
    app.game()->SetActivePowerUp(&hammer);
    // Strikes one of the two cells of the second swap, before that swap is even asked for.
    ASSERT_TRUE(app.game()->PowerUpTargeted(second.to));
    const std::int64_t movesLeft = app.engine().MovesLeft();
    // Taken after the hammer was aimed, so that only the swap could still raise it.
    const int commands = app.commands();
    app.game()->Move(second.from, second.to);
    app.untilTurn();
    app.run(0.4f);
    EXPECT_EQ(app.commands(), commands);
    EXPECT_EQ(app.engine().MovesLeft(), movesLeft);
    app.expectBoardShowsEngine();
}

// The moves are used up before its turn comes.
TEST(Gestures, ASwapThatIsPutBackLeavesNoGlowAndNoBoosterTurned) {
    // Swapping (2, 1) and (2, 0) brings the third G into the bottom row and the third B into the
    // row above. The other pair are the two dashes at the top left.
    const Gestures::Swap match{{2, 1}, {2, 0}}, boosters{{0, 6}, {1, 6}};
    for (const Gestures::Swap& late : {match, boosters}) {
        SCOPED_TRACE(late.from.ToString());
        Gestures app;
        app.open(textLevel({"--BPORGB", "GBPORGBP", "BPORGPBO", "POGRBORG", "ORBPBORG", "RBGBOBPR", "GGBPORRB"}), 1);
        app.untilTurn();
        // Puts the R from (7, 1) beside the two at (5, 0) and (6, 0). This match is the playback
        // that the late swap has to wait for.
        app.drag({7, 1}, {7, 0});
        app.run(0.2f);
        while (GameScene::Instance()->IsInputLocked()) app.step();
        const int commands = app.commands();
        app.drag(late.from, late.to);
        app.tap(app.on({-1, 3})); // beside the board: the swap need not glide to its end
        ASSERT_TRUE(GameScene::Instance()->GameActionHandler()->IsBusy());
        while (app.engine().MovesLeft() > 0) app.engine().Economy().ConsumeMove();
        app.untilTurn();
        app.run(0.5f);
        EXPECT_EQ(app.commands(), commands);
        // Looks at every tile on the board and not just the swapped two, since a glow may have
        // been lit on others of the match.
        for (const auto& tile : app.board()->GetGridObjectViews<TileView>()) {
            EXPECT_FALSE(tile->getInChildren<Engine::ClipPlayer>()->isPlaying("ColourGlowing")) << tile->name();
            if (const auto booster = Engine::as<BoosterView>(tile)) EXPECT_FALSE(booster->IsRotated());
        }
    }
}

TEST(Gestures, AMatchStaysLitUntilItBurstsAndNeverChangesPlacesWithItsShards) {
    // Swapping (2, 6) and (2, 5) brings a third R beside the two at the top left.
    const auto level = textLevel({"RRGBPORG", "GBRPORBP", "BPORGPBO", "POGRBORG", "ORGPBORG", "RGBPORGB", "GBPORGBP"});
    const struct {
        const char* name;
        ObjectiveType goal;
        void (Gestures::*gesture)(Gestures::Swap match, Gestures::Swap dud);
    } cases[] = {
        {"dragged", ObjectiveType::Violet, &Gestures::toTheNeighbour},
        {"wanted", ObjectiveType::Purple, &Gestures::toTheNeighbour},
        {"tapped", ObjectiveType::Violet, &Gestures::twoTaps},
    };
    // The cases share one level object, so its first objective is rewritten before each opening.
    for (const auto& each : cases) {
        SCOPED_TRACE(each.name);
        level->objectives[0].type = each.goal;
        Gestures app;
        app.open(level, 1);
        app.untilTurn();
        Gestures::Swap match = app.swap(true);
        const auto ids = (*app.game()->GetPotentialSwapMatches(match.from, match.to))[0];
        // The gesture should begin on a tile that belongs to the match. If the match forms around
        // the other one, the ends change places; the swap stays the same.
        if (!ids.Contains(app.game()->GetTileId(match.from))) std::swap(match.from, match.to);
        const auto lookOf = [&](int id) {
            return app.board()->GetGridObjectView<TileView>(id)->GetVisual<MatchableAnimationVisuals>();
        };
        // Tile and picture are fetched before the gesture, while they are certainly on the board,
        // and are then watched until after the burst.
        const auto tile = app.board()->GetGridObjectView<TileView>(ids[0]);
        const auto picture = below(lookOf(ids[0]), "Figure/Picture");
        // Opacity times size of the weakest halo. At full opacity and scale 1.8 it gives 1.8; a
        // single halo at half opacity gives 1 at most and fails the bound of 1.625.
        const auto light = [&] { // of the darkest
            float least = 2;
            for (const int id : ids) {
                const auto halo = below(lookOf(id), "Halo")->get<Engine::SpriteRenderer>();
                least = std::min(least, halo->colour.a * halo->transform()->localScale().x);
            }
            return least;
        };
        // Collects each order that was seen. One entry at the end means that piece and ring were
        // drawn together at least once and never changed order; none means they never met.
        std::set<bool> isBeforeShards;
        const auto look = [&] {
            const auto all = app.drawn(); // from back to front
            const auto piece = std::ranges::find(all, picture, &Engine::Drawn::object);
            const auto ring = std::ranges::find(all, "Ring", [](const auto& one) { return one.object->name(); });
            // The list runs from back to front, so a later place means that the piece covers the
            // ring.
            if (piece != all.end() && ring != all.end()) isBeforeShards.insert(piece > ring);
        };
        (app.*each.gesture)(match, {});
        app.run(0.15f);
        for (; !tile->IsCollected(); app.step()) {
            EXPECT_GT(light(), 1.625f); // the halo breathes between 1.8 and 2
            look();
        }
        // Some frames past the collecting, when piece and shards may be on the screen together.
        for (int frame = 0; frame < 5; ++frame, app.step()) look();
        EXPECT_EQ(isBeforeShards.size(), 1u);
    }
}

TEST(Gestures, ATapThatWaitsIsDroppedWhenItsTileHasFallen) {
    Gestures app;
    app.open(textLevel({"RGBPORGB", "GBPORG-P", "BPORGPBO", "POGRBORG", "ORGPBORG", "RGBPORGB", "GBPORGBP"}), 1);
    app.untilTurn();
    // The dash in the second row, at (6, 5).
    const Point pen(6, 5);
    const int tile = app.game()->GetTileId(pen);
    // The pen's column counts as taken, which bars columns 3 and up. The match therefore lies in
    // columns 0 to 2 and cannot move the pen.
    const Gestures::Swap match = app.swap(true, {{pen, pen}});
    app.game()->Move(match.from, match.to);
    ASSERT_TRUE(GameScene::Instance()->GameActionHandler()->IsBusy());
    const PowerUpConfig& hammer = app.game()->StaticConfiguration().powerUps[0];
    Player::Instance()->GetMetaGame()->Cheats().SetConsumables(hammer.price.type, 1);
    app.game()->SetActivePowerUp(&hammer);
    // The hammer clears the cell right below the pen, so the pen has fallen by the time the tap
    // gets its turn.
    ASSERT_TRUE(app.game()->PowerUpTargeted(pen - Point(0, 1)));
    const int commands = app.commands();
    app.game()->TriggerTile(pen);
    app.untilTurn();
    app.run(0.4f);
    EXPECT_EQ(app.commands(), commands);
    // Had the tap been carried out after all, the tile would be used up.
    EXPECT_TRUE(app.board()->GridObjectExists(tile));
    app.expectBoardShowsEngine();
}

// Whether it is selected or still under the finger. At the next touch it glows again.
TEST(Gestures, ATappedTileThatFallsLosesItsGlow) {
    for (const bool isHeld : {true, false}) {
        SCOPED_TRACE(isHeld);
        Gestures app;
        app.open(textLevel({"RGBPORGB", "GBPORGBP", "BPORGPBO", "POGRBORG", "ORGPBORG", "RGBPORGB", "GBPORGBP"}), 1);
        app.untilTurn();
        const Gestures::Swap match = app.swap(true);
        const Point top(3, 6);
        const auto tile = app.board()->GetGridObjectView<TileView>(top.x, top.y);
        const auto glows = [&] { return tile->getInChildren<Engine::ClipPlayer>()->isPlaying("ColourGlowing"); };
        app.press(app.on(top));
        app.run(0.5f);
        // Released, the tile is tapped and stays selected; otherwise the finger rests on it
        // through the whole fall.
        if (!isHeld) app.release();
        app.run(0.5f);
        ASSERT_TRUE(glows());
        app.game()->Move(match.from, match.to);
        app.untilTurn();
        app.release();
        app.run(1);
        // Makes sure that the match lay under this tile; without a fall the next check would say
        // nothing.
        ASSERT_NE(tile->Position(), top);
        EXPECT_FALSE(glows());
        app.press(app.on(tile->Position()));
        app.run(0.5f);
        EXPECT_TRUE(glows());
    }
}

// Behind its frame a tall board goes on.
TEST(Gestures, AHammerOnTheFrameIsPutAway) {
    Gestures app;
    app.open("saga/38", 1);
    app.untilTurn();
    const PowerUpConfig& hammer = app.game()->StaticConfiguration().powerUps[0];
    Player::Instance()->GetMetaGame()->Cheats().SetConsumables(hammer.price.type, 1);
    app.game()->SetActivePowerUp(&hammer);
    // Climbs while the cell above is hidden too. With rows 0 to 2 hidden it goes from 0 to 2 and
    // stops there, because row 3 shows.
    Point cell(4, 0); // just below the rows that show
    while (app.board()->IsOffScreen(cell + Point(0, 1))) ++cell.y;
    const int commands = app.commands();
    app.tap(app.on(cell));
    EXPECT_EQ(app.commands(), commands);
    EXPECT_EQ(app.signals().back(), "Ingame.PowerUpClickedOutsideGrid");
}

TEST(Gestures, APowerUpThatIsReleasedAfterTheEndIsNotUsed) {
    Gestures app;
    const PowerUpConfig& hammer = app.game()->StaticConfiguration().powerUps[0];
    // Asks again on each call, so the amounts before and after can be compared.
    const auto amount = [&] { return Player::Instance()->GetMetaGame()->GetConsumables(hammer.price.type); };
    const auto before = amount();
    const int commands = app.commands();
    app.game()->SetActivePowerUp(&hammer);
    app.press(app.on(app.swap(false).from));
    app.step();
    // The level is won between press and release, so the release finds a power-up still active in
    // a game that has ended.
    app.engine().CheatWin();
    app.release();
    app.run(1);
    EXPECT_EQ(app.commands(), commands);
    EXPECT_EQ(amount(), before);
}

TEST(Gestures, ATileThatFallsWhileItGlidesBackEndsOnItsCellInItsSize) {
    Gestures app;
    const Gestures::Swap match = app.swap(true);
    app.game()->Move(match.from, match.to);
    // Started on all tiles after the move, so that those which fall are caught while they are
    // still being scaled.
    for (const auto& tile : app.board()->GetGridObjectViews<TileView>()) {
        Tween::scale(tile, {1.75f, 1.75f, 1}, 4).pingPong(2); // the swelling, slow enough to be cut short
    }
    app.untilTurn();
    // Longer than four seconds of swelling and four of shrinking back.
    app.run(9);
    app.expectBoardShowsEngine();
}

TEST(Gestures, MovesThatAreBoughtDuringThePlaybackWaitForIt) {
    Gestures app;
    while (app.engine().MovesLeft() > 1) app.engine().Economy().ConsumeMove();
    const Gestures::Swap match = app.swap(true);
    app.game()->Move(match.from, match.to);
    app.untilTurn();
    app.run(2);
    const auto offer = Kesmar::UI::PopupHost::Get<OutOfMovesPopup>();
    ASSERT_TRUE(offer);
    Player::Instance()->GetMetaGame()->GainConsumables(ConsumableType::Coins, 10'000,
                                                       Core::GameShared::ConsumableGainType::Free);
    CareerApp::config().economyConfig.showMarenExpression = false; // or the playback is over before she has cheered
    const int commands = app.commands();
    // Makes the playback busy again, so that the purchase arrives at a moment when it may not act
    // yet.
    GameScene::Instance()->GameActionHandler()->RunActions();
    app.game()->PurchaseMoveRefill(offer);
    // The purchase reports that it came too early and records nothing. It must not be lost,
    // though: after the wait it is there as exactly one input.
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "while game action handler is busy"));
    EXPECT_EQ(app.commands(), commands);
    app.run(2);
    EXPECT_EQ(app.commands(), commands + 1);
    EXPECT_GT(app.engine().MovesLeft(), 0);
}

TEST(Gestures, ARecordedSwapOfCellsThatAreNoNeighboursIsNotShown) {
    Gestures app;
    // A diagonal neighbour, the cell itself and one far outside the board. Each has to be refused
    // before any tile is touched.
    for (const Point end : {Point(3, 3), Point(2, 2), Point(2, 1'000'000)}) {
        EXPECT_FALSE(GameScene::Instance()->GridInput()->VisualizeSwap({2, 2}, end));
        EXPECT_TRUE(app.log().has(Engine::Log::Error, "to " + end.ToString()));
    }
    app.run(0.5f);
    app.expectBoardShowsEngine();
}
