#pragma once

#include "client/common.h"
#include "client/framework/components/singleton_behaviour.h"
#include "client/online/accounts/network_provider_manager.h"

namespace Dunmere::Facebook {

// The sign-in with the social network. It also tells the network of the player's milestones, and limits what the
// network may do with that ("LDU") until the player has consented.
class FacebookManager : public Kesmar::SingletonBehaviour<FacebookManager, Kesmar::SingletonScopeGame>,
                        public INetworkProviderManager {
public:
    static void Init() { PreWarm(); }
    static bool IsLoggingIn() { return IsInstantiated() && Instance()->m_isLoggingIn; }
    static bool IsLoggedIn();

    void OnAwake() override;

    AccountType SessionAccountType() const override { return AccountType::Facebook; }
    bool IsNetworkAvailable() const override;
    void Login(LoginCallback callback) override;
    void CompleteLogin(PlayerData& data) override;
    void Logout() override;
    std::string UserId() const override;
    std::string IdToken() const override;
    std::optional<Velcor::NetworkCredentials> CreateCredentials() const override;
    Velcor::NetworkProvider Provider() const override { return Velcor::NetworkProvider::ProviderFacebook; }

    void ForceExpireAccessToken(std::function<void()> callback); // for developers; the callback always runs

private:
    void OnInitialized();
    void OnSingularEventSent(const std::string& eventName);
    void OnVelcorSessionInitialized();
    Task CoLogin(LoginCallback callback);

    bool m_isInitializing = false;
    bool m_isLoggingIn = false;

    BOOST_DESCRIBE_CLASS(FacebookManager, (Kesmar::Behaviour), (), (), ())
};

} // namespace Dunmere::Facebook
