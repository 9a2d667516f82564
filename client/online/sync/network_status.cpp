/*
 * Pings the game server and, on demand, three outside addresses, and packs the results with the
 * state of session, purchases, requests and queue into one string of digits. CoPingServer is the
 * core: the automatic loop calls it with a pause between rounds, and the error popup calls it for
 * its diagnosis. Its results land in the public ping states, which GetEncodedState reads together
 * with the current values of several managers. The code is logged when it differs from the one
 * logged before.
 */
#include "client/online/sync/network_status.h"

#include "base/text.h"
#include "client/data/player.h"
#include "client/data/saves/game_settings.h"
#include "client/framework/localization/formatting.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/online/delivery/asset_update_system.h"
#include "client/online/session/session_manager.h"
#include "client/online/startup/velcor_login_system.h"
#include "client/online/sync/client_operation_manager.h"
#include "client/online/sync/game_server.h"
#include "client/online/sync/game_server_request_policy.h"
#include "client/online/sync/server_request_manager.h"
#include "core/wire/game_server.h"
#include "engine/device/network.h"
#include "engine/web/web_request.h"

namespace Dunmere {

static constexpr float PingPause = 5, ServerPingTimeout = 30, AddressPingTimeout = 5; // seconds

static void LogNetworkState(const std::string& text) { Engine::Log::info("[InternetErrorState] " + text); }

static NetworkStatus::PingStates PingStateOf(const Engine::WebRequest& request) {
    using enum NetworkStatus::PingStates;
    // The status is tested before the error text, so a 503 counts as HttpError even if the request
    // carries a text as well. A Wi-Fi login page that answers 200 with HTML ends as ResponseNotOk,
    // since the body must be exactly "ok".
    if (request.status() >= 400) return HttpError;
    if (!request.error().empty() || request.status() <= 0) return NoNetwork;
    return request.answer() == "ok" ? Ok : ResponseNotOk;
}

// Flags and enumerators as numbers, one behind the other.
template<class... Values> static std::string Digits(Values... values) {
    return (Base::toText(std::int64_t(values)) + ...);
}

void NetworkStatus::OnEnable() {
    // A loop may still be in its pause when the object is disabled and enabled again. Starting
    // another would ping twice as often.
    if (!RunPingAutomatically || (m_automaticPings && !m_automaticPings->IsFinished())) return;
    m_automaticPings = Kesmar::RunCoroutine(object(), CoPingAutomatically());
}

Task NetworkStatus::CoPingAutomatically() {
    // Setting the flag to true later does not revive a loop that has ended; that takes another
    // OnEnable.
    while (RunPingAutomatically && isActive()) {
        co_yield Kesmar::RunCoroutine(object(), CoPingServer());
        co_yield Co::Wait(PingPause);
    }
}

Task NetworkStatus::CoPingServer() {
    // Until the answer is there the code shows 0 for the server, not the result of the previous
    // round.
    PingState = PingStates::Init;
    if (!GameServerRequestPolicy::HasServer()) {
        PingState = PingStates::NoNetwork; // there is no server to ask
    } else {
        const std::string address = GameServerRequestPolicy::ServerUrl() + "/" + Core::Wire::GameServerPath::Ping;
        const auto request = std::make_shared<Engine::WebRequest>("GET", address);
        request->setHeader("Content-Type", "application/json");
        request->timeout = ServerPingTimeout;
        request->send();
        co_yield Co::Wait(request);
        PingState = PingStateOf(*request);
    }

    // Read after the server's answer, so a flag set during the ping still adds the probes to this
    // round.
    if (RunDiagnosticPings) {
        std::vector<std::string> addresses = GameSettings().probeAddresses; // the backend, a web host, a name server
        // The indexes below need exactly three entries. Missing ones become empty, which
        // CoCheckPing reports as NoNetwork, and surplus ones are cut off.
        addresses.resize(3);
        const auto probe = [this](const std::string& address, PingStates& state) {
            const auto update = [&state](PingStates now) { state = now; }; // the task ends with this object
            return Kesmar::RunCoroutine(object(), CoCheckPing(address, update));
        };
        const Kesmar::CoroutineList probes{probe(addresses[2], GoogleDNSPingState),
                                           probe(addresses[0], VelcorPingState), probe(addresses[1], GooglePingState)};
        co_yield Co::Wait(probes);
    }

    const std::string state = GetEncodedState();
    if (std::exchange(m_lastPingState, state) != state) LogNetworkState("State: " + state);
}

// The address is taken by value, because the task must own it across its waits.
Task NetworkStatus::CoCheckPing(std::string address, std::function<void(PingStates)> updateState) {
    if (address.empty()) { // not set, so there is no answer to wait for
        updateState(PingStates::NoNetwork);
        co_return;
    }
    Engine::Ping ping(address);
    updateState(PingStates::Running);
    const double start = Engine::Time::real();
    LogNetworkState("Pinging " + address);
    const auto isDone = [&ping] { return ping.isDone(); };
    // The wait ends with the answer or after five seconds, so the ping itself is asked again below
    // to tell the two apart.
    co_yield Co::WaitUntil(isDone, AddressPingTimeout);

    if (ping.isDone()) {
        const std::string seconds = Kesmar::Formatting::FormatOneDecimal(float(Engine::Time::real() - start));
        LogNetworkState("Pinging " + address + " done: " + seconds + ", ping.Time: " + Base::toText(ping.time()));
        updateState(PingStates::Ok);
    } else {
        LogNetworkState("Pinging " + address + " timed out");
        updateState(PingStates::NoNetwork);
    }
}

std::string NetworkStatus::GetEncodedState() const {
    const auto player = Player::Instance();
    const auto transport = ServerRequestManager::Instance();
    const auto queue = ClientOperationManager::Instance();
    const auto session = SessionManager::Instance();
    const bool isReachable = session->InternetReachability() != Engine::Reachability::None;
    const bool isLoggingIn = !VelcorLoginSystem::Instance()->DependencyManager().IsSystemInitialized();

    // Example: reachable, server Ok and no probes run yet gives 1, 5, 0, 0, 0 and so "15000". The
    // numbers of PingStates are part of the code, and changing them changes what a code means.
    const std::string network = Digits(isReachable, PingState, VelcorPingState, GooglePingState, GoogleDNSPingState);
    const std::string backend = Digits(
        session->HasRestorableSession(), session->IsSessionInitialized() + 2 * isLoggingIn, session->VelcorState(),
        session->VelcorErrorStatus(), session->VelcorErrorCode(), AssetUpdateSystem::Instance()->AppConfigStatus());
    return network + "-" + Digits(player->HasData(), player->HasMetaGame()) + "-" + backend + "-" +
           Digits(session->BillingStatus(), session->LastPurchaseStatus()) + "-" +
           Digits(GameServer::IsLoggedIn(), transport->LastRequestStatus(), transport->LastResponseCode()) + "-" +
           Digits(queue->CurrentSyncStatus(), queue->LastPlayerResponse());
}

} // namespace Dunmere
