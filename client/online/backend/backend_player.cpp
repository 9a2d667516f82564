/*
 * Links and unlinks a player's network accounts on the backend and mirrors the result in
 * m_networks. The session grant fills the ids and the first map; later changes come only from
 * answers of the backend. Both operations check their callbacks, refuse a player without an id,
 * send one request, and turn its failure into this class's own error codes.
 */
#include "client/online/backend/backend_player.h"

#include "core/wire/accounts.h"
#include "engine/log/log.h"

namespace Velcor {

constexpr const char* PlayerWithoutSession = "Can't accomplish request - session was disposed!";

// The network check comes first, so the status decides only for other failures. One that is not
// listed, such as 500, ends as ErrorOtherReason.
static Player::ErrorCode PlayerErrorOf(const RequestFailure& why) {
    using enum Player::ErrorCode;
    if (why.IsNetwork()) return ErrorNetworkFailure;
    switch (why.status) {
    case 400:
        return ErrorInvalidParameters;
    case 401:
        return ErrorInvalidAccessToken;
    case 404:
        return ErrorNotFound;
    case 409:
        return ErrorConflict;
    case 460:
        return ErrorDuplicateNetwork;
    default:
        return ErrorOtherReason;
    }
}

Player::Player(std::weak_ptr<Session> session, const Core::Wire::SessionGrant& grant)
    : SessionService("Velcor.Player", std::move(session)), m_playerId(grant.playerId), m_customerId(grant.customerId) {
    TakeNetworks(grant.networks);
}

void Player::TakeNetworks(const Core::Wire::Texts& networks) {
    for (const auto& [name, userId] : networks) {
        // Adds or overwrites but removes nothing: a network that the answer leaves out stays in
        // the map. Names that ProviderNamed does not know are skipped.
        if (const auto provider = ProviderNamed(name)) m_networks[*provider] = userId;
    }
}

// True means that the caller has to stop. Without a live session it returns false even when the id
// is empty, which leaves that case to the request that follows.
bool Player::RefuseWithoutId(const char* text, const FailureCallback& failure) {
    if (!m_playerId.empty() || !LiveSession()) return false;
    Engine::Log::warning(text);
    Queue([failure] { failure(ErrorCode::ErrorOtherReason); });
    return true;
}

void Player::AddNetwork(const NetworkCredentials& credentials, SuccessCallback success, FailureCallback failure) {
    Require(success, failure);
    if (RefuseWithoutId("You can't add network to dummy uninitialized player.", failure)) return;
    const std::string network = credentials.GetNetworkName();
    Call(
        Core::Wire::Link{{network, credentials.Credentials()}},
        [this, network, success, failure](const Core::Wire::LinkedNetworks& linked) {
            // An answer without the requested network counts as a failure and leaves the map as it
            // was.
            if (!linked.networks.contains(network)) return failure(ErrorCode::ErrorOtherReason);
            TakeNetworks(linked.networks);
            success();
        },
        [failure](const RequestFailure& why) { failure(PlayerErrorOf(why)); }, PlayerWithoutSession);
}

void Player::RemoveNetwork(NetworkProvider provider, SuccessCallback success, FailureCallback failure) {
    Require(success, failure);
    if (RefuseWithoutId("You can't remove network from dummy uninitialized player.", failure)) return;
    Call(
        Core::Wire::Unlink{NetworkName(provider)},
        [this, provider, success](const Core::Wire::Done&) {
            m_networks.erase(provider);
            success();
        },
        [this, provider, failure](const RequestFailure& why) {
            // The answer to an earlier attempt may have been lost.
            if (why.refusal && why.refusal->reason == Core::Wire::Refusal::Reason::NotLinked)
                m_networks.erase(provider);
            // The caller gets an error even when the entry has just been erased, so Networks()
            // tells whether the link is gone.
            failure(PlayerErrorOf(why));
        },
        PlayerWithoutSession);
}

} // namespace Velcor
