#pragma once

#include "base/fields.h"
#include "client/data/account_type.h"
#include "client/online/backend/network_credentials.h"

#include <functional>
#include <optional>
#include <string>

namespace Dunmere {

struct PlayerData;

// Signs the player in with one outside network, and shows that to the backend. A sign-in lasts until `Logout` or the
// end of the run. Tokens are secrets: only the encrypted save may hold them.
class INetworkProviderManager {
public:
    using LoginCallback = std::function<void(NetworkProviderManagerResult)>;

    virtual ~INetworkProviderManager() = default;

    virtual AccountType SessionAccountType() const = 0;
    virtual bool IsNetworkAvailable() const = 0;
    virtual void Login(LoginCallback callback) = 0; // exactly one result, maybe inside the call; no time-out
    virtual void CompleteLogin(PlayerData& data) = 0;
    virtual void Logout() = 0;
    virtual std::string UserId() const = 0; // these two are empty without a sign-in
    virtual std::string IdToken() const = 0;
    virtual std::optional<Velcor::NetworkCredentials> CreateCredentials() const = 0;
    virtual Velcor::NetworkProvider Provider() const = 0;
};

// The localisation key of a network's name.
inline std::string NetworkNameKey(AccountType type) { return "ACCOUNT/Networks/" + std::string(Base::enumName(type)); }

} // namespace Dunmere
