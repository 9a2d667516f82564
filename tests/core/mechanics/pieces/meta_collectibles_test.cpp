/*
 * Checks which tiles of a new board receive meta collectibles and how many of them a won level
 * pays out. The first test builds a board of a hundred tiles for each configuration and counts the
 * carriers, red ones apart from the others, because red is the objective there. The second lets
 * two configurations compete for the same tiles, wins the level with one move and reads the
 * collected amounts from the game stats.
 */
#include "core/board/model/tile_instance.h"
#include "core/mechanics/pieces/meta_collectible_control.h"
#include "core/rules/goals/game_stats.h"
#include "core/support/test_level.h"

#include <gtest/gtest.h>
#include <set>

namespace Core::GameShared {
namespace {

// How many of fifty red and fifty other tiles carry the type.
std::pair<int32_t, int32_t> Carriers(const MetaCollectibleSpawnConfig& config) {
    TestLevel::Setup setup;
    // Reds alternate with other colours along rows and columns, five to a row, so ten rows hold
    // fifty of each kind and no line is complete at the start.
    for (int32_t row = 0; row < 5; ++row) setup.tiles.insert(setup.tiles.end(), {"RGRPRGRPRG", "BRVRBRVRBR"});
    setup.change = [&](TestLevel& test) {
        test.level.objectives = {{ObjectiveType::Red, 500}};
        test.economy.metaCollectibleSpawnConfigs = {config};
        // The first name has no configuration and must not disturb the one that has.
        test.session.validMetaCollectibles = {"unknown", config.type};
    };
    const TestLevel level(setup);
    std::pair<int32_t, int32_t> carriers;
    for (int32_t i = 0; i < 100; ++i) {
        const TileInstance* tile = level.Board().Grid().Get(i)->Tile();
        if (tile->HasMetaCollectible(config.type))
            ++(tile->Group() == MatchGroup::Red ? carriers.first : carriers.second);
    }
    return carriers;
}

TEST(MetaCollectibles, RideOnTheTilesThatMayCarryThem) {
    using Config = MetaCollectibleSpawnConfig;
    const GenericList<TileType> red = {TileType::MatchableRed};
    // In the last case -3 does not apply at the start of a level but 5 does, so its 0 percent
    // decides and the 100 percent at 9 is not reached.
    const struct {
        const char* what;
        Config config;
        std::pair<int32_t, int32_t> carriers;
    } cases[] = {
        {"no objectives", {.probabilities = {{0, 100}}}, {0, 50}},
        {"only these tiles", {.validTiles = red, .allowObjectives = true, .probabilities = {{0, 100}}}, {50, 0}},
        {"not more", {.max = 7, .probabilities = {{0, 100}}}, {0, 7}},
        {"not before the last moves", {.probabilities = {{-3, 100}}}, {0, 0}},
        {"the first chance that applies", {.probabilities = {{-3, 100}, {5, 0}, {9, 100}}}, {0, 0}},
    };
    for (const auto& example : cases) {
        Config config = example.config;
        config.type = "Token";
        EXPECT_EQ(Carriers(config), example.carriers) << example.what;
    }
    const auto [reds, others] = Carriers({.type = "Token", .allowObjectives = true, .probabilities = {{0, 30}}});
    // How the thirty split between reds and others is left to chance, so the sum is compared.
    EXPECT_EQ(reds + others, 30); // a hundred draws keep the percentage exactly
}

TEST(MetaCollectibles, ATileCarriesOneAndAWonLevelGivesTheMinimum) {
    std::set<int64_t> amounts;
    for (int32_t seed = 1; seed <= 20; ++seed) {
        TestLevel level({.tiles = {"GPG", //
                                   "RRB", "GPR"},
                         .change = [&](TestLevel& test) {
                             MetaCollectibleSpawnConfig any{.type = "B"};
                             any.allowObjectives = true;
                             any.probabilities = {{99, 100}};
                             // The copy keeps the permission for objectives and the full chance,
                             // so both types could ride on a red tile.
                             MetaCollectibleSpawnConfig red = any;
                             red.type = "A";
                             red.validTiles = {TileType::MatchableRed};
                             // The move collects three A, which is less than 5, so the fallback
                             // has to lift the amount to between 5 and 7.
                             red.min = 5;
                             red.belowMinFallbacks = {{{5, 7}, 1}};
                             test.economy.metaCollectibleSpawnConfigs = {any, red};
                             test.session.validMetaCollectibles = {"B", "A"};
                             test.session.randomSeed = seed;
                             test.level.objectives = {{ObjectiveType::Red, 3}};
                         }});
        // B comes first in both lists and may ride on reds too, yet the red tile carries A and
        // nothing else.
        EXPECT_TRUE(level.Tile({0, 1})->HasMetaCollectible("A"));
        EXPECT_FALSE(level.Tile({0, 1})->HasMetaCollectible("B"));
        EXPECT_TRUE(level.Tile({0, 0})->HasMetaCollectible("B"));

        level.Swap({2, 0}, {2, 1});
        ASSERT_TRUE(level.Engine().IsLevelCompleted());
        const GenericList<ConsumableBalance>& collected = level.Engine().GameStats().metaCollectiblesCollected;
        amounts.insert(
            collected[collected.FindIndex([](const ConsumableBalance& token) { return token.type == "A"; })].amount);
    }
    // A set drops repeats, so twenty seeds have to produce each amount of the range, both ends
    // included, and none outside it.
    EXPECT_EQ(amounts, (std::set<int64_t>{5, 6, 7}));
}

} // namespace
} // namespace Core::GameShared
