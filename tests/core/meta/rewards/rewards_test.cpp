/*
 * Follows consumables from the single balance up to bundles, gift boxes and the tutorial reward.
 * The first tests work on a ConsumableState alone, the later ones on the reward manager and on
 * operations applied through a game. What they share is that a reward is paid once, that sums stop
 * at the end of their type, and that a draw depends on nothing but its input.
 */
#include "core/meta/operations/bundle_operations.h"
#include "core/meta/rewards/meta_game_reward_manager.h"
#include "core/meta/state/consumable_state.h"
#include "core/support/test_host.h"

#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

std::string Texts(const GenericList<ConsumableBalance>& balances) {
    std::string texts;
    for (const ConsumableBalance& balance : balances) texts += balance.ToString() + ", ";
    return texts;
}

TEST(Consumables, FreeUnitsAreSpentFirst) {
    const struct {
        int64_t amount, free, paid; // of 3 free and 5 bought units
    } cases[] = {{2, 2, 0}, {3, 3, 0}, {4, 3, 1}, {8, 3, 5}};
    for (const auto& test : cases) {
        ConsumableState state("Coins");
        state.Gain(3, ConsumableGainType::Free);
        state.Gain(5, ConsumableGainType::Paid);
        // Asking for 9 of 8 units must take nothing, since the checks below count on all 8 still
        // being there.
        EXPECT_FALSE(state.Consume(9));
        const auto spent = state.Consume(test.amount);
        ASSERT_TRUE(spent);
        EXPECT_EQ(spent->free, test.free);
        EXPECT_EQ(spent->paid, test.paid);
        EXPECT_EQ(state.Amount(), 8 - test.amount);
    }
}

TEST(Consumables, AmountsStopAtTheEndOfTheirType) {
    TestHost host;
    ConsumableState state("Coins");
    const int64_t most = std::numeric_limits<int64_t>::max();
    state.Gain(most, ConsumableGainType::Free);
    state.Gain(10, ConsumableGainType::Free);
    // The free units alone are at the maximum already, so here the sum of free and paid must stop,
    // not just the single gain.
    state.Gain(10, ConsumableGainType::Paid);
    EXPECT_EQ(state.Amount(), most);
    EXPECT_EQ(state.AddInifiniteTimeMin(most), most);
}

TEST(Consumables, AnUnlimitedPeriodGoesOnFromItsEndOrFromNow) {
    TestHost host;
    const int64_t now = (host.now - Base::Epoch).whole(Base::Second);
    ConsumableState state("Energy");
    // This period ended 1000 seconds ago, so the next 10 minutes count from now and end at now +
    // 600. That end lies ahead, so 60 minutes more are added to it: 600 + 3600 = 4200.
    state.timestamp = now - 1000;
    EXPECT_EQ(state.AddInifiniteTimeMin(10), now + 600);
    EXPECT_EQ(state.AddInifiniteTimeMin(60), now + 4200);
    // A copy of a single state loses its timestamp. Code that copies a whole save has to carry it
    // over separately.
    EXPECT_EQ(ConsumableState(state).timestamp, 0);
}

TEST(Rewards, ABundleAddsUpWhatItHolds) {
    RecordingLogger logger;
    const GenericList<ConsumableBalance> rewards = {{"Coins", 10}, {"", 1}, {"Stars", 1}};
    const GenericList<ConsumableBalance> existing = {{"Stars", 2}, {"Coins", 3}};
    // The existing balances come first and keep their order, which is why Stars stand before
    // Coins. The entry without a type is left out and logged, and the rest still counts.
    EXPECT_EQ(Texts(MetaGameRewardManager::GiveConsumables(&rewards, &existing, logger)), "Stars x3, Coins x13, ");
    EXPECT_EQ(logger.Errors(), std::vector<std::string>{"None reward type"});
    EXPECT_EQ(Texts(MetaGameRewardManager::GiveConsumables(nullptr, &existing, logger)), "Stars x2, Coins x3, ");
}

TEST(Rewards, AnIdWaitsOnceAndIsClaimedOnce) {
    TestMetaGame game;
    TestHost& host = *game.host;
    host.Init();
    const auto create = [&](int64_t coins) {
        return MetaGameRewardManager::CreateBundle({.consumables = {{{"Coins", coins}}}}, "Gift",
                                                   ItemBundle::SourceType::None, "", host, *game.logger);
    };
    EXPECT_TRUE(create(10));
    // The bundle with 10 coins is still waiting under this id, so the one with 20 is refused and
    // does not replace it.
    EXPECT_FALSE(create(20));
    game->OperationManager().Apply<ClaimItemBundleOperation>("Gift");
    game->OperationManager().Apply<ClaimItemBundleOperation>("Gift");
    EXPECT_EQ(game->GetConsumables("Coins"), 10);
    // The second claim finds no bundle, fails, and so is not noted.
    EXPECT_EQ(host.operations.size(), 1);

    // An old save with the same id twice: the later one goes.
    const auto first = create(1);
    host.Bundles.Add(std::make_shared<ItemBundle>(*first));
    game->OperationManager().Apply<ClaimItemBundleOperation>("Gift");
    ASSERT_EQ(host.Bundles.Count(), 1);
    // The pointers are compared, because the copy has the same content and could not be told apart
    // by it.
    EXPECT_EQ(host.Bundles[0], first);
}

TEST(Rewards, AGiftBoxDrawsTheSameEverywhere) {
    MasterConfiguration config;
    config.economyConfig.consumables = {{"BST_Disco", InventoryGroup::Booster}};
    config.clientConfig.featureUnlockLevels = {{"", 20}};
    const GiftBoxRewards table{{{50, {{"Coins", 1}}}, {30, {{"BST_Disco", 1}}}, {20, {{"Stars", 1}}}}};
    // At level 10 the booster's weight of 30 is left out: 50 + 20 = 70.
    EXPECT_EQ(table.GetSumOfWeights(10, config), 70); // boosters come later
    EXPECT_EQ(table.GetSumOfWeights(20, config), 100);
    // Weights are laid end to end over the rewards that are open: at level 10, 0 to 49 is the
    // first, 50 to 69 the third. An index outside 0 to 69 gives nullptr.
    const auto drawn = [&](int32_t index) { return table.GetRewardFromWeightedIndex(index, 10, config); };
    EXPECT_EQ(drawn(49), &table.rewards[0]);
    EXPECT_EQ(drawn(50), &table.rewards[2]);
    EXPECT_EQ(drawn(69), &table.rewards[2]);
    EXPECT_EQ(drawn(70), nullptr);
    EXPECT_EQ(drawn(-1), nullptr);

    // A table with a reward for every index shows the draws themselves.
    GiftBoxRewards numbers;
    // With 70 rewards of weight 1, the amount of the drawn reward equals the drawn index.
    for (int32_t i = 0; i < 70; ++i) numbers.rewards.Add({1, {{"Number", i}}});
    const auto draw = [&](int64_t timestamp) {
        return GiftBoxOperation::GetRandomRewards(config, &numbers, 0, timestamp)->operator[](0).amount;
    };
    // These numbers are fixed on purpose: two sides that draw from the same timestamp must agree,
    // so a change to the seeding or the generator that moves them breaks that agreement.
    EXPECT_EQ(draw(1700000000000), 16);
    EXPECT_EQ(draw(1700000000001), 19);
    EXPECT_EQ(GiftBoxOperation::GetRandomRewards(config, nullptr, 0, 1), nullptr);
}

TEST(Rewards, TheFirstTutorialIsRewardedOnce) {
    TestMetaGame game;
    game.host->Init();
    game->OperationManager().Apply<FtueEndOperation>(); // without a reward it stays open
    EXPECT_FALSE(game.host->FTUEProgress.ftueComplete);
    // The reward is set while the game is running, so the operation has to look it up when it is
    // applied.
    game.host->config->economyConfig.ftueTutorial = {{{"Coins", 200}, {"UL_UnlimitedLives", 30}}};
    game->OperationManager().Apply<FtueEndOperation>();
    game->OperationManager().Apply<FtueEndOperation>();
    EXPECT_EQ(game->GetConsumables("Coins"), 200);
    EXPECT_EQ(game.host->operations.size(), 2);
}

} // namespace
} // namespace Core::GameShared
