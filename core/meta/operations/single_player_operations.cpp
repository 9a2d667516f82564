/*
 * Carries a player through a single-player event: joining creates a state with reward tiers, score
 * raises its progress, claiming gives the items of one tier, and ending removes the state. Scoring
 * and claiming need that state and fail without it, so a join has to come first. Callbacks are
 * optional, and where present they are told after the save data has changed.
 */
#include "core/meta/operations/single_player_operations.h"

#include "core/board/runtime/bounded_math.h"
#include "core/meta/meta_game_logger.h"

namespace Core::GameShared {

OperationResult SinglePlayerJoinEventOperation::Apply(const Context& context) {
    IMetaGameSyncedSaveData& saveData = context.saveData;
    if (!saveData.GameEventStates) {
        context.logger.LogWarning("Join event operation failed, states not initialized!");
        return OperationResult::Failure;
    }
    // Joining again succeeds without adding a second state or resetting progress. Tiers are
    // replaced only by a later delivery: a stored time of 200 ignores rewards stamped 200 or 150.
    if (const auto joined = GameEventOperation::GetGameEventState(saveData, eventId)) {
        if (joined->lastUpdated < lastUpdated) joined->rewards = rewards;
        return OperationResult::Success;
    }
    saveData.GameEventStates->Add(std::make_shared<GameEventState>(
        GameEventState{.id = eventId, .type = eventType, .rewards = rewards, .lastUpdated = lastUpdated}));
    // A new state is reported with progress 0; a repeated join returns earlier and reports
    // nothing.
    if (context.callbacks) context.callbacks->ReportEventProgress(eventId, 0, lastUpdated);
    return OperationResult::Success;
}

OperationResult SinglePlayerEventOperation::Apply(const Context& context) {
    const auto state = RequireGameEventState(context);
    if (!state) return OperationResult::Failure;
    // The callback below gets the new total, not the score added: progress 40 and score 15 are
    // reported as 55.
    state->progress = BoundedSum(state->progress, score);
    if (context.callbacks) context.callbacks->ReportEventProgress(eventId, state->progress, timestamp);
    return OperationResult::Success;
}

OperationResult SinglePlayerClaimOperation::Apply(const Context& context) {
    const auto state = RequireGameEventState(context);
    if (!state) return OperationResult::Failure;
    // The index comes with the operation and counts from 0, so with three tiers only 0 to 2 pass.
    // The check must precede the list access below.
    if (index < 0 || index >= state->rewards.Count()) {
        context.logger.LogWarning("Operation failed, event " + eventId + " has no reward " + std::to_string(index));
        return OperationResult::Failure;
    }
    for (const ConsumableBalance& item : state->rewards[index].items)
        ClaimItemBundleOperation::GiveReward(context.saveData, item);
    context.logger.Log("SinglePlayerClaimOperation.Apply -" + eventId + "-" + std::to_string(state->progress) + "-" +
                       std::to_string(index) + "-" + std::to_string(timestamp));
    if (context.callbacks) context.callbacks->ReportEventRewarding(eventId, state->progress, index, timestamp);
    return OperationResult::Success;
}

OperationResult SinglePlayerEndOperation::Apply(const Context& context) {
    RemoveGameEventState(context.saveData, eventId);
    if (context.callbacks) context.callbacks->ReportEventEnd(eventId, timestamp);
    return OperationResult::Success;
}

} // namespace Core::GameShared
