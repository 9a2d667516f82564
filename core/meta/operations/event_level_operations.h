#pragma once

#include "core/board/config/level_configuration.h"
#include "core/meta/operations/event_operations.h"

#include <cstdint>
#include <map>
#include <string>
#include <utility>

namespace Core::GameShared {

class GameStats;
struct Quest;

// What won levels do to the events that they belong to.

// A won level of the end-game event.
struct EndGameLevelCompleteOperation : GameEventOperation {
    std::map<std::string, int32_t> levelCompleteBoosters; // left on the board, by name of the tile type
    LevelDifficulty levelDifficulty = LevelDifficulty::Average;

    EndGameLevelCompleteOperation() = default;
    EndGameLevelCompleteOperation(std::string event, LevelDifficulty difficulty, const GameStats* gameStats);
    OperationResult Apply(const Context& context) override;
};
BOOST_DESCRIBE_STRUCT(EndGameLevelCompleteOperation, (GameEventOperation), (levelCompleteBoosters, levelDifficulty))

// A won level of the secrets event, with the tokens collected in it.
struct SecretsLevelCompleteOperation : GameEventOperation {
    int32_t tokensCollected = 0;
    std::map<std::string, int32_t> levelCompleteBoosters;
    LevelDifficultyLabel levelLabel = LevelDifficultyLabel::None;

    SecretsLevelCompleteOperation() = default;
    SecretsLevelCompleteOperation(std::string event, int32_t tokens, LevelDifficultyLabel label,
                                  const GameStats* gameStats);
    OperationResult Apply(const Context& context) override;

    // Rules of the quests that secret tokens drive. A key quest holds the player back at the end of a secret report.
    static const Quest* GetBlockingKeyQuest(const MasterConfiguration& masterConfig,
                                            const IMetaGameSyncedSaveData& saveData);
    static void TryCompleteKeyQuest(IMetaGameSyncedSaveData& saveData, const Quest* keyQuest);
    static void TryCompleteKeyQuest(const MasterConfiguration& masterConfig, IMetaGameSyncedSaveData& saveData);
    // `maxSecret` is the last secret report that the running event opens.
    static bool IsAtLastSecretReport(const MasterConfiguration& masterConfig, const IMetaGameSyncedSaveData& saveData,
                                     int32_t maxSecret);
    static bool ChapterHasSecretReport(const MasterConfiguration& masterConfig, int32_t chapterNumber);
    static bool SecretsProgressIncreased(const MasterConfiguration& masterConfig, IMetaGameSyncedSaveData& saveData) {
        return CleanUpQuests(masterConfig, saveData);
    }
    static bool CleanUpQuests(const MasterConfiguration& masterConfig, IMetaGameSyncedSaveData& saveData);

private:
    // For the tokens that unlock the leaderboard.
    void GiveLeaderboardGift(const Context& context, const GameEventState& state, int32_t progressBefore) const;
};
BOOST_DESCRIBE_STRUCT(SecretsLevelCompleteOperation, (GameEventOperation),
                      (tokensCollected, levelCompleteBoosters, levelLabel))

// Stores how far the win streak has come.
struct WinStreakProgressOperation : GameEventOperation {
    int32_t progress = 0; // streak, progress and record in one number

    WinStreakProgressOperation() = default;
    WinStreakProgressOperation(std::string event, int32_t packedProgress)
        : GameEventOperation(OperationType::WinStreakProgress, std::move(event)), progress(packedProgress) {}
    OperationResult Apply(const Context& context) override;
};
BOOST_DESCRIBE_STRUCT(WinStreakProgressOperation, (GameEventOperation), (progress))

} // namespace Core::GameShared
