/*
 * Signs in through the platform and keeps the user id and tokens it answers with. Login asks
 * Engine::SignIn, and TakeAnswer turns the answer into success, cancel or error and sets m_state
 * to match. After a success, CompleteLogin and CreateCredentials pass on what was stored, until
 * Logout empties it.
 */
#include "client/online/accounts/apple_sign_in_manager.h"

#include "base/fields.h"
#include "base/pack/crypto.h"
#include "client/data/player.h"
#include "engine/device/dialogs.h"

namespace Dunmere {

namespace Log = Engine::Log;

static constexpr const char *AppleNetworkName = "Apple", *AppleCancelCode = "1001";

bool AppleSignInManager::IsNetworkAvailable() const {
    return Engine::Dialogs::areSupported() && Player::Instance()->MasterConfig()->clientConfig.appleSignInEnabled;
}

void AppleSignInManager::Login(LoginCallback callback) {
    m_state = State::LoggingIn;
    Engine::SignIn::request(AppleNetworkName, [manager = Ref(this), callback](const Engine::SignIn::Answer& answer) {
        // If the manager is gone by the time the answer comes, the callback is not run at all.
        if (manager) callback(manager->TakeAnswer(answer));
    });
}

NetworkProviderManagerResult AppleSignInManager::TakeAnswer(const Engine::SignIn::Answer& answer) {
    const bool hasUser = !answer.account.userId.empty();
    // Serves the log lines only; the result rests on hasUser and the error text.
    const std::string credentialState = hasUser ? "Authorized" : "NotFound";
    // A cancel takes on the code "1001" in place of its own error, so one search below finds both
    // a canceled outcome and an error text that contains the code.
    const std::string error = answer.outcome == Engine::SignIn::Outcome::Canceled ? AppleCancelCode : answer.error;
    if (BuildInfo::Get()->cheats) Log::info("Apple sign-in response:\n" + credentialState + " " + error);

    // Set ahead of the returns below, so that a cancel or an error also ends LoggingIn.
    m_state = hasUser ? State::LoggedIn : State::LoggedOut;
    Log::info("Apple sign-in state: " + std::string(Base::enumName(m_state)));
    if (!hasUser && error.find(AppleCancelCode) != error.npos) return NetworkProviderManagerResult::Canceled;
    // An error that comes along with a user id is logged, yet the login still succeeds.
    if (!error.empty()) Log::error("Sign in with Apple failed with state " + credentialState + ": " + error);
    if (!hasUser) return NetworkProviderManagerResult::Error;

    m_userId = answer.account.userId;
    m_identityToken = answer.account.token;
    m_authorizationCode = Base::Pack::hex(Base::Pack::randomBytes(16)); // the pretend sign-in has none to give
    return NetworkProviderManagerResult::Success;
}

void AppleSignInManager::CompleteLogin(PlayerData& data) { data.appleIdentityToken = m_identityToken; }

void AppleSignInManager::Logout() {
    Engine::SignIn::signOut(AppleNetworkName);
    m_state = State::LoggedOut;
    m_userId = m_identityToken = m_authorizationCode = "";
}

std::optional<Velcor::NetworkCredentials> AppleSignInManager::CreateCredentials() const {
    return Velcor::SignInWithAppleNetworkCredentialsBuilder::Create(m_identityToken, m_authorizationCode);
}

} // namespace Dunmere
