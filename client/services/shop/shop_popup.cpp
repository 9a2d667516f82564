/*
 * Shows the catalogue and leads the player through the result of a purchase. Setup must come
 * first, as it stores the controller that the product buttons and the closing code use. A press
 * goes to the controller, which answers through ProcessError or ProcessSuccess. The latter runs
 * PurchaseSequence: confirmation, flush, then FlyIn, which claims the bundle once the rewards have
 * landed. m_isDisplayingPurchase guards against two displays at once and also tells the landing
 * item about goods put off, and m_activePanel remembers which product panel to hide and bring
 * back.
 */
#include "client/services/shop/shop_popup.h"

#include "base/fields.h"
#include "base/text.h"
#include "client/framework/tasks/awaited.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/views/popup_host.h"
#include "client/world/hud/main_hud.h"
#include "engine/device/network.h"
#include "engine/interface/canvas.h"

namespace Highfold::Shop {

using CheatListener = Base::Callback<void(const ShopProduct&)>;

void ShopPopup::Setup(std::shared_ptr<ShopController> shopController, Action onCloseCallback) {
    m_controller = std::move(shopController);
    InitContent();
    canvas->setSortingOrder(20);
    if (!onCloseCallback) return MakeRoomForCloseButton();
    onClose.push_back(std::move(onCloseCallback));
    ShopCoin::OnPurchase().add(CheatListener::of<&ShopPopup::HandleOnCheatPurchase>(this));
}

// The coin bar would cover the close button. When the HUD opens the shop, with a close action, it moves the bar itself.
void ShopPopup::MakeRoomForCloseButton() {
    const auto hud = MainHud::Instance();
    if (!hud) return;
    hud->Coin()->SetLeft(true);
    onClose.push_back([bar = hud->Coin()] {
        // The bar is tested because the HUD may have gone by the time the shop closes.
        if (bar) bar->SetLeft(false);
    });
}

void ShopPopup::OnDisappearing() {
    Popup::OnDisappearing();
    m_controller->Dispose(); // what the store still answers is told elsewhere
    ShowOtherPopups(true);   // before the close actions, which count on them
}

void ShopPopup::OnDestroy() {
    Popup::OnDestroy();
    ShopCoin::OnPurchase().remove(CheatListener::of<&ShopPopup::HandleOnCheatPurchase>(this));
}

ShopPopup::Action ShopPopup::CloseAction() {
    return [self = Ref<ShopPopup>(this)] { self->Close(); };
}

// The products

void ShopPopup::InitContent() {
    m_moreDealsBtn->click.add([this] { SetStartPanels(false); });
    if (SetErrorPanel()) return;
    SetLandingShopPanel();
    SetBundles();
    SetStartPanels(true);
}

bool ShopPopup::SetErrorPanel() {
    if (Engine::Network::isReachable() && m_controller->IsValidCatalog()) return false;
    m_landingContainer->setActive(false);
    m_scrollContainer->setActive(false);
    // With the close button hidden, the button of the feedback panel is the way out, which is why
    // it gets the close action.
    CloseButton()->object()->setActive(false);
    m_feedback->InitFeedback(ShopFeedback::Feedback::NetworkError, CloseAction());
    return true;
}

void ShopPopup::Offer(ShopCoin& view, const ShopProduct& product, const ShopController::Promo& promo) const {
    // The button shares ownership of the controller. A press after Dispose does nothing, because
    // the controller no longer has a view.
    const auto buy = [controller = m_controller](const ShopProduct& chosen) { controller->OnAttemptPurchase(chosen); };
    view.InitWithShopProduct(product, buy, promo.textKey, promo.color);
}

void ShopPopup::SetLandingShopPanel() {
    const auto fill = [this](const auto& slots, const std::string& name) {
        for (int number = 1; const auto& slot : slots) {
            // The number goes up even when a product is missing, so slots keep their numbers. With
            // Bundle1 and Bundle3 in the catalogue, the second slot is left as it is and the third
            // gets Bundle3.
            const ShopProduct* const product = m_controller->GetShopBundleByName(name + Base::toText(number++));
            if (product) Offer(*slot, *product);
        }
    };
    fill(m_bundles, "Bundle");
    fill(m_coins, "CoinPack");
}

void ShopPopup::SetBundles() {
    for (const ShopProduct& bundle : m_controller->BundleProducts()) {
        const auto view = Engine::instantiate(m_bundleBlueprint, m_bundleContainer);
        Offer(*view, bundle, m_controller->GetPromoRibbonLocalization(bundle));
    }
    const std::vector<ShopProduct> packs = m_controller->CoinProducts();
    // Two packs share a row: five packs make three rows, and the last row fills only its first
    // place.
    for (std::size_t i = 0; i < packs.size(); i += 2) {
        const auto row = Engine::instantiate(m_coinBundle, m_bundleContainer);
        Offer(*row->Coin1(), packs[i], m_controller->GetPromoRibbonLocalization(packs[i]));
        if (i + 1 < packs.size()) Offer(*row->Coin2(), packs[i + 1]);
    }
}

void ShopPopup::SetStartPanels(bool start) {
    m_landingContainer->setActive(start);
    m_scrollContainer->setActive(!start);
    m_activePanel = start ? m_landingContainer : m_scrollContainer;
}

void ShopPopup::Hide() {
    if (m_activePanel) m_activePanel->setActive(false);
}

// What has come of a purchase

static ShopFeedback::Feedback FeedbackFor(Velcor::Billing::ErrorCode errorCode) {
    using enum Velcor::Billing::ErrorCode;
    switch (errorCode) {
    case ErrorOther:
    case ErrorOperationFailed:
    case ErrorInsufficientItems:
        return ShopFeedback::Feedback::PurchaseFailure;
    case ErrorOperationCanceled:
        return ShopFeedback::Feedback::PurchaseCancel;
    // This also takes ErrorNotInitialized, so a purchase refused for want of billing is shown as a
    // network error.
    default:
        return ShopFeedback::Feedback::NetworkError;
    }
}

void ShopPopup::ProcessError(Velcor::Billing::ErrorCode errorCode, Action onPress) {
    m_loadingPanel->setActive(false);
    // Without an action the panel's button just hides the panel, and the player stays in the shop.
    m_feedback->InitFeedback(FeedbackFor(errorCode), std::move(onPress));
}

void ShopPopup::ProcessSuccess(const ShopProduct& product, Action onComplete, bool ignoreResponse) {
    if (!onComplete) onComplete = [] {};
    // A second call during a display shows nothing and completes at once. A replay then finds its
    // bundle still pending and stops.
    if (std::exchange(m_isDisplayingPurchase, true)) return onComplete();
    const auto finish = [this, onComplete] {
        // Cleared before onComplete, which may lead straight to the display of the next bundle.
        m_isDisplayingPurchase = false;
        ShowOtherPopups(true);
        onComplete();
    };
    Kesmar::RunCoroutine(object(), PurchaseSequence(product, finish, ignoreResponse));
}

// The product is taken by value, since the coroutine outlives the call that started it. Where it
// ends early on a closing popup, onComplete does not run.
Task ShopPopup::PurchaseSequence(ShopProduct product, Action onComplete, bool ignoreResponse) {
    using FlushResult = ShopController::FlushResult;
    co_yield nullptr;
    if (IsDisappearing()) co_return; // closed in this frame: the landing shows the goods
    m_loadingPanel->setActive(false);
    m_successContainer->object()->setActive(true);
    const Kesmar::Awaited<> isConfirmed;
    const auto view = Engine::instantiate(m_purchaseBundle, m_successContainer);
    view->InitWithPurchaseProduct(product, isConfirmed);
    while (!isConfirmed) co_yield nullptr;
    if (IsDisappearing()) co_return; // closed in this frame too

    ShowCounter(false);
    ShowOtherPopups(false);
    m_loadingPanel->setActive(true);
    const Kesmar::Awaited<FlushResult> result;
    // Here the server is not asked and success is assumed after a second. ClaimBundle later does
    // nothing unless a bundle of this name waits.
    if (ignoreResponse) {
        co_yield Co::Wait(1.f);
        result(FlushResult::Success);
    } else {
        // The result may already come inside this call, for example without a network, and then
        // the loop below does not wait.
        ShopController::FlushAfterPurchase(product.Name, result);
        while (!result) co_yield nullptr;
        Engine::Log::info("-----Flush ended with " + std::string(Base::enumName(*result)));
    }
    m_loadingPanel->setActive(false);

    if (*result == FlushResult::Success) {
        FlyIn(product, onComplete);
    } else if (*result == FlushResult::None) {
        ShowCounter(true);
        onComplete();
    } else {
        // This clears the flag, so it must run before the flag is set again. ShopLandingItem reads
        // the flag while the shop is open and, finding it set, does not reopen the shop at once.
        onComplete();
        m_isDisplayingPurchase = true; // the player has put it off, as with the cross
        ProcessError(Velcor::Billing::ErrorCode::ErrorNetwork, CloseAction());
    }
}

void ShopPopup::FlyIn(const ShopProduct& product, Action onComplete) {
    IMainHUD::Consumables rewards;
    for (const ShopItem& item : product.Items) rewards.Add({std::string(Base::enumName(item.Type())), item.Amount});
    const auto hud = MainHud::Instance();
    // What the player has seen arrive is claimed even if the shop has been closed meanwhile.
    const auto landed = [self = Ref<ShopPopup>(this), hud, name = product.Name, onComplete] {
        // The claim stands before the test of the popup and needs nothing from it but the copied
        // name.
        ShopController::ClaimBundle(name);
        if (!self) return;
        hud->Coin()->SetBar(true);
        Kesmar::RunCoroutine(self->object(), self->EndFloatingSequence(onComplete));
    };
    hud->GiveRewards(rewards, landed, {});
}

Task ShopPopup::EndFloatingSequence(Action onComplete) {
    co_yield Co::Wait(0.25f);
    // The panel and close button return before onComplete, because a next bundle may start from
    // there and hides them again in its own turn.
    ShowCounter(true);
    onComplete();
}

// The close button goes along with the products, so it cannot be pressed while goods are being
// fetched or are flying in.
void ShopPopup::ShowCounter(bool show) {
    if (m_activePanel) m_activePanel->setActive(show);
    CloseButton()->object()->setActive(show);
    m_title->setActive(show);
}

// They stay active: what they were doing goes on, and does not begin anew when they show again.
void ShopPopup::ShowOtherPopups(bool show) {
    for (const auto& popup : Kesmar::UI::PopupHost::Instance()->GetAllOpen()) {
        // Only the canvas is switched, and this popup is left out, as it has to stay visible while
        // the others are hidden.
        if (popup && popup.get() != this && popup->canvas) popup->canvas->setEnabled(show);
    }
}

} // namespace Highfold::Shop
