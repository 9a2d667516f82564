/*
 * Spends secret tokens to move a quest on by one step, and may add a gift box bundle. Apply finds
 * the quest's state, counts the completed items of its collection, and lets GetGrindReward pick
 * price and gift from both. It then raises the secrets progress, consumes the tokens, flags the
 * quest and creates the bundle. Flagging may in turn complete a key quest, by the rules in
 * SecretsLevelCompleteOperation.
 */
#include "core/meta/operations/claim_secrets_quest_progress_operation.h"

#include "core/board/config/consumable_type.h"
#include "core/board/runtime/bounded_math.h"
#include "core/board/runtime/portable_compatibility.h"
#include "core/meta/config/master_configuration.h"
#include "core/meta/meta_game_logger.h"
#include "core/meta/operations/bundle_operations.h"
#include "core/meta/operations/event_level_operations.h"
#include "core/meta/operations/inventory_operations.h"
#include "core/meta/operations/quest_operations.h"
#include "core/meta/rewards/meta_game_reward_manager.h"
#include "core/meta/state/synced_save_data.h"

namespace Core::GameShared {

// In the place of the index, or in the nearest one.
template<class T> static const T* Nearest(const GenericList<T>& list, int32_t index) {
    // With three entries, index 5 gives the last and -1 the first. The empty list is handled
    // first, because its upper bound for the clamp would be -1.
    return list.IsEmpty() ? nullptr : &list[PortableCompatibility::Clamp(index, 0, list.Count() - 1)];
}

OperationResult ClaimSecretsQuestProgressOperation::Apply(const Context& context) {
    const auto& [masterConfig, saveData, callbacks, logger] = context;
    if (!masterConfig.progressionConfig.HasChapters()) {
        logger.LogError("Missing required quest configs");
        return OperationResult::Failure;
    }
    // A quest without a state is logged, yet the operation still counts as Success and leaves the
    // save data as it is.
    const auto state = QuestCompleteOperation::GetQuestState(saveData, questId);
    if (!state) {
        logger.LogError("Trying to claim secrets quest progress for inactive quest: " + std::to_string(questId));
        return OperationResult::Success;
    }
    const Quest& quest = masterConfig.progressionConfig.GetQuest(questId);
    // Price and gift are settled before the quest is flagged below, so they belong to the step
    // being claimed.
    const SecretsGrindReward* reward =
        GetGrindReward(masterConfig, *state, CountCompletedItems(masterConfig, saveData, quest));
    if (!reward) {
        logger.LogError("No secret tokens drive the quest: " + std::to_string(questId));
        return OperationResult::Failure;
    }

    saveData.Secrets.progress = BoundedSum(saveData.Secrets.progress, 1);
    SecretsLevelCompleteOperation::SecretsProgressIncreased(masterConfig, saveData);
    const auto consumed = InventoryOperation::GetOrCreateConsumableState(saveData, ConsumableType::SecretToken)
                              .Consume(reward->requiredTokens);
    if (!consumed) {
        logger.LogError("Not enough secret tokens to claim quest progress: " + std::to_string(questId));
        return OperationResult::Success;
    }
    // Reached only when Consume returned a summary; otherwise the summary of an earlier claim
    // stays and the quest is not flagged.
    m_consumptionSummary = consumed;
    FlagQuestAsCompleted(metaVersion, masterConfig, saveData, questId, maxSecret);

    if (reward->giftBox.empty()) return OperationResult::Success;
    const auto gifts = GiftBoxOperation::GetRewards(
        masterConfig, masterConfig.economyConfig.FindGiftBoxRewards(reward->giftBox), saveData.SagaProgress, timestamp);
    if (gifts) {
        // The first collection item names the source, and the quest id stands in where the quest
        // gives none. Source 31 with count 2 makes the id "31-2" and the bundle
        // "SecretsTokenTrack-31-2".
        const int32_t source =
            quest.rewards && quest.rewards->GivesCollectionItems() ? (*quest.rewards->items)[0] : questId;
        const std::string sourceId = std::to_string(source) + "-" + std::to_string(state->count);
        MetaGameRewardManager::CreateBundle(*gifts, "SecretsTokenTrack-" + sourceId,
                                            ItemBundle::SourceType::SecretsTokenTrack, sourceId, saveData, logger);
    }
    return OperationResult::Success;
}

int32_t ClaimSecretsQuestProgressOperation::CountCompletedItems(const MasterConfiguration& masterConfig,
                                                                const IMetaGameSyncedSaveData& saveData,
                                                                const Quest& quest) {
    // The first item decides the collection. A quest that gives no collection items counts 0,
    // which selects the first reward holder.
    if (!quest.rewards || !quest.rewards->GivesCollectionItems()) return 0;
    const Collection* collection = masterConfig.progressionConfig.FindCollectionForItem((*quest.rewards->items)[0]);
    int32_t count = 0;
    if (collection) {
        for (const CollectionItem& item : collection->items)
            count += QuestCompleteOperation::HasCompletedQuest(masterConfig, saveData, item.questId);
    }
    return count;
}

const SecretsGrindReward* ClaimSecretsQuestProgressOperation::GetGrindReward(const MasterConfiguration& masterConfig,
                                                                             const QuestState& state,
                                                                             int32_t completedItems) {
    const QuestType type = masterConfig.progressionConfig.GetQuest(state.id).type;
    const auto& secrets = masterConfig.economyConfig.secrets;
    if (!secrets || (type != QuestType::SecretsTrail && type != QuestType::SecretsDig)) return nullptr;
    // With two items completed and a step count of 1, this takes the third holder and its second
    // reward. Past the end of either list the last entry keeps applying, so later steps still have
    // a price.
    const SecretsGrindRewardHolder* holder = Nearest(secrets->grindRewards, completedItems);
    return holder ? Nearest(holder->rewards, state.count) : nullptr;
}

int64_t ClaimSecretsQuestProgressOperation::GetRequiredSecretTokenCount(const MasterConfiguration& masterConfig,
                                                                        const QuestState& state,
                                                                        int32_t completedItems) {
    const SecretsGrindReward* reward = GetGrindReward(masterConfig, state, completedItems);
    return reward ? reward->requiredTokens : -1;
}

void ClaimSecretsQuestProgressOperation::FlagQuestAsCompleted(int32_t metaVersion,
                                                              const MasterConfiguration& masterConfig,
                                                              IMetaGameSyncedSaveData& saveData, int32_t questId,
                                                              int32_t maxSecret) {
    QuestCompleteOperation::FlagQuestAsCompleted(metaVersion, masterConfig, saveData, questId);
    const Quest* quest = masterConfig.progressionConfig.FindQuest(questId);
    // Tried for a quest in a group that is not a key quest itself, unless the player is at the
    // last secret report. The state is looked up after the flagging, so a quest that has lost its
    // state by then does not touch the key quest.
    if (quest && quest->parentGroup > 0 && quest->type != QuestType::SecretsKey &&
        QuestCompleteOperation::GetQuestState(saveData, questId) &&
        !SecretsLevelCompleteOperation::IsAtLastSecretReport(masterConfig, saveData, maxSecret))
        SecretsLevelCompleteOperation::TryCompleteKeyQuest(masterConfig, saveData);
}

} // namespace Core::GameShared
