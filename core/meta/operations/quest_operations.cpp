/*
 * Moves quests through the save data: starting one adds a state to an active list, progress raises
 * its count until it is marked completed, and completing it trades the state for an id in a
 * completed list. Finishing a quest can in turn mark its parent group as completed, or close a
 * choice group and start the quests that follow it. These checks read the lists just changed, so a
 * finished quest must be recorded before its parents are looked at. Grind targets and mystery
 * boxes follow one rule below meta version 6 and another from 6 on.
 */
#include "core/meta/operations/quest_operations.h"

#include "core/board/runtime/bounded_math.h"
#include "core/meta/config/master_configuration.h"
#include "core/meta/managers/quest_line.h"
#include "core/meta/meta_game_logger.h"
#include "core/meta/operations/event_level_operations.h"
#include "core/meta/operations/progress_quest_sync_operation.h"
#include "core/meta/rewards/meta_game_reward_manager.h"
#include "core/meta/rewards/progression_reward_boxes.h"
#include "core/meta/state/synced_save_data.h"

namespace Core::GameShared {

// Quests of secret reports have lists of their own.
static auto& ActiveQuests(auto& saveData, int32_t questId) {
    return Chapter::IsSecrets(questId) ? saveData.Secrets.activeQuests : saveData.ActiveQuests;
}
// Must choose by the same test as ActiveQuests, so that a finished secret quest lands in the list
// where HasCompletedQuest looks for it. Both take the save data as auto, which lets const queries
// and changing calls share them.
static auto& CompletedQuests(auto& saveData, int32_t questId) {
    return Chapter::IsSecrets(questId) ? saveData.Secrets.completedQuests : saveData.CompletedQuests;
}

// Each Apply here calls this first, so without chapters an operation fails before it touches the
// save data.
static bool HasChapters(const MetaGameOperation::Context& context) {
    if (context.masterConfig.progressionConfig.HasChapters()) return true;
    context.logger.LogError("Missing required quest configs");
    return false;
}

OperationResult QuestStartOperation::Apply(const Context& context) {
    // The names bind to the members of Context by position, so their order here must follow its
    // declaration.
    const auto& [masterConfig, saveData, callbacks, logger] = context;
    if (!HasChapters(context)) return OperationResult::Failure;
    // A quest that cannot be added is still a success when it is already active or completed, so
    // applying the same start twice does not fail. StartQuest has to come first, as it does the
    // work and the other two only look.
    if (!StartQuest(metaVersion, masterConfig, saveData, logger, questId) &&
        !QuestCompleteOperation::GetQuestState(saveData, questId) &&
        !QuestCompleteOperation::HasCompletedQuest(masterConfig, saveData, questId))
        return OperationResult::Failure;

    // Runs after the start, so the blocking key quest is looked up in the updated save data. It
    // also runs when the quest was active or completed before. At the last secret report that
    // maxSecret allows, the key quest is left as it is.
    if (Chapter::IsSecrets(questId)) {
        const Quest* keyQuest = SecretsLevelCompleteOperation::GetBlockingKeyQuest(masterConfig, saveData);
        if (keyQuest && keyQuest->id == questId &&
            !SecretsLevelCompleteOperation::IsAtLastSecretReport(masterConfig, saveData, maxSecret)) {
            logger.Log("Auto-completing key quest: " + std::to_string(questId));
            SecretsLevelCompleteOperation::TryCompleteKeyQuest(saveData, keyQuest);
        }
    }
    return OperationResult::Success;
}

// Adds the state, then calls itself for the sub-tasks with the same set of completed ids. An
// unknown id is logged, and both an unknown id and a refusal by CanAddQuest give null with nothing
// added.
std::shared_ptr<QuestState> QuestStartOperation::StartQuest(int32_t metaVersion,
                                                            const MasterConfiguration& masterConfig,
                                                            IMetaGameSyncedSaveData& saveData, MetaGameLogger& logger,
                                                            int32_t questId, const std::set<int32_t>* completedQuests) {
    const Quest* quest = masterConfig.progressionConfig.FindQuest(questId);
    if (!quest) {
        logger.LogError("Missing quest: " + std::to_string(questId));
        return nullptr;
    }
    if (!ProgressQuestSyncOperation::CanAddQuest(masterConfig, saveData, logger, questId, completedQuests))
        return nullptr;
    const auto state = std::make_shared<QuestState>(QuestState{.id = questId});
    // The state has to be in the list before the steps below. FlagQuestAsCompleted looks it up
    // there and does nothing without it, and a sub-task that completes at once raises the count of
    // its group through the same lookup.
    ActiveQuests(saveData, questId).Add(state);
    // Results are ignored: a sub-task that cannot be added is passed over and its group stays
    // active.
    for (const int32_t subTask : quest->subTasks)
        StartQuest(metaVersion, masterConfig, saveData, logger, subTask, completedQuests);
    // Below version 6 a target of 0 counts only when it comes from a grindItem. From 6 on, a
    // grindAmount of 0 completes the grind as it starts: the count goes from 0 to 1, and 1 >= 0.
    const bool hasTarget = metaVersion >= 6 || quest->grindItem;
    if (quest->type == QuestType::Grind && hasTarget &&
        QuestCompleteOperation::GetGrindTarget(metaVersion, *quest) == 0)
        QuestCompleteOperation::FlagQuestAsCompleted(metaVersion, masterConfig, saveData, questId);
    return state;
}

OperationResult QuestCompleteOperation::Apply(const Context& context) {
    const auto& [masterConfig, saveData, callbacks, logger] = context;
    if (!HasChapters(context)) return OperationResult::Failure;
    const Quest* quest = masterConfig.progressionConfig.FindQuest(questId);
    if (!quest) {
        logger.LogError("Missing quest: " + std::to_string(questId));
        return OperationResult::Failure;
    }

    // A quest that gives nothing gets no bundle. The bundle id comes from the quest id alone, such
    // as Quest-42 for quest 42.
    if (const auto rewards = GetQuestRewards(masterConfig, *quest)) {
        MetaGameRewardManager::CreateBundle(*rewards, BundleId(), ItemBundle::SourceType::Quest,
                                            std::to_string(questId), saveData, logger);
    }
    // Does nothing when the quest is not active. The id then enters the completed list at most
    // once.
    RemoveQuestState(saveData, questId);
    GenericList<int32_t>& completed = CompletedQuests(saveData, questId);
    if (!completed.Contains(questId)) completed.Add(questId);

    // Needs the id in the completed list, since the state that could have vouched for this
    // sub-task is gone. With three sub-tasks, the group is flagged when the third is recorded and
    // the count reaches 3 of 3.
    if (quest->parentGroup > 0 && HasCompletedAllSubTasks(masterConfig, saveData, quest->parentGroup)) {
        FlagQuestAsCompleted(metaVersion, masterConfig, saveData, quest->parentGroup);
    } else if (quest->parentChoice > 0 && TryCompleteChoiceGroupQuest(metaVersion, masterConfig, saveData, logger,
                                                                      *quest) == OperationResult::Failure) {
        return OperationResult::Failure;
    }

    // Comes last, when the quest and its parents are up to date. A failed choice group returns
    // above, before a box is given.
    if (metaVersion < 6) {
        GiveMysteryBoxVersion5(masterConfig, saveData, logger);
    } else {
        GiveMysteryBox(masterConfig, questId, saveData, logger);
    }
    return OperationResult::Success;
}

std::shared_ptr<QuestState> QuestCompleteOperation::GetQuestState(const IMetaGameSyncedSaveData& saveData,
                                                                  int32_t questId) {
    return ActiveQuests(saveData, questId).Find([questId](const std::shared_ptr<QuestState>& state) {
        return state->id == questId;
    });
}

void QuestCompleteOperation::RemoveQuestState(IMetaGameSyncedSaveData& saveData, int32_t questId) {
    if (const auto state = GetQuestState(saveData, questId)) ActiveQuests(saveData, questId).Remove(state);
}

// With the player in chapter 5, quests of chapters up to 3 pass without a lookup (3 < 5 - 1),
// while one of chapter 4 must be in the set or list. Without a reached level only the set or list
// decides.
bool QuestCompleteOperation::HasCompletedQuest(const MasterConfiguration& masterConfig,
                                               const IMetaGameSyncedSaveData& saveData, int32_t questId,
                                               const std::set<int32_t>* completedQuests) {
    const auto level = QuestLine::Of(questId, masterConfig, saveData).ReachedLevel();
    const int32_t chapter = masterConfig.progressionConfig.GetChapterNumber(Chapter::ChapterFromId(questId));
    if (level && chapter < level->chapterNumber - 1) return true;
    return completedQuests ? completedQuests->contains(questId) : CompletedQuests(saveData, questId).Contains(questId);
}

void QuestCompleteOperation::FlagQuestAsCompleted(int32_t metaVersion, const MasterConfiguration& masterConfig,
                                                  IMetaGameSyncedSaveData& saveData, int32_t questId) {
    const auto state = GetQuestState(saveData, questId);
    if (!state) return;
    state->count = BoundedSum(state->count, 1);
    const Quest* quest = masterConfig.progressionConfig.FindQuest(questId);
    // An active state whose quest has left the configuration throws, as its type and target can no
    // longer be known.
    if (!quest) throw Exception("Quest missing but the player has its state: " + std::to_string(questId));

    // A quest with sub-tasks completes by them alone, whatever its own count says.
    if (!quest->subTasks.IsEmpty()) {
        state->isCompleted = HasCompletedAllSubTasks(masterConfig, saveData, questId);
        return;
    }
    // Other types complete on their first step. A grind with target 3 stays open at count 2 and
    // completes at 3.
    state->isCompleted = !IsGrindQuest(quest->type) || state->count >= GetGrindTarget(metaVersion, *quest);
    // Only the count of the group changes here. Its isCompleted waits until QuestCompleteOperation
    // flags the group itself.
    if (!state->isCompleted || quest->parentGroup <= 0) return;
    if (const auto group = GetQuestState(saveData, quest->parentGroup)) group->count = BoundedSum(group->count, 1);
}

bool QuestCompleteOperation::IsGrindQuest(QuestType type) {
    return type == QuestType::Grind || type == QuestType::SecretsTrail || type == QuestType::SecretsDig;
}

int64_t QuestCompleteOperation::GetGrindTarget(int32_t metaVersion, const Quest& quest) {
    return metaVersion < 6 && quest.grindItem ? quest.grindItem->amount : quest.grindAmount;
}

// True for a quest without sub-tasks, as 0 >= 0.
bool QuestCompleteOperation::HasCompletedAllSubTasks(const MasterConfiguration& masterConfig,
                                                     const IMetaGameSyncedSaveData& saveData, int32_t questId) {
    return GetCompletedSubTaskCount(masterConfig, saveData, questId) >=
           masterConfig.progressionConfig.GetQuest(questId).subTasks.Count();
}

int32_t QuestCompleteOperation::GetCompletedSubTaskCount(const MasterConfiguration& masterConfig,
                                                         const IMetaGameSyncedSaveData& saveData, int32_t questId) {
    const Quest& quest = masterConfig.progressionConfig.GetQuest(questId);
    // A quest that is not active has no progress to count, so it is all or nothing: with four
    // sub-tasks, 4 when completed, otherwise 0.
    if (!GetQuestState(saveData, questId))
        return HasCompletedQuest(masterConfig, saveData, questId) ? quest.subTasks.Count() : 0;

    int32_t count = 0;
    for (const int32_t subTask : quest.subTasks) {
        // A choice counts only when the whole chain of quests behind it is completed. In other
        // groups a sub-task counts as soon as its state is marked, before it enters the completed
        // list.
        if (quest.type == QuestType::ChoiceGroup) {
            count += IsChoiceQuestChainCompleted(masterConfig, saveData, subTask);
        } else {
            const auto state = GetQuestState(saveData, subTask);
            count += (state && state->isCompleted) || HasCompletedQuest(masterConfig, saveData, subTask);
        }
    }
    return count;
}

bool QuestCompleteOperation::HasUnclaimedSubTasks(const MasterConfiguration& masterConfig,
                                                  const IMetaGameSyncedSaveData& saveData, int32_t questId) {
    const auto state = GetQuestState(saveData, questId);
    return state && !state->isCompleted && GetCompletedSubTaskCount(masterConfig, saveData, questId) < state->count;
}

bool QuestCompleteOperation::IsChoiceQuestChainCompleted(const MasterConfiguration& masterConfig,
                                                         const IMetaGameSyncedSaveData& saveData, int32_t questId) {
    GenericList<int32_t> chain = {questId}; // each quest once: delivered quests may lead in a ring
    // Walks by index because the chain grows inside the loop. If 10 leads to 11 and 11 back to 10,
    // the chain stays at two entries and the walk ends. The first quest not completed ends it with
    // false.
    for (int32_t i = 0; i < chain.Count(); ++i) {
        if (!HasCompletedQuest(masterConfig, saveData, chain[i])) return false;
        for (const int32_t next : masterConfig.progressionConfig.GetQuest(chain[i]).nextQuests)
            if (!chain.Contains(next)) chain.Add(next);
    }
    return true;
}

// Climbs from the quest to its choice and from there to the group. Success also covers a group
// that still has open chains, where nothing changes; only a broken link in the configuration is a
// failure.
OperationResult QuestCompleteOperation::TryCompleteChoiceGroupQuest(int32_t metaVersion,
                                                                    const MasterConfiguration& masterConfig,
                                                                    IMetaGameSyncedSaveData& saveData,
                                                                    MetaGameLogger& logger, const Quest& quest) {
    const ProgressionConfiguration& progression = masterConfig.progressionConfig;
    const Quest* choice = progression.FindQuest(quest.parentChoice);
    if (!choice) {
        logger.LogError("Missing choice quest: " + std::to_string(quest.parentChoice));
        return OperationResult::Failure;
    }
    const Quest* group = progression.FindQuest(choice->parentGroup);
    if (!group) {
        logger.LogError("Missing choice group quest: " + std::to_string(quest.parentChoice));
        return OperationResult::Failure;
    }
    if (!HasCompletedAllSubTasks(masterConfig, saveData, group->id)) return OperationResult::Success;

    RemoveQuestState(saveData, group->id);
    // A group that was completed earlier passes the check above again, so the test keeps its id
    // from being listed twice.
    if (!saveData.CompletedQuests.Contains(group->id)) saveData.CompletedQuests.Add(group->id);
    for (const int32_t next : group->nextQuests)
        QuestStartOperation::StartQuest(metaVersion, masterConfig, saveData, logger, next);
    return OperationResult::Success;
}

std::optional<MetaGameRewards> QuestCompleteOperation::GetQuestRewards(const MasterConfiguration& masterConfig,
                                                                       const Quest& quest) {
    const GenericList<ConsumableBalance>* ofType = GetQuestTypeConsumableRewards(masterConfig, quest.type);
    if (!ofType && !quest.rewards) return {};
    MetaGameRewards rewards;
    // The consumables are set even when they stay empty, as for a quest that gives only items.
    // Those of the quest type go in first, then the quest's own.
    GenericList<ConsumableBalance>& consumables = rewards.consumables.emplace();
    if (ofType) consumables = *ofType;
    if (quest.rewards) {
        if (quest.rewards->consumables) consumables.AddRange(*quest.rewards->consumables);
        rewards.items = quest.rewards->items;
    }
    return rewards;
}

// The result points into the configuration and must not outlive it. Null for types other than
// Level, or when no normal rewards are configured.
const GenericList<ConsumableBalance>*
QuestCompleteOperation::GetQuestTypeConsumableRewards(const MasterConfiguration& masterConfig, QuestType type) {
    const auto& ofLevels = masterConfig.economyConfig.questRewards.normal;
    return type == QuestType::Level && ofLevels ? &*ofLevels : nullptr;
}

OperationResult ClaimSubTaskOperation::Apply(const Context& context) {
    if (!HasChapters(context)) return OperationResult::Failure;
    // Only the flag is set: the quest stays active, and GetCompletedSubTaskCount counts it from
    // now on. A quest that is not active is left alone and still gives success.
    if (const auto state = QuestCompleteOperation::GetQuestState(context.saveData, questId)) state->isCompleted = true;
    return OperationResult::Success;
}

} // namespace Core::GameShared
