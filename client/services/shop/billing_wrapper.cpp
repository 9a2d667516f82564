/*
 * Stands between the shop and the session's billing. The constructor copies the promo ribbons and
 * indexes the products by lower-case name, so lookups by name keep working on that copy. The full
 * product list, purchases, consumption and the wallet go to the session's billing afresh on each
 * call, and each of these copes with there being none.
 */
#include "client/services/shop/billing_wrapper.h"

#include "base/text.h"
#include "client/data/player.h"
#include "client/framework/platform/build_info.h"
#include "client/online/session/session_manager.h"
#include "engine/device/store.h"
#include "engine/log/log.h"

namespace Highfold::Shop {

// A login replaces it, and in Offline there is none.
static Velcor::Billing* SessionBilling() { return Dunmere::SessionManager::Instance()->Billing().get(); }

BillingWrapper::BillingWrapper() {
    if (const auto& shop = Dunmere::Player::Instance()->MasterConfig()->clientConfig.shop) {
        m_promoRibbons = shop->iapPromoRibbons;
    }
    // The ribbons are taken before this check and so exist without a catalogue, while the name
    // index then stays empty and GetProductWithName finds nothing.
    if (!IsInitialized() || !GetProducts()) return;
    for (const Billing::Product& product : *GetProducts()) {
        // emplace keeps the first entry, so "Coin1" followed by "COIN1" leaves the first under
        // "coin1" and logs the second.
        if (!m_dictByNames.emplace(Base::lower(product.VirtualProductName), product).second) {
            Engine::Log::warning("Two products have the name " + product.VirtualProductName);
        }
    }
}

bool BillingWrapper::IsInitialized() const { return Dunmere::SessionManager::Instance()->IsBillingInitialized(); }

const std::vector<Velcor::Product>* BillingWrapper::GetProducts() const {
    return SessionBilling() ? SessionBilling()->GetProducts() : nullptr;
}

const Velcor::Product* BillingWrapper::GetProductWithName(const std::string& name) const {
    const auto found = m_dictByNames.find(Base::lower(name));
    // The pointer leads into the wrapper's own map, so it must not outlive the wrapper.
    return name.empty() || found == m_dictByNames.end() ? nullptr : &found->second;
}

void BillingWrapper::Purchase(const std::string& name, Billing::PurchaseSuccessCallback onSuccess,
                              Billing::PurchaseErrorCallback onError) {
    const auto refuse = [&](Billing::ErrorCode code) {
        if (onError) onError(code, std::nullopt);
    };
    const Billing::Product* const product = GetProductWithName(name);
    if (!product) {
        Engine::Log::error(name.empty() ? "Missing name" : "Could not retrieve product for " + name);
        return refuse(Billing::ErrorCode::ErrorOther);
    }
    // A product can be found here although billing is gone, because the index is a copy from
    // construction.
    if (!IsInitialized()) return refuse(Billing::ErrorCode::ErrorNotInitialized);
    Engine::Store::setOffersFaults(BuildInfo::Get()->cheats);
    SessionBilling()->Purchase(*product, std::move(onSuccess), std::move(onError));
}

void BillingWrapper::Consume(const Billing::Consumable& consumable, Billing::ConsumeSuccessCallback onSuccess,
                             Billing::ErrorCallback onError) {
    // onError is called without a test, so the caller must supply one.
    if (!SessionBilling()) return onError(Billing::ErrorCode::ErrorNotInitialized, "There is no billing");
    SessionBilling()->Consume(consumable, std::move(onSuccess), std::move(onError));
}

std::vector<Velcor::Consumable> BillingWrapper::GetConsumables() const {
    return SessionBilling() ? SessionBilling()->GetConsumables() : std::vector<Velcor::Consumable>();
}

} // namespace Highfold::Shop
