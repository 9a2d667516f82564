/*
 * Reshuffles small boards under fifty seeds each and checks what must hold whatever the order
 * turns out to be. Afterwards the board needs a possible move. Where the old tiles allow one, the
 * same tiles must come back with the blocks in place and no match ready; where they do not, some
 * may be replaced.
 */
#include "core/board/model/tile_instance.h"
#include "core/rules/matching/match_finder.h"
#include "core/support/test_level.h"

#include <algorithm>
#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

// With the letters in order, two boards are equal exactly when they have the same number of each
// tile, wherever the tiles lie.
std::string Sorted(std::string text) {
    std::sort(text.begin(), text.end());
    return text;
}

TEST(Reshuffle, LaysOutTheSameTilesAroundTheBlocks) {
    const std::string before = Rows({"RGBP", "xVRG", "BPVx", "RGBP"});
    for (int32_t seed = 0; seed < 50; ++seed) {
        TestLevel level({.tiles = {"RGBP", "xVRG", "BPVx", "RGBP"},
                         .change = [seed](TestLevel& setup) { setup.session.randomSeed = seed; }});
        level.Board().Reshuffle();
        // The tiles are read only after the board has settled.
        level.Settle();
        EXPECT_EQ(Sorted(level.Tiles()), Sorted(before));
        // The sorted text would not notice a block that changed places with a colour, so both
        // blocks are checked by position. Rows count from the bottom: the second text row of four
        // is row 2.
        EXPECT_EQ(level.Tile({0, 2})->Type(), TileType::BlockDig);
        EXPECT_EQ(level.Tile({3, 1})->Type(), TileType::BlockDig);
        EXPECT_TRUE(level.Board().HasMoves());
        GenericList<std::shared_ptr<const MatchFinder::Match>> matches;
        MatchFinder(&level.Board().Grid()).FindMatches(matches);
        // A reshuffle must not give matches away: the move has to be there, but still to be made.
        EXPECT_TRUE(matches.IsEmpty()) << level.Tiles();
    }
}

// No colour is there three times, so new tiles must make the move. Some old ones go for them, but none that an
// objective wants.
TEST(Reshuffle, PlantsAMoveWhereTheOldTilesHaveNone) {
    for (int32_t seed = 0; seed < 50; ++seed) {
        TestLevel level({.tiles = {"RGB", "PVG", "CRW"}, .change = [seed](TestLevel& setup) {
                             setup.session.randomSeed = seed;
                             setup.level.objectives = {{.type = ObjectiveType::Red, .target = 10}};
                         }});
        level.Board().Reshuffle();
        level.Settle();
        const std::string after = level.Tiles();
        // Both old reds must stay because the objective wants red. There may be more, since new
        // tiles can be red as well.
        EXPECT_GE(std::count(after.begin(), after.end(), 'R'), 2) << after;
        EXPECT_TRUE(level.Board().HasMoves()) << after;
    }
}

} // namespace
} // namespace Core::GameShared
