/*
 * Finds, completes and clears quests of the secrets line, using the configuration for quest types
 * and the save data for progress. A key quest is looked up among the active quests and completed
 * by setting a flag on its saved state, which leaves it in the active list. Separate checks tell
 * whether another secret report lies ahead, and the final clean-up hands the quest lists to the
 * saga's routine.
 */
#include "core/meta/config/master_configuration.h"
#include "core/meta/managers/quest_line.h"
#include "core/meta/operations/event_level_operations.h"
#include "core/meta/operations/level_complete_operations.h"
#include "core/meta/operations/quest_operations.h"
#include "core/meta/state/synced_save_data.h"

namespace Core::GameShared {

// Returns the first active quest of the key type, in list order, or null. Ids that the
// configuration doesn't know are skipped, and the completed flag isn't looked at, so callers that
// care must check it.
const Quest* SecretsLevelCompleteOperation::GetBlockingKeyQuest(const MasterConfiguration& masterConfig,
                                                                const IMetaGameSyncedSaveData& saveData) {
    for (const auto& state : saveData.Secrets.activeQuests) {
        const Quest* quest = masterConfig.progressionConfig.TryFindQuest(state->id);
        if (quest && quest->type == QuestType::SecretsKey) return quest;
    }
    return nullptr;
}

// Accepts a null quest and a quest without saved state; both leave the save data as it was.
void SecretsLevelCompleteOperation::TryCompleteKeyQuest(IMetaGameSyncedSaveData& saveData, const Quest* keyQuest) {
    const auto state = keyQuest ? QuestCompleteOperation::GetQuestState(saveData, keyQuest->id) : nullptr;
    if (state) state->isCompleted = true;
}

void SecretsLevelCompleteOperation::TryCompleteKeyQuest(const MasterConfiguration& masterConfig,
                                                        IMetaGameSyncedSaveData& saveData) {
    TryCompleteKeyQuest(saveData, GetBlockingKeyQuest(masterConfig, saveData));
}

bool SecretsLevelCompleteOperation::IsAtLastSecretReport(const MasterConfiguration& masterConfig,
                                                         const IMetaGameSyncedSaveData& saveData, int32_t maxSecret) {
    const QuestLine line = QuestLine::Secrets(masterConfig, saveData);
    const auto level = line.ReachedLevel();
    // Without a reached level there is nothing to move on to, so this counts as the end.
    if (!level) return true;
    const int32_t current = line.GetCurrentChapter(*level);
    // With maxSecret 5 and current chapter 3, the answer depends on whether chapter 4 has a
    // report; from chapter 5 on it is true without that lookup.
    return current >= maxSecret || !ChapterHasSecretReport(masterConfig, current + 1);
}

bool SecretsLevelCompleteOperation::ChapterHasSecretReport(const MasterConfiguration& masterConfig,
                                                           int32_t chapterNumber) {
    const ProgressionConfiguration& progression = masterConfig.progressionConfig;
    return progression.FindSecretReport(progression.GetChapterId(chapterNumber)) != nullptr;
}

bool SecretsLevelCompleteOperation::CleanUpQuests(const MasterConfiguration& masterConfig,
                                                  IMetaGameSyncedSaveData& saveData) {
    // When the line has no level, the && below stops before the clean-up, so both quest lists stay
    // untouched and the result is false.
    const auto level = QuestLine::Secrets(masterConfig, saveData).Level();
    SecretsSaveData& secrets = saveData.Secrets;
    return level && SagaLevelCompleteOperation::CleanUpQuests(masterConfig.progressionConfig, level->chapterNumber,
                                                              secrets.activeQuests, secrets.completedQuests);
}

} // namespace Core::GameShared
