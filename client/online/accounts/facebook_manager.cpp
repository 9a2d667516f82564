/*
 * Connects the game to the social network: it starts the network, passes events on to it, limits
 * its data processing, and signs the player in. `OnAwake` begins the initialisation and listens
 * for signals; `OnInitialized` sets the limit, and `OnVelcorSessionInitialized` may lift it once
 * the consents are known. `CoLogin` waits on two flags, one for the initialisation and one for a
 * login under way, so that it makes one request at a time. Account data is not kept here but asked
 * of `SignIn` when needed.
 */
#include "client/online/accounts/facebook_manager.h"

#include "base/fields.h"
#include "client/data/player.h"
#include "client/devtools/cheats/debug_popup.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/tasks/awaited.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/online/session/session_manager.h"
#include "engine/device/device.h"
#include "engine/device/sign_in.h"
#include "engine/loop/time.h"

namespace Dunmere::Facebook {

namespace Log = Engine::Log;
using Engine::SignIn;
using Engine::SocialNetwork;

static constexpr const char* NetworkName = "Facebook";

// Gives an empty account when the network is not ready or nobody is signed in, so `UserId` and
// `IdToken` need no checks of their own.
static SignIn::Account PresentAccount() {
    return SocialNetwork::isInitialised() ? SignIn::account(NetworkName).value_or(SignIn::Account())
                                          : SignIn::Account();
}

void FacebookManager::OnAwake() {
    if (SocialNetwork::isInitialised()) {
        // On `OSXPlayer` neither branch runs: `m_isInitializing` stays false, and a login ends
        // with `Error` instead of waiting.
        SocialNetwork::activateApp();
    } else if (Engine::device().platform != Engine::Platform::OSXPlayer) {
        // Set before the call, so that even a callback that runs inside it leaves the flag false.
        m_isInitializing = true;
        SocialNetwork::initialise(Base::Callback<void()>::of<&FacebookManager::OnInitialized>(this),
                                  [](bool isGameShown) { Engine::Time::setScale(isGameShown ? 1 : 0); });
    }
    Log::info(std::string("Facebook graph API version: ") + SocialNetwork::ApiVersion);
    Signals::Register<GameEvents::SingularEventSent, &FacebookManager::OnSingularEventSent>(this);
    Signals::Register<GameEvents::VelcorSessionInitialized, &FacebookManager::OnVelcorSessionInitialized>(this);
}

void FacebookManager::OnInitialized() {
    // Cleared before the result is tested, so that a failed start also releases the logins waiting
    // in `CoLogin`.
    m_isInitializing = false;
    Log::info(SocialNetwork::isInitialised() ? "Facebook init: True" : "Facebook init: False");
    if (!SocialNetwork::isInitialised()) return;
    Log::info("Enable LDU");
    // Comes before `activateApp`, so that the activation already falls under the limit.
    SocialNetwork::setDataProcessing({"LDU"}, 0, 0);
    SocialNetwork::activateApp();
}

void FacebookManager::OnSingularEventSent(const std::string& eventName) {
    if (SocialNetwork::isInitialised()) SocialNetwork::logEvent(eventName);
}

void FacebookManager::OnVelcorSessionInitialized() {
    // The list is not used: it is `CanSellPersonalInfo` that decides, and it is asked only after
    // the refresh has succeeded. A failed refresh changes nothing.
    const auto arrived = [](const std::vector<Velcor::Consents::Consent>&) {
        if (!SessionManager::Instance()->CanSellPersonalInfo() || !SocialNetwork::isInitialised()) {
            return Log::info("No consent, keep LDU enabled.");
        }
        Log::info("Disable LDU");
        SocialNetwork::setDataProcessing({});
    };
    SessionManager::Instance()->RefreshConsents("", arrived, [](Velcor::Consents::ErrorCode, const std::string&) {
        Log::warning("Error while refreshing consents for LDU.");
    });
}

// The sign-in

bool FacebookManager::IsNetworkAvailable() const {
    // In production the network is not offered, whatever the configuration says, and the player is
    // not even asked for.
    return !BuildInfo::IsProduction() && Player::Instance()->MasterConfig()->clientConfig.facebookSignInEnabled;
}

bool FacebookManager::IsLoggedIn() { return SignIn::account(NetworkName).has_value(); }

void FacebookManager::Login(LoginCallback callback) { Kesmar::RunCoroutine(object(), CoLogin(std::move(callback))); }

// A second login started during a first one waits for it. If the first succeeds, the second finds
// the account and reports `Success` without a request; if the first is cancelled, the second makes
// a request of its own.
Task FacebookManager::CoLogin(LoginCallback callback) {
    using enum NetworkProviderManagerResult;
    while (m_isInitializing || m_isLoggingIn) co_yield nullptr;
    if (!SocialNetwork::isInitialised()) { // the player would wait for ever
        Log::info("Facebook login errored out: there is no connection to the network");
        callback(Error);
        co_return;
    }
    if (IsLoggedIn()) {
        callback(Success);
        co_return;
    }

    // No `co_yield` lies between the end of the waiting loop and this line, so two coroutines
    // cannot both get past the test.
    m_isLoggingIn = true;
    const Kesmar::Awaited<SignIn::Answer> answer;
    SignIn::request(NetworkName, answer);
    while (!answer) co_yield nullptr;
    // Cleared before the callback runs, so a callback that logs in again does not find this login
    // still under way.
    m_isLoggingIn = false;

    const SignIn::Outcome outcome = answer->outcome;
    // Whatever is neither success nor error counts as cancelled.
    const auto result = outcome == SignIn::Outcome::Success ? Success
                        : outcome == SignIn::Outcome::Error ? Error
                                                            : Canceled;
    if (result == Error) Log::info("Facebook login errored out: " + answer->error);
    Log::info("Facebook login result:\n" + std::string(Base::enumName(result)));
    callback(result);
}

void FacebookManager::CompleteLogin(PlayerData& data) {
    data.facebookUserId = UserId();
    data.facebookAccessToken = IdToken();
    // Fired last, so that listeners find the id and token already in the data.
    Signals::Fire<GameEvents::FacebookLoggedIn>();
}

void FacebookManager::Logout() { SignIn::signOut(NetworkName); }
std::string FacebookManager::UserId() const { return PresentAccount().userId; }
std::string FacebookManager::IdToken() const { return PresentAccount().token; }

std::optional<Velcor::NetworkCredentials> FacebookManager::CreateCredentials() const {
    return Velcor::FacebookNetworkCredentialsBuilder::Create(IdToken());
}

void FacebookManager::ForceExpireAccessToken(std::function<void()> callback) {
    const auto finish = [callback](const std::string& title, const std::string& message) {
        DebugPopup::Show(title, message);
        if (callback) callback();
    };
    if (!BuildInfo::HasCheats("To expire the access token") || !IsLoggedIn()) {
        return finish("Failed", "Not logged in to Facebook or access token has already expired");
    }
    // The account is signed out only after the permissions are revoked; on an error it stays
    // signed in. `finish` is copied into the callback because the answer may come after this
    // method has returned.
    SocialNetwork::revokePermissions([finish](const std::string& error) {
        if (!error.empty()) return finish("Failed", error);
        SignIn::signOut(NetworkName);
        finish("Success", "Facebook access token has been forcibly expired");
    });
}

} // namespace Dunmere::Facebook
