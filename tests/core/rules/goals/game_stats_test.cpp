/*
 * Plays single moves on small boards and compares the counters that the engine's GameStats has
 * gathered from them. The boards are laid out so that one swap has a known result, which lets the
 * tests separate a move's own matches from its cascade, and boosters fired after the win from
 * others. Purchases are reported by firing the event by hand, without going through Economy.
 */
#include "core/meta/rewards/purchases.h"
#include "core/rules/goals/economy.h"
#include "core/rules/goals/game_stats.h"
#include "core/support/game_rules.h"
#include "core/support/test_level.h"

#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

// Writes "key:amount " for each entry in the order in which the counters are iterated. The
// expected texts depend on that order and on the space after each entry.
template<class Key, class Amount> std::string Text(const Counters<Key, Amount>& counters) {
    std::string text;
    for (const auto& [key, amount] : counters) {
        text += std::to_string(static_cast<int32_t>(key)) + ":" + std::to_string(amount) + " ";
    }
    return text;
}

TEST(GameStats, TellsTheMoveFromItsCascade) {
    TestLevel level({.tiles = {"BBPP", //
                               "GGRG", //
                               "RRBR"}});
    // The last text row is row 0, so the swap brings an R down and completes four of them there.
    // When they are gone, the two B of the top row drop to row 1, next to the B that the swap
    // moved up, and make the three of the cascade.
    level.Swap({2, 0}, {2, 1});
    const GameStats& stats = level.Engine().GameStats();
    EXPECT_EQ(Text(stats.matchSizes), "4:1 3:1 ");
    EXPECT_EQ(Text(stats.moveMatchSizes), "4:1 ");
    EXPECT_EQ(Text(stats.cascadeMatchSizes), "3:1 ");
    EXPECT_EQ(GameStats::MatchSizes(stats.matchSizes).total, 2);
    EXPECT_EQ(stats.matchablesCollected, 7);
    // Three of the seven collected tiles came from the cascade.
    EXPECT_FLOAT_EQ(stats.Explosiveness(), 3.0F / 7);
    EXPECT_EQ(stats.unusedMoves, 19);
}

TEST(GameStats, BoostersFiredAfterTheWinCountApartAndPayCoins) {
    TestLevel level({.tiles = {"BRB#GPGPG", "RBR#PGPGP"}, .change = [](TestLevel& test) {
                         test.level.turns = 4;
                         test.level.objectives = {{.type = ObjectiveType::Red, .target = 3}};
                     }});
    // The swap lines up three R in row 0, which is the whole target, so the level is won with 3 of
    // its 4 turns left.
    level.Swap({1, 0}, {1, 1});
    const GameStats& stats = level.Engine().GameStats();
    int64_t coins = 0;
    int32_t fired = 0;
    // Works out the expected coins from the configured price of each type, because which types
    // were drawn for the leftover moves is not fixed.
    for (const LevelCompleteBooster& booster : GameEconomy().levelCompleteBoosters) {
        coins += booster.coins * stats.levelCompleteBoosters[booster.type];
        fired += stats.levelCompleteBoosters[booster.type];
    }
    // One booster for each unused move. Firing them does not use the moves up: unusedMoves is
    // still 3 below.
    EXPECT_EQ(fired, 3);
    EXPECT_EQ(level.Engine().Economy().BoosterAmount(), coins);
    EXPECT_EQ(stats.consumablesGainedTotal["Coins"], 0); // the player's own are only reported
    EXPECT_TRUE(stats.boosterActivations.empty());
    EXPECT_EQ(stats.unusedMoves, 3);
}

TEST(GameStats, RemembersWhereTheFirstExtraMovesCameFrom) {
    TestLevel level({.tiles = {"BRB#GPG", "RBR#PGP"}, .change = [](TestLevel& test) {
                         // One swap collects three R, so a target of 4 keeps the level running for
                         // the second purchase.
                         test.level.objectives = {{.type = ObjectiveType::Red, .target = 4}};
                     }});
    const auto purchase = [&](const SoftIAP& product) {
        // The event carries a pointer to the product, not a copy of it.
        level.Engine().EventManager().FireWithParameter(GameEventType::SoftIAPPurchased, &product);
    };
    purchase(GameEconomy().moveRefillFromAd);
    level.Swap({1, 0}, {1, 1});
    purchase(GameEconomy().moveRefill);
    const GameStats& stats = level.Engine().GameStats();
    EXPECT_EQ(stats.firstExtraMovesSource, GameStats::ExtraMovesSource::VideoAd);
    // The first purchase came before the swap, so the snapshot exists but holds nothing, although
    // three R are collected by the end.
    EXPECT_TRUE(stats.objectivesCollectedAtFirstMovePurchase->empty());
    EXPECT_EQ(stats.objectivesCollected[ObjectiveType::Red], 3);
    // Only the paid refill counts as a purchase and adds to the extra moves; the one from an ad
    // just sets the source.
    EXPECT_EQ(stats.movePurchases, 1);
    EXPECT_EQ(stats.extraMoveCount, GameEconomy().moveRefill.items[0].amount);
}

} // namespace
} // namespace Core::GameShared
