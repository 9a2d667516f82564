#pragma once

#include "core/board/runtime/generic_list.h"
#include "core/meta/config/story_content.h"
#include "core/meta/operations/meta_game_operation.h"
#include "core/meta/rewards/rewards.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <set>
#include <string>

namespace Core::GameShared {

struct QuestState;

// The rules of quests stand beside the operations that first need them. A set of completed ids, where one is taken,
// counts in place of the list in the state.

// Makes a quest active.
struct QuestStartOperation : MetaGameOperation {
    int32_t questId = 0;
    int32_t maxSecret = 0; // the last secret report that the running event opens

    QuestStartOperation() = default;
    QuestStartOperation(int32_t quest, int32_t maxSecretReport)
        : MetaGameOperation(OperationType::QuestStart, LAST_QUEST_VERSION), questId(quest), maxSecret(maxSecretReport) {
    }
    OperationResult Apply(const Context& context) override;

    // With its sub-tasks. None when the quest cannot be added.
    static std::shared_ptr<QuestState> StartQuest(int32_t metaVersion, const MasterConfiguration& masterConfig,
                                                  IMetaGameSyncedSaveData& saveData, MetaGameLogger& logger,
                                                  int32_t questId, const std::set<int32_t>* completedQuests = nullptr);
};
BOOST_DESCRIBE_STRUCT(QuestStartOperation, (MetaGameOperation), (questId, maxSecret))

// Ends a quest and bundles its rewards.
struct QuestCompleteOperation : MetaGameOperation {
    int32_t questId = 0;

    QuestCompleteOperation() = default;
    explicit QuestCompleteOperation(int32_t quest)
        : MetaGameOperation(OperationType::QuestComplete, LAST_QUEST_VERSION), questId(quest) {}
    OperationResult Apply(const Context& context) override;
    std::string BundleId() const { return "Quest-" + std::to_string(questId); }

    static std::shared_ptr<QuestState> GetQuestState(const IMetaGameSyncedSaveData& saveData, int32_t questId);
    static void RemoveQuestState(IMetaGameSyncedSaveData& saveData, int32_t questId);
    // Quests two or more chapters behind the player count as completed, listed or not.
    static bool HasCompletedQuest(const MasterConfiguration& masterConfig, const IMetaGameSyncedSaveData& saveData,
                                  int32_t questId, const std::set<int32_t>* completedQuests = nullptr);

    // Counts one step of an active quest, and completes it with the last one.
    static void FlagQuestAsCompleted(int32_t metaVersion, const MasterConfiguration& masterConfig,
                                     IMetaGameSyncedSaveData& saveData, int32_t questId);
    static bool IsGrindQuest(QuestType type);
    // The steps that a grind takes.
    static int64_t GetGrindTarget(int32_t metaVersion, const Quest& quest);

    static bool HasCompletedAllSubTasks(const MasterConfiguration& masterConfig,
                                        const IMetaGameSyncedSaveData& saveData, int32_t questId);
    static int32_t GetCompletedSubTaskCount(const MasterConfiguration& masterConfig,
                                            const IMetaGameSyncedSaveData& saveData, int32_t questId);
    static bool HasUnclaimedSubTasks(const MasterConfiguration& masterConfig, const IMetaGameSyncedSaveData& saveData,
                                     int32_t questId);
    static bool IsChoiceQuestChainCompleted(const MasterConfiguration& masterConfig,
                                            const IMetaGameSyncedSaveData& saveData, int32_t questId);
    static OperationResult TryCompleteChoiceGroupQuest(int32_t metaVersion, const MasterConfiguration& masterConfig,
                                                       IMetaGameSyncedSaveData& saveData, MetaGameLogger& logger,
                                                       const Quest& quest);

    // None when the quest gives nothing.
    static std::optional<MetaGameRewards> GetQuestRewards(const MasterConfiguration& masterConfig, const Quest& quest);
    static const GenericList<ConsumableBalance>* GetQuestTypeConsumableRewards(const MasterConfiguration& masterConfig,
                                                                               QuestType type);
};
BOOST_DESCRIBE_STRUCT(QuestCompleteOperation, (MetaGameOperation), (questId))

// Claims one sub-task of a group quest.
struct ClaimSubTaskOperation : MetaGameOperation {
    int32_t questId = 0;

    ClaimSubTaskOperation() = default;
    explicit ClaimSubTaskOperation(int32_t quest)
        : MetaGameOperation(OperationType::ClaimSubTask, LAST_QUEST_VERSION), questId(quest) {}
    OperationResult Apply(const Context& context) override;
};
BOOST_DESCRIBE_STRUCT(ClaimSubTaskOperation, (MetaGameOperation), (questId))

} // namespace Core::GameShared
