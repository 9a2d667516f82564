/*
 * Plays whole turns on boards that combine several mechanics and checks in which order these act.
 * A swap in a block of two colours drives each turn, and the order is read from the text of
 * Report, where the earlier event stands first. Most of the setup makes sure that one match sets
 * off what is tested: it opens an area, or leaves no goal tile in view so that the board slides.
 * The last test follows a change from one board to the next.
 */
#include "core/board/model/tile_instance.h"
#include "core/support/test_level.h"

#include <gtest/gtest.h>
#include <sstream>

namespace Core::GameShared {
namespace {

TEST(WholeTurns, ATallBoardRevealsThenClearsItsBlockersThenSlides) {
    TestLevel level({.tiles = {"###P###x###", //
                               "BVB#RGR#GPG", //
                               "VBV#GRG#PGP", //
                               "GPGPGPGPGPG", //
                               "PGPGPGPGPGP", //
                               "GPGPGPGPGPG"},
                     .change = [](TestLevel& test) {
                         // Six rows with three in view: y = 3 to 5 show at first, and the row at y
                         // = 2 cannot be swapped until the board has slid.
                         test.level.visibleHeight = 3;
                         test.level.slideSteps = 2;
                         // The one red match brings 3 of the 9, so the level is not won and the
                         // board can still slide.
                         test.level.objectives = {{.type = ObjectiveType::Red, .target = 9}};
                         // A cell is given as x + y * width: 3 + 5 * 11 is (3, 5). The first swap
                         // collects the three blue tiles that open it.
                         test.level.subGrids[0].expansionAreas.Add(
                             {.area = {3 + 5 * 11}, .objectives = {{.type = ObjectiveType::Blue, .target = 3}}});
                     }});
    const auto canSwapBelowTheTop = [&] { return level.Engine().CanSwap(0, 1, 0, 2); };
    const int32_t blocker = level.Tile({7, 5})->Id();
    EXPECT_FALSE(level.Board().Grid().Exists(3, 5));
    EXPECT_FALSE(canSwapBelowTheTop());

    level.Swap({1, 3}, {1, 4});
    EXPECT_TRUE(level.Tile({3, 5}));
    EXPECT_EQ(level.Board().VisibleGridMinY(), 3);
    EXPECT_FALSE(canSwapBelowTheTop());

    level.Report();
    level.Swap({5, 3}, {5, 4}); // takes the last red tiles in view
    const std::string report = level.Report();
    // A lower position in the text is an earlier event: the blocker goes before the view moves
    // away from it.
    EXPECT_LT(report.find("TileCollected " + std::to_string(blocker)), report.find("GridSlide 3 false true"));
    EXPECT_EQ(level.Board().VisibleGridMinY(), 0);
    EXPECT_TRUE(canSwapBelowTheTop());
}

TEST(WholeTurns, MechanicsActOneAfterTheOtherAndBeltsOnce) {
    CompositeGroupedTileType hose(TileType::FireHose);
    hose.tiles[0].path = {{8, 2}, {9, 2}};
    TestLevel level({.tiles = {"##############P####", //
                               "BVB#GP#Ffe#SG#G#GPG", //
                               "VBV###P#######E#PGP", //
                               "GPGPGPGPGPGPGPGPGPG"},
                     .tileLetters = {{'F', hose},
                                     {'f', CompositeGroupedTileType(TileType::FireHosePath)},
                                     {'e', CompositeGroupedTileType(TileType::FireHoseEnd)},
                                     {'S', CompositeGroupedTileType(TileType::WaterSource)},
                                     {'E', CompositeGroupedTileType(TileType::ElevatingBalloon)}},
                     .change = [](TestLevel& test) {
                         test.level.visibleHeight = 3;
                         test.level.slideSteps = 2;
                         // No red tile is in view from the start, so the board slides at the end
                         // of the turn.
                         test.level.objectives = {{.type = ObjectiveType::Red, .target = 9}};
                         SubGrid& board = test.level.subGrids[0];
                         board.conveyorBelts.Add({.flowTiles = {{.x = 4, .y = 2}, {.x = 5, .y = 2}}});
                         board.expansionAreas.Add(
                             {.area = {6 + 1 * 19}, .objectives = {{.type = ObjectiveType::Blue, .target = 3}}});
                     }});
    // Hose and balloon need a hit before the turn, as they do nothing without one. The belt runs
    // by itself, the source has an open cell beside it, and the three blue tiles of the swap open
    // the area.
    level.Board().DamageTile(level.Tile({7, 2}), {.giveScore = false});
    level.Board().DamageTile(level.Tile({14, 1}), {.giveScore = false});
    level.Report();
    level.Swap({1, 1}, {1, 2});

    std::string order;
    std::istringstream words(level.Report());
    // Stops at the slide, so what acts after it is not counted. A mechanic that acted twice before
    // it would put its name in twice.
    for (std::string word; words >> word && word != "GridSlide";) {
        for (const char* step :
             {"ConveyorBeltUpdated", "TilePathShrunk", "WaterSpread", "ExpansionAreaRevealed", "Elevate"}) {
            if (word == step) order += word + " ";
        }
    }
    EXPECT_EQ(order, "ConveyorBeltUpdated TilePathShrunk WaterSpread ExpansionAreaRevealed Elevate ");
    EXPECT_EQ(level.Board().VisibleGridMinY(), 0);
}

// What stood on a board must not act on the next one.
TEST(WholeTurns, ABoardTakesItsMechanicsAlong) {
    TestLevel level({.tiles = {"G#ES#BRB#BRB", //
                               "P#PG#RBR#RBR"},
                     .layers = {"s.t.........", //
                                "............"},
                     .tileLetters = {{'S', CompositeGroupedTileType(TileType::WaterSource)},
                                     {'E', CompositeGroupedTileType(TileType::ElevatingBalloon)}},
                     .layerLetters = {{'s', {LayerType::ElevatorSpawner}}, {'t', {LayerType::ElevatorTarget}}},
                     .change = [](TestLevel& test) {
                         SubGrid& first = test.level.subGrids[0];
                         // The belt ends on the cell of S, so the first turn carries the source
                         // off and the second board comes up.
                         first.conveyorBelts.Add({.flowTiles = {{.x = 2, .y = 1}, {.x = 3, .y = 1}}});
                         first.multiGridTiles = {TileType::WaterSource};
                         // A full copy, so the same swap works again, but without the belt. If the
                         // old belt still ran, it would carry S off here too.
                         SubGrid second = first;
                         second.number = 2;
                         second.conveyorBelts = {};
                         test.level.subGrids.Add(second);
                     }});
    level.Swap({6, 0}, {6, 1});
    EXPECT_EQ(level.Engine().CurrentGrid(), 2);
    level.Swap({6, 0}, {6, 1});
    level.Swap({10, 0}, {10, 1});
    EXPECT_EQ(level.Engine().CurrentGrid(), 2);
}

} // namespace
} // namespace Core::GameShared
