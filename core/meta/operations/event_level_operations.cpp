/*
 * Records won levels in the event they belong to and hands out what they earn. Each Apply first
 * asks for the event state and fails with the save data unchanged when there is none. The two
 * level operations give items through ClaimItemBundleOperation and coins through
 * LevelCompleteOperation, and report the progress last, so that the optional callbacks get the
 * final number. WinStreakProgressOperation merely stores a number worked out beforehand.
 */
#include "core/meta/operations/event_level_operations.h"

#include "core/board/config/consumable_type.h"
#include "core/board/runtime/bounded_math.h"
#include "core/meta/config/master_configuration.h"
#include "core/meta/meta_game_exception.h"
#include "core/meta/operations/level_complete_operations.h"
#include "core/meta/rewards/meta_game_reward_manager.h"
#include "core/meta/state/synced_save_data.h"

#include <limits>

namespace Core::GameShared {

// The stats are turned into booster counts here and the pointer is not kept, so Apply does not
// need the GameStats to live on.
EndGameLevelCompleteOperation::EndGameLevelCompleteOperation(std::string event, LevelDifficulty difficulty,
                                                             const GameStats* gameStats)
    : GameEventOperation(OperationType::EndGameLevel, std::move(event)),
      levelCompleteBoosters(LevelCompleteOperation::ParseLevelCompleteBoosters(gameStats)),
      levelDifficulty(difficulty) {}

OperationResult EndGameLevelCompleteOperation::Apply(const Context& context) {
    const auto& [masterConfig, saveData, callbacks, logger] = context;
    const auto state = RequireGameEventState(context);
    if (!state) return OperationResult::Failure;
    // Progress counts won levels in this event; in the secrets event it counts tokens.
    state->progress = BoundedSum(state->progress, 1);
    ClaimItemBundleOperation::GainItems(
        masterConfig, saveData, masterConfig.economyConfig.GetLevelRewards(levelDifficulty), ConsumableGainType::Free);
    LevelCompleteOperation::GiveBoosterCoins(masterConfig, saveData, levelCompleteBoosters);
    if (callbacks) callbacks->ReportEventProgress(eventId, state->progress, timestamp);
    return OperationResult::Success;
}

SecretsLevelCompleteOperation::SecretsLevelCompleteOperation(std::string event, int32_t tokens,
                                                             LevelDifficultyLabel label, const GameStats* gameStats)
    : GameEventOperation(OperationType::SecretsLevel, std::move(event)), tokensCollected(tokens),
      levelCompleteBoosters(LevelCompleteOperation::ParseLevelCompleteBoosters(gameStats)), levelLabel(label) {}

OperationResult SecretsLevelCompleteOperation::Apply(const Context& context) {
    const auto& [masterConfig, saveData, callbacks, logger] = context;
    const auto state = RequireGameEventState(context);
    if (!state) return OperationResult::Failure;
    // Fetched before the first gain, so that missing rewards come to light while the save data is
    // still unchanged.
    const GenericList<ConsumableBalance>& rewards =
        Required(masterConfig.economyConfig.secrets, "rewards of secrets levels").GetLevelRewards(levelLabel);

    ClaimItemBundleOperation::GainItem(masterConfig, saveData, {ConsumableType::SecretToken, tokensCollected},
                                       ConsumableGainType::Free);
    ClaimItemBundleOperation::GainItems(masterConfig, saveData, rewards, ConsumableGainType::Free);
    LevelCompleteOperation::GiveBoosterCoins(masterConfig, saveData, levelCompleteBoosters);

    // Progress takes both the tokens collected and those among the rewards. With 30 collected, a
    // reward of 20 and progress at 100, the state ends at 150.
    int64_t tokens = tokensCollected;
    for (const ConsumableBalance& reward : rewards)
        if (reward.type == ConsumableType::SecretToken) tokens = BoundedSum(tokens, reward.amount);
    // Kept from before the sum, since the gift depends on crossing a threshold. The sum is made in
    // 64 bits and bounded when narrowed to the 32 bits of progress.
    const int32_t before = state->progress;
    state->progress = BoundedNarrow<int32_t>(BoundedSum(tokens, before));
    state->level = BoundedSum(state->level, 1);
    saveData.Secrets.levelsPlayed = BoundedSum(saveData.Secrets.levelsPlayed, 1);
    GiveLeaderboardGift(context, *state, before);
    if (callbacks) callbacks->ReportEventProgress(eventId, state->progress, timestamp);
    return OperationResult::Success;
}

void SecretsLevelCompleteOperation::GiveLeaderboardGift(const Context& context, const GameEventState& state,
                                                        int32_t progressBefore) const {
    // Kept for rules to come: no version in use gives it.
    constexpr int32_t GiftVersion = std::numeric_limits<int32_t>::max();
    const auto& [masterConfig, saveData, callbacks, logger] = context;
    const ClientConfiguration& client = masterConfig.clientConfig;
    const int32_t unlockedAt = client.secretsLeaderboardUnlockTokensCount;
    // Among other conditions, the tokens of this very level must cross the threshold: at 100,
    // going from 90 to 110 passes, while 100 to 120 does not, so the gift doesn't repeat as
    // progress grows.
    if (metaVersion != GiftVersion || !client.secretsLeaderboardAlwaysUnlocked || progressBefore >= unlockedAt ||
        state.progress < unlockedAt)
        return;
    const auto& table = masterConfig.economyConfig.giftBoxRewards;
    const auto rewards =
        GiftBoxOperation::GetRewards(masterConfig, table ? &*table : nullptr, saveData.SagaProgress, timestamp);
    if (!rewards) return;
    MetaGameRewardManager::CreateBundle(*rewards, "GiftBox-" + std::to_string(timestamp),
                                        ItemBundle::SourceType::SecretsLeaderboardUnlocked, state.id, saveData, logger);
}

OperationResult WinStreakProgressOperation::Apply(const Context& context) {
    const auto state = RequireGameEventState(context);
    if (!state) return OperationResult::Failure;
    state->playing = false;
    // The number is packed, so it replaces the old one; adding would mix its parts.
    state->progress = progress;
    return OperationResult::Success;
}

} // namespace Core::GameShared
