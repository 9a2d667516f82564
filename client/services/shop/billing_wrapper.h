#pragma once

#include "client/common.h"
#include "client/online/backend/billing.h"
#include "core/meta/config/client_configuration.h"

#include <map>
#include <string>
#include <vector>

namespace Highfold::Shop {

// What the shop needs of the backend's billing.
class IBilling {
public:
    using Billing = Velcor::Billing;
    using PromoRibbons = GenericList<Core::GameShared::ClientConfiguration::IapPromoRibbon>;

    virtual ~IBilling() = default;

    virtual bool IsInitialized() const = 0;
    virtual const std::vector<Billing::Product>* GetProducts() const = 0;                  // none without a catalogue
    virtual const Billing::Product* GetProductWithName(const std::string& name) const = 0; // in any case
    virtual const PromoRibbons& PromoRibbonValues() const = 0;
    // What cannot be asked of the store fails inside the call.
    virtual void Purchase(const std::string& name, Billing::PurchaseSuccessCallback onSuccess,
                          Billing::PurchaseErrorCallback onError) = 0;
    virtual void Consume(const Billing::Consumable& consumable, Billing::ConsumeSuccessCallback onSuccess,
                         Billing::ErrorCallback onError) = 0;
    virtual std::vector<Billing::Consumable> GetConsumables() const = 0; // the wallet
};

// The session's billing, with the catalogue and the ribbons as they were when the shop opened.
class BillingWrapper final : public IBilling {
public:
    BillingWrapper();

    bool IsInitialized() const override;
    const std::vector<Billing::Product>* GetProducts() const override;
    const Billing::Product* GetProductWithName(const std::string& name) const override;
    const PromoRibbons& PromoRibbonValues() const override { return m_promoRibbons; }
    void Purchase(const std::string& name, Billing::PurchaseSuccessCallback onSuccess,
                  Billing::PurchaseErrorCallback onError) override;
    void Consume(const Billing::Consumable& consumable, Billing::ConsumeSuccessCallback onSuccess,
                 Billing::ErrorCallback onError) override;
    std::vector<Billing::Consumable> GetConsumables() const override;

private:
    std::map<std::string, Billing::Product> m_dictByNames; // in lower case
    PromoRibbons m_promoRibbons;
};

} // namespace Highfold::Shop
