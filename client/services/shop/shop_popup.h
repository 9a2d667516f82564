#pragma once

#include "client/common.h"
#include "client/framework/views/popup.h"
#include "client/services/shop/shop_controller.h"
#include "client/services/shop/shop_feedback.h"
#include "client/services/shop/shop_product_views.h"

#include <memory>
#include <vector>

namespace Highfold::Shop {

// The shop's screen: a few products in front, all of them in a list, and the display of what has been bought.
class ShopPopup : public Kesmar::UI::Popup, public IShopView {
public:
    void Setup(std::shared_ptr<ShopController> shopController, Action onCloseCallback);
    void Hide(); // the products
    bool IsDisplayingPurchase() const { return m_isDisplayingPurchase; }

    void Close() override { Popup::Close(); }
    void ProcessError(Velcor::Billing::ErrorCode errorCode, Action onPress) override;
    void ProcessSuccess(const ShopProduct& product, Action onComplete, bool ignoreResponse) override;
    void ShowLoading() override { m_loadingPanel->setActive(true); }

    void OnDisappearing() override;
    void OnDestroy() override;

private:
    void InitContent();
    bool SetErrorPanel(); // whether there is nothing to buy
    void SetLandingShopPanel();
    void SetBundles();
    void SetStartPanels(bool start);
    void Offer(ShopCoin& view, const ShopProduct& product, const ShopController::Promo& promo = {}) const;
    void MakeRoomForCloseButton();
    Action CloseAction();

    void HandleOnCheatPurchase(const ShopProduct& product) { ProcessSuccess(product, nullptr, true); }
    Task PurchaseSequence(ShopProduct product, Action onComplete, bool ignoreResponse);
    void FlyIn(const ShopProduct& product, Action onComplete);
    Task EndFloatingSequence(Action onComplete);
    void ShowCounter(bool show);
    void ShowOtherPopups(bool show);

    Ref<ShopBundle> m_bundleBlueprint;
    Ref<ShopCoinBundle> m_coinBundle;
    Ref<Engine::SceneObject> m_loadingPanel;
    Ref<Engine::Transform> m_successContainer;
    Ref<ShopBundle> m_purchaseBundle;
    Ref<Engine::SceneObject> m_title;
    Ref<ShopFeedback> m_feedback;
    Ref<Engine::SceneObject> m_landingContainer;
    std::vector<Ref<ShopBundle>> m_bundles; // for "Bundle1" and the following
    std::vector<Ref<ShopCoin>> m_coins;     // for "CoinPack1" and the following
    Ref<Engine::Button> m_moreDealsBtn;
    Ref<Engine::SceneObject> m_scrollContainer;
    Ref<Engine::Transform> m_bundleContainer;

    Ref<Engine::SceneObject> m_activePanel;
    bool m_isDisplayingPurchase = false; // until its goods have landed; if they are put off, until it closes
    std::shared_ptr<ShopController> m_controller;

    BOOST_DESCRIBE_CLASS(ShopPopup, (Kesmar::UI::Popup), (), (),
                         (m_bundleBlueprint, m_coinBundle, m_loadingPanel, m_successContainer, m_purchaseBundle,
                          m_title, m_feedback, m_landingContainer, m_bundles, m_coins, m_moreDealsBtn,
                          m_scrollContainer, m_bundleContainer))
};

} // namespace Highfold::Shop
