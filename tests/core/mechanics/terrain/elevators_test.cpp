/*
 * Checks how balloons climb, are collected and are spawned. Shaft holds one test column beside a
 * block that clears itself: Hit stores up damage and returns the Shaft, so that calls chain, and
 * Move plays the swap that makes the turn and reads the column back. Hits have to come before
 * Move, since the climb happens in that turn. Tests that need two turns build a TestLevel with a
 * second block.
 */
#include "core/board/model/tile_instance.h"
#include "core/mechanics/terrain/elevator.h"
#include "core/support/test_level.h"

#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

// Three columns, of which the right ones clear themselves in a move.
class Shaft {
public:
    // Beside writes '#' into the layer rows as well as the tiles, so it is mapped to no layer
    // here. The column needs at least two cells, or the block has no second row to swap with, and
    // layers needs one character for each cell of the column.
    explicit Shaft(const std::string& column, const std::string& layers = {})
        : m_level(
              {.tiles = Beside(column, "BRB", "RBR", "###"),
               .layers = layers.empty() ? std::vector<std::string>() : Beside(layers, "...", "...", "..."),
               .tileLetters = {{'E', CompositeGroupedTileType(TileType::ElevatingBalloon)}},
               .layerLetters = {{'T', {LayerType::ElevatorTarget}}, {'S', {LayerType::ElevatorSpawner}}, {'#', {}}}}) {}

    Shaft& Hit(int32_t y, int32_t times) {
        for (int32_t i = 0; i < times; ++i) m_level.Board().DamageTile(m_level.Tile({0, y}), {.giveScore = false});
        return *this;
    }

    // The column after the move, the top first.
    std::string Move() {
        m_level.Swap({3, 0}, {3, 1});
        std::string column;
        const std::string tiles = m_level.Tiles();
        // A row is the column's tile, '#', three tiles of the block and a line break, so column 0
        // comes back after six characters.
        for (size_t i = 0; i < tiles.size(); i += 6) column += tiles[i];
        return column;
    }

private:
    static std::vector<std::string> Beside(const std::string& column, const char* upper, const char* lower,
                                           const char* others) {
        std::vector<std::string> rows;
        for (size_t i = 0; i < column.size(); ++i) {
            const size_t y = column.size() - 1 - i;
            rows.push_back(column[i] + std::string("#") + (y == 1 ? upper : y == 0 ? lower : others));
        }
        return rows;
    }

    TestLevel m_level;
};

TEST(Elevators, ClimbACellForEachOfUpToFourHits) {
    EXPECT_EQ(Shaft("GPGPGPE").Hit(0, 0).Move(), "GPGPGPE");
    EXPECT_EQ(Shaft("GPGPGPE").Hit(0, 1).Move(), "GPGPGEP");
    // Six hits still lift it by four cells, from y = 0 to y = 4, and what it passes sinks by one.
    EXPECT_EQ(Shaft("GPGPGPE").Hit(0, 6).Move(), "GPEGPGP");
}

TEST(Elevators, StopBelowWhatCannotMove) {
    // Three hits would reach the top at y = 3, but x at y = 2 holds it at y = 1.
    EXPECT_EQ(Shaft("GxPE").Hit(0, 3).Move(), "GxEP");
    EXPECT_EQ(Shaft("GPGE", ".n..").Hit(0, 3).Move(), "GPEG");
}

TEST(Elevators, TheUpperOneGoesFirst) { EXPECT_EQ(Shaft("GPGEE").Hit(0, 1).Hit(1, 1).Move(), "GPEEG"); }

TEST(Elevators, AreCollectedAtTheTop) {
    EXPECT_EQ(Shaft("GPE").Hit(0, 3).Move(), ".GP");
    EXPECT_EQ(Shaft("GPE", ".T.").Hit(0, 3).Move(), ".GP");
    // One hit brings it to the middle, a cell short of the target, so it stays on the board.
    EXPECT_EQ(Shaft("GPE", "T..").Hit(0, 1).Move(), "GEP");
}

TEST(Elevators, AreSpawnedOnceTheRateAddsUpToOne) {
    TestLevel level({.tiles = {"G########", //
                               "P########", //
                               "G#BRB#BRB", //
                               "P#RBR#RBR"},
                     .layers = {".........", //
                                "S........", //
                                ".........", //
                                "........."},
                     .tileLetters = {{'E', CompositeGroupedTileType(TileType::ElevatingBalloon)}},
                     .layerLetters = {{'S', {LayerType::ElevatorSpawner}}}});
    // Each block serves for one move; the spawner's rate has to add up over both before the tile
    // on its cell gives way.
    level.Swap({3, 0}, {3, 1});
    EXPECT_EQ(level.Tile({0, 2})->Type(), TileType::MatchablePurple);
    level.Swap({7, 0}, {7, 1});
    EXPECT_EQ(level.Tile({0, 2})->Type(), TileType::ElevatingBalloon);
}

TEST(Elevators, ATallBoardStaysWhereItIsOnceOneHasWonTheLevel) {
    for (const int32_t target : {1, 2}) {
        // After the second move the spawner takes the only orange tile.
        TestLevel level({.tiles = {"O#BRB#BRB#*", //
                                   "P#RBR#RBR#V", //
                                   "V#GPG#GPG#P"},
                         .layers = {"S.T........", "...........", "..........."},
                         .layerLetters = {{'S', {LayerType::ElevatorSpawner}}, {'T', {LayerType::ElevatorTarget}}},
                         .change = [&](TestLevel& test) {
                             test.level.objectives = {{ObjectiveType::Orange, target}};
                             // Three rows with two in view leave one hidden, so the offset is 1
                             // until the board slides.
                             test.level.visibleHeight = 2;
                             test.level.slideSteps = 2;
                         }});
        level.Swap({3, 1}, {3, 2});
        level.Swap({7, 1}, {7, 2});
        EXPECT_EQ(level.Engine().IsLevelCompleted(), target == 1);
        EXPECT_EQ(level.Board().SlideOffset(), target == 1 ? 1 : 0);
    }
}

} // namespace
} // namespace Core::GameShared
