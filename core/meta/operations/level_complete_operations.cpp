/*
 * Books a won level into the synced save: it raises a progress counter, grants the rewards of the
 * level's label or difficulty and turns leftover boosters into coins. The three Apply methods
 * share one shape, in which a progress below the saved one changes nothing, and otherwise the
 * counter is stored before GiveRewards pays out. The saga variant for older rules also drops
 * quests of chapters left behind and flags the level's quest as completed.
 */
#include "core/meta/operations/level_complete_operations.h"

#include "base/fields.h"
#include "base/text.h"
#include "core/board/config/consumable_type.h"
#include "core/board/runtime/bounded_math.h"
#include "core/meta/config/master_configuration.h"
#include "core/meta/managers/quest_line.h"
#include "core/meta/operations/bundle_operations.h"
#include "core/meta/operations/quest_operations.h"
#include "core/meta/rewards/progression_reward_boxes.h"
#include "core/meta/state/synced_save_data.h"
#include "core/rules/goals/game_stats.h"

namespace Core::GameShared {

std::map<std::string, int32_t> LevelCompleteOperation::ParseLevelCompleteBoosters(const GameStats* gameStats) {
    std::map<std::string, int32_t> boosters;
    // Without stats the map is empty, and GiveBoosterCoins later finds nothing to pay for.
    if (!gameStats) return boosters;
    for (const auto& [type, count] : gameStats->levelCompleteBoosters)
        boosters[std::string(Base::enumName(type))] = count;
    return boosters;
}

void LevelCompleteOperation::GiveBoosterCoins(const MasterConfiguration& masterConfig,
                                              IMetaGameSyncedSaveData& saveData,
                                              const std::map<std::string, int32_t>& levelCompleteBoosters) {
    const GenericList<LevelCompleteBooster>& configured = masterConfig.economyConfig.levelCompleteBoosters;
    int64_t coins = 0;
    for (const auto& [name, count] : levelCompleteBoosters) {
        auto type = Base::enumValue<TileType>(name);
        // A key may also be the number of the tile type in digits, which then replaces the result
        // of the name lookup. A key that is neither leaves type empty, and an empty value equals
        // no tile type.
        if (const auto number = Base::toNumber<int32_t>(name)) type = static_cast<TileType>(*number);
        const int32_t index =
            configured.FindIndex([&](const LevelCompleteBooster& booster) { return booster.type == type; });
        // Boosters without a configured price add nothing. Three boosters at 50 coins and two at
        // 20 give 150 + 40 = 190.
        if (index >= 0) coins = BoundedSum(coins, BoundedProduct(configured[index].coins, count));
    }
    if (coins <= 0) return;
    ClaimItemBundleOperation::GainItem(masterConfig, saveData, {ConsumableType::Coins, coins},
                                       ConsumableGainType::Free);
}

const GenericList<ConsumableBalance>& LevelCompleteOperation::GetLevelRewards(const MasterConfiguration& masterConfig,
                                                                              LevelDifficulty difficulty,
                                                                              LevelDifficultyLabel label) {
    const EconomyConfiguration& economy = masterConfig.economyConfig;
    // A label other than None wins even when a difficulty is set too. Operations built from a
    // label keep the default difficulty, so with the label None they earn the rewards for Average.
    return label != LevelDifficultyLabel::None ? economy.GetLevelRewards(label) : economy.GetLevelRewards(difficulty);
}

void LevelCompleteOperation::GiveRewards(const Context& context, const GenericList<ConsumableBalance>& rewards) const {
    ClaimItemBundleOperation::GainItems(context.masterConfig, context.saveData, rewards, ConsumableGainType::Free);
    GiveBoosterCoins(context.masterConfig, context.saveData, levelCompleteBoosters);
}

OperationResult SagaLevelCompleteOperation::Apply(const Context& context) {
    const auto& [masterConfig, saveData, callbacks, logger] = context;
    // Success rather than Failure, so the manager still hands the outdated operation to its
    // listener. With 12 saved, 11 stops here, while 12 and 13 go on.
    if (sagaProgress < saveData.SagaProgress) return OperationResult::Success;
    // Stored first, because the clean-up below works out the player's chapter from saveData.
    saveData.SagaProgress = sagaProgress;
    // Decided by the version that the operation was made under, not by the present one, so an old
    // operation keeps its old outcome when it is applied again.
    if (metaVersion <= 5) GiveMysteryBoxVersion5(masterConfig, saveData, logger);
    CleanUpQuests(masterConfig, saveData);
    GiveRewards(context, GetLevelRewards(masterConfig, levelDifficulty, levelLabel));
    // Id 0 means that no quest belongs to the level. This follows the clean-up, so the quest
    // flagged here is not weighed by it.
    if (questId != 0) QuestCompleteOperation::FlagQuestAsCompleted(metaVersion, masterConfig, saveData, questId);
    return OperationResult::Success;
}

bool SagaLevelCompleteOperation::CleanUpQuests(const MasterConfiguration& masterConfig,
                                               IMetaGameSyncedSaveData& saveData) {
    const auto level = QuestLine::Story(masterConfig, saveData).Level();
    return level && CleanUpQuests(masterConfig.progressionConfig, level->chapterNumber, saveData.ActiveQuests,
                                  saveData.CompletedQuests);
}

bool SagaLevelCompleteOperation::CleanUpQuests(const ProgressionConfiguration& progression, int32_t chapterNumber,
                                               GenericList<std::shared_ptr<QuestState>>& activeQuests,
                                               GenericList<int32_t>& completedQuests) {
    // For a player in chapter 7 this is 6: quests of chapters 6 and 7 stay, those of chapter 5 go.
    const int32_t firstKept = chapterNumber - 1;
    const auto number = [&](int32_t questId) { return progression.GetChapterNumber(Chapter::ChapterFromId(questId)); };
    // The filters below only remove entries, so a changed total is enough to tell that something
    // was dropped.
    const int32_t before = activeQuests.Count() + completedQuests.Count();
    // Active quests of a chapter that is not in the order stay, completed ones do not.
    activeQuests.KeepAll([&](const std::shared_ptr<QuestState>& state) {
        const int32_t chapter = number(state->id);
        return chapter <= 0 || chapter >= firstKept;
    });
    completedQuests.KeepAll([&](int32_t questId) { return number(questId) >= firstKept; });
    return activeQuests.Count() + completedQuests.Count() != before;
}

OperationResult EmberwickLevelCompleteOperation::Apply(const Context& context) {
    if (sagaProgress < context.saveData.SagaProgress) return OperationResult::Success;
    context.saveData.SagaProgress = sagaProgress;
    GiveRewards(context, GetLevelRewards(context.masterConfig, levelDifficulty, levelLabel));
    return OperationResult::Success;
}

OperationResult SeamLevelCompleteOperation::Apply(const Context& context) {
    if (seamProgress < context.saveData.SeamProgress) return OperationResult::Success;
    context.saveData.SeamProgress = seamProgress;
    // A copy, because the stars are changed below and the list that GetLevelRewards refers to
    // belongs to the shared configuration.
    GenericList<ConsumableBalance> rewards = GetLevelRewards(context.masterConfig, levelDifficulty, levelLabel);
    // The entry stays in the list with amount 0, so the other rewards keep their places.
    for (ConsumableBalance& reward : rewards)
        if (reward.type == ConsumableType::Stars) reward.amount = 0;
    GiveRewards(context, rewards);
    return OperationResult::Success;
}

} // namespace Core::GameShared
