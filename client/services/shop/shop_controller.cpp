/*
 * Carries a purchase from the catalogue to the claimed bundle. A press goes through
 * OnAttemptPurchase to billing, whose answer returns in OnSuccess or OnError; the view then shows
 * the goods and calls the static flush and claim steps itself. Bundles left by earlier purchases
 * take the same way through the view, one after the other, in CoReplayBundles.
 * m_isProcessingPurchase admits one purchase at a time and is cleared by both answers. Dispose
 * drops the view and the billing, after which a late answer turns to a reopened shop or a general
 * error popup.
 */
#include "client/services/shop/shop_controller.h"

#include "base/fields.h"
#include "base/text.h"
#include "client/data/player.h"
#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/tasks/awaited.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/views/popup_host.h"
#include "client/level/game_scene.h"
#include "client/level_ui/inventory/inventory_system.h"
#include "client/online/session/session_manager.h"
#include "client/online/sync/client_operation_manager.h"
#include "client/online/sync/game_server.h"
#include "client/online/sync/game_server_request_policy.h"
#include "client/scenes/scene_manager.h"
#include "client/services/shop/shop_popup.h"
#include "client/world/hud/main_hud.h"
#include "engine/device/network.h"

#include <algorithm>
#include <map>

namespace Highfold::Shop {

using Dunmere::Analytics;
using Dunmere::ClientOperationManager;
using Dunmere::NetworkErrorPopup;
using Kesmar::UI::PopupHost;
using ErrorCode = Velcor::Billing::ErrorCode;

// A bundle may have a good that only a newer configuration knows. It waits for that, since its claim would fail and
// leave the shop open without a way out.
static GenericList<std::shared_ptr<ItemBundle>> PendingBundles() {
    const auto player = Dunmere::Player::Instance();
    const auto isUnknown = [&economy = player->MasterConfig()->economyConfig](const auto& good) {
        return !economy.FindConsumable(good.type);
    };
    return player->GetMetaGame()->GetBundles(ItemBundle::SourceType::HardIAP).FindAll([&](const auto& bundle) {
        // A bundle without a list of consumables passes, while a single unknown good holds back
        // the whole bundle.
        return !bundle->consumables || std::ranges::none_of(*bundle->consumables, isUnknown);
    });
}

static std::shared_ptr<ItemBundle> PendingBundle(const std::string& productName) {
    for (const auto& bundle : PendingBundles()) {
        // The case of the letters is ignored, as in the wrapper's index, so "bundle1" matches a
        // product called "Bundle1".
        if (Base::equalIgnoringCase(bundle->id, productName)) return bundle;
    }
    return nullptr;
}

// Opening

Ref<ShopPopup> ShopController::OpenShop(ShopOpenSource openSource, Action onClose) {
    // Leaving before the source is stored keeps the source of the shop that is already open.
    if (IsOpen()) return nullptr;
    *m_openSource = openSource;
    const auto popup = PopupHost::Show<ShopPopup>();
    // The controller needs the popup as its view and the popup needs the controller for its
    // content, hence show first and set up second. It has to be owned by a shared pointer, because
    // the calls below use shared_from_this, which throws otherwise.
    const auto controller = std::make_shared<ShopController>(popup, std::make_unique<BillingWrapper>());
    popup->Setup(controller, std::move(onClose));
    // In a level no landing brings what could not be fetched behind an earlier purchase.
    if (!controller->CheckForConsumables(nullptr) && Dunmere::GameScene::Instance()) controller->FetchOwedGoods();
    return popup;
}

bool ShopController::IsOpen() { return PopupHost::IsOpen<ShopPopup>(); }

ShopController::ShopController(Ref<IShopView> shopView, std::unique_ptr<IBilling> billing)
    : m_view(shopView), m_billing(std::move(billing)) {
    const auto* const products = m_billing->GetProducts();
    if (!products) {
        Engine::Log::info("No product in shop");
        return;
    }
    std::map<std::string, const Velcor::Product*> byName; // of two with one name the first stays
    // The map also sorts the catalogue, by text and not by number: "bundle10" comes before
    // "bundle2". Its pointers lead into the session's list and are not kept beyond this
    // constructor.
    for (const Velcor::Product& product : *products) byName.emplace(Base::lower(product.VirtualProductName), &product);
    for (const auto& [name, product] : byName) m_shopProducts.push_back(ShopProduct::Of(*product));
}

// The object may live on in callbacks of the store, so a null m_view is the mark of a closed shop
// that the purchase methods test.
void ShopController::Dispose() {
    m_shopProducts.clear();
    m_view = nullptr;
    m_billing.reset();
}

// The catalogue

bool ShopController::IsValidCatalog() const {
    // False after Dispose, since the billing is gone then. An empty product list counts as no
    // catalogue too.
    return m_billing && m_billing->IsInitialized() && m_billing->GetProducts() && !m_billing->GetProducts()->empty();
}

// The word must be in lower case, because only the product names are lowered before the search.
// "CoinPack1" is found by "coin", and a name holding both words would appear among the bundles as
// well as the coins.
std::vector<ShopProduct> ShopController::ProductsCalled(std::string_view word) const {
    std::vector<ShopProduct> products = m_shopProducts;
    std::erase_if(products, [&](const ShopProduct& product) {
        return Base::lower(product.Name).find(word) == std::string::npos;
    });
    return products;
}

// Case matters here, unlike in the wrapper's lookup. The pointer leads into m_shopProducts and is
// void once Dispose clears the list.
const ShopProduct* ShopController::GetShopBundleByName(const std::string& name) const {
    const auto found = std::ranges::find(m_shopProducts, name, &ShopProduct::Name);
    return name.empty() || found == m_shopProducts.end() ? nullptr : &*found;
}

ShopController::Promo ShopController::GetPromoRibbonLocalization(const ShopProduct& product) const {
    for (const auto& ribbon : m_billing->PromoRibbonValues()) {
        // The first ribbon with the product's name wins, and its text key gets the "SHOP/" prefix.
        if (Base::equalIgnoringCase(ribbon.name, product.Name)) return {"SHOP/" + ribbon.localization, ribbon.color};
    }
    return {};
}

// The store

void ShopController::OnAttemptPurchase(const ShopProduct& product) {
    if (!m_view) return;
    if (m_isProcessingPurchase) return Engine::Log::info("Attempt to launch multiple purchases - Discardind this one");
    // This refusal comes before the flag is set, so the next press can try again.
    if (!Engine::Network::isReachable()) return m_view->ProcessError(ErrorCode::ErrorNetwork, nullptr);

    m_isProcessingPurchase = true;
    Engine::Log::info("-----Attempt to purchase product " + product.Name + "-----");
    m_view->ShowLoading(); // first, since an error may be told inside the call
    const auto self = shared_from_this();
    // A purchase refused by the wrapper brings no info. This stand-by carries at least the
    // product's name into the log and the analytics.
    const Velcor::PurchaseInfo unasked{.Product = {.VirtualProductName = product.Name}};
    m_billing->Purchase(
        product.Name, [self](const Velcor::PurchaseInfo& info) { self->OnSuccess(info); },
        [self, unasked](ErrorCode error, const auto& info) { self->OnError(error, info.value_or(unasked)); });
}

void ShopController::OnSuccess(const Velcor::PurchaseInfo& info) {
    const ShopProduct product = ShopProduct::Of(info.Product);
    Engine::Log::info("----- Success on " + product.ToString() + " -----");
    Dunmere::SessionManager::Instance()->SetPurchaseStatus(info.Status);
    ClientOperationManager::Instance()->AddPendingWalletRequest();
    // The player may close the display before its own flush. That one sends nothing if it finds this one under way.
    ClientOperationManager::Instance()->Flush(nullptr, ClientOperationManager::RequestType::WalletOptional);

    // A new wrapper is made because Dispose may already have reset m_billing when the store
    // answers.
    const std::vector<Velcor::Consumable> wallet = BillingWrapper().GetConsumables();
    // If the wallet has no entry of this name, the analytics event goes out with null purchase
    // details.
    const auto entry = std::ranges::find(wallet, product.Name, &Velcor::Consumable::VirtualProductName);
    Dunmere::Player::Instance()->SavePurchaseShopSource(product.Name, *m_openSource);
    Analytics::IAPPurchased(&info.Product, entry != wallet.end() ? &entry->PurchaseDetails : nullptr, info.PurchaseId);

    m_isProcessingPurchase = false;
    if (const auto view = m_view ? m_view : ReopenShop()) view->ProcessSuccess(product, nullptr, false);
}

// For a purchase that succeeds after its shop has closed. None while there is no HUD for the goods to fly into.
Ref<IShopView> ShopController::ReopenShop() {
    const auto hud = MainHud::Instance();
    if (!IsOpen() && hud && !Dunmere::SceneManager::Instance()->IsChangingScene()) {
        // A level shows its coin bar only along with an offer.
        const auto level = Dunmere::GameScene::Instance();
        const bool hadCoinBar = hud->Coin()->IsOnScreen();
        if (level) level->ShowCoinBar(true);
        // The popup on top is captured before the request opens the shop, so it is the one beneath
        // the shop. Afterwards the level keeps its coin bar if the bar was on screen before and
        // that popup is still there; in the other cases the bar is hidden again.
        hud->ShopRequest([level, hadCoinBar, offer = PopupHost::TopmostPopup()] {
            if (level) level->ShowCoinBar(hadCoinBar && offer);
        });
    }
    return PopupHost::Get<ShopPopup>();
}

void ShopController::OnError(ErrorCode error, const Velcor::PurchaseInfo& info) {
    const std::string name(Base::enumName(error));
    Engine::Log::error("----- Error with " + name + " - info: " + info.ToString() + " -----");
    Analytics::IAPPurchaseFailed(info, name);
    Dunmere::SessionManager::Instance()->SetPurchaseStatus(info.Status); // before a popup shows the code with it
    // Without this, a failed purchase would make OnAttemptPurchase discard all later presses in
    // the same shop.
    m_isProcessingPurchase = false;
    if (m_view) return m_view->ProcessError(error, nullptr);
    using enum NetworkErrorPopup::Message;
    NetworkErrorPopup::Show(error == ErrorCode::ErrorNetwork ? ConnectionError : VelcorPurchaseTimeout);
}

// The game server

void ShopController::FlushAfterPurchase(const std::string& productName, OnFlushComplete onComplete) {
    if (!Engine::Network::isReachable()) return onComplete(FlushResult::Error);
    Engine::Log::info("------Start flush");

    // Leaves the wallet request pending, so that a later flush can ask again for goods that have
    // not come. FetchOwedGoods looks for exactly this mark.
    const auto giveUp = [onComplete](FlushResult result) {
        onComplete(result);
        ClientOperationManager::Instance()->AddPendingWalletRequest();
    };
    // A retry starts from the top, including the network check, and keeps the same callback, so
    // the caller still hears one final result.
    const auto answered = [=](bool retry) {
        retry ? FlushAfterPurchase(productName, onComplete) : giveUp(FlushResult::Error);
    };
    // Read before the flush, since the login changes the answer. For a player who is not logged
    // in, the first success may bring no bundle because the wallet was not asked for; the method
    // then runs once more, now logged in, and only a second success without a bundle counts as
    // None.
    const bool isLogin = !Dunmere::GameServer::IsLoggedIn(); // which does not ask for the wallet
    const auto flushed = [=](Dunmere::ServerRequestStatus status) {
        if (status != Dunmere::ServerRequestStatus::Success) {
            Dunmere::GameServerRequestPolicy::ShowNetworkErrorPopup(NetworkErrorPopup::Message::PurchaseSyncError, true,
                                                                    answered);
        } else if (!PendingBundle(productName)) {
            isLogin ? FlushAfterPurchase(productName, onComplete) : giveUp(FlushResult::None);
        } else {
            Engine::Log::info("Purchase went through to server: " + productName);
            onComplete(FlushResult::Success);
        }
    };
    ClientOperationManager::Instance()->Flush(flushed, ClientOperationManager::RequestType::WalletOptional);
}

void ShopController::ClaimBundle(const std::string& productName) {
    using Dunmere::InventorySystem;
    // The shared pointer keeps the bundle alive, so its consumables can still be logged after the
    // claim.
    const auto bundle = PendingBundle(productName);
    if (!bundle) return;
    Dunmere::Player::Instance()->GetMetaGame()->ClaimBundle(bundle->id);
    const auto inventory = InventorySystem::Instance();
    inventory->NotifyConsumablesUpdated(); // else the coin bar would fall back to its old number for a frame
    if (bundle->consumables) {
        inventory->LogGained(*bundle->consumables, InventorySystem::GainType::Paid, InventorySystem::GainAction::IAP,
                             InventorySystem::GainSource::Shop, productName);
    }
    AudioWrappers::Core::AudioWrapper::Post("SFX/UI/Purchase");
}

// What earlier purchases have left

bool ShopController::HasPendingBundles() { return Engine::Network::isReachable() && PendingBundles().Count() > 0; }

bool ShopController::CheckForConsumables(Action onComplete) {
    // On false the action is dropped and never runs, so a caller that waits for it must look at
    // the result.
    if (!HasPendingBundles() || !IsValidCatalog()) return false; // without the catalogue they could not be shown
    // The coroutine runs on the player's object, not on the popup's, so it can notice the shop
    // closing and still run its action.
    Kesmar::RunCoroutine(Dunmere::Player::Instance()->object(),
                         CoReplayBundles(shared_from_this(), std::move(onComplete)));
    return true;
}

void ShopController::FetchOwedGoods() {
    const auto queue = ClientOperationManager::Instance();
    if (!queue->HasPendingWalletRequest()) return;
    const auto fetched = [self = shared_from_this()](Dunmere::ServerRequestStatus) {
        // The status is not looked at, because CheckForConsumables checks for itself whether
        // bundles wait. During a purchase nothing is replayed, as the view shows one product at a
        // time.
        if (self->m_view && !self->m_isProcessingPurchase) self->CheckForConsumables(nullptr);
    };
    queue->Flush(fetched, ClientOperationManager::RequestType::WalletOptional);
}

Task ShopController::CoReplayBundles(std::shared_ptr<ShopController> self, Action onComplete) {
    // The list is taken once at the start, since claims change what is pending while the loop
    // runs.
    const auto bundles = PendingBundles();
    for (const auto& bundle : bundles) {
        const Velcor::Product* const product = self->m_billing->GetProductWithName(bundle->id);
        if (product) {
            const Kesmar::Awaited<> isDone;
            self->m_view->ProcessSuccess(ShopProduct::Of(*product), isDone, false);
            while (!isDone && self->m_view) co_yield nullptr;
            // The view completes after a failure too, so a bundle that is still pending is the
            // sign that its claim has not happened. Breaking off also keeps the next round from
            // using m_billing, which Dispose resets together with the view.
            if (!self->m_view || PendingBundle(bundle->id)) break; // closed, or failed: the next landing tries again
        } else {
            ClaimBundle(bundle->id); // it is no longer sold, so there is nothing to show
        }
        // Reached after a claim in either branch. The product is null for a bundle no longer sold,
        // and the bundle's id takes the place that the purchase id has in OnSuccess.
        Analytics::IAPPurchased(product, nullptr, bundle->id);
    }
    // Runs after a break as well, so the action means that the replay has ended, not that all
    // bundles were claimed.
    if (onComplete) onComplete();
}

} // namespace Highfold::Shop
