/*
 * Checks how the inventory holds energy, prices, balances and rewards. Energy is worked out from
 * the time of the last spending when it is asked for, so the tests move the host's clock or the
 * start of the timer and then read the balance. Other consumables keep free and paid units apart,
 * and changes made to them through the inventory are recorded as operations, while energy changes
 * are not. The same reward can end up as units, as running time or under another type, depending
 * on the call that gives it.
 */
#include "core/meta/managers/meta_game_inventory.h"
#include "core/meta/meta_game.h"
#include "core/meta/operations/bundle_operations.h"
#include "core/support/test_host.h"

#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

// Five units of energy, one comes back in half an hour.
class InventoryTest : public ::testing::Test {
protected:
    InventoryTest() {
        MasterConfiguration& config = *game.host->config;
        config.progressionConfig.xpLevels = {{.maxEnergy = 5}};
        config.economyConfig.energyRegenSeconds = 1800;
        config.economyConfig.energyRegenAmount = 1;
        config.economyConfig.consumables = {{"Coins"}, {"Stars"}, {"BST_Disco"}, {"Energy"}, {"UL_UnlimitedDisco"}};
        // Runs once the configuration is filled. The tests rely on the full tank it leaves: the
        // first unit taken from it leaves 4.
        game.host->Init();
    }

    MetaGameInventory& Inventory() { return game->Inventory(); }
    // With a running timer.
    void SetEnergy(int64_t energy, Base::TimeSpan timeSinceSpent) {
        // The balance is set first and the timer fields after it, so whatever the change of
        // balance does to the timer is overwritten by the state the test wants.
        Inventory().SetConsumables("Energy", energy, ConsumableGainType::Free);
        game.host->IsEnergyTimerRunning = true;
        game.host->LastEnergySpent = game.host->now - timeSinceSpent;
    }

    TestMetaGame game;
};

TEST_F(InventoryTest, EnergyComesBackByWholeSteps) {
    const struct {
        const char* what;
        int64_t held;
        Base::TimeSpan timeSinceSpent;
        int64_t expected;
        std::optional<Base::TimeSpan> timeSinceSpentAfter; // none: the timer stopped
    } cases[] = {
        {"two and a half steps", 1, 75 * Base::Minute, 3, 15 * Base::Minute},
        {"just full", 3, 60 * Base::Minute, 5, {}},
        {"away for a year", 0, 365 * Base::Day, 5, {}},
        {"the clock was set back", 2, -3 * Base::Hour, 2, 0 * Base::Hour},
        {"above the maximum", 7, 0 * Base::Hour, 5, {}},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.what);
        SetEnergy(test.held, test.timeSinceSpent);
        EXPECT_EQ(Inventory().UpdateEnergy(), test.expected);
        EXPECT_EQ(game->GetConsumableState("Energy", false)->Amount(), test.expected);
        EXPECT_EQ(game.host->IsEnergyTimerRunning, test.timeSinceSpentAfter.has_value());
        if (test.timeSinceSpentAfter) {
            EXPECT_EQ(game.host->LastEnergySpent, game.host->now - *test.timeSinceSpentAfter);
        } else {
            EXPECT_EQ(game.host->LastEnergySpent, Base::Date());
        }
    }
    // The logger is shared by the whole table, so this also shows that the other cases log no
    // error.
    EXPECT_EQ(game.logger->Errors(), std::vector<std::string>{"Last energy spent was in the future"});
}

TEST_F(InventoryTest, AConfigurationWithoutStepsGivesNoEnergyBack) {
    // A step of zero seconds must not be used as a divisor for the hour that has passed.
    game.host->config->economyConfig.energyRegenSeconds = 0;
    game.host->config->economyConfig.energyRegenAmount = 0;
    SetEnergy(2, Base::Hour);
    EXPECT_EQ(Inventory().UpdateEnergy(), 2);
}

TEST_F(InventoryTest, TakingEnergyStartsTheTimerAndGivingItStopsIt) {
    Inventory().TakeEnergy(1);
    EXPECT_EQ(Inventory().GetConsumables("Energy"), 4);
    EXPECT_EQ(Inventory().NextEnergyTime(), game.host->now + 30 * Base::Minute);
    Inventory().TakeEnergy(5); // more than there is
    EXPECT_EQ(Inventory().GetConsumables("Energy"), 4);

    game.host->now = game.host->now + 29 * Base::Minute;
    // Leaves 3 with one minute of the step to go. Had this restarted the timer, the balance a
    // minute later would still be 3 instead of 4.
    Inventory().TakeEnergy(1); // the step that runs goes on
    game.host->now = game.host->now + 1 * Base::Minute;
    EXPECT_EQ(Inventory().GetConsumables("Energy"), 4);
    Inventory().GiveEnergy(10, ConsumableGainType::Paid);
    EXPECT_EQ(Inventory().GetConsumables("Energy"), 5);
    EXPECT_FALSE(game.host->IsEnergyTimerRunning);

    game.host->config->progressionConfig.xpLevels[0].maxEnergy = 8; // the tank grew
    // A full tank with no timer running follows the maximum, so it holds 8 at once without any
    // waiting.
    EXPECT_EQ(Inventory().GetConsumables("Energy"), 8);
    EXPECT_TRUE(game.host->operations.empty());
}

TEST_F(InventoryTest, PricesAreAddedUpAndUnlimitedItemsPayAny) {
    Inventory().SetConsumables("Coins", 50, ConsumableGainType::Free);
    Inventory().SetConsumables("Stars", 3, ConsumableGainType::Free);
    // Lines of the same type are summed before the check: 30 + 30 is 60, more than the 50 held,
    // though either line alone could be paid.
    EXPECT_FALSE(Inventory().CanPay({{"Coins", 30}, {"Coins", 30}}));
    // Stars fall short by 2, so the coins must stay untouched as well; a price is paid whole or
    // not at all.
    EXPECT_FALSE(Inventory().Pay({{"Coins", 10}, {"Stars", 5}}));
    EXPECT_EQ(Inventory().GetConsumables("Coins"), 50);
    EXPECT_TRUE(Inventory().Pay({{"Coins", 10}, {"Stars", 3}}));
    EXPECT_EQ(Inventory().GetConsumables("Coins"), 40);
    EXPECT_EQ(Inventory().GetConsumables("Stars"), 0);

    EXPECT_FALSE(Inventory().CanPay("BST_Disco", 1));
    // No units are held, so the payment goes through on the running time alone. The end is
    // exclusive: exactly 60 minutes later it no longer pays.
    Inventory().AddULTime("BST_Disco", 60);
    EXPECT_TRUE(Inventory().Pay("BST_Disco", 1));
    game.host->now = game.host->now + 60 * Base::Minute; // the period ends just now
    EXPECT_FALSE(Inventory().CanPay("BST_Disco", 1));
}

TEST_F(InventoryTest, BalancesAreSetByTheDifference) {
    Inventory().SetConsumables("Coins", 40, ConsumableGainType::Free);
    Inventory().SetConsumables("Coins", 100, ConsumableGainType::Paid);
    // The difference is zero, so no operation is recorded and the count stays at two.
    Inventory().SetConsumables("Coins", 100, ConsumableGainType::Paid);
    EXPECT_EQ(game.host->operations.size(), 2);
    // Held are 40 free and 60 paid. Taking 70 uses up the 40 free units and then 30 paid ones,
    // which leaves 30 paid.
    Inventory().SetConsumables("Coins", 30, ConsumableGainType::Paid);
    const auto coins = game->GetConsumableState("Coins", false);
    EXPECT_EQ(coins->amountFree, 0); // these are spent first
    EXPECT_EQ(coins->amountPaid, 30);

    EXPECT_THROW(Inventory().SetConsumables("Coins", -1, ConsumableGainType::Free), Exception);
    EXPECT_THROW(Inventory().GainConsumables("Nonsense", 1, ConsumableGainType::Free), Exception);
    EXPECT_EQ(game.host->operations.size(), 3);
}

// The four ways to give a reward differ in energy and unlimited time.
TEST_F(InventoryTest, WaysToGiveARewardDiffer) {
    enum { Claim, Purchase, Gain };
    const struct {
        int way;
        const char* type;
        int64_t amount;
        // The entry that is looked up afterwards. It can differ from the type given, since
        // unlimited time is kept with the item it frees: two minutes of UL_UnlimitedLives become
        // 120 seconds on Energy.
        const char* changed;
        int64_t units;
        int64_t seconds;
        size_t operations;
    } cases[] = {
        {Claim, "Energy", 2, "Energy", 4, 0, 0},
        {Claim, "UL_UnlimitedLives", 2, "Energy", 2, 120, 0},
        {Claim, "UL_UnlimitedDisco", 2, "BST_Disco", 0, 120, 0},
        {Claim, "Coins", 2, "Coins", 2, 0, 0},
        {Purchase, "Energy", 2, "Energy", 7, 0, 0}, // a full tank
        {Purchase, "UL_UnlimitedLives", 2, "Energy", 2, 120, 0},
        {Purchase, "UL_UnlimitedDisco", 2, "UL_UnlimitedDisco", 2, 0, 0},
        {Purchase, "Coins", 2, "Coins", 2, 0, 0},
        {Gain, "Energy", 9, "Energy", 5, 0, 0}, // up to the maximum
        {Gain, "UL_UnlimitedLives", 2, "Energy", 2, 120, 0},
        {Gain, "UL_UnlimitedDisco", 2, "BST_Disco", 0, 120, 0},
        {Gain, "Coins", 2, "Coins", 2, 0, 1},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(std::to_string(test.way) + " " + test.type);
        TestHost& host = *game.host;
        // The rows share one host, so balances and operations are emptied and energy is put back
        // to 2 before each.
        host.Consumables->Clear();
        host.operations.clear();
        SetEnergy(2, {});
        const ConsumableBalance reward(test.type, test.amount);
        if (test.way == Claim) {
            ClaimItemBundleOperation::GiveReward(host, reward);
        } else if (test.way == Purchase) {
            ClaimItemBundleOperation::GainItem(*host.config, host, reward, ConsumableGainType::Paid);
        } else {
            game->GainConsumables(reward.type, reward.amount, ConsumableGainType::Free);
        }
        // Reads the stored state rather than updating energy first, as UpdateEnergy would bring
        // the 7 units of a purchase down to the maximum of 5.
        const auto changed = game->GetConsumableState(test.changed, false);
        ASSERT_TRUE(changed);
        EXPECT_EQ(changed->Amount(), test.units);
        const int64_t now = (host.now - Base::Epoch).whole(Base::Second);
        EXPECT_EQ(changed->timestamp, test.seconds ? now + test.seconds : 0);
        EXPECT_EQ(host.operations.size(), test.operations);
    }
}

TEST_F(InventoryTest, PurchasesTakeThePriceAndGiveBoughtUnits) {
    EconomyConfiguration& economy = game.host->config->economyConfig;
    SoftIAP pack;
    pack.id = "Pack";
    pack.price = {"Coins", 30};
    pack.items = {{"BST_Disco", 3}};
    economy.iapItemConfig.inventoryPackages = {pack};
    Inventory().SetConsumables("Coins", 40, ConsumableGainType::Free);

    EXPECT_EQ(Inventory().PurchaseSoftIAP("Pack")->consumables->Count(), 1);
    // The units count as paid although free coins bought them.
    EXPECT_EQ(game->GetConsumableState("BST_Disco", false)->amountPaid, 3);
    EXPECT_EQ(Inventory().GetConsumables("Coins"), 10);
    EXPECT_FALSE(Inventory().PurchaseSoftIAP("Pack")); // cannot pay again
    EXPECT_EQ(Inventory().GetConsumables("Coins"), 10);
    // An unknown id is a plain no when asked about, but an exception with code 404 when bought. A
    // pack that is too dear gives an empty result instead.
    EXPECT_FALSE(Inventory().CanPurchaseSoftIAP("Nonsense"));
    try {
        Inventory().PurchaseSoftIAP("Nonsense");
        FAIL();
    } catch (const MetaGameException& error) {
        EXPECT_EQ(error.ServerErrorCode(), 404);
    }
}

} // namespace
} // namespace Core::GameShared
