/*
 * Keeps the player's live events in step with the game server and carries the player's own actions
 * on them back as operations. An answer replaces the saved events, and operations still queued are
 * laid over it, so the result shows what the player has already done. The list handed to the views
 * is built from the same records as the save. Rewards are shown by a coroutine that waits for a
 * popup and then for the HUD.
 */
#include "client/data/configuration/game_data.h"
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/framework/tasks/awaited.h"
#include "client/framework/views/popup_host.h"
#include "client/level_ui/inventory/inventory_system.h"
#include "client/services/events/single_player_event.h"
#include "client/story/journal/chapter_completed_popup.h"
#include "client/world/hud/main_hud.h"
#include "client/world/level_tutorials/ftue.h"
#include "client/world/world_scene.h"
#include "core/board/runtime/bounded_math.h"
#include "core/meta/operations/single_player_operations.h"

#include <algorithm>

namespace Dunmere {

using Highfold::Events::Rewards;
using Highfold::Events::SinglePlayerEvent;

Player::EventList& Player::SinglePlayerEvents() {
    // An empty list counts as taken from the save too, so the filter below runs once until the
    // list is cleared. Events that fail it are left out here but stay in the save.
    if (m_singlePlayerEvents) return *m_singlePlayerEvents;
    EventList events;
    for (const auto& saved : Data().singlePlayerEvents) {
        if (SinglePlayerEvent::HasSoundTiers(*saved)) events.push_back(saved);
    }
    return m_singlePlayerEvents.emplace(std::move(events));
}

// The server has not seen what is still queued. Without this, points would vanish and a tier would be paid again.
static void LayOver(SinglePlayerEvent& event, const Core::GameShared::MetaGameOperation& operation) {
    using namespace Core::GameShared;
    if (const auto* points = dynamic_cast<const SinglePlayerEventOperation*>(&operation)) {
        // The score was just overwritten by the server's, so queued points are counted once: 10
        // from the server and 5 queued give 15, and the same answer again gives 15, not 20.
        if (points->eventId == event.eventId) event.score = BoundedSum(event.score, points->score);
    } else if (const auto* claim = dynamic_cast<const SinglePlayerClaimOperation*>(&operation)) {
        // The cast turns a negative index into a huge one, so this one comparison rejects both -1
        // and an index past the end.
        if (claim->eventId != event.eventId || std::size_t(claim->index) >= event.rewards.size()) return;
        std::int64_t& claimTime = event.rewards[std::size_t(claim->index)].claimTime;
        // Zero means not claimed. A time that the server has sent is kept, and the queued claim
        // fills only the gap.
        if (claimTime == 0) claimTime = claim->timestamp;
    }
}

// Badges and popups hold the records, so one that is known stays the same object.
void Player::UpdateSinglePlayerEvents(const std::vector<Core::Wire::LiveEvent>& answer) {
    auto& saved = Data().singlePlayerEvents;
    // The saved list is emptied and built anew, so events that the answer no longer names drop out
    // of the save.
    auto known = std::exchange(saved, {});
    for (const Core::Wire::LiveEvent& sent : answer) {
        if (!SinglePlayerEvent::HasSoundTiers(sent)) {
            Engine::Log::warning("The event " + sent.eventId + " is left out: its tiers do not ascend or lack items");
            continue;
        }
        // A record that has been reused is moved from and leaves a null pointer in `known`, hence
        // the check before the id is read. If the answer names an id twice, the second one gets a
        // new record.
        const auto same = std::find_if(known.begin(), known.end(),
                                       [&](const auto& event) { return event && event->eventId == sent.eventId; });
        const auto event = same != known.end() ? std::move(*same) : std::make_shared<SinglePlayerEvent>();
        // Replaces just the part that the server sends; what `SinglePlayerEvent` adds to it
        // survives in a known record. It must come before the queued operations, which it would
        // otherwise wipe out.
        static_cast<Core::Wire::LiveEvent&>(*event) = sent;
        for (const auto& operation : m_data->clientOperations.operations) LayOver(*event, *operation);
        saved.push_back(event);
    }
    // Sets the list in the same step as the save, so `SinglePlayerEvents` does not go on returning
    // the old one.
    SetSinglePlayerEvents(EventList(saved.begin(), saved.end()));
}

Ref<Engine::Sprite> Player::GetRewardImage(const std::string& type) const {
    return Data::GameData::Get()->economyConfig.GetConsumableIcon(type);
}

void Player::PlayLevelMeta() {
    if (const auto world = WorldScene::Instance()) world->PlayNextLevel();
}

// Without a loaded save the answer is 1, not an exception as from `Data`.
int Player::LevelAttempts() const { return m_data ? m_data->localData.analytics.levelAttempts : 1; }

bool Player::CurrentLevelHasTutorial() const { return FTUE::CurrentLevelHasTutorial(); }

bool Player::IsBusy() const { return WorldScene::IsPlayerBusy(); }

Player::SyncedSaveData& Player::GameEventState() { return State(); }

Engine::Routine Player::ProcessReward(std::string title, std::string subText, bool isLastReward, Rewards items) {
    const auto popup = Kesmar::UI::PopupHost::Show<Highfold::ChapterCompletedPopup>();
    popup->Setup(title, subText, isLastReward, items);
    while (popup) co_yield Engine::NextFrame(); // not its close action, which `CloseAll` leaves out

    // Looked up only after the popup has gone, since the scene may have changed during the wait.
    // Without a HUD the sequence is left out and the coroutine ends.
    const auto hud = Highfold::MainHud::Instance();
    const Kesmar::Awaited<> isDone;
    if (hud) hud->GiveRewardsSequence(items, isDone);
    while (hud && !isDone) co_yield Engine::NextFrame();
}

void Player::SendRewardAnalytics(const Rewards& items) {
    InventorySystem::Instance()->LogGained(items, InventorySystem::GainType::Free, InventorySystem::GainAction::Reward,
                                           InventorySystem::GainSource::Level, "");
}

void Player::SendEventJoin(const std::string& eventId, const std::string& eventType, const Tiers& tiers,
                           std::int64_t lastUpdated) {
    using Core::GameShared::SinglePlayerJoinEventOperation;
    GetMetaGame()->OperationManager().Apply<SinglePlayerJoinEventOperation>(eventId, eventType, tiers, lastUpdated);
}

void Player::SendEventUpdate(const std::string& eventId, int points) {
    // `LayOver` looks for this type of operation and for claims in the queue; joining and ending
    // an event do not change what it computes.
    GetMetaGame()->OperationManager().Apply<Core::GameShared::SinglePlayerEventOperation>(points, eventId);
}

void Player::SendEventEnd(const std::string& eventId) {
    GetMetaGame()->OperationManager().Apply<Core::GameShared::SinglePlayerEndOperation>(eventId);
}

void Player::SendEventClaim(const std::string& eventId, int rewardIndex) {
    // The index is the place in the event's `rewards`, which is how `LayOver` reads it back.
    GetMetaGame()->OperationManager().Apply<Core::GameShared::SinglePlayerClaimOperation>(eventId, rewardIndex);
}

} // namespace Dunmere
