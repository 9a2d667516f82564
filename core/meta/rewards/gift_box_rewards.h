#pragma once

#include "base/describe.h"
#include "core/board/config/consumable_balance.h"
#include "core/board/runtime/generic_list.h"

#include <cstdint>
#include <string>

namespace Core::GameShared {

struct MasterConfiguration;

// Consumables that are drawn together.
struct GiftBoxReward {
    int32_t weight = 0;
    GenericList<ConsumableBalance> rewards;
};
BOOST_DESCRIBE_STRUCT(GiftBoxReward, (), (weight, rewards))

// What a gift box may hold. Boosters that the player has not unlocked are never drawn.
struct GiftBoxRewards {
    static constexpr const char* FEATURE_ID_DISCO = "BST_Disco";
    static constexpr const char* FEATURE_ID_ROCKETBOMB = "BST_RocketBomb";
    static constexpr const char* FEATURE_ID_DOUBLEBUTTERFLY = "BST_DoubleButterfly";

    GenericList<GiftBoxReward> rewards;

    int32_t GetSumOfWeights(int32_t sagaProgress, const MasterConfiguration& masterConfig) const;
    // None for an index outside of the sum.
    const GiftBoxReward* GetRewardFromWeightedIndex(int32_t weightedIndex, int32_t sagaProgress,
                                                    const MasterConfiguration& masterConfig) const;
    static bool CanGiveReward(const GiftBoxReward& reward, int32_t sagaProgress,
                              const MasterConfiguration& masterConfig);
};
BOOST_DESCRIBE_STRUCT(GiftBoxRewards, (), (rewards))

// The gift box of one name.
struct GiftBoxRewardsCategory {
    std::string id;
    GiftBoxRewards rewards;
};
BOOST_DESCRIBE_STRUCT(GiftBoxRewardsCategory, (), (id, rewards))

} // namespace Core::GameShared
