/*
 * Creates reward bundles in the save data and builds the consumable lists they hold. A bundle is
 * added only if its id is new; its consumables are copied with untyped entries dropped. The list
 * builder can also extend an existing list, and then entries of the same type are merged into one.
 */
#include "core/meta/rewards/meta_game_reward_manager.h"

#include "core/board/runtime/bounded_math.h"
#include "core/meta/meta_game_logger.h"
#include "core/meta/state/synced_save_data.h"

namespace Core::GameShared {

std::shared_ptr<ItemBundle> MetaGameRewardManager::GetBundle(const IMetaGameSyncedSaveData& saveData,
                                                             const std::string& bundleId) {
    return saveData.Bundles.Find([&](const std::shared_ptr<ItemBundle>& bundle) { return bundle->id == bundleId; });
}

std::shared_ptr<ItemBundle>
MetaGameRewardManager::CreateBundle(const MetaGameRewards& rewards, const std::string& bundleId,
                                    ItemBundle::SourceType source, const std::string& sourceId,
                                    IMetaGameSyncedSaveData& saveData, MetaGameLogger& logger) {
    // Null tells the caller that the id is taken; the bundle already there isn't changed or topped
    // up.
    if (GetBundle(saveData, bundleId)) return nullptr;
    auto bundle = std::make_shared<ItemBundle>();
    bundle->id = bundleId;
    bundle->source = source;
    bundle->sourceId = sourceId;
    bundle->items = rewards.items;
    // With no existing list passed, repeated types in the rewards stay separate entries. A missing
    // reward list becomes an empty one here.
    bundle->consumables = GiveConsumables(rewards.consumables ? &*rewards.consumables : nullptr, nullptr, logger);
    // The list and the caller share this object, so later changes through the returned pointer
    // show in the save data.
    saveData.Bundles.Add(bundle);
    logger.Log("Created bundle: " + bundleId);
    return bundle;
}

GenericList<ConsumableBalance> MetaGameRewardManager::GiveConsumables(const GenericList<ConsumableBalance>* rewards,
                                                                      const GenericList<ConsumableBalance>* existing,
                                                                      MetaGameLogger& logger) {
    GenericList<ConsumableBalance> consumables;
    if (existing) consumables = *existing;
    if (!rewards) return consumables;
    for (const ConsumableBalance& reward : *rewards) {
        if (reward.type.empty()) {
            logger.LogError("None reward type");
        } else {
            consumables.Add(reward);
        }
    }
    // Existing A 5 with rewards A 3 and B 2 gives A 8 and B 2.
    if (existing) MergeDuplicates(consumables);
    return consumables;
}

void MetaGameRewardManager::MergeDuplicates(GenericList<ConsumableBalance>& balances) {
    for (int32_t i = 0; i < balances.Count(); ++i) {
        // Going backwards means that removing an entry shifts only those already compared, so none
        // is skipped. The first entry of a type keeps its place and takes the total.
        for (int32_t other = balances.Count() - 1; other > i; --other) {
            if (balances[other].type != balances[i].type) continue;
            balances[i].amount = BoundedSum(balances[i].amount, balances[other].amount);
            balances.RemoveAt(other);
        }
    }
}

} // namespace Core::GameShared
