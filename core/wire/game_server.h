#pragma once

#include "base/describe.h"
#include "base/json.h"
#include "core/meta/state/player_profile.h"
#include "core/meta/state/synced_save_data.h"
#include "core/wire/live_event.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Base {
template<class T> struct CustomField;
}
namespace Core::GameShared {
struct MetaGameOperation;
}

// What the game and the game server say to each other.
namespace Core::Wire {

namespace GameServerPath {
inline constexpr const char* Root = "/gameserver"; // the others follow it and a "/"
inline constexpr const char* Login = "login";
inline constexpr const char* Apply = "operation/apply";
inline constexpr const char* Wallet = "operation/wallet";
inline constexpr const char* Profile = "player/profile";
inline constexpr const char* Ping = "ping";
} // namespace GameServerPath

// The synced state as the game server spells it. Reading refuses one that would wipe the player.
struct ServerState : GameShared::IMetaGameSyncedSaveData {};

} // namespace Core::Wire

template<> struct Base::CustomField<Core::Wire::ServerState> {
    using State = Core::Wire::ServerState;
    static void read(State& state, JsonView json);
    static void write(const State& state, JsonWriter& json);
    static bool equal(const State& one, const State& other);
};

namespace Dunmere::Network::Data {

// How the client's game stands after all its operations. Its members stand among those of the request.
struct ClientGame {
    std::int32_t lastOperationId = -1;
    Core::Wire::ServerState state;
    std::vector<Core::Wire::LiveEvent> singlePlayerEvents;

    static void describe(Base::Record& record); // an id out of range does not decode
};
BOOST_DESCRIBE_STRUCT(ClientGame, (), (lastOperationId, state, singlePlayerEvents))

// The body of login, apply and wallet alike.
struct ClientOperationRequest {
    std::string configSignature;
    std::vector<std::shared_ptr<Core::GameShared::MetaGameOperation>> operations; // oldest first

    // Of a login, when the operations alone do not explain it. It counts only for a player of whom the server has no
    // game, because it has lost its database.
    std::optional<ClientGame> game{};

    std::string ToJson() const;
};

struct LoginRequest : ClientOperationRequest {};

// The answer to all three. What is none was not sent.
struct LoginResponse {
    static constexpr std::int32_t HighestId = 1 << 30; // the client counts on from an id, and must have room to

    std::int64_t serverTime = 0;      // in milliseconds since 1970
    std::int32_t lastOperationId = 0; // -1 as long as the server has had none
    std::optional<Core::GameShared::PlayerProfile> playerProfile;
    std::optional<Core::Wire::ServerState> state;
    std::optional<std::vector<Core::Wire::LiveEvent>> singlePlayerEvents;

    static void describe(Base::Record& record); // an id or a time out of range does not decode
};
BOOST_DESCRIBE_STRUCT(LoginResponse, (), (serverTime, lastOperationId, playerProfile, state, singlePlayerEvents))

} // namespace Dunmere::Network::Data

namespace Dunmere::Networking {

// Why the game server has refused a request.
struct ErrorResponse {
    std::int32_t status = 0;
    std::string message;
    std::string requestId;
    std::string instance; // the path that was asked for

    const std::string& Message() const { return message; }
};
BOOST_DESCRIBE_STRUCT(ErrorResponse, (), (status, message, requestId, instance))

} // namespace Dunmere::Networking

extern template const Base::Record& Base::recordOf<Dunmere::Network::Data::ClientGame>();
extern template const Base::Record& Base::recordOf<Dunmere::Network::Data::LoginResponse>();
