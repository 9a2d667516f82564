#pragma once

#include "base/describe.h"
#include "core/meta/state/synced_save_data.h"
#include "core/wire/live_event.h"
#include "server/database.h"
#include "server/exchange.h"
#include "server/served_folder.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace Server {

// The schedule of the live events, and each player's points and claims. These outlive the player's own record of an
// event, so that a finished event stays finished.
class LiveEvents {
public:
    // The events take turns without a gap. Their ids and times follow from the clock.
    struct Schedule {
        std::int32_t days = 0; // that each lasts
        std::vector<Wire::LiveEvent> events;
    };

    LiveEvents(Database& database, const ServedFolder& data);

    // Those of the past that the player has joined and not ended, since a tier may be due; the present one; the next.
    std::vector<Wire::LiveEvent> Of(const std::string& player, const Core::GameShared::IMetaGameSyncedSaveData& state);

    // Of the present or the past, also if the player has ended it since. None when the player has never joined it.
    std::optional<Wire::LiveEvent> FindJoined(const std::string& player, const std::string& event);

    // From the game of a player whom the server has lost, or each tier would be paid again.
    void TakeOver(const std::string& player, const std::vector<Wire::LiveEvent>& events);
    void NoteScore(const std::string& player, const std::string& event, std::int32_t score);
    std::int32_t Score(const std::string& player, const std::string& event);
    void NoteClaim(const std::string& player, const std::string& event, std::int32_t tier, std::int64_t time);
    std::int64_t ClaimTime(const std::string& player, const std::string& event, std::int32_t tier); // 0: not claimed

private:
    Wire::LiveEvent EventOfTurn(const std::string& player, std::int64_t turn);
    std::int64_t TurnLength() const; // in milliseconds

    // None when the player has never joined the event.
    std::optional<std::int64_t> StoredScore(const std::string& player, const std::string& event);

    Database& m_database;
    const Schedule m_schedule;
};
BOOST_DESCRIBE_STRUCT(LiveEvents::Schedule, (), (days, events))

} // namespace Server
