/*
 * Declares the platform's sign-in as one INetworkProviderManager, so that code such as the login
 * popup can use it without knowing the network. Its state goes to LoggingIn with each Login and on
 * to LoggedIn or LoggedOut with the answer.
 */
#pragma once

#include "client/common.h"
#include "client/framework/components/singleton_behaviour.h"
#include "client/online/accounts/network_provider_manager.h"
#include "engine/device/sign_in.h"

namespace Dunmere {

// The sign-in of the platform. It asks the player each time.
class AppleSignInManager : public Kesmar::SingletonBehaviour<AppleSignInManager, Kesmar::SingletonScopeGame>,
                           public INetworkProviderManager {
public:
    enum class State : int { LoggedOut = 0, LoggingIn = 1, LoggedIn = 2 };
    BOOST_DESCRIBE_NESTED_ENUM(State, LoggedOut, LoggingIn, LoggedIn)

    static bool IsLoggingIn() { return IsInstantiated() && Instance()->m_state == State::LoggingIn; }
    // Instance() is reached only when a manager exists; with none, the answer is simply false.
    static bool IsLoggedIn() { return IsInstantiated() && Instance()->m_state == State::LoggedIn; }

    AccountType SessionAccountType() const override { return AccountType::Apple; }
    bool IsNetworkAvailable() const override;
    void Login(LoginCallback callback) override;
    void CompleteLogin(PlayerData& data) override;
    void Logout() override;
    // Empty until a login has succeeded, and again after Logout.
    std::string UserId() const override { return m_userId; }
    std::string IdToken() const override { return m_identityToken; }
    std::optional<Velcor::NetworkCredentials> CreateCredentials() const override;
    Velcor::NetworkProvider Provider() const override { return Velcor::NetworkProvider::ProviderSignInWithApple; }

private:
    // The one place that sets LoggedIn, and only for an answer with a user id.
    NetworkProviderManagerResult TakeAnswer(const Engine::SignIn::Answer& answer);

    State m_state = State::LoggedOut;
    // Filled together by a successful answer and emptied together by Logout.
    std::string m_userId, m_identityToken, m_authorizationCode;

    BOOST_DESCRIBE_CLASS(AppleSignInManager, (Kesmar::Behaviour), (), (), ())
};

} // namespace Dunmere
