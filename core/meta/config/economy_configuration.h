/*
 * Holds the economy part of the configuration as plain data, with a few look-ups over it. Each
 * struct is followed by a description that lists its fields, so generic code can walk them by
 * name. The look-ups only read: they find a consumable, a product, level rewards or a gift table
 * and hand back a pointer or reference into this data. Optional fields keep "not configured" apart
 * from "configured but empty".
 */
#pragma once

#include "base/describe.h"
#include "core/board/config/consumable_balance.h"
#include "core/board/config/level_complete_booster.h"
#include "core/board/config/meta_collectible_config.h"
#include "core/board/runtime/generic_list.h"
#include "core/meta/config/progression_rewards.h"
#include "core/meta/events/login_bonus_configuration.h"
#include "core/meta/rewards/gameplay_reward.h"
#include "core/meta/rewards/gift_box_rewards.h"
#include "core/meta/rewards/purchases.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Core::GameShared {

// Declared with its underlying type, which makes it complete enough for the signatures below
// without the header that lists its values.
enum class LevelDifficulty : int32_t;

// A consumable that prices, rewards and bundles may name.
struct ConsumableConfig {
    std::string type;
    InventoryGroup group = InventoryGroup::Currency;

    bool IsItemForAnalytics() const;
};
// Lists the fields for reflection. A field added to the struct but not here compiles, yet code
// that walks the description does not see it.
BOOST_DESCRIBE_STRUCT(ConsumableConfig, (), (type, group))

// Shown to a player whose client was updated.
struct ClientUpdateNotice {
    std::string titleKey;
    std::string messageKey;
    GenericList<ConsumableBalance> rewards;
};
BOOST_DESCRIBE_STRUCT(ClientUpdateNotice, (), (titleKey, messageKey, rewards))

// Prices, rewards and products.
struct EconomyConfiguration {
    struct IAPItemConfig {
        GenericList<HardIAP> iapsForBillingValidation;
        // The only one of the two lists that GetSoftIAP searches.
        GenericList<SoftIAP> inventoryPackages;
    };

    // Where a new player begins.
    struct InitialState {
        int32_t xpLevel = 1;
        int32_t level = -1;
        GenericList<ConsumableBalance> inventory;
    };

    GenericList<ConsumableConfig> consumables;
    ConsumableBalance move; // the price of one move
    GenericList<ConsumableBalance> levelEntryFee;
    // The three refills stand apart from the inventory packages. GetSoftIAP finds them by the
    // fixed names of these fields with a capital first letter, not by the id inside them.
    SoftIAP moveRefill;
    SoftIAP moveRefillFromAd;
    SoftIAP energyRefill;
    int32_t energyRegenSeconds = 0; // seconds until energy comes back once
    int64_t energyRegenAmount = 0;  // energy that comes back each time
    GenericList<ProgressionRewardBox> progressionRewardBoxes;
    GenericList<GameplayRewardConfig> gameplayRewardConfigs;
    GenericList<MetaCollectibleSpawnConfig> metaCollectibleSpawnConfigs;
    IAPItemConfig iapItemConfig;
    InitialState initialState;
    QuestRewards questRewards;
    GenericList<ConsumableBalance> levelRewards;
    std::optional<GenericList<ConsumableBalance>> levelRewardsHard; // absent: as for other levels
    std::optional<GenericList<ConsumableBalance>> levelRewardsExtreme;
    std::optional<GenericList<ConsumableBalance>> ftueTutorial; // at the end of the first tutorial
    // Used when no category below has the id that is asked for. If this is absent too,
    // FindGiftBoxRewards returns null.
    std::optional<GiftBoxRewards> giftBoxRewards;
    GenericList<GiftBoxRewardsCategory> giftBoxRewardsCategories;
    GenericList<LevelCompleteBooster> levelCompleteBoosters;
    std::optional<SecretsRewards> secrets;
    std::optional<DailyLoginBonusConfig> dailyLoginBonusConfig;
    std::optional<LongTermLoginBonusConfig> longTermLoginBonusConfig;
    bool showMarenExpression = false;
    std::optional<ClientUpdateNotice> clientUpdateNotice;

    const ConsumableConfig* FindConsumable(std::string_view type) const;
    // Null for an unknown product, and also for a refill that has neither price nor id.
    const SoftIAP* GetSoftIAP(std::string_view productId) const;
    const GenericList<ConsumableBalance>& GetLevelRewards(LevelDifficultyLabel label) const;
    // Turns the difficulty into its label and asks the overload above, so both give the same list.
    const GenericList<ConsumableBalance>& GetLevelRewards(LevelDifficulty difficulty) const;
    // The table of the category, else the one that all others share.
    const GiftBoxRewards* FindGiftBoxRewards(std::string_view categoryId) const;
};
// Nested structs need descriptions of their own, under their qualified names, because the outer
// description names only the fields that hold them.
BOOST_DESCRIBE_STRUCT(EconomyConfiguration::IAPItemConfig, (), (iapsForBillingValidation, inventoryPackages))
BOOST_DESCRIBE_STRUCT(EconomyConfiguration::InitialState, (), (xpLevel, level, inventory))
BOOST_DESCRIBE_STRUCT(EconomyConfiguration, (),
                      (consumables, move, levelEntryFee, moveRefill, moveRefillFromAd, energyRefill, energyRegenSeconds,
                       energyRegenAmount, progressionRewardBoxes, gameplayRewardConfigs, metaCollectibleSpawnConfigs,
                       iapItemConfig, initialState, questRewards, levelRewards, levelRewardsHard, levelRewardsExtreme,
                       ftueTutorial, giftBoxRewards, giftBoxRewardsCategories, levelCompleteBoosters, secrets,
                       dailyLoginBonusConfig, longTermLoginBonusConfig, showMarenExpression, clientUpdateNotice))

} // namespace Core::GameShared

// Tells other units not to instantiate this template themselves. The one instantiation is in the
// source file of this header, and without it they would fail to link.
extern template const Base::Record& Base::recordOf<Core::GameShared::EconomyConfiguration>();
