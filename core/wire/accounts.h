#pragma once

#include "core/wire/backend.h"

#include <cstdint>
#include <string>

namespace Core::Wire {

struct AccessGrant {
    std::string accessToken;
    std::int32_t lifetime = 0; // in seconds from now, so that the two clocks need not agree
};
BOOST_DESCRIBE_STRUCT(AccessGrant, (), (accessToken, lifetime))

// The player's user ids, by the names of the networks.
struct LinkedNetworks {
    Texts networks;
};
BOOST_DESCRIBE_STRUCT(LinkedNetworks, (), (networks))

struct SessionGrant : AccessGrant, LinkedNetworks {
    std::string playerId;
    std::string customerId; // short enough to be read out to the help desk
    std::uint64_t sessionId = 0;
    std::string refreshToken;
};
BOOST_DESCRIBE_STRUCT(SessionGrant, (AccessGrant, LinkedNetworks), (playerId, customerId, sessionId, refreshToken))

// What shows that the player owns an account of a network.
struct Credential {
    std::string network;
    std::string text;
};
BOOST_DESCRIBE_STRUCT(Credential, (), (network, text))

// Signed.
struct Register {
    static constexpr const char* Path = "/backend/accounts/register";
    using Answer = SessionGrant;
    std::string clientId;
    std::string environment;
};
BOOST_DESCRIBE_STRUCT(Register, (), (clientId, environment))

// Signed.
struct LogIn {
    static constexpr const char* Path = "/backend/accounts/login";
    using Answer = SessionGrant;
    std::string clientId;
    std::string environment;
    Credential credential;
};
BOOST_DESCRIBE_STRUCT(LogIn, (), (clientId, environment, credential))

struct Restore {
    static constexpr const char* Path = "/backend/accounts/restore";
    using Answer = SessionGrant;
    std::string refreshToken;
};
BOOST_DESCRIBE_STRUCT(Restore, (), (refreshToken))

struct Refresh {
    static constexpr const char* Path = "/backend/accounts/refresh";
    using Answer = AccessGrant;
    std::string refreshToken;
};
BOOST_DESCRIBE_STRUCT(Refresh, (), (refreshToken))

// 409 when the account is another player's, 460 when the player has another account of that network.
struct Link {
    static constexpr const char* Path = "/backend/accounts/link";
    using Answer = LinkedNetworks;
    Credential credential;
};
BOOST_DESCRIBE_STRUCT(Link, (), (credential))

struct Unlink {
    static constexpr const char* Path = "/backend/accounts/unlink";
    using Answer = Done;
    std::string network;
};
BOOST_DESCRIBE_STRUCT(Unlink, (), (network))

} // namespace Core::Wire
