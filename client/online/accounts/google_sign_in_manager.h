/*
 * Offers the games services' sign-in as a game-wide singleton behind the interface that the other
 * networks share. When the object wakes, `OnAwake` runs `Initialize`, which reads the two ids and
 * decides whether a login is possible.
 */
#pragma once

#include "client/common.h"
#include "client/framework/components/singleton_behaviour.h"
#include "client/online/accounts/network_provider_manager.h"

namespace Highfold {

// The sign-in with the games services. It is offered only when its template says who the app is to them.
class GoogleSignInManager : public Kesmar::SingletonBehaviour<GoogleSignInManager, Kesmar::SingletonScopeGame>,
                            public Dunmere::INetworkProviderManager {
public:
    static constexpr const char* NetworkName = "Google"; // by which `Engine::SignIn` knows them

    // The ids must be filled in by now, as this is the only call to `Initialize`.
    void OnAwake() override { Initialize(); }

    bool IsInitialized() const { return m_isInitialized; }
    bool Connected() const;
    const std::string& WebClientId() const { return m_webClientId; }
    const std::string& ApplicationId() const { return m_applicationId; }

    Dunmere::AccountType SessionAccountType() const override { return Dunmere::AccountType::Google; }
    bool IsNetworkAvailable() const override;
    void Login(LoginCallback callback) override;
    void CompleteLogin(Dunmere::PlayerData& data) override;
    void Logout() override;
    std::string UserId() const override;
    std::string IdToken() const override;
    std::optional<Velcor::NetworkCredentials> CreateCredentials() const override;
    Velcor::NetworkProvider Provider() const override { return Velcor::NetworkProvider::ProviderGoogle; }

private:
    void Initialize();
    // Takes the callback by value, since the coroutine goes on after `Login` has returned.
    Task CoLogin(LoginCallback callback);

    // No method writes these; they are listed in the description below so that they can be filled
    // from outside.
    std::string m_webClientId, m_applicationId;
    // True only if neither id is empty, and once true it stays so.
    bool m_isInitialized = false;

    BOOST_DESCRIBE_CLASS(GoogleSignInManager, (Kesmar::Behaviour), (), (), (m_webClientId, m_applicationId))
};

} // namespace Highfold
