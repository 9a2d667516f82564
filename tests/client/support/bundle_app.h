#pragma once

#include "client/data/bundles/velcor_wrapper_interface.h"
#include "client/framework/components/behaviour.h"
#include "support/test_app.h"

#include <deque>
#include <string>

namespace Dunmere {

// A backend whose requests wait until the test answers them.
class ScriptedVelcor : public Kesmar::Behaviour, public Kesmar::IVelcorWrapper {
public:
    struct Request {
        Kesmar::AssetNames names;
        Kesmar::AssetDownloadSuccessDelegate succeed;
        Kesmar::AssetDownloadFailureDelegate fail;
        Kesmar::AssetDownloadProgressDelegate progress;
    };
    std::deque<Request> requests;

    void logIn();
    void deliver();                         // answers the oldest request with the server's files
    void deliver(const std::string& bytes); // or with these bytes in each file
    void fail();
    Request take();

    bool IsLoggedIn() const override { return m_isLoggedIn; }
    Engine::Event<>& OnLogin() override { return m_onLogin; }
    Token AccessToken() const override { return {}; }
    bool IsAccessTokenExpired() const override { return true; }
    void GetAccessToken(std::function<void(Token)>, bool) override {}
    std::string AppEnv() const override { return {}; }
    void LoadAssets(const Kesmar::AssetNames& names, Kesmar::AssetDownloadSuccessDelegate onSuccess,
                    Kesmar::AssetDownloadFailureDelegate onFailure,
                    Kesmar::AssetDownloadProgressDelegate onProgress) override {
        requests.push_back({names, onSuccess, onFailure, onProgress});
    }

private:
    bool m_isLoggedIn = false;
    Engine::Event<> m_onLogin;
};

// A copy of the game's content that a test may change, with three small bundles in place of the game's own:
// "cutscene_Pier" has the scene "Pier" and needs "props", and "cutscenes_data" stands alone.
class BundleContent {
public:
    BundleContent();
    ~BundleContent();

    static std::string folder();
    static std::string delivered() { return folder() + "/../delivered"; }
    static void write(const std::string& name, std::string_view bytes); // a path below the folder
};

// The game with that content, shipped and delivered as the build does it, and with a scripted backend.
class BundleApp : BundleContent, public Engine::TestApp {
public:
    explicit BundleApp(Engine::Drawing drawing = Engine::Drawing::Off);

    void restartManager(); // as at the next start of the game
    // The server gets another version of "props", with the asset "Anchor" in it, and the game hears of it at a login.
    void updateProps();

    Engine::Ref<ScriptedVelcor> velcor;
};

} // namespace Dunmere
