#include "client/services/shop/shop_landing_item.h"

#include "client/framework/signals/game_events.h"
#include "client/framework/views/popup_host.h"
#include "client/online/session/session_manager.h"
#include "client/services/shop/shop_controller.h"
#include "client/services/shop/shop_popup.h"
#include "client/world/hud/main_hud.h"
#include "client/world/world_scene.h"

namespace Highfold::Shop {

void ShopLandingItem::Init() {
    Signals::Register<Dunmere::GameEvents::StateUpdatedFromServer, &ShopLandingItem::GoodsMayHaveArrived>(this);
}

void ShopLandingItem::GoodsMayHaveArrived() {
    const auto world = Dunmere::WorldScene::Instance();
    if (!world || world->IsEntryFlow()) return; // the next landing shows them
    if (RequireSequence()) Engine::start(world, LandingSequence());
}

// Without the catalogue the goods could not be shown.
bool ShopLandingItem::RequireSequence() const {
    return ShopController::HasPendingBundles() && Dunmere::SessionManager::Instance()->IsBillingInitialized();
}

// An open shop has shown what waited as it opened. What comes later waits until it has closed.
Engine::Routine ShopLandingItem::LandingSequence() {
    bool isPutOff = false; // who closes the display of goods does not see it again at once
    while (Dunmere::WorldScene::IsPlayerBusy()) {
        if (const auto shop = Kesmar::UI::PopupHost::Get<ShopPopup>()) isPutOff = shop->IsDisplayingPurchase();
        co_yield Engine::NextFrame();
    }
    if (isPutOff || !RequireSequence()) co_return;

    const auto popup = Kesmar::UI::PopupHost::Show<ShopPopup>();
    const auto controller = std::make_shared<ShopController>(popup, std::make_unique<BillingWrapper>());
    popup->Setup(controller, nullptr);
    popup->Hide();
    const auto hud = MainHud::Instance();
    hud->Coin()->SetBar(true);
    controller->CheckForConsumables(nullptr);

    while (ShopController::IsOpen()) co_yield Engine::NextFrame();
    hud->Coin()->Reset();
}

} // namespace Highfold::Shop
