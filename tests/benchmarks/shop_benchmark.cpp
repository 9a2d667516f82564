// What the frame costs in which the shop opens, without drawing: the first time in a run, and from then on.
#include "benchmarks/measures.h"
#include "client/online/backend/server_settings.h"
#include "client/online/session/session_manager.h"
#include "client/online/startup/player_login_system.h"
#include "client/online/startup/scene_manager.h"
#include "client/services/shop/shop_popup.h"
#include "client/type_table.h"
#include "client/world/world_scene.h"
#include "engine/app/app.h"
#include "engine/content/files.h"
#include "engine/device/dialogs.h"
#include "engine/objects/scenes.h"
#include "server/listener.h"
#include "server/responder.h"
#include "support/test_folder.h"

#include <algorithm>
#include <cstdio>
#include <vector>

using namespace Dunmere;

int main() {
    const TestFolder folder;
    Engine::App app({.types = clientTypes, .data = folder.path()});
    const auto client = ServerSettings::Of(BuildInfo::Environment::Local);
    Server::Responder responder({.stateFolder = folder.path(),
                                 .deliveredFolder = Engine::Folders::content() + "/../delivered",
                                 .dataFolder = Engine::Folders::content() + "/server",
                                 .clientId = client.clientId,
                                 .clientSecret = client.clientSecret});
    const Server::Listener listener(responder, 0);
    ServerSettings::UseLocalServer(listener.Address());
    Engine::Dialogs::setScript([](const Engine::Dialog&) { return Engine::Dialog::Answer::Confirm; });
    Engine::Scenes::load("Splash");
    while (!PlayerLoginSystem::HasFinished() || !SessionManager::Instance()->IsBillingInitialized()) {
        app.frame(1e-4f); // so short that nothing times out
    }
    SceneManager::LoadScene<WorldScene>({}, {.showSpinner = false});
    for (int frame = 0; frame < 120; ++frame) app.frame(1 / 60.f);

    std::vector<double> costs;
    for (int opening = 0; opening < 21; ++opening) {
        Ref<Highfold::Shop::ShopPopup> shop;
        costs.push_back(milliseconds([&] {
            shop = Highfold::Shop::ShopController::OpenShop([] {});
            app.frame(1 / 60.f);
        }));
        shop->Close();
        app.frame(1 / 60.f);
    }
    const double first = costs.front();
    std::ranges::sort(costs);
    std::printf("The shop opens in %.1f ms the first time, and in %.1f ms as a rule\n", first, costs[costs.size() / 2]);
}
