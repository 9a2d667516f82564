#pragma once

#include "base/date.h"
#include "core/wire/accounts.h"
#include "core/wire/privacy.h"
#include "server/database.h"
#include "server/exchange.h"

#include <string>

namespace Server {

// Who the players are: their tokens, the networks that they have linked, and their erasure. Tokens are kept only as
// digests. A refresh token stays good, or a lost answer would lock its player out.
class Accounts {
public:
    static constexpr Base::TimeSpan AccessLifetime = Base::Hour;
    static constexpr Base::TimeSpan ErasureDelay = 14 * Base::Day;

    explicit Accounts(Database& database) : m_database(database) {}

    Wire::SessionGrant Register();
    Wire::SessionGrant LogIn(const Wire::Credential& credential);
    Wire::SessionGrant Restore(const std::string& refreshToken);
    Wire::AccessGrant Refresh(const std::string& refreshToken);

    // Both refuse with 401. The bearer may be a player who has been erased since.
    std::string PlayerOf(const std::string& accessToken);
    std::string BearerOf(const std::string& accessToken);
    std::string CustomerOf(const std::string& player);

    Wire::LinkedNetworks Link(const std::string& player, const Wire::Credential& credential);
    void Unlink(const std::string& player, const std::string& network);

    bool ScheduleErasure(const std::string& customer); // false when there is no such customer
    Wire::ErasureState ErasureOf(const std::string& player);
    void CancelErasure(const std::string& player);
    void EraseDue();

private:
    bool Exists(const std::string& player);
    std::string OwnerOf(const std::string& refreshToken);
    std::string NewRefreshToken(const std::string& player);
    Wire::AccessGrant GrantAccess(const std::string& player);
    Wire::SessionGrant StartSession(const std::string& player, std::string refreshToken);
    Wire::LinkedNetworks NetworksOf(const std::string& player);

    Database& m_database;
};

} // namespace Server
