/*
 * Runs the shop in steps: the catalogue, then the wallet, then purchases and consumption. m_isBusy
 * is held from the start of such an operation until just before its callback, so that callback may
 * start the next one. A payment is written to the disk as a receipt before the backend hears of
 * it, and Validate removes it once the backend has confirmed or finally refused it. OnUpdate sends
 * the remaining receipts again, timed by m_nextRetry.
 */
#include "client/online/backend/billing.h"

#include "client/online/backend/session.h"
#include "client/online/backend/storage.h"
#include "core/wire/billing.h"
#include "engine/device/device.h"
#include "engine/device/store.h"
#include "engine/log/log.h"
#include "engine/loop/time.h"

#include <algorithm>

namespace Velcor {

constexpr const char* BillingIsBusy = "Another async operation is in progress";

// Of a payment that the backend has not confirmed yet.
struct Billing::Receipt {
    // One record holds the receipts of all players, so each change reads the whole list and writes
    // it back.
    static constexpr const char* Key = "Billing.receipts";

    std::string player, product, transaction;

    static std::vector<Receipt> All() { return Storage::ReadRecord<std::vector<Receipt>>(Key); }
    void Keep() const {
        std::vector<Receipt> all = All();
        all.push_back(*this);
        Storage::Write(Key, Base::toJson(all));
    }
    // Matches by transaction alone, so a transaction that was kept twice disappears in one call.
    void Forget() const {
        std::vector<Receipt> all = All();
        std::erase_if(all, [&](const Receipt& other) { return other.transaction == transaction; });
        Storage::Write(Key, Base::toJson(all));
    }

    BOOST_DESCRIBE_CLASS(Receipt, (), (player, product, transaction), (), ())
};

// OnUpdate looks receipts up by player id, so one that stayed under the lost id would not be found
// for the heir. This works on the disk alone and needs no Billing object.
void Billing::HandOverReceipts(const std::string& lostPlayer, const std::string& heir) {
    std::vector<Receipt> all = Receipt::All();
    for (Receipt& receipt : all) {
        if (receipt.player == lostPlayer) receipt.player = heir;
    }
    if (!all.empty()) Storage::Write(Receipt::Key, Base::toJson(all));
}

std::string PurchaseInfo::ToString() const {
    return Product.VirtualProductName + ", status: " + std::string(Base::enumName(Status)) + ", id: " + PurchaseId;
}

static Product ProductOf(const Core::Wire::Offer& offer) {
    const std::string dollars = std::to_string(offer.cents / 100);
    // Adding 100 and cutting the first digit keeps the leading zero: 1205 cents give "12" and
    // "105", cut to "05", so the price reads "$12.05", or "12,05 $" in German.
    const std::string cents = std::to_string(100 + offer.cents % 100).substr(1);
    const bool isGerman = Engine::device().language == "de";
    // The device's language if the offer has it, else English; with neither, the offer's name
    // becomes the title below.
    const auto title =
        offer.titles.find(offer.titles.contains(Engine::device().language) ? Engine::device().language : "en");
    // A cent is 10'000 micros, so 499 cents become 4'990'000. The cast comes first to multiply in
    // 64 bits.
    const Price price{"USD", std::uint64_t(offer.cents) * 10'000};
    Product product{.VirtualProductName = offer.name,
                    .VirtualProductId = offer.name,
                    .StoreProductName = offer.name,
                    .StoreProductId = Engine::device().appId + "." + offer.name,
                    .Price = {price, "US", isGerman ? dollars + "," + cents + " $" : "$" + dollars + "." + cents},
                    .UsdDefaultPrice = price,
                    .LocalizedTitle = title != offer.titles.end() ? title->second : offer.name};
    for (const Core::Wire::Goods& item : offer.items) product.Items.emplace_back(item.type, item.amount);
    return product;
}

static Billing::ErrorCode BillingErrorOf(const RequestFailure& why) {
    using enum Billing::ErrorCode;
    return why.Choose(ErrorNetwork, ErrorOperationFailed, ErrorOther);
}

Billing::Billing(const std::shared_ptr<Session>& session, Provider provider)
    : SessionService("Velcor.Billing", session), m_provider(provider) {
    if (provider != Provider::Default && provider != Provider::Simulator) {
        throw std::invalid_argument("Requested billing provider is not available!");
    }
}

std::string Billing::ProviderName() const { return std::string(Base::enumName(m_provider)); }

const std::vector<Product>* Billing::GetProducts() const {
    Require();
    // Another Initialize fills this list anew, so pointers to single products do not outlast it.
    return m_products ? &*m_products : nullptr;
}

const std::vector<Consumable>& Billing::GetConsumables() const {
    Require();
    return m_wallet;
}

const Product* Billing::Find(const std::string& name) const {
    if (!m_products) return nullptr;
    const auto found = std::ranges::find(*m_products, name, &Product::VirtualProductName);
    return found != m_products->end() ? &*found : nullptr;
}

// True tells the caller to return at once, because the error is already queued.
bool Billing::RefuseWhileBusy(const ErrorCallback& error) {
    if (m_isBusy) Queue([error] { error(ErrorCode::ErrorOperationInProgress, BillingIsBusy); });
    return m_isBusy;
}

// Starting

void Billing::Initialize(SuccessCallback success, ErrorCallback error, PurchaseSuccessCallback pending) {
    Require(success, error, pending);
    if (RefuseWhileBusy(error)) return;
    // Stays set across both requests. It is cleared by `failed` below or by either outcome of
    // FetchWallet.
    m_isBusy = true;
    // Stored before anything is sent: OnUpdate calls it without a check, and can do so once the
    // wallet has arrived.
    m_pendingPurchase = std::move(pending);
    const auto failed = [this, error](const RequestFailure& why) {
        m_isBusy = false;
        error(why.IsNetwork() ? ErrorCode::ErrorNetwork : ErrorCode::ErrorOperationFailed,
              "Failed to load catalog: " + why.message);
    };
    const auto loaded = [this, success, error, failed](const Core::Wire::Catalogue& catalogue) {
        // An empty catalogue is a failure and must be caught before m_products is replaced, so an
        // earlier list survives it.
        if (catalogue.products.empty()) return failed(RequestFailure::Unreadable("no products"));
        m_products = std::vector<Product>();
        for (const Core::Wire::Offer& offer : catalogue.products) m_products->push_back(ProductOf(offer));
        Application::Log("Billing provider '" + ProviderName() + "' initialized");
        FetchWallet(success, error);
    };
    Call(Core::Wire::GetCatalogue(), loaded, failed);
}

void Billing::FetchWallet(SuccessCallback success, ErrorCallback error) {
    const auto session = LiveSession();
    // Receipts are written and searched under this id, so it is read anew with each wallet
    // request. It is empty when there is no session or account.
    m_playerId = session ? session->GetAccountId().value_or("") : "";
    Call(
        Core::Wire::GetWallet(),
        [this, success](const Core::Wire::Wallet& wallet) {
            TakeWallet(wallet);
            m_isBusy = false;
            m_isInitialized = true;
            // A time of zero is already past, so OnUpdate may look for kept receipts right away.
            // An empty value would keep it from looking at all.
            m_nextRetry = 0;
            Application::Log("Successfully fetched wallet, init complete");
            success();
        },
        [this, error](const RequestFailure& why) {
            m_isBusy = false;
            const ErrorCode code = BillingErrorOf(why);
            Engine::Log::warning("Initialization failed: " + std::string(Base::enumName(code)) + ", " + why.message);
            error(code, why.message);
        });
}

// Replaces the whole wallet, so references to single consumables end here. The answer to a
// purchase comes through here too and therefore has to carry all entries, not just the new one.
void Billing::TakeWallet(const Core::Wire::Wallet& wallet) {
    m_wallet.clear();
    for (const Core::Wire::WalletEntry& entry : wallet.entries) {
        const Product product = ProductOf(entry.product);
        Consumable consumable{.VirtualProductName = product.VirtualProductName,
                              .StoreProductName = product.StoreProductName,
                              .PurchaseDetails = {.PurchaseId = entry.purchaseId,
                                                  .VirtualProductId = product.VirtualProductId,
                                                  .StoreProductId = product.StoreProductId,
                                                  .StoreId = ProviderName(),
                                                  .ReceiptId = entry.receipt,
                                                  .Store = m_provider,
                                                  .Created = std::uint64_t(entry.created),
                                                  .Purchased = std::uint64_t(entry.created),
                                                  .Price = product.UsdDefaultPrice,
                                                  .UsdPrice = product.UsdDefaultPrice}};
        for (const auto& [name, amount] : product.Items) consumable.Items.push_back({name, amount});
        m_wallet.push_back(std::move(consumable));
    }
}

// Buying

void Billing::Purchase(const Product& product, PurchaseSuccessCallback success, PurchaseErrorCallback error) {
    using Engine::Store;
    Require(success, error);
    // Only the name of the caller's product counts. Price, title and store id are taken from the
    // loaded catalogue, so a stale or altered copy cannot change what is charged.
    const Product* const listed = Find(product.VirtualProductName);
    // Thrown rather than reported through `error`, and also when no catalogue is loaded yet, as
    // Find then returns null.
    if (!listed) throw std::invalid_argument("Product not found");
    if (m_isBusy || !m_isInitialized || !Store::isAvailable()) {
        Engine::Log::warning(m_isBusy ? BillingIsBusy
                                      : "Billing is disabled for the current provider = " + ProviderName());
        // A busy service reports ErrorOperationFailed here too, not ErrorOperationInProgress as
        // Initialize and Consume do; only the log tells the cases apart.
        return Queue([error] { error(ErrorCode::ErrorOperationFailed, std::nullopt); });
    }

    Application::Log("Initiating purchase for virtual product: " + listed->VirtualProductName);
    m_isBusy = true;
    const PurchaseSuccessCallback succeeded = [this, success](const PurchaseInfo& info) {
        m_isBusy = false;
        success(info);
    };
    const PurchaseErrorCallback failed = [this, error](ErrorCode code, const std::optional<PurchaseInfo>& info) {
        m_isBusy = false;
        error(code, info);
    };
    // `held` keeps this service alive until the store answers, even if its owner has let go of it,
    // so that a payment can still be recorded. The product is copied because `listed` points into
    // a list that may be replaced.
    const auto answered = [this, held = shared_from_this(), bought = *listed, succeeded,
                           failed](const Store::Purchase& payment) {
        if (payment.outcome == Store::Outcome::Bought) {
            const Receipt receipt{m_playerId, bought.VirtualProductName, payment.transactionId};
            // Must come before Validate: if the app ends while the request is under way, a later
            // run finds the receipt on the disk.
            receipt.Keep();
            return Validate(receipt, succeeded, failed);
        }
        using Status = PurchaseInfo::PurchaseStatus;
        const bool isCanceled = payment.outcome == Store::Outcome::Canceled;
        const PurchaseInfo info{.Status = isCanceled ? Status::Canceled : Status::Failed, .Product = bought};
        const ErrorCode code = isCanceled ? ErrorCode::ErrorOperationCanceled : ErrorCode::ErrorOperationFailed;
        Queue([failed, code, info] { failed(code, info); });
    };
    Store::purchase({listed->StoreProductId, listed->LocalizedTitle, listed->Price.LocalizedPrice}, answered);
}

// Serves both a fresh purchase and a retry from OnUpdate, so it leaves m_isBusy to the callbacks
// that Purchase passes in.
void Billing::Validate(const Receipt& receipt, PurchaseSuccessCallback success, PurchaseErrorCallback error) {
    using Status = PurchaseInfo::PurchaseStatus;
    const Product* const product = Find(receipt.product);
    // A kept receipt may name a product that has left the catalogue. The info then carries a
    // product with nothing but its name.
    const auto infoWith = [receipt, bought = product ? *product : Product{receipt.product}](Status status,
                                                                                            std::string id) {
        return PurchaseInfo{.Status = status,
                            .PurchaseId = std::move(id),
                            .StorePurchaseId = receipt.transaction,
                            .TransactionId = receipt.transaction,
                            .ReceiptData = {{"transactionId", receipt.transaction}},
                            .Product = bought};
    };
    const auto failed = [this, receipt, infoWith, error](const RequestFailure& why) {
        // Only a refusal with 400 or 409 ends the matter. After a lost connection or a 500 the
        // receipt stays, the caller is told Pending, and OnUpdate may try again 10 seconds later.
        const bool isFinal = why.refusal && (why.status == 400 || why.status == 409);
        if (isFinal) receipt.Forget();
        m_nextRetry = Engine::Time::real() + ReceiptRetrySeconds;
        error(BillingErrorOf(why), infoWith(isFinal ? Status::Failed : Status::Pending, ""));
    };
    const auto confirmed = [this, receipt, infoWith, success, failed](const Core::Wire::PurchaseResult& result) {
        if (result.purchaseId.empty()) return failed(RequestFailure::Unreadable("no purchase"));
        // The receipt goes only now that there is a purchase id, and the wallet is updated before
        // `success`, so the callback already finds the new consumable there.
        receipt.Forget();
        TakeWallet(result);
        success(infoWith(Status::Succeeded, result.purchaseId));
    };
    Call(Core::Wire::Purchase{receipt.product, receipt.transaction}, confirmed, failed);
}

void Billing::OnUpdate() {
    if (m_isBusy || !m_nextRetry || Engine::Time::real() < *m_nextRetry || !HasPlayer()) return;
    // Also when there is none now: a service that this one has replaced may still be waiting for the store.
    m_nextRetry = Engine::Time::real() + ReceiptRetrySeconds;
    const std::vector<Receipt> receipts = Receipt::All();
    const auto receipt = std::ranges::find(receipts, m_playerId, &Receipt::player);
    if (receipt == receipts.end()) return;
    // Keeps the next updates from sending the same receipt again. Validate sets a new time when it
    // fails, and `confirmed` sets zero, so three kept receipts go out one after another.
    m_nextRetry.reset(); // until the answer
    const auto confirmed = [this](const PurchaseInfo& info) {
        m_nextRetry = 0; // there may be more
        m_pendingPurchase(info);
    };
    // Nobody waits for this error: Validate has by then forgotten the receipt or left it for the
    // next attempt.
    Validate(*receipt, confirmed, [](ErrorCode, const std::optional<PurchaseInfo>&) {});
}

void Billing::Consume(const Consumable& consumable, ConsumeSuccessCallback success, ErrorCallback error) {
    Require(success, error);
    if (!m_isInitialized)
        return Queue([error] { error(ErrorCode::ErrorNotInitialized, "Billing has not been initialized"); });
    if (RefuseWhileBusy(error)) return;
    m_isBusy = true;
    // Copied, because the consumable may be an element of m_wallet, which a new wallet can replace
    // before the answer comes.
    const std::string id = consumable.PurchaseDetails.PurchaseId;
    Call(
        Core::Wire::Consume{id},
        [this, id, success](const Core::Wire::WalletEntry& entry) {
            m_isBusy = false;
            std::erase_if(m_wallet, [&](const Consumable& held) { return held.PurchaseDetails.PurchaseId == id; });
            std::map<std::string, std::uint32_t> consumed;
            // Adds up items of the same type: two entries of 100 and 50 coins are reported as 150.
            for (const Core::Wire::Goods& item : entry.product.items) consumed[item.type] += item.amount;
            success(consumed);
        },
        [this, error](const RequestFailure& why) {
            m_isBusy = false;
            // For this request a 409 means that there is not enough left to consume, so it is
            // checked before the general mapping.
            error(why.status == 409 ? ErrorCode::ErrorInsufficientItems : BillingErrorOf(why), why.message);
        });
}

} // namespace Velcor
