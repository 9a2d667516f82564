/*
 * Signs the player in through `Engine::SignIn` and makes the backend credentials from the account.
 * `Initialize` must have found both ids before `IsNetworkAvailable` can be true or `CoLogin` goes
 * ahead. `CoLogin` turns the answer into a status text, waits for that text frame by frame and
 * then reports one result. The account is not stored here; each method asks `SignIn` for it
 * afresh.
 */
#include "client/online/accounts/google_sign_in_manager.h"

#include "client/data/player.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "engine/device/sign_in.h"

#include <stdexcept>

namespace Highfold {

using Engine::SignIn;

static void LogOfGoogle(const std::string& text) { Engine::Log::info("[GoogleSignInManager] " + text); }

// The result must not be empty, since `CoLogin` takes an empty status to mean that no answer has
// come. Of the error texts only "NetworkError" is kept: an error of "Timeout" would become
// "Failed".
static std::string GoogleStatusOf(const SignIn::Answer& answer) {
    if (answer.outcome == SignIn::Outcome::Success) return "Success";
    if (answer.outcome == SignIn::Outcome::Canceled) return "Canceled";
    return answer.error == "NetworkError" ? answer.error : "Failed";
}

void GoogleSignInManager::Initialize() {
    // Throws only after a successful run. A run that lacked an id leaves the flag false, so
    // another may follow.
    if (m_isInitialized) throw std::logic_error("GoogleSignInManager is already initialized");
    LogOfGoogle("Initializing Google Play Platforn.");
    if (m_webClientId.empty()) LogOfGoogle("WebClientId for play service authentication not initialized.");
    if (m_applicationId.empty()) LogOfGoogle("ApplicationId for play service authentication not initialized.");
    m_isInitialized = !m_webClientId.empty() && !m_applicationId.empty();
}

bool GoogleSignInManager::Connected() const { return SignIn::account(NetworkName).has_value(); }

bool GoogleSignInManager::IsNetworkAvailable() const {
    // The flag is tested first, so the player's configuration is not read without both ids.
    return m_isInitialized && Dunmere::Player::Instance()->MasterConfig()->clientConfig.googleSignInEnabled;
}

void GoogleSignInManager::Login(LoginCallback callback) {
    Kesmar::RunCoroutine(object(), CoLogin(std::move(callback)));
}

Task GoogleSignInManager::CoLogin(LoginCallback callback) {
    using enum Dunmere::NetworkProviderManagerResult;
    if (!m_isInitialized) {
        LogOfGoogle("User authentication failed. GoogleSignInManager is not initialized");
        callback(Error);
        co_return;
    }
    if (Connected()) {
        LogOfGoogle("User is already authenticated. (" + UserId() + ")");
        callback(Success);
        co_return;
    }

    LogOfGoogle("Authenticating user.");
    // Shared with the request's callback, which can then still write to it if the coroutine is
    // gone before the answer comes.
    const auto status = std::make_shared<std::string>();
    SignIn::request(NetworkName, [status](const SignIn::Answer& answer) {
        *status = GoogleStatusOf(answer);
        LogOfGoogle("Authenticate completed " + *status);
    });
    LogOfGoogle("Waiting...");
    while (status->empty()) co_yield nullptr;
    LogOfGoogle("Done");

    // A success without an account is not believed: it matches neither this branch nor "Canceled",
    // and so ends as `Error`.
    if (*status == "Success" && Connected()) {
        LogOfGoogle("User authenticated. (" + UserId() + ")");
        callback(Success);
    } else if (*status == "Canceled") {
        LogOfGoogle("User authentication cancel");
        callback(Canceled);
    } else {
        // A network error differs from other failures only in the log; the caller gets `Error` for
        // both.
        if (*status == "NetworkError") LogOfGoogle("Network Error");
        callback(Error);
    }
}

void GoogleSignInManager::CompleteLogin(Dunmere::PlayerData& data) { data.googleIdentityToken = IdToken(); }

void GoogleSignInManager::Logout() {
    if (!Connected()) return;
    LogOfGoogle("Logging out of GooglelPlay.");
    SignIn::signOut(NetworkName);
}

// `Connected` is tested first because reading through an empty optional is undefined.
std::string GoogleSignInManager::UserId() const { return Connected() ? SignIn::account(NetworkName)->userId : ""; }
std::string GoogleSignInManager::IdToken() const { return Connected() ? SignIn::account(NetworkName)->token : ""; }

std::optional<Velcor::NetworkCredentials> GoogleSignInManager::CreateCredentials() const {
    // Without an account there is no token to build from, so the caller gets no credentials at
    // all.
    if (!Connected()) {
        LogOfGoogle("failed to get credentials. User is not authenticated.");
        return std::nullopt;
    }
    LogOfGoogle("getting network credentials");
    const auto credentials = Velcor::GoogleNetworkCredentialsBuilder::Create(m_webClientId, IdToken());
    LogOfGoogle("credentials fetched : " + credentials.GetNetworkName());
    return credentials;
}

} // namespace Highfold
