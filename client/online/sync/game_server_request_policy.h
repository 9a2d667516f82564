/*
 * Declares the game server's side of the transport's policy interface, together with static
 * helpers for the address and the error popup that other code can call without an instance. The
 * numbers at the end set how long and how often the transport tries. One flag remembers across
 * requests that the session was restarted because of refused tokens.
 */
#pragma once

#include "client/common.h"
#include "client/framework/components/behaviour.h"
#include "client/framework/platform/build_info.h"
#include "client/online/sync/network_error_popup.h"
#include "client/online/sync/server_request.h"

#include <functional>
#include <memory>
#include <string>

namespace Dunmere::Networking {

// Tells the transport where the game server is, how patient to be with it, and what to show the player.
class GameServerRequestPolicy : public Kesmar::Behaviour, public Kesmar::Networking::IServerRequestPolicy {
public:
    using RetryCallback = std::function<void(bool retry)>;

    static bool HasServer();        // not in Offline
    static std::string ServerUrl(); // these two throw where there is none
    static std::string GetServerUrl(BuildInfo::Environment environment);

    static Ref<NetworkErrorPopup> ShowNetworkErrorPopup(RetryCallback optionalCallback = {});
    static Ref<NetworkErrorPopup> ShowNetworkErrorPopup(NetworkErrorPopup::Message message, bool backgroundVisible,
                                                        RetryCallback optionalCallback = {});

    std::string ClientVersion() const override;
    // This counts attempts, not repeats. With 1, a timeout is not repeated silently: it leads to
    // the popup or, for a quiet request, to the caller.
    int MaxRetries() const override { return m_maxRetries; }
    float TimeoutSeconds() const override { return m_timeoutSeconds; }
    int UnauthorizedAbortLimit() const override { return m_unauthorizedAbortLimit; }
    bool UnauthorizedLimitReached() override;
    // Throws in Offline, because ServerUrl does. The slash is added here, so the path comes
    // without one in front.
    std::string GetUrl(const std::string& path) const override { return ServerUrl() + "/" + path; }
    std::unique_ptr<Kesmar::Networking::IServerRequestError>
    GetError(const Engine::WebRequest& webRequest) const override;
    void RequestStart() override {}
    void RequestSuccess() override;
    void RequestFailure() override;
    bool ShouldLogError(const Kesmar::Networking::ServerRequest& request,
                        const Engine::WebRequest& webRequest) const override;
    Running HandleConnectionError() override;
    Running HandleDeviceTimeError() override;

private:
    static Task CoShowError(NetworkErrorPopup::Message message);

    int m_maxRetries = 1;
    float m_timeoutSeconds = 60;
    // With 2, a send goes on after its first and second unauthorised answer and gives up after the
    // third, because the transport tests for more than the limit.
    int m_unauthorizedAbortLimit = 2;
    bool m_hasRestartedSession = false; // for a better token, and no request has succeeded since

    BOOST_DESCRIBE_CLASS(GameServerRequestPolicy, (Kesmar::Behaviour), (), (),
                         (m_maxRetries, m_timeoutSeconds, m_unauthorizedAbortLimit))
};

} // namespace Dunmere::Networking

namespace Dunmere {
using Networking::GameServerRequestPolicy;
}
