#pragma once

#include "client/online/backend/async_service.h"
#include "client/online/backend/billing_records.h"

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace Core::Wire {
struct Wallet;
}

namespace Velcor {

// Sells the backend's products through the device's store, one operation at a time. A receipt stays on the disk until
// the backend has put it into the wallet, so nothing that was paid for is lost with the network or the app.
class Billing : public SessionService {
public:
    using Provider = Velcor::Provider;
    using Price = Velcor::Price;
    using CatalogPrice = Velcor::CatalogPrice;
    using Product = Velcor::Product;
    using PurchaseInfo = Velcor::PurchaseInfo;
    using PurchaseDetails = Velcor::PurchaseDetails;
    using Consumable = Velcor::Consumable;

    enum class ErrorCode : std::int32_t {
        ErrorNetwork = 0,
        ErrorOther = 1,
        ErrorNotInitialized = 2,
        ErrorOperationCanceled = 3,
        ErrorMigrationFailed = 4,
        ErrorOperationFailed = 5,
        ErrorInsufficientItems = 6,
        ErrorOperationInProgress = 7,
    };
    using SuccessCallback = std::function<void()>;
    using ErrorCallback = std::function<void(ErrorCode, const std::string& message)>;
    using PurchaseSuccessCallback = std::function<void(const PurchaseInfo&)>;
    using PurchaseErrorCallback = std::function<void(ErrorCode, const std::optional<PurchaseInfo>&)>;
    using ConsumeSuccessCallback = std::function<void(const std::map<std::string, std::uint32_t>& consumed)>;

    static constexpr double ReceiptRetrySeconds = 10;

    // The device's store is the default and the simulator; any other provider throws.
    explicit Billing(const std::shared_ptr<Session>& session, Provider provider = Provider::Default);

    // Purchases that reach the wallet after their caller was told of an error, or in a later run, go to `pending`.
    void Initialize(SuccessCallback success, ErrorCallback error, PurchaseSuccessCallback pending);
    bool IsInitialized() const { return m_isInitialized; }

    const std::vector<Product>* GetProducts() const; // none until the catalogue is loaded
    const std::vector<Consumable>& GetConsumables() const;
    void Purchase(const Product& product, PurchaseSuccessCallback success, PurchaseErrorCallback error);
    void Consume(const Consumable& consumable, ConsumeSuccessCallback success, ErrorCallback error);

    // What was paid for a player whom the backend has lost goes to the one who takes over the save.
    static void HandOverReceipts(const std::string& lostPlayer, const std::string& heir);

    void OnUpdate() override;

private:
    struct Receipt;

    bool RefuseWhileBusy(const ErrorCallback& error);
    void FetchWallet(SuccessCallback success, ErrorCallback error);
    void TakeWallet(const Core::Wire::Wallet& wallet);
    const Product* Find(const std::string& name) const;
    void Validate(const Receipt& receipt, PurchaseSuccessCallback success, PurchaseErrorCallback error);
    std::string ProviderName() const;

    const Provider m_provider;
    std::string m_playerId;
    std::optional<std::vector<Product>> m_products;
    std::vector<Consumable> m_wallet;
    PurchaseSuccessCallback m_pendingPurchase;
    bool m_isInitialized = false, m_isBusy = false;
    std::optional<double> m_nextRetry; // of a kept receipt, on the real clock; none before the wallet is there
};
BOOST_DESCRIBE_ENUM(Billing::ErrorCode, ErrorNetwork, ErrorOther, ErrorNotInitialized, ErrorOperationCanceled,
                    ErrorMigrationFailed, ErrorOperationFailed, ErrorInsufficientItems, ErrorOperationInProgress)

} // namespace Velcor
