/*
 * Answers what the kinds of events have in common, by putting the delivered configuration next to
 * what the meta game holds for the player. The event's id is the link: it finds the saved state,
 * whose presence means that the player has joined, and the pending reward bundle. Nothing about
 * the player is changed here directly; joining and claiming are handed to the operation manager.
 */
#include "core/meta/events/meta_game_event.h"

#include "core/meta/meta_game.h"
#include "core/meta/meta_game_exception.h"
#include "core/meta/meta_game_host.h"
#include "core/meta/operations/event_operations.h"

namespace Core::GameShared {

EventFilter<MetaGameEvent> MetaGameEvent::Filters::IsRunning(bool expected) {
    return [=](const MetaGameEvent& event) { return event.IsRunning() == expected; };
}

EventFilter<MetaGameEvent> MetaGameEvent::Filters::IsJoined(bool expected) {
    return [=](const MetaGameEvent& event) { return event.IsJoined() == expected; };
}

EventFilter<MetaGameEvent> MetaGameEvent::Filters::HasPendingReward(bool expected) {
    return [=](const MetaGameEvent& event) { return event.HasPendingReward() == expected; };
}

EventFilter<MetaGameEvent> MetaGameEvent::Filters::EventId(std::string id) {
    return [id = std::move(id)](const MetaGameEvent& event) { return event.Id() == id; };
}

const std::string& MetaGameEvent::Id() const { return Required(Config(), "event configuration").id; }
const std::string& MetaGameEvent::Type() const { return Required(Config(), "event configuration").type; }

std::shared_ptr<GameEventState> MetaGameEvent::State() const {
    return GameEventOperation::GetGameEventState(m_metaGame.State(), Id());
}

// Does nothing for an event that is not running or already joined, so callers need not check
// first.
void MetaGameEvent::TryJoinEvent() {
    if (IsRunning() && !IsJoined()) m_metaGame.OperationManager().Apply<JoinEventOperation>(Id(), Type());
}

std::shared_ptr<ItemBundle> MetaGameEvent::GetPendingReward() const {
    return FindReward(m_metaGame.GetGameEventRewards());
}

std::shared_ptr<ItemBundle> MetaGameEvent::FindReward(const GenericList<std::shared_ptr<ItemBundle>>& bundles) const {
    // HasPendingReward takes a null result as no reward. The list must not hold null bundles, as
    // each one looked at is dereferenced.
    return bundles.Find([this](const std::shared_ptr<ItemBundle>& bundle) { return bundle->sourceId == Id(); });
}

void MetaGameEvent::TryClaimReward(const std::string& bundleId) {
    m_metaGame.OperationManager().Apply<ClaimEventRewardOperation>(Id(), bundleId);
}

// Config() is null once the event is destroyed, so it is read only after IsAlive().
std::string MetaGameEvent::Serialize() const { return IsAlive() ? Config()->Serialize() : ""; }

} // namespace Core::GameShared
