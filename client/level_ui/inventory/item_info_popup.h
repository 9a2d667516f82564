#pragma once

#include "client/common.h"
#include "client/framework/views/popup.h"
#include "client/level_ui/inventory/consumable_data.h"
#include "core/meta/state/consumable_state.h"
#include "engine/drawing/assets/material.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace Dunmere {

class ConsumableItemView;

// Explains one consumable and, when the player lacks it, sells the smallest pack that has enough.
class ItemInfoPopup : public Kesmar::UI::Popup {
public:
    using PurchasedDelegate = Base::Callback<void(const SoftIAP& pack)>;
    using Required = std::optional<ConsumableBalance>;

    std::vector<PurchasedDelegate> OnPurchased; // a purchase is reported only when somebody listens

    // `isPrice`: the player wants to pay with it, so a pack is offered.
    void SetConsumable(const std::string& type, bool isPrice, const Required& requiredBalance = {});
    void SetConsumable(const ConsumableConfig& config, Ref<ConsumableData> data, const ConsumableBalance& balance,
                       bool isPrice, const Required& requiredBalance = {});
    void SetIAP(const SoftIAP& iap, const ConsumableConfig& config, Ref<ConsumableData> data,
                const ConsumableBalance& balance);
    static void SetConsumableDescription(Kesmar::UI::UIView& view, const ConsumableConfig& config);

    void PurchaseClicked() { Purchase({}); }
    void Purchase(const std::function<void()>& logFunc);

private:
    void Offer(const SoftIAP& iap);
    void ReportPurchase(const std::optional<Core::GameShared::ConsumableConsumptionSummary>& summary) const;
    void SendToShop() const;

    Ref<ConsumableItemView> m_itemView;
    Ref<Engine::Material> m_affordableMaterial, m_unaffordableMaterial;
    ConsumableConfig m_consumableConfig;
    std::optional<SoftIAP> m_iap; // what is offered

    BOOST_DESCRIBE_CLASS(ItemInfoPopup, (Kesmar::UI::Popup), (PurchaseClicked), (),
                         (m_itemView, m_affordableMaterial, m_unaffordableMaterial))
};

// One consumable, or one pack of it, in a popup or a list. Its amount follows the inventory.
class ConsumableItemView : public Kesmar::UI::UIView {
public:
    Engine::Event<Ref<ConsumableItemView>> OnRemoved; // at each change of the inventory that leaves none of it
    std::vector<ItemInfoPopup::PurchasedDelegate> OnPurchasedViaInfoPopup;

    const std::string& Id() const { return m_data->Id(); }
    std::int64_t Amount() const { return m_balance.amount; }

    void SetConsumable(const ConsumableConfig& config, Ref<ConsumableData> data, const ConsumableBalance& balance);
    void SetIAP(const SoftIAP& iap); // shows its first item
    void UpdateAmount(std::int64_t amount);
    void Clicked(); // opens its popup

private:
    void ConsumableUpdated();

    Ref<ConsumableData> m_data;
    ConsumableConfig m_config;
    ConsumableBalance m_balance;
    std::optional<SoftIAP> m_iap;

    BOOST_DESCRIBE_CLASS(ConsumableItemView, (Kesmar::UI::UIView), (Clicked), (), ())
};

} // namespace Dunmere
