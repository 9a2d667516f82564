#pragma once

#include "client/data/bundles/velcor_wrapper_interface.h"
#include "client/framework/components/behaviour.h"

namespace Dunmere {

// The game's session with the backend, for the framework's components on its object.
// TODO(first version): nobody is logged in, and every request fails.
class VelcorWrapper : public Kesmar::Behaviour, public Kesmar::IVelcorWrapper {
public:
    bool IsLoggedIn() const override { return false; }
    Engine::Event<>& OnLogin() override { return m_onLogin; }
    Token AccessToken() const override { return {}; }
    bool IsAccessTokenExpired() const override { return true; }
    void GetAccessToken(std::function<void(Token)> callback, bool forceRefresh) override;
    std::string AppEnv() const override { return {}; }
    void LoadAssets(const Kesmar::AssetNames& assetsToLoad, Kesmar::AssetDownloadSuccessDelegate onSuccess,
                    Kesmar::AssetDownloadFailureDelegate onFailure,
                    Kesmar::AssetDownloadProgressDelegate onProgress) override;

private:
    Engine::Event<> m_onLogin;

    BOOST_DESCRIBE_CLASS(VelcorWrapper, (Kesmar::Behaviour), (), (), ())
};

} // namespace Dunmere
