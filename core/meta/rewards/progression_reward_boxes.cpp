/*
 * Turns progress into reward boxes by putting a bundle for each earned box into the save data. One
 * path goes by level number and the last level claimed, the other counts the story phases that are
 * over and takes that count as the place in the box list. Both end in the same bundle call and
 * record the box's level only after it has given a bundle.
 */
#include "core/meta/rewards/progression_reward_boxes.h"

#include "core/board/runtime/bounded_math.h"
#include "core/meta/config/master_configuration.h"
#include "core/meta/managers/quest_line.h"
#include "core/meta/meta_game_logger.h"
#include "core/meta/operations/quest_operations.h"
#include "core/meta/rewards/meta_game_reward_manager.h"
#include "core/meta/state/synced_save_data.h"

namespace Core::GameShared {

using SourceType = ItemBundle::SourceType;

// The first box above the last claimed level decides alone, so the list has to be in ascending
// order of level. With boxes at 10 and 20 and level 10 claimed, a SagaProgress of 18 gives none,
// since 19 is below 20, and 19 opens the second box.
std::shared_ptr<ItemBundle> GiveMysteryBoxVersion5(const MasterConfiguration& masterConfig,
                                                   IMetaGameSyncedSaveData& saveData, MetaGameLogger& logger) {
    for (const ProgressionRewardBox& box : masterConfig.economyConfig.progressionRewardBoxes) {
        if (box.levelNumber <= saveData.LastClaimedProgressionRewardBoxLevel) continue;
        if (BoundedSum(saveData.SagaProgress, 1) < box.levelNumber) return nullptr;
        if (box.questId != 0 && !QuestCompleteOperation::HasCompletedQuest(masterConfig, saveData, box.questId))
            return nullptr;

        const std::string level = std::to_string(box.levelNumber);
        const auto bundle =
            MetaGameRewardManager::CreateBundle(box.rewards.value_or(MetaGameRewards()), "MysteryBox-" + level,
                                                SourceType::MysteryBox, level, saveData, logger);
        // Without a new bundle the level stays as it was, so the next call tries the same box
        // again.
        if (bundle) saveData.LastClaimedProgressionRewardBoxLevel = box.levelNumber;
        return bundle;
    }
    return nullptr;
}

// How many phases of the line are over, when the quest ended one of them; else 0.
static int32_t CountPhasesEndedWith(int32_t questId, const MasterConfiguration& masterConfig,
                                    const IMetaGameSyncedSaveData& saveData) {
    const QuestLine line = QuestLine::Of(questId, masterConfig, saveData);
    int32_t ended = 0;
    bool isAmongThem = false;
    for (int32_t chapter = 1; chapter <= masterConfig.progressionConfig.chapterOrder.Count(); ++chapter) {
        const StoryContent* content = line.FindContent(chapter);
        if (!content || !content->collections) continue;
        for (const Collection& collection : *content->collections) {
            // A collection without items has no last quest, and the check also keeps the index on
            // the next line in range.
            if (collection.phaseIndex < 0 || collection.items.IsEmpty()) continue;
            const int32_t lastQuest = collection.items[collection.items.Count() - 1].questId;
            if (!QuestCompleteOperation::HasCompletedQuest(masterConfig, saveData, lastQuest)) continue;
            ++ended;
            // Counting goes over the whole line, and the quest only decides whether the count is
            // used. If phases end with quests 12, 25 and 31 and the first two are completed, quest
            // 25 gives 2 and quest 20 gives 0.
            isAmongThem |= lastQuest == questId;
        }
    }
    return isAmongThem ? ended : 0;
}

// The quest must already count as completed when this is called, because a phase whose last quest
// is still open is passed over and the count comes out as 0.
std::shared_ptr<ItemBundle> GiveMysteryBox(const MasterConfiguration& masterConfig, int32_t questId,
                                           IMetaGameSyncedSaveData& saveData, MetaGameLogger& logger) {
    const int32_t count = CountPhasesEndedWith(questId, masterConfig, saveData);
    if (count == 0) return nullptr;

    const bool isSecrets = Chapter::IsSecrets(questId);
    const EconomyConfiguration& economy = masterConfig.economyConfig;
    // Stands in when the economy has no secrets part; then even a count of 1 is out of bounds
    // below.
    const GenericList<ProgressionRewardBox> none;
    const GenericList<ProgressionRewardBox>& boxes = !isSecrets        ? economy.progressionRewardBoxes
                                                     : economy.secrets ? economy.secrets->progressionRewardBoxes
                                                                       : none;
    // The count starts at 1 and the index at 0: with three boxes a count of 4 is logged as index 3
    // and gives nothing.
    if (count > boxes.Count()) {
        logger.LogError("Reward box index out of bounds: " + std::to_string(count - 1));
        return nullptr;
    }
    const ProgressionRewardBox& box = boxes[count - 1];
    // A null in the list, read as a box that says nothing, keeps the place of a phase without one.
    if (!box.rewards && box.levelNumber == 0 && box.questId == 0) return nullptr;
    // The bundle id is made from the quest, while the source id carries the level of the box.
    const auto bundle = MetaGameRewardManager::CreateBundle(
        box.rewards.value_or(MetaGameRewards()),
        (isSecrets ? "SecretsMysteryBox-" : "MysteryBox-") + std::to_string(questId),
        isSecrets ? SourceType::SecretsMysteryBox : SourceType::MysteryBox, std::to_string(box.calculatedLevelNumber),
        saveData, logger);
    if (!bundle) return nullptr;
    (isSecrets ? saveData.Secrets.lastClaimedRewardBoxLevel : saveData.LastClaimedProgressionRewardBoxLevel) =
        box.calculatedLevelNumber;
    return bundle;
}

} // namespace Core::GameShared
