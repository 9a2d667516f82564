/*
 * Runs belts on small boards and compares the drawn tiles and layers after one turn. The change
 * callback puts the belt into the level first; a swap in the right-hand block, walled off by '#',
 * then makes the turn in which the belt moves. Rows are written from the top, so the last string
 * is y = 0. The last test needs no board and calls BuildFlow directly.
 */
#include "core/mechanics/terrain/conveyor_belt.h"
#include "core/support/test_level.h"

#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

// The right half only serves to make a move: it clears itself.
constexpr Point From(4, 0);
constexpr Point To(4, 1);

TEST(ConveyorBelts, ALoopMovesEverythingThatCanMoveOnce) {
    TestLevel level({.tiles = {"GP#BRB", //
                               "VO#RBR"},
                     .layers = {"w.....", //
                                "dt...."},
                     .layerLetters = {{'t', {LayerType::ElevatorTarget}}},
                     .change = [](TestLevel& test) {
                         ConveyorBelt loop;
                         // The order of the cells is the direction of travel: V goes from (0, 0)
                         // to (1, 0), O up to (1, 1) and P left to (0, 1).
                         for (const Point cell : {Point(0, 0), Point(1, 0), Point(1, 1), Point(0, 1)}) {
                             loop.flowTiles.Add({.x = cell.x, .y = cell.y});
                         }
                         // An exit onto the first cell closes the loop, so G comes down from (0,
                         // 1) to (0, 0). Without it the belt would be an open line, whose last
                         // tile is lost as in WhatHasNowhereToGoIsReplaced.
                         loop.flowTiles[3].outX = 0;
                         loop.flowTiles[3].outY = 0;
                         test.level.subGrids[0].conveyorBelts.Add(loop);
                     }});
    level.Swap(From, To);
    EXPECT_EQ(level.Tiles(), Rows({"PO#...", //
                                   "GV#..."}));
    // The dust went along and lies on the mark now, which stayed, as the water did.
    EXPECT_EQ(level.Layers(), Rows({"w.....", //
                                    ".d...."}));
    EXPECT_TRUE(level.Board().Grid().Get(1, 0)->GetLayerInstanceByObjectiveAlias(LayerType::ElevatorTarget));
}

TEST(ConveyorBelts, TheEntryFeedsWhenAnOrdinaryTileHasLeft) {
    struct Case {
        const char* belt;
        const char* after;
        ObjectiveType objective;
        int32_t limit;
    };
    for (const auto& [belt, after, objective, limit] : {
             // A limit of 0 does not hold the feed back: V leaves at x = 2, G and P move on by one
             // cell and an orange tile enters at x = 0.
             Case{"GPV#RBR", "OGP#...", ObjectiveType::CaseFile, 0},
             Case{"GPV#RBR", "VGP#...", ObjectiveType::Violet, 0}, // wanted, so it comes back
             Case{"GP*#RBR", "*GP#...", ObjectiveType::CaseFile, 0},
             Case{"OPV#RBR", "VOP#...", ObjectiveType::CaseFile, 1}, // there is one already
         }) {
        TestLevel level({.tiles = {"####BRB", belt}, .change = [&](TestLevel& test) {
                             ConveyorBelt line;
                             for (const int32_t x : {0, 1, 2}) line.flowTiles.Add({.x = x, .y = 0});
                             line.warpIn = {true, {-1, 0}};
                             line.warpOut = {true, {3, 0}};
                             line.feedTiles = {{.tile = CompositeGroupedTileType(TileType::MatchableOrange),
                                                .probability = 1,
                                                .limit = limit}};
                             test.level.subGrids[0].conveyorBelts.Add(line);
                             test.level.objectives[0].type = objective;
                         }});
        level.Swap({5, 0}, {5, 1});
        EXPECT_EQ(level.Tiles(), Rows({"####...", after}));
    }
}

TEST(ConveyorBelts, WhatHasNowhereToGoIsReplaced) {
    TestLevel level({.tiles = {"GP#BRB", //
                               "VO#RBR"},
                     .change = [](TestLevel& test) {
                         ConveyorBelt line;
                         // With no warps and no feed V moves to (1, 0), O drops off the end, and G
                         // falls into (0, 0), which leaves (0, 1) empty.
                         line.flowTiles = {{.x = 0, .y = 0}, {.x = 1, .y = 0}};
                         test.level.subGrids[0].conveyorBelts.Add(line);
                     }});
    level.Swap(From, To);
    // The gap that it leaves at the start is filled from above.
    EXPECT_EQ(level.Tiles(), Rows({".P#...", //
                                   "GV#..."}));
}

TEST(ConveyorBelts, EachCellIsTiedToItsNeighbours) {
    ConveyorBelt belt;
    belt.flowTiles = {{.x = 1, .y = 1}, {.x = 2, .y = 1}, {.x = 2, .y = 2}};
    belt.warpOut = {true, {5, 5}};
    belt.BuildFlow();
    const auto text = [](const ConveyorBelt::FlowTile& tile) {
        return Point(tile.inX, tile.inY).ToString() + Point(tile.outX, tile.outY).ToString();
    };
    // With no warpIn the entry lies one step back along the belt: it runs right from (1, 1) to (2,
    // 1), so it comes from (0, 1).
    EXPECT_EQ(text(belt.flowTiles[0]), "(0, 1)(2, 1)");
    EXPECT_EQ(text(belt.flowTiles[1]), "(1, 1)(2, 2)");
    EXPECT_EQ(text(belt.flowTiles[2]), "(2, 1)(5, 5)");

    // (2, 1) is the belt's own second cell, and with an exit there BuildFlow throws.
    belt.warpOut = {true, {2, 1}};
    EXPECT_THROW(belt.BuildFlow(), Exception);
}

} // namespace
} // namespace Core::GameShared
