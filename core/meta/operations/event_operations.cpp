/*
 * Keeps the player's list of event states: joining adds one, starting a level marks it as playing,
 * and the clean-up or a claimed reward erases it. Lookups by event id go through IndexOf. A state
 * is handed out as a shared pointer to the entry in the list, so changes to it reach the save data
 * directly. The list is optional, and joining fails without one instead of creating it.
 */
#include "core/meta/operations/event_operations.h"

#include "core/meta/meta_game_logger.h"
#include "core/meta/state/synced_save_data.h"

namespace Core::GameShared {

static int32_t IndexOf(const IMetaGameSyncedSaveData& saveData, const std::string& eventId) {
    // -1 stands for a missing list as well as a missing event, so callers may open the list once
    // the index is 0 or more.
    if (!saveData.GameEventStates) return -1;
    return saveData.GameEventStates->FindIndex([&](const auto& state) { return state->id == eventId; });
}

std::shared_ptr<GameEventState> GameEventOperation::GetGameEventState(const IMetaGameSyncedSaveData& saveData,
                                                                      const std::string& eventId) {
    const int32_t index = IndexOf(saveData, eventId);
    return index < 0 ? nullptr : (*saveData.GameEventStates)[index];
}

void GameEventOperation::RemoveGameEventState(IMetaGameSyncedSaveData& saveData, const std::string& eventId) {
    const int32_t index = IndexOf(saveData, eventId);
    if (index >= 0) saveData.GameEventStates->RemoveAt(index);
}

std::shared_ptr<GameEventState> GameEventOperation::RequireGameEventState(const Context& context) const {
    auto state = GetGameEventState(context.saveData);
    if (!state) context.logger.LogWarning("Operation failed, event state not found for event id " + eventId);
    return state;
}

OperationResult JoinEventOperation::Apply(const Context& context) {
    IMetaGameSyncedSaveData& saveData = context.saveData;
    if (!saveData.GameEventStates) {
        context.logger.LogWarning("Join event operation failed, states not initialized!");
        return OperationResult::Failure;
    }
    // Joining again keeps the progress already made and sends no second report.
    if (IndexOf(saveData, eventId) >= 0) return OperationResult::Success;
    saveData.GameEventStates->Add(std::make_shared<GameEventState>(GameEventState{.id = eventId, .type = eventType}));
    if (context.callbacks) context.callbacks->ReportEventProgress(eventId, 0, timestamp);
    return OperationResult::Success;
}

OperationResult GameEventLevelStartOperation::Apply(const Context& context) {
    const auto state = RequireGameEventState(context);
    if (!state) return OperationResult::Failure;
    state->playing = true;
    return OperationResult::Success;
}

OperationResult GameEventStateCleanUpOperation::Apply(const Context& context) {
    auto& states = context.saveData.GameEventStates;
    // The first reason that applies is logged. An empty list of active events is valid and erases
    // all states of the type; an absent one fails.
    const char* missing = eventTypeStr.empty() ? "game event type string is empty."
                          : !activeEventIds    ? "active game event list is null."
                          : !states            ? "game event states is null."
                                               : nullptr;
    if (missing) {
        context.logger.LogWarning(std::string("Operation failed, ") + missing);
        return OperationResult::Failure;
    }
    // True keeps a state. Other types stay even when their events are not in the active list.
    states->KeepAll([&](const std::shared_ptr<GameEventState>& state) {
        if (state->type != eventTypeStr || activeEventIds->Contains(state->id)) return true;
        context.logger.Log("Erasing game event state with id " + state->id);
        return false;
    });
    return OperationResult::Success;
}

OperationResult ClaimEventRewardOperation::Apply(const Context& context) {
    // The qualified call runs the base claim; an unqualified one would call this method again. The
    // state is removed after it, whatever it returns.
    const OperationResult result = ClaimItemBundleOperation::Apply(context);
    GameEventOperation::RemoveGameEventState(context.saveData, eventId);
    return result;
}

} // namespace Core::GameShared
