#pragma once

#include "core/board/config/level_configuration.h"
#include "core/board/runtime/generic_list.h"
#include "core/meta/operations/meta_game_operation.h"

#include <cstdint>
#include <map>
#include <memory>
#include <string>

namespace Core::GameShared {

class GameStats;
struct ConsumableBalance;
struct ItemBundle;
struct ProgressionConfiguration;
struct QuestState;

// What the operations for a won level share: its rewards, and coins for the boosters left.
struct LevelCompleteOperation : MetaGameOperation {
    std::map<std::string, int32_t> stats;
    std::map<std::string, int32_t> levelCompleteBoosters; // left on the board, by name of the tile type

    LevelCompleteOperation() = default;
    LevelCompleteOperation(OperationType operationType, const GameStats* gameStats)
        : MetaGameOperation(operationType), levelCompleteBoosters(ParseLevelCompleteBoosters(gameStats)) {}

    static std::map<std::string, int32_t> ParseLevelCompleteBoosters(const GameStats* gameStats);
    static void GiveBoosterCoins(const MasterConfiguration& masterConfig, IMetaGameSyncedSaveData& saveData,
                                 const std::map<std::string, int32_t>& levelCompleteBoosters);
    // By the label, or by the difficulty where there is none.
    static const GenericList<ConsumableBalance>&
    GetLevelRewards(const MasterConfiguration& masterConfig, LevelDifficulty difficulty, LevelDifficultyLabel label);

protected:
    // With the coins for boosters.
    void GiveRewards(const Context& context, const GenericList<ConsumableBalance>& rewards) const;
};
BOOST_DESCRIBE_STRUCT(LevelCompleteOperation, (MetaGameOperation), (stats, levelCompleteBoosters))

// A level of the saga under the rules up to version 8, where levels drive quests.
struct SagaLevelCompleteOperation : LevelCompleteOperation {
    int32_t sagaProgress = 0; // with this level
    int32_t questId = 0;
    LevelDifficulty levelDifficulty = LevelDifficulty::Average;
    LevelDifficultyLabel levelLabel = LevelDifficultyLabel::None;

    SagaLevelCompleteOperation() = default;
    SagaLevelCompleteOperation(int32_t progress, int32_t quest, LevelDifficulty difficulty, const GameStats* gameStats)
        : LevelCompleteOperation(OperationType::SagaLevel, gameStats), sagaProgress(progress), questId(quest),
          levelDifficulty(difficulty) {}
    SagaLevelCompleteOperation(int32_t progress, int32_t quest, LevelDifficultyLabel label, const GameStats* gameStats)
        : LevelCompleteOperation(OperationType::SagaLevel, gameStats), sagaProgress(progress), questId(quest),
          levelLabel(label) {}
    OperationResult Apply(const Context& context) override;

    // Forget the quests of chapters that the player left behind, but for the last one. True when there were any.
    static bool CleanUpQuests(const MasterConfiguration& masterConfig, IMetaGameSyncedSaveData& saveData);
    static bool CleanUpQuests(const ProgressionConfiguration& progression, int32_t chapterNumber,
                              GenericList<std::shared_ptr<QuestState>>& activeQuests,
                              GenericList<int32_t>& completedQuests);
};
BOOST_DESCRIBE_STRUCT(SagaLevelCompleteOperation, (LevelCompleteOperation),
                      (sagaProgress, questId, levelDifficulty, levelLabel))

// A level of the saga.
struct EmberwickLevelCompleteOperation : LevelCompleteOperation {
    int32_t sagaProgress = 0; // with this level
    LevelDifficulty levelDifficulty = LevelDifficulty::Average;
    LevelDifficultyLabel levelLabel = LevelDifficultyLabel::None;

    EmberwickLevelCompleteOperation() = default;
    EmberwickLevelCompleteOperation(int32_t progress, LevelDifficultyLabel label, const GameStats* gameStats)
        : LevelCompleteOperation(OperationType::SagaLevel, gameStats), sagaProgress(progress), levelLabel(label) {}
    OperationResult Apply(const Context& context) override;
};
BOOST_DESCRIBE_STRUCT(EmberwickLevelCompleteOperation, (LevelCompleteOperation),
                      (sagaProgress, levelDifficulty, levelLabel))

// A level after the end of the content. It gives no stars.
struct SeamLevelCompleteOperation : LevelCompleteOperation {
    int32_t seamProgress = 0; // with this level
    LevelDifficulty levelDifficulty = LevelDifficulty::Average;
    LevelDifficultyLabel levelLabel = LevelDifficultyLabel::None;

    SeamLevelCompleteOperation() = default;
    SeamLevelCompleteOperation(int32_t progress, LevelDifficultyLabel label, const GameStats* gameStats)
        : LevelCompleteOperation(OperationType::SeamLevel, gameStats), seamProgress(progress), levelLabel(label) {}
    OperationResult Apply(const Context& context) override;
};
BOOST_DESCRIBE_STRUCT(SeamLevelCompleteOperation, (LevelCompleteOperation), (seamProgress, levelDifficulty, levelLabel))

} // namespace Core::GameShared
