#pragma once

#include "core/meta/operations/meta_game_operation.h"

#include <cstdint>
#include <set>

namespace Core::GameShared {

struct StoryContent;

// Rebuilds the quests of the current chapter from the levels that the player has won.
struct ProgressQuestSyncOperation : MetaGameOperation {
    ProgressQuestSyncOperation() : MetaGameOperation(OperationType::ProgressQuestSync, LAST_QUEST_VERSION) {}
    OperationResult Apply(const Context& context) override;

    // True when something changed or, in a dry run, would change.
    static bool SyncQuestsToSagaProgress(int32_t metaVersion, const MasterConfiguration& masterConfig,
                                         IMetaGameSyncedSaveData& saveData, MetaGameLogger& logger, bool dryRun);

    static bool CanAddQuest(const MasterConfiguration& masterConfig, const IMetaGameSyncedSaveData& saveData,
                            MetaGameLogger& logger, int32_t questId,
                            const std::set<int32_t>* completedQuests = nullptr);
    // The chapter whose quests may be added now, which can be the one before the player's. -1 for none.
    static int32_t GetCurrentChapterIdForAddQuest(const MasterConfiguration& masterConfig,
                                                  const IMetaGameSyncedSaveData& saveData, int32_t questId);
    // Whether every quest of the chapter or secret report is completed.
    static bool IsEndOfStoryQuestContent(const MasterConfiguration& masterConfig,
                                         const IMetaGameSyncedSaveData& saveData, const StoryContent& content);
};
BOOST_DESCRIBE_STRUCT(ProgressQuestSyncOperation, (MetaGameOperation), ())

} // namespace Core::GameShared
