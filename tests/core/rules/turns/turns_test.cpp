/*
 * Plays whole turns on a TestLevel and checks what comes of them: boosters left by matches, the
 * order in which boosters act, the end of a level, scripted moves and boards that follow one
 * another. A test gives the engine a swap, a tap or a command, lets it run, and then compares the
 * board, the state or chosen lines of the report. Tiles have ids from 1 along the rows, top row
 * first, and the expected texts rely on that. The count begins with the top left tile, while
 * coordinates begin at the bottom left.
 */
#include "core/board/runtime/debug_util.h"
#include "core/meta/meta_game_logger.h"
#include "core/support/test_level.h"

#include <gtest/gtest.h>
#include <set>
#include <sstream>

namespace Core::GameShared {
namespace {

TEST(Turns, MatchesLeaveBoostersWhereTheTileWent) {
    struct Case {
        std::vector<std::string> tiles;
        Point from;
        Point to;
        std::vector<std::string> result;
    };
    // In the first board the R from (2, 1) completes a row of four at (2, 0) and leaves | there,
    // while G, P and B fall beside it. In the second, a column of four leaves - at (0, 1), which
    // then drops to (0, 0). A square leaves %, a cross * and five in a row @.
    const std::vector<Case> cases = {
        {{"GPRB", "RRGR"}, {2, 1}, {2, 0}, {"..G.", "GP|B"}},
        {{"RG", "RP", "GR", "RB"}, {1, 1}, {0, 1}, {"..", ".P", "GG", "-B"}},
        {{"RRG", "RGR", "PBP"}, {2, 1}, {1, 1}, {"..G", ".%G", "PBP"}},
        {{"PGRB", "GPRP", "RRBG", "PGRG"}, {2, 0}, {2, 1}, {"....", "PGBP", "GP*G", "PGBG"}},
        {{"PGRPG", "RRGRR"}, {2, 1}, {2, 0}, {"..G..", "PG@PG"}},
        // A match that falls together leaves its booster in the middle.
        {{"PBRP", "BPVG", "PBGP", "RRGR", "BPBP"}, {3, 3}, {2, 3}, {"....", "PP..", "BBPV", "P|BP", "BPBP"}},
    };
    for (const Case& test : cases) {
        TestLevel level({.tiles = test.tiles});
        level.Swap(test.from, test.to);
        EXPECT_EQ(level.Tiles(), Rows(test.result));
    }
}

// The order of what happens: chains with the step in which each booster acts first, cascades, and what was won.
std::string Order(const std::string& report) {
    std::istringstream lines(report);
    // A booster reports every step, but only its first is kept; insert tells whether the id is
    // new.
    std::set<std::string> started;
    std::string order;
    for (std::string line; std::getline(lines, line);) {
        std::istringstream words(line);
        std::string name, id, step;
        // Leading spaces are skipped, so nested events are read like others. Words that a line
        // lacks stay empty.
        words >> name >> id >> step;
        if (name == "BoosterStep" && started.insert(id).second) order += id + "@" + step + " ";
        if (name == "BoosterChain") order += "chain ";
        if (name == "CascadeStarted") order += "cascade ";
    }
    return order;
}

TEST(Turns, BoostersWaitForTheirTurn) {
    // 8: a line, 10: a bomb that it hits, 12: a lightning, which waits until the board has settled.
    TestLevel chain({.tiles = {"GPGBPGP", //
                               "-P*B@PG"}});
    chain.Tap({0, 0});
    // The bomb starts at step 3 of the line's chain. The lightning gets a chain of its own after
    // the cascade, and its steps begin at 0 again.
    EXPECT_EQ(Order(chain.Report()), "chain 8@0 10@3 cascade chain 12@0 ");

    // Three blocks that send out lines do it one after the other.
    TestLevel blocks({.tiles = {"GPGBPGP", //
                                "GBRTRTR", //
                                "PGPTGPG"},
                      .tileLetters = {{'T', CompositeGroupedTileType(TileType::InflatingBalloon)}}});
    for (const Point block : {Point(3, 1), Point(5, 1), Point(3, 0)})
        blocks.Board().DestroyTile(blocks.Tile(block), true);
    // The blocks were destroyed without a move, so the engine is put into this state by hand to
    // play out what they set off.
    blocks.Engine().ChangeState(GamelogicState::Matching);
    blocks.Settle();
    // The ids follow from the places: row 1 begins at 8, so (3, 1) is 11 and (5, 1) is 13, and (3,
    // 0) is 18. Each starts 8 steps after the one before, all in one chain.
    EXPECT_EQ(Order(blocks.Report()), "chain 11@0 13@8 18@16 cascade ");
}

// A lightning that is hit acts when the board has settled, and here twice. Until then it can be moved, but a tap costs
// nothing.
TEST(Turns, ABoosterThatWaitsForItsTurnIsSetOffOnce) {
    for (const bool isTapped : {true, false}) {
        TestLevel level({.tiles = {"VGVGV", //
                                   "GVGVG", "BPBPB", "-P@BG"},
                         .layers = {".....", //
                                    ".....", ".....", "22222"},
                         .layerLetters = {{'2', {LayerType::Doubler}}}});
        Gamelogic& engine = level.Engine();
        // Sets off the line at the left, which hits the lightning at (2, 0).
        engine.RunCommand(std::make_shared<TriggerTileCommand>(0, 0));
        engine.Step();
        // x is the column where the lightning stands. The first move takes it from 2 to 3, the
        // second from 3 to 4; taps leave it where it is and always go to 2.
        for (const int32_t x : {2, 3}) {
            engine.Step(); // what is above comes down
            if (isTapped) {
                engine.RunCommand(std::make_shared<TriggerTileCommand>(2, 0));
            } else {
                engine.RunCommand(std::make_shared<MoveCommand>(x, 0, x + 1, 0));
            }
            engine.Step();
        }
        level.Settle();
        // The tap on the line leaves 19 moves. Further taps on the waiting lightning cost none,
        // but the two moves cost one each, which gives 17.
        EXPECT_EQ(engine.MovesLeft(), isTapped ? 19 : 17);
    }
}

TEST(Turns, AMatchSparesTheTilesOfItsNeighbour) {
    // Cyan tiles that break, two hits each.
    TestLevel level({.tiles = {"ccGB", //
                               "GGCG"},
                     .tileLetters = {{'c', CompositeGroupedTileType(TileType::MatchableCyan, MatchGroup::None, 2)}},
                     .change = [](TestLevel& setup) {
                         for (TileObjectConfig& tile : setup.rules.tiles)
                             if (tile.type == TileType::MatchableCyan) tile.isBreakable = true;
                     }});
    // Completes two matches at once: G makes four in row 0, and the cyan tile that goes up makes
    // three in row 1.
    level.Swap({2, 0}, {2, 1});
    // The green match comes first and lies beside them.
    EXPECT_EQ(level.Report({"MatchCollected", "TileDamaged"}), "MatchCollected [5 6 3 8] MatchLinear4 80 80\n"
                                                               "MatchCollected [1 2 7] MatchLinear3 60 140\n"
                                                               "TileDamaged 1 1 None 0 140\n"
                                                               "TileDamaged 2 1 None 0 140\n");
}

TEST(Turns, MovesLeftBecomeBoostersThatFire) {
    TestLevel level({.tiles = {"GPGBPGP", //
                               "RRBGPGB", //
                               "PGRPGPG"},
                     .change = [](TestLevel& setup) {
                         setup.level.turns = 4;
                         setup.level.objectives = {{.type = ObjectiveType::Red, .target = 3}};
                     }});
    level.Swap({2, 0}, {2, 1});
    level.Settle();
    // The last number is what is left: the swap takes the first of 4 moves and wins, and each of
    // the other 3 is then used up for one booster.
    EXPECT_EQ(level.Report({"LevelCompleted", "LevelCompleteBoosterCreated", "Consumed"}),
              "Consumed Moves 1 3\n"
              "LevelCompleted\n"
              "LevelCompleteBoosterCreated\nConsumed Moves 1 2\n"
              "LevelCompleteBoosterCreated\nConsumed Moves 1 1\n"
              "LevelCompleteBoosterCreated\nConsumed Moves 1 0\n");
    // All boosters in rows 0 to 2 have fired before the engine comes to rest, and after that no
    // more moves can be bought.
    EXPECT_TRUE(level.Board().Grid().GetBoosters(0, 2).IsEmpty());
    EXPECT_EQ(level.Engine().State(), GamelogicState::Idle);
    EXPECT_THROW(level.Run(std::make_shared<MovesPurchasedCommand>()), Exception);
}

TEST(Turns, ALollipopThatAWinLeavesIsNoError) {
    // Turns every logged error into a failure of this test.
    struct : MetaGameLogger {
        void LogError(const std::string& text) override { ADD_FAILURE() << text; }
    } logger;
    DebugUtil::SetLogger(&logger);
    TestLevel level({.tiles = {"GP&B", //
                               "RRBG", //
                               "PGRP"},
                     .change = [](TestLevel& setup) {
                         // The winning swap uses the only move, so no moves are left to become
                         // boosters.
                         setup.level.turns = 1;
                         setup.level.objectives = {{.type = ObjectiveType::Red, .target = 3}};
                     }});
    level.Swap({2, 0}, {2, 1});
    level.Settle();
    // The logger is a local object, so it must be taken out before the function ends.
    DebugUtil::SetLogger(nullptr);
    EXPECT_TRUE(level.Engine().IsLevelCompleted());
    // The one booster left is the lollipop, which was never set off.
    EXPECT_EQ(level.Board().Grid().GetBoosters(0, 2).Count(), 1);
}

TEST(Turns, ScriptedMovesBindOnlyWhoAsks) {
    TestLevel level({.tiles = {"GPBGB", //
                               "RRGPB", //
                               "PGRBP"},
                     .change = [](TestLevel& setup) {
                         ForcedMove move{.fromX = 2, .fromY = 1, .toX = 2, .toY = 0};
                         ForcedMove oneWay = move;
                         oneWay.twoWay = false;
                         // Two scripted moves, one after the other. They go between the same
                         // cells, but the second is allowed in one direction only.
                         setup.level.subGrids[0].forcedMoves = {{.moves = {move}}, {.moves = {oneWay}}};
                     }});
    const Gamelogic& engine = level.Engine();
    // The last argument asks for the script to be obeyed. The swap further down does not fit the
    // script and is made all the same.
    const auto canSwap = [&](Point from, Point to) { return engine.CanSwap(from.x, from.y, to.x, to.y, true); };
    // While a scripted move is due, there is no spin.
    EXPECT_FALSE(engine.CanSpin());
    EXPECT_TRUE(canSwap({2, 1}, {2, 0}));
    EXPECT_TRUE(canSwap({2, 0}, {2, 1}));
    EXPECT_FALSE(canSwap({3, 1}, {3, 0}));
    // 6 and 7 are the two R in row 1, and 13 is the R at (2, 0) that comes up to join them.
    EXPECT_EQ(engine.GetForcedMoveSuggestion()->matchTileIds, (GenericList<int32_t>{6, 7, 13}));

    level.Swap({3, 0}, {4, 0}); // another move counts as the scripted one
    // The second scripted move is due now, and it goes only from (2, 1) to (2, 0).
    EXPECT_FALSE(canSwap({2, 0}, {2, 1}));
}

TEST(Turns, TheNearestFreeCellIsTheFirstOfSeveral) {
    TestLevel level({.tiles = {"G.P", //
                               "PG.", //
                               "#.G"}});
    const Grid& grid = level.Board().Grid();
    const auto closestTo = [&](int32_t x, int32_t y) { return level.Board().GetClosestFreeCell(grid.Get(x, y)); };
    // A cell that is free itself is its own answer.
    EXPECT_EQ(closestTo(1, 2), grid.Get(1, 2));
    // Three free cells lie next to (1, 1): above, below and to the right. Among equals the lowest
    // row wins, as it does for (2, 2) below.
    EXPECT_EQ(closestTo(1, 1), grid.Get(1, 0));
    EXPECT_EQ(closestTo(2, 2), grid.Get(2, 1));
    // (0, 1) is beside (1, 1) and (2, 2) only diagonal to it, so the nearer tile wins although it
    // is second in the list.
    EXPECT_EQ(level.Board().FindClosestTile({level.Tile({2, 2}), level.Tile({0, 1})}, 1, 1), level.Tile({0, 1}));
}

TEST(Turns, BoardsFollowOneAnother) {
    TestLevel level({.tiles = {"GPB", //
                               "RRG", //
                               "xGR"},
                     .change = [](TestLevel& setup) {
                         SubGrid second{.number = 2, .grid = setup.Layout({"BPG", "GGB", "PBx"})};
                         // A board is done when its tiles of these types are gone; here that is
                         // the single x.
                         setup.level.subGrids[0].multiGridTiles = {TileType::BlockDig};
                         second.multiGridTiles = {TileType::BlockDig};
                         setup.level.subGrids.Add(second);
                         // After the last board the game goes back to number 1.
                         setup.level.loopToGrid = 1;
                     }});
    EXPECT_EQ(level.Tiles(), Rows({"GPB", "RRG", "xGR"}));
    // Runs until the board changes and would not end otherwise, so the swap has to make a match
    // beside the x. The report holds only what came since the play before.
    const auto play = [&](Point from, Point to) {
        level.Engine().RunCommand(std::make_shared<MoveCommand>(from.x, from.y, to.x, to.y));
        const int32_t board = level.Engine().CurrentGrid();
        while (level.Engine().CurrentGrid() == board) level.Engine().Step();
        return level.Report({"GridCleared", "GridChanged"});
    };
    EXPECT_EQ(play({2, 0}, {2, 1}), "GridCleared\nGridChanged 2 false\n");
    EXPECT_EQ(level.Tiles(), Rows({"BPG", "GGB", "PBx"}));
    // The count of moves starts again with each board.
    EXPECT_EQ(level.Engine().MovesDuringCurrentGrid(), 0);
    EXPECT_EQ(play({2, 1}, {2, 2}), "GridCleared\nGridChanged 1 false\n");
    EXPECT_EQ(level.Tiles(), Rows({"GPB", "RRG", "xGR"}));
    EXPECT_EQ(level.Engine().MultiGridLoopCount(), 1);
}

} // namespace
} // namespace Core::GameShared
