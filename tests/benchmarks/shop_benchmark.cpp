// What the frame costs in which the shop opens, without drawing: the first time in a run, and from then on.
#include "benchmarks/measures.h"
#include "benchmarks/served_app.h"
#include "client/online/session/session_manager.h"
#include "client/online/startup/player_login_system.h"
#include "client/scenes/scene_manager.h"
#include "client/services/shop/shop_popup.h"
#include "client/world/world_scene.h"

#include <algorithm>
#include <cstdio>
#include <vector>

using namespace Dunmere;

int main() {
    ServedApp served;
    Engine::App& app = served.app;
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
