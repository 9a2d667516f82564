/*
 * Declares the component through which framework code reaches the login state, the access token,
 * the environment and the asset loading. The login event fires from LoggedIn, which OnAwake hands
 * to the login system.
 */
#pragma once

#include "client/data/bundles/velcor_wrapper_interface.h"
#include "client/framework/components/behaviour.h"

namespace Dunmere {

// The game's session with the backend, for the framework's components on its object.
class VelcorWrapper : public Kesmar::Behaviour, public Kesmar::IVelcorWrapper {
public:
    void OnAwake() override;

    bool IsLoggedIn() const override;
    // Given out by reference, so listeners attach to this object's own event and must not use it
    // after the object has gone.
    Engine::Event<>& OnLogin() override { return m_onLogin; }
    Token AccessToken() const override;
    bool IsAccessTokenExpired() const override;
    void GetAccessToken(std::function<void(Token)> callback, bool forceRefresh) override;
    std::string AppEnv() const override;
    void LoadAssets(const Kesmar::AssetNames& assetsToLoad, Kesmar::AssetDownloadSuccessDelegate onSuccess,
                    Kesmar::AssetDownloadFailureDelegate onFailure,
                    Kesmar::AssetDownloadProgressDelegate onProgress) override;

private:
    void LoggedIn() { m_onLogin.fire(); }

    Engine::Event<> m_onLogin;

    BOOST_DESCRIBE_CLASS(VelcorWrapper, (Kesmar::Behaviour), (), (), ())
};

} // namespace Dunmere
