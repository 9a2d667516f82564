/*
 * Answers the request transport's questions about the game server: its address in the current
 * environment, the meaning of an error body, and what to do when requests fail. Outcomes come in
 * through RequestSuccess and RequestFailure, which feed the session counters in the player's local
 * data. The flag m_hasRestartedSession links two of these calls: UnauthorizedLimitReached sets it
 * and RequestSuccess clears it. The popup functions all lead to the last ShowNetworkErrorPopup,
 * which builds the content and shows it.
 */
#include "client/online/sync/game_server_request_policy.h"

#include "base/fields.h"
#include "client/data/player.h"
#include "client/framework/platform/kesmar_config.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/views/popup_host.h"
#include "client/online/backend/server_settings.h"
#include "core/board/runtime/bounded_math.h"
#include "core/wire/game_server.h"
#include "engine/web/web_request.h"

#include <stdexcept>

namespace Dunmere::Networking {

using Kesmar::Networking::IServerRequestError;

// The address

bool GameServerRequestPolicy::HasServer() { return Player::Environment() != BuildInfo::Environment::Offline; }

std::string GameServerRequestPolicy::ServerUrl() { return GetServerUrl(Player::Environment()); }

std::string GameServerRequestPolicy::GetServerUrl(BuildInfo::Environment environment) {
    if (environment == BuildInfo::Environment::Offline) {
        throw std::runtime_error("Server url not configured for environment: Offline");
    }
    return ServerSettings::Of(environment).serverUrl + Core::Wire::GameServerPath::Root;
}

std::string GameServerRequestPolicy::ClientVersion() const { return BuildInfo::Get()->VersionWithoutEnv(); }

// Answers

std::unique_ptr<IServerRequestError> GameServerRequestPolicy::GetError(const Engine::WebRequest& webRequest) const {
    // The answer is copied into the error, so its message stays readable after the web request is
    // gone.
    struct Error : IServerRequestError {
        explicit Error(ErrorResponse answer) : response(std::move(answer)) {}
        std::string Message() const override { return response.Message(); }
        ErrorResponse response;
    };
    if (webRequest.answer().empty()) return nullptr;
    try {
        const auto response = Base::fromJson<std::optional<ErrorResponse>>(webRequest.answer());
        return response ? std::make_unique<Error>(*response) : nullptr;
    } catch (const Base::JsonError&) {
        // A body that is not the expected JSON, such as a gateway's HTML page, gives no error
        // object. The transport then falls back to the error text of the web request.
        return nullptr;
    }
}

static void CountRequest(bool isSuccess) {
    const auto player = Player::Instance();
    // Before a player's data is loaded there is nowhere to count, so such requests are left out of
    // both numbers.
    if (!player || !player->HasData()) return;
    auto& counts = player->LocalData().analytics;
    // The total grows for either outcome: three requests of which one failed add 3 here and 2 to
    // the successful ones.
    counts.sessionTotalNetworkRequests = Core::GameShared::BoundedSum(counts.sessionTotalNetworkRequests, 1);
    if (!isSuccess) return;
    counts.sessionSuccessfulNetworkRequests = Core::GameShared::BoundedSum(counts.sessionSuccessfulNetworkRequests, 1);
}

void GameServerRequestPolicy::RequestSuccess() {
    m_hasRestartedSession = false;
    CountRequest(true);
}

void GameServerRequestPolicy::RequestFailure() { CountRequest(false); }

// A gateway that fails now and then is no fault of the game, and must not end an automated run.
bool GameServerRequestPolicy::ShouldLogError(const Kesmar::Networking::ServerRequest&,
                                             const Engine::WebRequest& webRequest) const {
    return !(*Kesmar::KesmarConfig::isUnattended && webRequest.status() == 502);
}

// A server that refuses the new session's token too would have the game restart for ever.
bool GameServerRequestPolicy::UnauthorizedLimitReached() {
    // exchange sets the flag and returns its old value. The first time, the session restarts; if
    // the limit is reached again before a request has succeeded, false goes back and the transport
    // reports ServerError500 to the caller.
    if (std::exchange(m_hasRestartedSession, true)) return false;
    Engine::Log::info("Restarting session due to multiple unauthorized requests");
    Player::Instance()->RestartSession(AccountAction::None);
    return true;
}

// Popups

Running GameServerRequestPolicy::HandleConnectionError() {
    return Kesmar::RunCoroutine(object(), CoShowError(NetworkErrorPopup::Message::ConnectionError));
}

Running GameServerRequestPolicy::HandleDeviceTimeError() {
    return Kesmar::RunCoroutine(object(), CoShowError(NetworkErrorPopup::Message::DeviceTimeError));
}

Task GameServerRequestPolicy::CoShowError(NetworkErrorPopup::Message message) {
    const Ref<Kesmar::UI::Popup> popup = ShowNetworkErrorPopup(message, true);
    // The task ends with the popup, and that end is what the transport waits for before it sends
    // again.
    co_yield Co::Wait(popup);
}

Ref<NetworkErrorPopup> GameServerRequestPolicy::ShowNetworkErrorPopup(RetryCallback optionalCallback) {
    using enum NetworkErrorPopup::Message;
    const auto message = optionalCallback ? ConnectionErrorWithRetry : ConnectionError;
    return ShowNetworkErrorPopup(message, true, std::move(optionalCallback));
}

Ref<NetworkErrorPopup> GameServerRequestPolicy::ShowNetworkErrorPopup(NetworkErrorPopup::Message message,
                                                                      bool backgroundVisible,
                                                                      RetryCallback optionalCallback) {
    // value() throws for a kind without content, so a new Message needs an entry in the popup's
    // table before it can be shown here.
    Kesmar::ContentTable content = NetworkErrorPopup::GetMessageContent(message).value();
    content["backgroundVisible"] = backgroundVisible;
    if (optionalCallback) {
        // Each action holds its own copy of the callback, since the popup is still open when this
        // function has returned.
        content["OnRetry"] = [optionalCallback] { optionalCallback(true); };
        content["OnCancel"] = [optionalCallback] { optionalCallback(false); };
    }
    return Kesmar::UI::PopupHost::Show<NetworkErrorPopup>(std::move(content));
}

} // namespace Dunmere::Networking
