/*
 * Checks how a level goes on when the part in play is done: either the next board takes its place,
 * or the view slides down a board taller than it. Both tests make a swap that finishes the part
 * and then look at the report and at what is in play.
 */
#include "core/test_level.h"

#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

// Each swap lines up three in row 1, next to the x in row 0 that must go.
TEST(Turns, BoardsFollowOneAnother) {
    TestLevel level({.tiles = {"GPB", //
                               "RRG", //
                               "xGR"},
                     .change = [](TestLevel& setup) {
                         SubGrid second{.number = 2, .grid = setup.Layout({"BPG", "GGB", "PBx"})};
                         setup.level.subGrids[0].multiGridTiles = {TileType::BlockDig};
                         second.multiGridTiles = {TileType::BlockDig};
                         setup.level.subGrids.Add(second);
                         // With two boards, 1 is followed by 2 and 2 by 1 again, which counts as
                         // one loop.
                         setup.level.loopToGrid = 1;
                     }});
    EXPECT_EQ(level.Tiles(), Rows({"GPB", "RRG", "xGR"}));
    const auto play = [&](Point from, Point to) {
        level.Engine().RunCommand(std::make_shared<MoveCommand>(from.x, from.y, to.x, to.y));
        const int32_t board = level.Engine().CurrentGrid();
        while (level.Engine().CurrentGrid() == board) level.Engine().Step();
        return level.Report({"GridCleared", "GridChanged"});
    };
    EXPECT_EQ(play({2, 0}, {2, 1}), "GridCleared\nGridChanged 2 false\n");
    EXPECT_EQ(level.Tiles(), Rows({"BPG", "GGB", "PBx"}));
    EXPECT_EQ(level.Engine().MovesDuringCurrentGrid(), 0);
    EXPECT_EQ(play({2, 1}, {2, 2}), "GridCleared\nGridChanged 1 false\n");
    EXPECT_EQ(level.Tiles(), Rows({"GPB", "RRG", "xGR"}));
    EXPECT_EQ(level.Engine().MultiGridLoopCount(), 1);
}

TEST(Turns, ATallBoardSlidesWhenItsViewIsDone) {
    TestLevel level({.tiles = {"PGPBG", //
                               "RRGBP", //
                               "GPRPB", //
                               "BPGBG", //
                               "GBPGP", //
                               "BGGPG"},
                     .layers = {".....", //
                                "d....", //
                                ".....", //
                                ".....", //
                                ".....", //
                                "d...."},
                     .change = [](TestLevel& setup) {
                         setup.level.visibleHeight = 3;
                         setup.level.slideSteps = 2;
                         // One dust lies at (0, 4) and one at (0, 0), so clearing the upper one
                         // does not yet win the level.
                         setup.level.objectives = {{.type = ObjectiveType::Dust, .target = 2}};
                     }});
    // Of 6 rows 3 are visible, and the view starts at the top with rows 3 to 5.
    EXPECT_EQ(level.Board().VisibleGridMinY(), 3);
    // Row 2 is still out of view: it cannot be swapped with row 3, and its tiles have no id to ask
    // for.
    EXPECT_FALSE(level.Engine().CanSwap(0, 2, 0, 3));
    EXPECT_EQ(level.Engine().GetTileId(0, 2), -1);
    // Brings R up to (2, 4), and the row of three takes the only dust in view with it.
    level.Swap({2, 3}, {2, 4});
    EXPECT_EQ(level.Report({"GridSlide"}), "GridSlide 3 false true\n");
    EXPECT_EQ(level.Board().VisibleGridMinY(), 0);
    level.Swap({0, 0}, {1, 0});
}

} // namespace
} // namespace Core::GameShared
