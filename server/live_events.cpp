/*
 * Derives dated events from a repeating schedule and the clock. The time divided by the length of
 * a turn is the turn's number, and from that number follow the entry of the schedule, the event's
 * id and its times, so none of these is stored. The database holds only scores and claims, by
 * player and event id, and they are filled in whenever an event is built. After a change of the
 * schedule an old id may fit no turn any more, and such events are left out.
 */
#include "server/live_events.h"

#include "base/text.h"
#include "server/data_file.h"

#include <algorithm>
#include <string_view>

namespace Server {

// The length must not be 0, since times are divided by it, and prices must rise from above 0, so
// 10 after 10 is refused. A schedule without events passes: Of and FindJoined test for it before
// EventOfTurn takes a remainder by their number.
static void CheckSchedule(const LiveEvents::Schedule& schedule) {
    Require(schedule.days > 0 && schedule.days <= 365, "days", "must be from 1 to 365");
    for (const Wire::LiveEvent& event : schedule.events) {
        const std::string field = "events/" + event.theme;
        Require(!event.theme.empty(), field + "/theme", "is missing");
        Require(!event.rewards.empty(), field + "/rewards", "is empty");
        std::int32_t priceBefore = 0;
        for (const Wire::LiveEvent::Tier& tier : event.rewards) {
            Require(tier.price > priceBefore, field + "/rewards/price", "must ascend");
            Require(!tier.items.IsEmpty(), field + "/rewards/items", "is empty");
            priceBefore = tier.price;
        }
    }
}

LiveEvents::LiveEvents(Database& database, const ServedFolder& data)
    : m_database(database), m_schedule(ReadDataFile<Schedule>(data, "events.json", CheckSchedule)) {}

std::int64_t LiveEvents::TurnLength() const { return (m_schedule.days * Base::Day).whole(Base::Millisecond); }

std::vector<Wire::LiveEvent> LiveEvents::Of(const std::string& player,
                                            const Core::GameShared::IMetaGameSyncedSaveData& state) {
    std::vector<Wire::LiveEvent> events;
    if (m_schedule.events.empty()) return events;
    const std::int64_t present = NowInMilliseconds() / TurnLength();
    for (const auto& joined : *state.GameEventStates) {
        // The player's record only proposes a turn; the comparison of ids below decides. With 7
        // days a turn lasts 604,800,000 ms, so 1,753,920,000,000 is in turn 2900. The present turn
        // is skipped here because it is appended after the loop.
        const std::int64_t turn = joined->lastUpdated / TurnLength();
        if (turn >= present) continue;
        Wire::LiveEvent event = EventOfTurn(player, turn);
        if (event.eventId == joined->id) events.push_back(std::move(event)); // else it is of another schedule
    }
    events.push_back(EventOfTurn(player, present));
    events.push_back(EventOfTurn(player, present + 1));
    return events;
}

// Needs a schedule that has events. Of three entries, turn 2900 takes the one at index 2, as 2900
// = 3 * 966 + 2, and its id is the theme with "-2900".
Wire::LiveEvent LiveEvents::EventOfTurn(const std::string& player, std::int64_t turn) {
    Wire::LiveEvent event = m_schedule.events[std::size_t(turn) % m_schedule.events.size()];
    event.eventId = event.theme + "-" + std::to_string(turn);
    event.type = "SINGLE_PLAYER";
    event.start = event.lastUpdated = turn * TurnLength();
    event.end = event.start + TurnLength();
    event.score = Score(player, event.eventId);
    std::int32_t index = 0;
    // Claims are stored by the tier's place in the list, from 0, so reordering the rewards would
    // hand a claim to another tier.
    for (Wire::LiveEvent::Tier& tier : event.rewards) tier.claimTime = ClaimTime(player, event.eventId, index++);
    return event;
}

std::optional<Wire::LiveEvent> LiveEvents::FindJoined(const std::string& player, const std::string& event) {
    // A stored score is the sign of having joined, even when it is 0.
    if (m_schedule.events.empty() || !StoredScore(player, event)) return std::nullopt;
    // The last hyphen counts, so a theme may contain others: "deep-sea-2900" gives 2900.
    const auto turn = Base::toNumber<std::int64_t>(std::string_view(event).substr(event.rfind('-') + 1));
    if (!turn || *turn < 0 || *turn > NowInMilliseconds() / TurnLength()) return std::nullopt;
    Wire::LiveEvent found = EventOfTurn(player, *turn);
    if (found.eventId != event) return std::nullopt; // it is of another schedule
    return found;
}

void LiveEvents::TakeOver(const std::string& player, const std::vector<Wire::LiveEvent>& events) {
    for (const Wire::LiveEvent& event : events) {
        NoteScore(player, event.eventId, event.score);
        for (std::int32_t index = 0; const Wire::LiveEvent::Tier& tier : event.rewards) {
            // A tier without a time is unclaimed and must get no row, as NoteClaim would store it
            // as claimed.
            if (tier.claimTime > 0) NoteClaim(player, event.eventId, index, tier.claimTime);
            ++index;
        }
    }
}

// Who joins an event again reports 0.
void LiveEvents::NoteScore(const std::string& player, const std::string& event, std::int32_t score) {
    // The higher score wins: a stored 120 stays when 0 is reported.
    m_database.Run(
        "INSERT INTO event_scores VALUES (?, ?, ?) ON CONFLICT DO UPDATE SET score = max(score, excluded.score)",
        {player, event, std::int64_t(score)});
}

std::optional<std::int64_t> LiveEvents::StoredScore(const std::string& player, const std::string& event) {
    return m_database.Number("SELECT score FROM event_scores WHERE player = ? AND event = ?", {player, event});
}

std::int32_t LiveEvents::Score(const std::string& player, const std::string& event) {
    return std::int32_t(StoredScore(player, event).value_or(0));
}

void LiveEvents::NoteClaim(const std::string& player, const std::string& event, std::int32_t tier, std::int64_t time) {
    // The first time noted stays. It is at least 1, because ClaimTime returns 0 for a tier that is
    // not claimed.
    m_database.Run("INSERT OR IGNORE INTO event_claims VALUES (?, ?, ?, ?)",
                   {player, event, std::int64_t(tier), std::max<std::int64_t>(time, 1)});
}

std::int64_t LiveEvents::ClaimTime(const std::string& player, const std::string& event, std::int32_t tier) {
    return m_database
        .Number("SELECT time FROM event_claims WHERE player = ? AND event = ? AND tier = ?",
                {player, event, std::int64_t(tier)})
        .value_or(0);
}

} // namespace Server
