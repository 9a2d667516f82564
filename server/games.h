#pragma once

#include "base/json.h"
#include "core/wire/game_server.h"
#include "server/database.h"
#include "server/exchange.h"

#include <cstdint>
#include <optional>
#include <string>

namespace Server {

class Accounts;
class Delivery;
class LiveEvents;
class Shop;

// The game server: it keeps each player's synced state, and applies their operations by the core's own rules.
class Games {
public:
    struct Game {
        Core::GameShared::IMetaGameSyncedSaveData state;
        // With 0 a client that has sent nothing would take its first operation as accepted, and drop its queue.
        std::int32_t lastOperationId = -1;
        std::string nick;
        std::int32_t avatar = 0;
    };

    struct Parts {
        Database& database;
        Accounts& accounts;
        Delivery& delivery;
        LiveEvents& events;
        Shop& shop;
    };

    Games(Parts parts, bool allowsCheats, Log log)
        : m_parts(parts), m_allowsCheats(allowsCheats), m_log(std::move(log)) {}

    std::optional<Game> Find(const std::string& player);
    void Store(const std::string& player, const Game& game);

    // An operation that cannot be applied is logged and counts as accepted: the client would throw away all behind it.
    Dunmere::Network::Data::LoginResponse Synchronize(const std::string& player, Base::JsonView request);

    Core::GameShared::PlayerProfile Profile(const std::string& player);
    Core::GameShared::PlayerProfile ChangeProfile(const std::string& player, Base::JsonView changes);

private:
    class Applier;

    Game Existing(const std::string& player);
    Core::GameShared::PlayerProfile ProfileOf(const std::string& player, const Game& game);

    const Parts m_parts;
    const bool m_allowsCheats;
    const Log m_log;
};
BOOST_DESCRIBE_STRUCT(Games::Game, (), (state, lastOperationId, nick, avatar))

} // namespace Server
