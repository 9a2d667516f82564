#pragma once

#include "client/common.h"
#include "client/services/analytics/analytics.h"
#include "client/services/shop/billing_wrapper.h"
#include "client/services/shop/shop_product.h"
#include "engine/loop/per_run.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace Highfold::Shop {

class ShopPopup;

// What the controller needs of the shop's screen.
class IShopView {
public:
    using Action = std::function<void()>;

    virtual ~IShopView() = default;

    virtual void Close() = 0;
    virtual void ProcessError(Velcor::Billing::ErrorCode errorCode, Action onComplete) = 0;
    // Shows the product, fetches it and claims it. `onComplete` also comes after a failure, but not after a close.
    virtual void ProcessSuccess(const ShopProduct& product, Action onComplete, bool ignoreResponse) = 0;
    virtual void ShowLoading() = 0;
};

// One opening of the shop: its catalogue, and one purchase at a time. The device grants nothing by itself. What the
// store has sold lies in the backend's wallet, a flush has the game server turn it into a bundle with the product's
// name, and that bundle is claimed. Whatever stops on this way goes on at a later landing.
//
// The store's callbacks hold the controller, since they may come after the shop has closed.
class ShopController : public std::enable_shared_from_this<ShopController> {
public:
    using Action = std::function<void()>;
    using ShopOpenSource = Dunmere::Analytics::ShopOpenSource;
    enum class FlushResult : std::int32_t {
        Error = -1,
        None = 0, // no goods have come: another device has them already, or the server does not know of them yet
        Success = 1
    };
    using OnFlushComplete = std::function<void(FlushResult)>;
    // Both are empty for a product without one.
    struct Promo {
        std::string textKey, color;
    };

    // None when it is open already; then the action never runs.
    static Ref<ShopPopup> OpenShop(ShopOpenSource openSource, Action onClose = {});
    static Ref<ShopPopup> OpenShop(Action onClose) { return OpenShop(ShopOpenSource::ShopButton, std::move(onClose)); }
    static bool IsOpen();

    ShopController(Ref<IShopView> shopView, std::unique_ptr<IBilling> billing);
    void Dispose();

    // The catalogue, by name
    bool IsValidCatalog() const;
    const std::vector<ShopProduct>& ShopProducts() const { return m_shopProducts; }
    std::vector<ShopProduct> BundleProducts() const { return ProductsCalled("bundle"); }
    std::vector<ShopProduct> CoinProducts() const { return ProductsCalled("coin"); }
    const ShopProduct* GetShopBundleByName(const std::string& name) const;
    Promo GetPromoRibbonLocalization(const ShopProduct& product) const;

    // The steps of a purchase. The last two go on whatever has become of the shop.
    void OnAttemptPurchase(const ShopProduct& product);
    static void FlushAfterPurchase(const std::string& productName, OnFlushComplete onComplete);
    static void ClaimBundle(const std::string& productName); // nothing when no such bundle waits

    // Bundles that earlier purchases have left
    static bool HasPendingBundles();             // and a network to fetch them
    bool CheckForConsumables(Action onComplete); // whether it has begun to show them

private:
    std::vector<ShopProduct> ProductsCalled(std::string_view word) const;
    void OnSuccess(const Velcor::PurchaseInfo& info);
    void OnError(Velcor::Billing::ErrorCode error, const Velcor::PurchaseInfo& info);
    static Ref<IShopView> ReopenShop();
    void FetchOwedGoods(); // and shows them
    static Task CoReplayBundles(std::shared_ptr<ShopController> self, Action onComplete);

    Ref<IShopView> m_view;
    std::unique_ptr<IBilling> m_billing;
    std::vector<ShopProduct> m_shopProducts;
    bool m_isProcessingPurchase = false;

    static inline Engine::PerRun<ShopOpenSource> m_openSource; // of the latest opening
};
BOOST_DESCRIBE_ENUM(ShopController::FlushResult, Error, None, Success)

} // namespace Highfold::Shop
