/*
 * Runs Economy against a one-row level and an inventory that pays from a limited purse of coins.
 * Purchases go through TryPurchaseSoftIAP, which asks the inventory for the bundle; the outcome is
 * read back as a consumable amount and as events caught by a listener. Rewards come from small
 * configurations in which the draw has no real choice, so score and report text can be compared
 * exactly. The last test needs no Economy object, since the boosters are drawn by a static
 * function from a configuration, a count and a seed.
 */
#include "core/meta/config/economy_configuration.h"
#include "core/rules/dummy_handlers.h"
#include "core/rules/goals/economy.h"
#include "core/rules/goals/score_control.h"
#include "core/support/game_rules.h"
#include "core/support/test_level.h"

#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

// Sells everything as long as the player has coins for it.
class Purse : public DummyMetaGameInventory {
public:
    explicit Purse(int64_t coins) : m_coins(coins) {}

    // An unknown product and one that costs more than the purse holds both return an empty
    // optional and leave the coins as they were. A product priced at exactly the remaining coins
    // is still sold.
    std::optional<ItemBundle> PurchaseSoftIAP(const std::string& productId) override {
        const SoftIAP* product = GameEconomy().GetSoftIAP(productId);
        if (!product || m_coins < product->price->amount) return {};
        m_coins -= product->price->amount;
        return ItemBundle{.id = productId, .consumables = product->items};
    }

private:
    int64_t m_coins;
};

// Keeps the int32_t payload of each event in order of arrival, so a test can check both how often
// the event came and what number it carried.
class RefillCounter : public GameEventManager::IEventListener {
public:
    void OnEvent(const GameEventManager::Event& event) override { refills.Add(event.Get<int32_t>()); }
    GenericList<int32_t> refills;
};

TEST(Economy, MoveRefillsLandInTheLevel) {
    TestLevel level({.tiles = {"GPG"}});
    RefillCounter counter;
    const auto subscription = level.Engine().EventManager().Subscribe(GameEventType::MoveRefillPurchased, &counter);
    // Enough for exactly two paid refills. The refill from an ad is bought between them, so the
    // second paid one succeeds only if the ad version takes no coins.
    Purse purse(2 * GameEconomy().moveRefill.price->amount);
    Economy economy(level.Engine(), purse, GameEconomy(), nullptr);

    // The amounts are read from the shared configuration, so the sums below hold when its numbers
    // are changed.
    const int64_t bought = GameEconomy().moveRefill.items[0].amount;
    const int64_t watched = GameEconomy().moveRefillFromAd.items[0].amount;
    EXPECT_TRUE(economy.TryPurchaseSoftIAP("MoveRefill"));
    EXPECT_TRUE(economy.TryPurchaseSoftIAP("MoveRefillFromAd"));
    EXPECT_TRUE(economy.TryPurchaseSoftIAP("MoveRefill"));
    // This one fails for lack of coins, the next because no product has that id. Neither may add
    // moves.
    EXPECT_FALSE(economy.TryPurchaseSoftIAP("MoveRefill"));
    EXPECT_FALSE(economy.TryPurchaseSoftIAP("Moon"));
    EXPECT_EQ(economy.GetConsumableAmount("Moves"), 2 * bought + watched);
    // Three purchases succeeded but only two events are expected: the refill from an ad does not
    // fire this one, and the number carried counts up from 1.
    EXPECT_EQ(counter.refills, GenericList<int32_t>({1, 2}));
}

TEST(Economy, TreasuresGiveWhatTheirTableSays) {
    TestLevel level({.tiles = {"GPG"}});
    EconomyConfiguration config;
    // A probability of 0 next to one of 1 makes the draw certain, and equal minimum and maximum
    // fix the amount. The last table has an entry, but none that can be drawn.
    config.gameplayRewardConfigs = {
        {.source = GameplayRewardSource::SafeScore,
         .gameplayRewards =
             {{.type = "Coins", .probability = 0, .minAmount = 1, .maxAmount = 1},
              {.gameplayType = GameplayRewardType::Score, .probability = 1, .minAmount = 1250, .maxAmount = 1250}}},
        {.source = GameplayRewardSource::SafeReward,
         .gameplayRewards = {{.type = "Coins", .probability = 1, .minAmount = 7, .maxAmount = 7}}},
        {.source = GameplayRewardSource::Spin, .gameplayRewards = {{.type = "Coins", .probability = 0}}}};
    // Rewards are not paid for, so an empty purse is enough.
    Purse purse(0);
    Economy economy(level.Engine(), purse, config, nullptr);

    economy.GiveGameplayReward(GameplayRewardSource::SafeScore, -1);
    EXPECT_EQ(level.Engine().ScoreControl().TotalScore(), 1200); // only whole hundreds
    economy.GiveGameplayReward(GameplayRewardSource::SafeReward, -1);
    EXPECT_NE(level.Report().find("TreasureCollected Coins 7"), std::string::npos);
    // A table without a drawable entry and a source without a table both throw; neither passes as
    // a reward of nothing.
    EXPECT_THROW(economy.GiveGameplayReward(GameplayRewardSource::Spin, -1), Exception);
    EXPECT_THROW(economy.GiveGameplayReward(GameplayRewardSource::TreasureBox, -1), Exception);
}

TEST(Economy, LevelCompleteBoostersKeepTheirShares) {
    struct Case {
        GenericList<LevelCompleteBooster> shares;
        int32_t count;
        // Each digit is one allowed number, so "12" accepts 1 or 2. This works because the
        // expected numbers have a single digit.
        std::string bombs; // how many of the drawn ones can be bombs
        int32_t drawn;
    };
    const auto share = [](TileType type, int32_t percentage) {
        return LevelCompleteBooster{.type = type, .percentage = percentage, .coins = 1};
    };
    const TileType bomb = TileType::BoosterBomb;
    const TileType line = TileType::BoosterLineCleanerVertical;
    for (const Case& c : {
             // Shares are percentages of the count: 70 of 10 gives 7 bombs and 3 line cleaners.
             // With 50 of 3 each share is 1.5, so one type gets 2 and the other 1, still 3
             // together. Two shares of 100 are each met in full, which makes 4 out of a count of
             // 2.
             Case{{share(bomb, 70), share(line, 30)}, 10, "7", 10},
             Case{{share(bomb, 50), share(line, 50)}, 3, "12", 3},
             Case{{share(bomb, 100), share(line, 100)}, 2, "2", 4}, // more than asked for
             Case{{share(bomb, 0), share(line, 0)}, 2, "0", 0},
             Case{{}, 2, "0", 0},
         }) {
        EconomyConfiguration config;
        config.levelCompleteBoosters = c.shares;
        // The shares must hold for every seed tried, not just on average.
        for (int32_t seed = 0; seed < 20; ++seed) {
            const GenericList<TileType> drawn = Economy::RandomizeLevelCompleteBoosters(config, c.count, seed);
            const int32_t bombs = drawn.FindAll([&](TileType type) { return type == bomb; }).Count();
            EXPECT_EQ(drawn.Count(), c.drawn);
            EXPECT_NE(c.bombs.find(std::to_string(bombs)), std::string::npos) << bombs;
        }
    }
}

} // namespace
} // namespace Core::GameShared
