#include "core/board/model/cell.h"
#include "core/rules/matching/match_finder.h"
#include "core/support/test_level.h"

#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

// ? any colour    N a colour that completes nothing    X Y one colour each for the whole level
const std::map<char, CompositeGroupedTileType> RandomTiles = {
    {'?', CompositeGroupedTileType(TileType::MatchableRandom, 0)},
    {'N', CompositeGroupedTileType(TileType::MatchableRandomNonMatching, 0)},
    {'X', CompositeGroupedTileType(TileType::MatchableRandomGroup1, 0)},
    {'Y', CompositeGroupedTileType(TileType::MatchableRandomGroup2, 0)}};

TestLevel::Setup WithSeed(std::vector<std::string> tiles, int32_t seed, std::function<void(TestLevel&)> change = {}) {
    return {.tiles = std::move(tiles), .tileLetters = RandomTiles, .change = [=](TestLevel& setup) {
                setup.session.randomSeed = seed;
                if (change) change(setup);
            }};
}

AllowedNewTile& FirstColour(TestLevel& setup) { return (*setup.level.tileGroups)[0].tiles[0]; }

int32_t CountLetter(const std::string& text, char letter) {
    return int32_t(std::count(text.begin(), text.end(), letter));
}

// The same seed gives the same board for ever: recorded plays depend on it.
TEST(BoardFill, AFixedSeedGivesAFixedBoard) {
    const TestLevel level(WithSeed({"?????", "?NNN?", "?N#N?", "?NNN?", "?????"}, 12345));
    EXPECT_EQ(level.Tiles(), Rows({"RBVBB", "GGRVP", "GP#RV", "RPBPP", "GBGRR"}));
    EXPECT_EQ(level.Engine().Random().GetSeed(), 1468626810);
}

TEST(BoardFill, NewBoardsHaveAMoveButNoMatch) {
    for (int32_t seed = 0; seed < 100; ++seed) {
        const TestLevel level(WithSeed({"NN??", "NN??", "?NN?", "??NN"}, seed));
        EXPECT_TRUE(level.Board().HasMoves()) << seed;
        GenericList<std::shared_ptr<const MatchFinder::Match>> matches;
        MatchFinder(&level.Board().Grid()).FindMatches(matches);
        EXPECT_TRUE(matches.IsEmpty()) << seed;
    }
}

// So small a board often needs several attempts. What they used up must come back.
TEST(BoardFill, MinimumsAndLimitsHold) {
    for (int32_t seed = 0; seed < 100; ++seed) {
        const TestLevel level(WithSeed({"???", "???"}, seed, [](TestLevel& setup) {
            FirstColour(setup).initialMin = 1;
            FirstColour(setup).totalLimit = 2;
        }));
        const int32_t reds = CountLetter(level.Tiles(), 'R');
        EXPECT_TRUE(reds == 1 || reds == 2) << level.Tiles();
        const GroupedTileType red(TileType::MatchableRed);
        EXPECT_EQ(level.Board().CanSpawnTile(red, 1), reds < 2) << seed;
    }
}

TEST(BoardFill, ARandomGroupIsOneColourEverywhere) {
    for (int32_t seed = 0; seed < 20; ++seed) {
        const TestLevel level(WithSeed({"XYYX", "YXXY"}, seed, [](TestLevel& setup) {
            FirstColour(setup).spawnType = SpawnType::Cascade; // only in refills, so it cannot be chosen
        }));
        const std::string tiles = level.Tiles();
        const char x = tiles[0];
        const char y = tiles[1];
        EXPECT_NE(x, y);
        EXPECT_EQ(tiles, Rows({{x, y, y, x}, {y, x, x, y}}));
        EXPECT_EQ(CountLetter(tiles, 'R'), 0);
    }
}

} // namespace
} // namespace Core::GameShared
