/*
 * Holds the economy's prices, rewards and products as plain data, with each struct described to
 * Boost so that generic code can walk its fields by name. The refill products are members of their
 * own while other products sit in a list, and GetSoftIAP puts both behind one lookup by id.
 */
#pragma once

#include "base/describe.h"
#include "core/board/generic_list.h"
#include "core/mechanics/meta_collectible_config.h"
#include "core/meta/consumable_balance.h"
#include "core/meta/gameplay_reward.h"
#include "core/meta/progression_rewards.h"
#include "core/meta/purchases.h"
#include "core/rules/level_complete_booster.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Core::GameShared {

// Shown to a player whose client was updated.
struct ClientUpdateNotice {
    std::string titleKey;
    std::string messageKey;
    GenericList<ConsumableBalance> rewards;
};
// A field that is missing from this list is invisible to code that works from the description, so
// a new field has to be added here too.
BOOST_DESCRIBE_STRUCT(ClientUpdateNotice, (), (titleKey, messageKey, rewards))

// Prices, rewards and products.
struct EconomyConfiguration {
    struct IAPItemConfig {
        // GetSoftIAP does not search this list, so an id that stands only here gives null.
        GenericList<HardIAP> iapsForBillingValidation;
        GenericList<SoftIAP> inventoryPackages;
    };

    ConsumableBalance move; // price of one
    SoftIAP moveRefill;
    SoftIAP moveRefillFromAd;
    SoftIAP energyRefill;
    GenericList<ProgressionRewardBox> progressionRewardBoxes;
    GenericList<GameplayRewardConfig> gameplayRewardConfigs;
    GenericList<MetaCollectibleSpawnConfig> metaCollectibleSpawnConfigs;
    IAPItemConfig iapItemConfig;
    GenericList<LevelCompleteBooster> levelCompleteBoosters;
    std::optional<SecretsRewards> secrets;
    std::optional<ClientUpdateNotice> clientUpdateNotice;

    // The result points into this object: it is null for an unknown id, and must not be used after
    // the configuration is destroyed or its package list changes.
    const SoftIAP* GetSoftIAP(std::string_view productId) const;
};
BOOST_DESCRIBE_STRUCT(EconomyConfiguration::IAPItemConfig, (), (iapsForBillingValidation, inventoryPackages))
BOOST_DESCRIBE_STRUCT(EconomyConfiguration, (),
                      (move, moveRefill, moveRefillFromAd, energyRefill, progressionRewardBoxes, gameplayRewardConfigs,
                       metaCollectibleSpawnConfigs, iapItemConfig, levelCompleteBoosters, secrets, clientUpdateNotice))

} // namespace Core::GameShared
