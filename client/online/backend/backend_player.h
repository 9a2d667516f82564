/*
 * Holds the player's two ids, fixed at construction, and a map of linked networks that follows the
 * backend's answers. Reading is immediate, while adding and removing report later through exactly
 * typed callbacks.
 */
#pragma once

#include "client/online/backend/async_service.h"
#include "client/online/backend/network_credentials.h"

#include <cstdint>
#include <functional>
#include <map>
#include <string>

namespace Core::Wire {
// Declared only, as the constructor takes a reference; code that builds a grant needs
// core/wire/accounts.h.
struct SessionGrant;
}

namespace Velcor {

// The player as the backend knows them, with the networks that they have linked.
class Player : public SessionService {
public:
    enum class ErrorCode : std::int32_t {
        ErrorInvalidParameters = 0,
        ErrorConflict = 1,         // the account belongs to another player
        ErrorDuplicateNetwork = 2, // the player has another account of that network
        ErrorNotFound = 3,
        ErrorNetworkFailure = 4,
        ErrorInvalidAccessToken = 5,
        ErrorOtherReason = 6,
    };
    using SuccessCallback = std::function<void()>;
    using FailureCallback = std::function<void(ErrorCode)>;

    Player(std::weak_ptr<Session> session, const Core::Wire::SessionGrant& grant);

    const std::string& PlayerId() const { return m_playerId; }
    const std::string& CustomerId() const { return m_customerId; }
    // A reference to the live map: entries may appear or vanish when an answer arrives, so copy
    // what has to last.
    const std::map<NetworkProvider, std::string>& Networks() const { return m_networks; } // their user ids

    void AddNetwork(const NetworkCredentials& credentials, SuccessCallback success, FailureCallback failure);
    void RemoveNetwork(NetworkProvider provider, SuccessCallback success, FailureCallback failure);

private:
    // Has to run before a request is made, and its true result has to end the operation, since the
    // failure is then already queued.
    bool RefuseWithoutId(const char* text, const FailureCallback& failure);
    void TakeNetworks(const Core::Wire::Texts& networks);

    const std::string m_playerId, m_customerId;
    std::map<NetworkProvider, std::string> m_networks;
};
BOOST_DESCRIBE_ENUM(Player::ErrorCode, ErrorInvalidParameters, ErrorConflict, ErrorDuplicateNetwork, ErrorNotFound,
                    ErrorNetworkFailure, ErrorInvalidAccessToken, ErrorOtherReason)

} // namespace Velcor
