/*
 * Saves how far the player is in the story and handles watched cutscenes. A cutscene first records
 * its action and leads without duplicates, then, if reward information came with it, collects the
 * matching rewards, stores the new table positions and gives the rewards.
 */
#include "core/meta/operations/story_operations.h"

#include "core/meta/config/master_configuration.h"
#include "core/meta/meta_game_exception.h"
#include "core/meta/operations/bundle_operations.h"
#include "core/meta/state/synced_save_data.h"

namespace Core::GameShared {

OperationResult StoryProgressOperation::Apply(const Context& context) {
    context.saveData.StoryProgress = {episode, chapter, action};
    return OperationResult::Success;
}

// Keeps the list free of duplicates and in order of first arrival; the search is linear.
static void AddOnce(GenericList<int32_t>& ids, int32_t id) {
    if (!ids.Contains(id)) ids.Add(id);
}

OperationResult CutsceneWatchedOperation::Apply(const Context& context) {
    IMetaGameSyncedSaveData& saveData = context.saveData;
    AddOnce(saveData.WatchedCutscenes, actionId);
    if (leads) {
        for (const int32_t lead : *leads) AddOnce(saveData.CollectedItems, lead);
    }
    // Without reward information the action and leads recorded above are still kept.
    if (!info) return OperationResult::Success;

    // Both steps are looked up before anything is given.
    GenericList<ConsumableBalance> rewards;
    const auto& table = context.masterConfig.clientConfig.progressRewards;
    // Index 0 is a real entry, so only negative values mean no reward. The table is required only
    // when one of the two indexes is used.
    if (info->collectible >= 0)
        rewards.AddRange(Required(table, "progress rewards").leadRewards[info->collectible].rewards);
    if (info->entry >= 0) rewards.AddRange(Required(table, "progress rewards").entryReward[info->entry].rewards);
    // Both positions are overwritten with the operation's values, not counted up, even when
    // neither index names a reward.
    saveData.CollectibleRewardIndex = info->collectibleRewardIndex;
    saveData.EntryRewardIndex = info->entryRewardIndex;
    for (const ConsumableBalance& reward : rewards) ClaimItemBundleOperation::GiveReward(saveData, reward);
    return OperationResult::Success;
}

} // namespace Core::GameShared
