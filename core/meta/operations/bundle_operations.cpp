/*
 * Turns rewards into changes of the save. Claiming a bundle pays out its consumables and then
 * removes it, while the gift box pays nothing itself: it draws from a weighted table and stores
 * the result as a bundle to be claimed later. The ftue reward is paid directly and guarded by a
 * flag in the save. The helpers that give or gain items all write through the consumable state of
 * a type, which is created on first use.
 */
#include "core/meta/operations/bundle_operations.h"

#include "core/board/config/consumable_type.h"
#include "core/board/runtime/game_random.h"
#include "core/board/runtime/portable_compatibility.h"
#include "core/meta/config/master_configuration.h"
#include "core/meta/meta_game_logger.h"
#include "core/meta/operations/inventory_operations.h"
#include "core/meta/rewards/meta_game_reward_manager.h"
#include "core/meta/state/consumable_state.h"
#include "core/meta/state/synced_save_data.h"

namespace Core::GameShared {

static ConsumableState& StateOf(IMetaGameSyncedSaveData& saveData, const std::string& type) {
    return InventoryOperation::GetOrCreateConsumableState(saveData, type);
}

OperationResult ClaimItemBundleOperation::Apply(const Context& context) {
    IMetaGameSyncedSaveData& saveData = context.saveData;
    const auto bundle = MetaGameRewardManager::GetBundle(saveData, bundleId);
    // Fails before anything has changed, so claiming an id that is already gone pays nothing.
    if (!bundle) {
        context.logger.LogError("Missing item bundle: " + bundleId);
        return OperationResult::Failure;
    }
    // A bundle without consumables is still reported and removed like any other.
    if (bundle->consumables) {
        for (const ConsumableBalance& consumable : *bundle->consumables) GiveReward(saveData, consumable);
    }
    if (context.callbacks) context.callbacks->ReportBundleClaimed(bundleId, timestamp);
    // Old saves can hold two bundles of one id; this claim is for one of them.
    saveData.Bundles.RemoveAt(saveData.Bundles.FindLastIndex(
        [&](const std::shared_ptr<ItemBundle>& other) { return other->id == bundleId; }));
    context.logger.Log("Claimed bundle: " + bundleId);
    return OperationResult::Success;
}

void ClaimItemBundleOperation::GiveReward(IMetaGameSyncedSaveData& saveData, const ConsumableBalance& reward,
                                          ConsumableGainType gainType) {
    // For a type that makes another one unlimited, the amount is added as time to that other type
    // and not as stock to its own.
    if (const auto unlimited = ConsumableType::MadeUnlimitedBy(reward.type)) {
        StateOf(saveData, *unlimited).AddInifiniteTimeMin(reward.amount);
    } else {
        StateOf(saveData, reward.type).Gain(reward.amount, gainType);
    }
}

void ClaimItemBundleOperation::GainItems(const MasterConfiguration& masterConfig, IMetaGameSyncedSaveData& saveData,
                                         const GenericList<ConsumableBalance>& items, ConsumableGainType gainType) {
    for (const ConsumableBalance& item : items) GainItem(masterConfig, saveData, item, gainType);
}

// Unlike GiveReward, this reads Energy as a refill: the item's amount is ignored and the maximum
// for the player's level is gained. An Energy item of 1 at a level with a maxEnergy of 5 gains 5.
void ClaimItemBundleOperation::GainItem(const MasterConfiguration& masterConfig, IMetaGameSyncedSaveData& saveData,
                                        const ConsumableBalance& item, ConsumableGainType gainType) {
    // Creates the state of the item's own type even for UL_Lives, whose time then goes to Energy.
    ConsumableState& state = StateOf(saveData, item.type);
    if (item.type == ConsumableType::Energy) {
        state.Gain(GetMaxEnergy(masterConfig, saveData.XPLevel), gainType);
    } else if (item.type == ConsumableType::UL_Lives) {
        StateOf(saveData, ConsumableType::Energy).AddInifiniteTimeMin(item.amount);
    } else {
        state.Gain(item.amount, gainType);
    }
}

int64_t ClaimItemBundleOperation::GetMaxEnergy(const MasterConfiguration& masterConfig, int32_t xpLevel) {
    const GenericList<XPLevelConfig>& levels = masterConfig.progressionConfig.xpLevels;
    // Levels count from 1 and the list from 0. With 50 levels, level 0 reads entry 0, level 12
    // entry 11 and level 70 entry 49. The configuration must hold at least one level.
    return levels[PortableCompatibility::Clamp(xpLevel, 1, levels.Count()) - 1].maxEnergy;
}

OperationResult GiftBoxOperation::Apply(const Context& context) {
    const auto& table = context.masterConfig.economyConfig.giftBoxRewards;
    // A configuration without a table is passed on as null, which draws nothing.
    const auto rewards =
        GetRewards(context.masterConfig, table ? &*table : nullptr, context.saveData.SagaProgress, timestamp);
    // Drawing nothing creates no bundle, yet the operation still succeeds.
    if (rewards) {
        MetaGameRewardManager::CreateBundle(*rewards, BundleId(), ItemBundle::SourceType::GiftBox, sourceId,
                                            context.saveData, context.logger);
    }
    return OperationResult::Success;
}

const GenericList<ConsumableBalance>* GiftBoxOperation::GetRandomRewards(const MasterConfiguration& masterConfig,
                                                                         const GiftBoxRewards* table,
                                                                         int32_t sagaProgress, int64_t timestamp) {
    const int32_t sum = table ? table->GetSumOfWeights(sagaProgress, masterConfig) : 0;
    // Stops here both without a table and when no weight applies at this progress, so the draw
    // below has a table and a range to work with.
    if (sum == 0) return nullptr;
    // The timestamp is the seed, so the same timestamp, table and progress repeat the same draw.
    // The remainder is taken first so that the value fits the narrower type: 1048580 gives seed 4.
    GameRandom random(static_cast<int32_t>(timestamp % 1048576));
    // Takes the same progress and configuration as the sum above, since the index only makes sense
    // against the same weights.
    const GiftBoxReward* drawn = table->GetRewardFromWeightedIndex(random.Range(0, sum), sagaProgress, masterConfig);
    return drawn ? &drawn->rewards : nullptr;
}

std::optional<MetaGameRewards> GiftBoxOperation::GetRewards(const MasterConfiguration& masterConfig,
                                                            const GiftBoxRewards* table, int32_t sagaProgress,
                                                            int64_t timestamp) {
    const GenericList<ConsumableBalance>* drawn = GetRandomRewards(masterConfig, table, sagaProgress, timestamp);
    if (!drawn) return {};
    // Copies the drawn list, so the result does not depend on the table afterwards.
    return MetaGameRewards{.consumables = *drawn};
}

OperationResult FtueEndOperation::Apply(const Context& context) {
    FTUEProgress& progress = context.saveData.FTUEProgress;
    // A repeated attempt counts as a success but pays nothing.
    if (progress.ftueComplete) {
        context.logger.LogWarning("[FtueEndOperation] multiple attempts at ftue reward");
        return OperationResult::Success;
    }
    const auto& rewards = context.masterConfig.economyConfig.ftueTutorial;
    // Fails with the flag still unset, so a later attempt can pay once the configuration has a
    // reward.
    if (!rewards) return OperationResult::Failure;
    for (const ConsumableBalance& reward : *rewards) ClaimItemBundleOperation::GiveReward(context.saveData, reward);
    progress.ftueComplete = true;
    return OperationResult::Success;
}

} // namespace Core::GameShared
