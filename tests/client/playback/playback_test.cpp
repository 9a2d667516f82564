/*
 * Checks in what order and at what time recorded actions play, and that the engine is stepped once
 * when all of them are done. Tests record a tree of actions, in which each call that opens one is
 * matched by an EndAction, and start it with RunActions. While frames pass they watch the views,
 * or the list of events that two signals fill. Most end with playAll, which also checks that
 * nothing is left busy, waiting or leased.
 */
#include "client/board_view/grid_view.h"
#include "client/board_view/views/tile_view.h"
#include "client/common.h"
#include "client/framework/signals/ingame_events.h"
#include "client/level/game_scene.h"
#include "client/playback/game_action_handler.h"
#include "client/support/level_app.h"
#include "core/board/config/match_config.h"
#include "core/board/config/tile_descriptor.h"

#include <gtest/gtest.h>
#include <map>
#include <set>

using namespace Dunmere;
using Core::GameShared::BoosterCombinations;
using Core::GameShared::MatchType;
namespace Ingame = GameEvents::Ingame;

namespace {

// A level at rest, whose playback gets its reports from the test instead of the engine. The engine goes on resting, so
// each time that it is stepped it says so.
class Playback : public LevelApp {
public:
    // The signals are registered only after the level has settled, so events starts empty.
    explicit Playback(const std::string& level = "saga/01") {
        open(level, 1);
        untilTurn();
        run(0.5f);
        board = GameScene::Instance()->GridView();
        record = GameScene::Instance()->GameActionHandler().get();
        Signals::Register<Ingame::MovesUpdated>([this](int moves) {
            // The callback is taken out before it is called, so moves that it reports itself do
            // not call it again. It runs before the event is added, while the action is still
            // playing.
            if (onMoves) std::exchange(onMoves, {})();
            events.push_back("moves " + std::to_string(moves));
        });
        Signals::Register<Ingame::RunActionsEnded>([this] { events.push_back("step"); });
    }

    Ref<TileView> view(int id) const { return board->GetGridObjectView<TileView>(id); }
    // Gained holds no other actions and is recorded without an EndAction.
    void moves(int left) { record->Gained("Moves", 1, left); }
    // For actions with nothing inside, as it closes them at once. The decayed types are not
    // deduced from the arguments, only from the method, so an int may be given for a float.
    template<class... Args> void report(void (GameActionHandler::*report)(Args...), std::decay_t<Args>... args) {
        (record->*report)(args...);
        record->EndAction();
    }
    void playAll() {
        record->RunActions();
        // The limit of 600 frames, ten seconds at 60 a second, turns an action that never ends
        // into a failure instead of a hang.
        for (int frame = 0; frame < 600 && (record->IsBusy() || board->IsTweeningObjectives()); ++frame) step();
        run(0.5f);
        EXPECT_FALSE(record->IsBusy()) << "It does not end";
        EXPECT_FALSE(record->HasDamageWaiting());
        record->LogLeasedActions(); // an error fails the test
    }

    Ref<GridView> board;
    GameActionHandler* record = nullptr;
    std::vector<std::string> events;
    std::function<void()> onMoves; // once
};

using Events = std::vector<std::string>;

} // namespace

TEST(Playback, StepsTheEngineOnceWhenAllIsPlayed) {
    Playback app;
    const auto playAndTake = [&app] {
        app.playAll();
        return std::exchange(app.events, {});
    };
    EXPECT_EQ(playAndTake(), Events({"step"})) << "nothing was reported";

    // The second phase is started before a frame has passed. Both must play in turn, with one step
    // of the engine after the last.
    app.moves(1);
    app.record->RunActions();
    app.moves(2);
    EXPECT_EQ(playAndTake(), Events({"moves 1", "moves 2", "step"})) << "two phases";

    // Records and starts a new phase from within the first one. The engine must not be stepped
    // between the two.
    app.onMoves = [&app] {
        app.moves(2);
        app.record->RunActions();
    };
    app.moves(1);
    EXPECT_EQ(playAndTake(), Events({"moves 1", "moves 2", "step"})) << "a purchase while it plays";

    app.board->object()->setActive(false); // whoever skips the end of the level does that
    app.moves(1);
    // Recording alone plays nothing; it takes RunActions.
    EXPECT_EQ(std::exchange(app.events, {}), Events());
    app.record->RunActions();
    app.run(0.1f);
    EXPECT_EQ(std::exchange(app.events, {}), Events({"step"})) << "what is recorded waits";
    // The moves recorded while the board was inactive are still there and play now, without being
    // reported again.
    app.board->object()->setActive(true);
    EXPECT_EQ(playAndTake(), Events({"moves 1", "step"}));

    // Blocked moves are not announced, yet the engine is still stepped.
    app.record->SetBlockActions(true);
    app.moves(1);
    EXPECT_EQ(playAndTake(), Events({"step"}));
}

TEST(Playback, BeginsNothingOnABoardThatFadesAway) {
    Playback app;
    // Nothing ends this rise, so a sequence that began would wait for it and leave the handler
    // busy.
    app.board->RegisterElevationTween(1); // such a rise ends only on an active board
    GameScene::Instance()->SkipLevelCompletion();
    app.report(&GameActionHandler::ElevationSequence);
    app.record->RunActions();
    app.run(1);
    EXPECT_FALSE(app.record->IsBusy());
}

// Each tile glides through all steps in which it moves. What happened to it in a step happens half-way to that place.
TEST(Playback, TilesFallInOneGlide) {
    struct Fall {
        std::vector<int> steps; // in which it moves
        float start, end;       // in seconds
        std::vector<float> passes;
        int column = 0, id = 0;
        // The time at which each thing was first seen: "start", "end", and "0", "1" and so on for
        // the values.
        std::map<std::string, float> seen;
    };
    // A tile starts 0.075 s later for each step before its first: step 1 gives 0.075, step 2 gives
    // 0.15. One row takes 0.15 s, two take 0.195 and three 0.27, so the third tile ends at 0.075 +
    // 0.195 = 0.27.
    Fall falls[] = {
        {{0}, 0, 0.15f, {0.1f}, 1},
        {{0, 1, 2}, 0, 0.27f, {0.1f, 0.18f, 0.241f}, 2},
        {{1, 3}, 0.075f, 0.27f, {0.165f, 0.239f}, 3},
        {{2, 3}, 0.15f, 0.345f, {0.15f, 0.314f}, 4}, // comes in now, and has its value from the beginning
    };
    constexpr int Top = 6, Born = 900;
    Playback app;
    for (Fall& fall : falls) fall.id = app.engine().GetTileId(fall.column, Top);
    // The fourth tile is a new one, which gets its view only in step 2.
    falls[3].id = Born;

    app.record->CascadeStarted();
    for (int step = 0; step < 4; ++step) {
        app.record->CascadeStep();
        for (const Fall& fall : falls) {
            const auto found = std::find(fall.steps.begin(), fall.steps.end(), step);
            if (found == fall.steps.end()) continue;
            // How many rows it has fallen before this step. For the steps {1, 3}, step 3 has index
            // 1 and leads to row 6 - 1 - 1 = 4.
            const int index = int(found - fall.steps.begin());
            // The tile has to be created before its first fall is reported, in the same step.
            if (fall.id == Born && index == 0) {
                const auto tile = std::make_shared<GroupedTileType>(TileType::MatchableRed, MatchGroup::Red);
                app.report(&GameActionHandler::TileCreated, Born, tile, tile->type, tile->group, 1,
                           Point(fall.column, Top), 1, 0, false);
            }
            app.report(&GameActionHandler::TileCascaded, fall.id, Point(fall.column, Top - 1 - index));
            // A different value for each row, so that the view tells which step has taken effect.
            app.report(&GameActionHandler::GridObjectObjectiveValueChanged, fall.id, 100 + index);
        }
        // Closes the step; the one after the loop closes the whole cascade.
        app.record->EndAction();
    }
    app.record->EndAction();
    // Steps count as upcoming until the playback takes them up. The clock below starts when none
    // is left.
    EXPECT_EQ(app.record->UpcomingCascadeSteps(), 4);
    app.record->RunActions();
    while (app.record->UpcomingCascadeSteps() > 0) app.step();

    constexpr float Frame = 1 / 60.f;
    const auto start = [&](const Fall& fall) { return app.board->PointToPosition(fall.column, Top); };
    // emplace keeps what is there already, so each entry holds the first frame in which it was
    // true.
    for (float time = 0; time < 1; time += Frame, app.step()) {
        for (Fall& fall : falls) {
            const auto view = app.view(fall.id);
            if (!view) continue;
            const auto place = view->transform()->localPosition();
            const Point end(fall.column, Top - int(fall.steps.size()));
            if (place != start(fall)) fall.seen.emplace("start", time);
            // Compares exactly: a tile that stops just short of its cell never gets an "end".
            if (place == app.board->PointToPosition(end)) fall.seen.emplace("end", time);
            if (view->ObjectiveValue() >= 100) fall.seen.emplace(std::to_string(view->ObjectiveValue() - 100), time);
        }
    }
    for (const Fall& fall : falls) {
        SCOPED_TRACE(fall.column);
        // A value that was skipped or never shown makes the count too small.
        ASSERT_EQ(fall.seen.size(), 2 + fall.passes.size());
        EXPECT_NEAR(fall.seen.at("start"), fall.start, 2 * Frame);
        EXPECT_NEAR(fall.seen.at("end"), fall.end, 2 * Frame);
        for (std::size_t i = 0; i < fall.passes.size(); ++i) {
            EXPECT_NEAR(fall.seen.at(std::to_string(i)), fall.passes[i], 2 * Frame) << i;
        }
        EXPECT_EQ(app.view(fall.id)->transform()->localScale(), Vector3(1, 1, 1));
    }
    app.playAll();
}

// Tiles above or below what shows of the board are put in their place, and one without a view is passed over.
TEST(Playback, FallsThatNobodySeesStillHappen) {
    Playback app("mechanics/tall_board");
    Ref<TileView> hidden;
    for (const auto& view : app.board->GetGridObjectViews<TileView>()) {
        // Both the cell it leaves and the one it reaches must be out of sight; otherwise the fall
        // would have to be shown.
        if (app.board->IsOffScreen(view->Position()) && app.board->IsOffScreen(view->Position() - Point(0, 1))) {
            hidden = view;
        }
    }
    ASSERT_TRUE(hidden);
    const int id = hidden->id, missing = 4242;
    const Point end = hidden->Position() - Point(0, 1);
    app.record->CascadeStarted();
    app.record->CascadeStep();
    for (const int tile : {id, missing}) {
        app.report(&GameActionHandler::TileCascaded, tile, end);
        app.report(&GameActionHandler::GridObjectObjectiveValueChanged, tile, 100);
    }
    app.record->EndAction();
    app.record->EndAction();
    app.record->RunActions();
    while (app.record->UpcomingCascadeSteps() > 0) app.step();
    // Checked as soon as the step is taken up, before the rest plays: the tile is put there
    // without a glide.
    EXPECT_EQ(hidden->transform()->localPosition(), app.board->PointToPosition(end));
    EXPECT_EQ(hidden->Position(), end);
    EXPECT_EQ(hidden->ObjectiveValue(), 100);
    app.playAll();
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "Tile view missing: 4242"));
}

TEST(Playback, FallsIntoTheHalfRowAboveATallBoardAreSeen) {
    Playback app("mechanics/tall_board");
    // Makes room above the visible part: rows 6 to 14 show afterwards.
    app.report(&GameActionHandler::GridSlide, 3, false, false);
    app.playAll();
    // Ends at the lowest row above the visible ones, here 15. The tile falls into it from 16, so
    // both cells count as off screen.
    int row = 17;
    while (app.board->IsOffScreen(3, row - 1)) --row;
    const auto tile = app.board->GetGridObjectView<TileView>(3, row + 1);
    ASSERT_TRUE(tile);
    app.record->CascadeStarted();
    app.record->CascadeStep();
    app.report(&GameActionHandler::TileCascaded, tile->id, Point(3, row));
    app.record->EndAction();
    app.record->EndAction();
    app.record->RunActions();
    std::set<float> heights;
    for (int frame = 0; frame < 30; ++frame, app.step()) heights.insert(tile->transform()->localPosition().y);
    // A jump would give two heights at most. The lowest one must be the target itself, so the tile
    // does not sink below it either.
    EXPECT_GT(heights.size(), 5u);
    EXPECT_EQ(*heights.begin(), app.board->PointToPosition(3, row).y);
    app.playAll();
}

// Two matches at once; a tile of the second one explodes and takes another along.
TEST(Playback, MatchesPlayTogetherWithWhatTheySetOff) {
    Playback app;
    const auto id = [&app](int x, int y) { return app.engine().GetTileId(x, y); };
    const int exploding = id(4, 4), hit = id(5, 5);
    const GenericList<int> first{id(1, 2), id(2, 2), id(3, 2)}, second{id(2, 4), id(3, 4), exploding};

    app.record->CollectMatches();
    for (const auto& match : {first, second}) {
        app.record->MatchCollected(match, MatchType::MatchLinear3, 30, 30);
        for (const int tile : match) {
            // The exploding tile belongs to the match, but is collected further down, in the
            // booster step that it sets off.
            if (tile != exploding) app.report(&GameActionHandler::TileCollected, tile, 0, 0);
        }
        app.record->EndAction();
    }
    app.record->SequenceActions();
    app.record->BoosterChain(BoosterType::Bomb, BoosterCombinations::None);
    app.record->BoosterStep(exploding, 0);
    app.record->BoosterHit(exploding, BoosterType::Bomb, {5, 5});
    app.report(&GameActionHandler::TileCollected, hit, 10, 40);
    // Closes only the hit, so the exploding tile is collected within the same step.
    app.record->EndAction();
    app.report(&GameActionHandler::TileCollected, exploding, 0, 40);
    // Closes the booster step, the chain, the sequence and the collecting of matches.
    for (int open = 0; open < 4; ++open) app.record->EndAction();

    EXPECT_TRUE(app.record->HasUpcomingBoosterHits());
    app.record->RunActions();
    app.run(0.1f);
    // The hit must have begun within a tenth of a second, so the chain plays beside the matches
    // and not after them.
    EXPECT_FALSE(app.record->HasUpcomingBoosterHits()) << "the chain waits for the matches";
    app.playAll();
    for (const int tile : {first[0], first[1], first[2], second[0], second[1], exploding, hit}) {
        EXPECT_FALSE(app.view(tile)) << tile;
    }
}

// The others become a booster. The one that has a hit point left remains, and goes later like any tile.
TEST(Playback, AMatchSparesWhatItOnlyDamages) {
    Playback app;
    constexpr int Booster = 900;
    const auto id = [&app](int x) { return app.engine().GetTileId(x, 2); };
    const int sturdy = id(4);
    // The match lists all four tiles. Only the reports inside it tell which are collected and
    // which is merely damaged.
    app.record->MatchCollected({id(1), id(2), id(3), sturdy}, MatchType::MatchLinear4, 40, 40);
    for (int x = 1; x < 4; ++x) app.report(&GameActionHandler::TileCollected, id(x), 0, 0);
    // The 1 is what remains of its hit points, not what it loses.
    app.report(&GameActionHandler::TileDamaged, sturdy, 1, MatchGroup::None, 0, 0);
    const auto tile = std::make_shared<GroupedTileType>(TileType::BoosterBomb, MatchGroup::None);
    app.report(&GameActionHandler::TileCreated, Booster, tile, tile->type, tile->group, 1, Point(2, 2), 1, 0, false);
    app.record->EndAction();
    app.playAll();
    for (int x = 1; x < 4; ++x) EXPECT_FALSE(app.view(id(x))) << x;
    ASSERT_TRUE(app.view(Booster));
    EXPECT_EQ(app.view(Booster)->transform()->localPosition(), app.board->PointToPosition(2, 2));
    ASSERT_TRUE(app.view(sturdy));
    // It must stand in its own cell, not be drawn to (2, 2) with the tiles that become the
    // booster.
    EXPECT_EQ(app.view(sturdy)->transform()->localPosition(), app.board->PointToPosition(4, 2));

    app.report(&GameActionHandler::GridObjectDisposed, sturdy);
    app.playAll();
    EXPECT_FALSE(app.view(sturdy));
}

// An object takes its damage in the order of the engine, whatever plays first. What it takes for something that it
// consumes comes when that reaches it, and holds up nothing.
TEST(Playback, DamageKeepsItsOrder) {
    Playback app;
    constexpr int Walnut = 900;
    const int falling = app.engine().GetTileId(2, 6), eaten = app.engine().GetTileId(4, 4);
    const auto tile = std::make_shared<GroupedTileType>(TileType::Walnut, MatchGroup::None, 3);
    app.report(&GameActionHandler::TileCreated, Walnut, tile, tile->type, tile->group, 3, Point(3, 3), 1, 0, false);
    app.playAll();

    // The group holds a sequence and a single damage. The sequence brings the walnut to 2 only
    // after the fall, while the damage to 1 has nothing before it and could play at once. Without
    // the order of the engine the walnut would show 3, 1, 2.
    app.record->GroupActions();
    app.record->SequenceActions();
    app.record->CascadeStarted();
    app.record->CascadeStep();
    app.report(&GameActionHandler::TileCascaded, falling, Point(2, 5));
    app.record->EndAction();
    app.record->EndAction();
    app.report(&GameActionHandler::TileDamaged, Walnut, 2, MatchGroup::None, 0, 0);
    // Closes the sequence, so the next damage stands beside it in the group.
    app.record->EndAction();
    app.report(&GameActionHandler::TileDamaged, Walnut, 1, MatchGroup::None, 0, 0);
    app.record->EndAction();
    app.record->RunActions();
    std::vector<int> hitPoints;
    while (app.record->IsBusy()) {
        const int now = app.view(Walnut)->HitPoints();
        // Keeps only changes, so each value is listed once for as long as it lasts.
        if (hitPoints.empty() || hitPoints.back() != now) hitPoints.push_back(now);
        app.step();
    }
    EXPECT_EQ(hitPoints, std::vector<int>({3, 2, 1}));

    app.record->TileCollected(eaten, 0, 0);
    app.record->TileConsumed(eaten, Walnut);
    // Recorded inside the consumption, so it belongs to the arrival of the eaten tile. The damage
    // after it stands outside and must not be left waiting.
    app.report(&GameActionHandler::TileDamaged, Walnut, 2, MatchGroup::None, 0, 0);
    app.record->EndAction();
    app.record->EndAction();
    app.report(&GameActionHandler::TileDamaged, Walnut, 1, MatchGroup::None, 0, 0);
    app.playAll();
    EXPECT_FALSE(app.view(eaten));
}
