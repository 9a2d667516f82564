/*
 * Chooses a gift box reward by weight among those the player may receive at their saga progress.
 * The caller gets the sum of weights, picks an index below it and has that index turned into a
 * reward. Both steps apply the same filter, so they need the same progress and configuration to
 * agree.
 */
#include "core/meta/rewards/gift_box_rewards.h"

#include "core/board/runtime/bounded_math.h"
#include "core/meta/config/master_configuration.h"

namespace Core::GameShared {

int32_t GiftBoxRewards::GetSumOfWeights(int32_t sagaProgress, const MasterConfiguration& masterConfig) const {
    int32_t sum = 0;
    for (const GiftBoxReward& reward : rewards)
        if (CanGiveReward(reward, sagaProgress, masterConfig)) sum = BoundedSum(sum, reward.weight);
    return sum;
}

const GiftBoxReward* GiftBoxRewards::GetRewardFromWeightedIndex(int32_t weightedIndex, int32_t sagaProgress,
                                                                const MasterConfiguration& masterConfig) const {
    // The upper bound is the filtered sum, so an empty or fully locked box gives null for any
    // index.
    if (weightedIndex < 0 || weightedIndex >= GetSumOfWeights(sagaProgress, masterConfig)) return nullptr;
    for (const GiftBoxReward& reward : rewards) {
        if (!CanGiveReward(reward, sagaProgress, masterConfig)) continue;
        // With weights 5 and 3, index 6 passes the first reward, becomes 1 and selects the second.
        // A weight of 0 is never selected.
        if (reward.weight > weightedIndex) return &reward;
        weightedIndex = BoundedDifference(weightedIndex, reward.weight);
    }
    return nullptr;
}

bool GiftBoxRewards::CanGiveReward(const GiftBoxReward& reward, int32_t sagaProgress,
                                   const MasterConfiguration& masterConfig) {
    // One locked booster rules out the whole reward, whatever else it holds. Consumables that are
    // unknown or in another group don't block it, and progress equal to the unlock level is
    // enough.
    for (const ConsumableBalance& balance : reward.rewards) {
        const ConsumableConfig* consumable = masterConfig.economyConfig.FindConsumable(balance.type);
        if (!consumable || consumable->group != InventoryGroup::Booster) continue;
        // One level holds all boosters back: that of the feature without a name.
        if (masterConfig.clientConfig.GetFeatureUnlockLevel("") > sagaProgress) return false;
    }
    return true;
}

} // namespace Core::GameShared
