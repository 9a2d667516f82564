/*
 * Shows one consumable in a popup and lets the player buy a pack of it there, and also holds the
 * list item that opens such a popup. Amounts come from InventorySystem, while packs and the
 * purchase go through the player's meta game. The pack that is put on offer is the one that a
 * later purchase buys. A purchase that succeeds is reported, passed to the listeners and closes
 * the popup, and one that fails leads to the shop. The item view registers for inventory updates
 * whenever it is given a consumable.
 */
#include "client/level_ui/inventory/item_info_popup.h"

#include "client/data/content_database.h"
#include "client/data/player.h"
#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/support/transform_extensions.h"
#include "client/framework/views/popup_host.h"
#include "client/level_ui/inventory/formatting.h"
#include "client/level_ui/inventory/inventory_system.h"
#include "client/world/hud/main_hud.h"
#include "core/board/config/consumable_type.h"

namespace Dunmere {

// Of packs that are equally small, the first. None when no pack has enough.
static const SoftIAP* SmallestPack(const std::string& type, std::int64_t shortfall) {
    const SoftIAP* smallest = nullptr;
    for (const SoftIAP* pack : Player::Instance()->GetMetaGame()->GetConsumableInventoryIAPs(type)) {
        // A pack is measured by its first item alone, so it must have at least one.
        const std::int64_t amount = pack->items[0].amount;
        // A pack without a price is passed over. With a shortfall of 2 and packs of 1, 3 and 10,
        // the pack of 3 is chosen. A shortfall of 0 or less rules out no pack of a positive
        // amount, so the smallest one wins.
        if (pack->price && amount >= shortfall && (!smallest || amount < smallest->items[0].amount)) smallest = pack;
    }
    return smallest;
}

void ItemInfoPopup::SetConsumable(const std::string& type, bool isPrice, const Required& requiredBalance) {
    SetConsumable(ConsumableData::GetConfig(type), ContentDatabase::FindConsumable(type),
                  {type, InventorySystem::Instance()->GetAmount(type)}, isPrice, requiredBalance);
}

void ItemInfoPopup::SetConsumable(const ConsumableConfig& config, Ref<ConsumableData> data,
                                  const ConsumableBalance& balance, bool isPrice, const Required& requiredBalance) {
    m_consumableConfig = config;
    // This also clears the pack in the item view, so it has to come before the offer below, which
    // sets it again.
    m_itemView->SetConsumable(config, data, balance);

    // What is held is read from the inventory here, and the balance that was passed in serves only
    // the item view.
    const std::int64_t held = InventorySystem::Instance()->GetAmount(config.type);
    // When 5 are required and 3 are held, 2 are short and the text below reads "3/5". Holding more
    // than enough makes this negative, which counts as affordable.
    const std::int64_t shortfall = requiredBalance ? requiredBalance->amount - held : 0;
    SetTagContent("requiredBalanceMaterial", shortfall < 1 ? m_affordableMaterial : m_unaffordableMaterial);
    // With no pack large enough nothing is offered, and the rest of the popup is still filled in.
    if (const SoftIAP* pack = isPrice ? SmallestPack(config.type, shortfall) : nullptr) Offer(*pack);

    SetTagContent("requiredBalanceVisible", requiredBalance.has_value());
    SetTagContent("amountVisible", !requiredBalance);
    if (requiredBalance) {
        SetTagContent("requiredBalance", std::to_string(held) + "/" + std::to_string(requiredBalance->amount));
    }
    // The tags above show, hide and resize parts, so the layout is refreshed once they are all
    // set.
    Kesmar::ForceRefreshLayout(get<Engine::UiRect>());
}

void ItemInfoPopup::SetIAP(const SoftIAP& iap, const ConsumableConfig& config, Ref<ConsumableData> data,
                           const ConsumableBalance& balance) {
    // Passing false keeps the search for a pack out of it, since the caller has already chosen
    // one.
    SetConsumable(config, data, balance, false);
    Offer(iap);
}

void ItemInfoPopup::Offer(const SoftIAP& iap) {
    // The popup keeps its own copy, which is what Purchase buys and reports, and the view is given
    // the same pack to show.
    m_iap = iap;
    m_itemView->SetIAP(iap);
}

void ItemInfoPopup::SetConsumableDescription(Kesmar::UI::UIView& view, const ConsumableConfig& config) {
    view.SetTagContent("description", ConsumableData::GetLocalizationDescription(config.type));
}

void ItemInfoPopup::Purchase(const std::function<void()>& logFunc) {
    // Once the popup is on its way out, another press must not buy a second pack.
    if (!m_iap || !m_iap->price || IsDisappearing()) return;
    const auto player = Player::Instance();
    // Afterwards the coins are gone that say how much of the price was free.
    const auto summary = player->GetConsumptionSummary(m_iap->price->type, m_iap->price->amount);
    const bool isBought = player->GetMetaGame()->PurchaseSoftIAP(m_iap->id).has_value();
    AudioWrappers::Core::AudioWrapper::Post("SFX/UI/Purchase");
    if (logFunc) logFunc();
    if (!isBought) return SendToShop();

    if (!OnPurchased.empty()) {
        ReportPurchase(summary);
        // The loop runs over a copy, so a listener may change OnPurchased without upsetting it.
        for (const PurchasedDelegate& listener : std::vector(OnPurchased)) listener(*m_iap);
        InventorySystem::Instance()->NotifyConsumablesUpdated();
    }
    Close();
}

void ItemInfoPopup::ReportPurchase(const std::optional<Player::ConsumptionSummary>& summary) const {
    // Without a summary there is no split into free and paid to report, and only the gain is
    // logged.
    if (summary) {
        Analytics::CurrencyUsed(
            ConsumableType::Coins, summary->free, summary->paid, Analytics::CurrencyUseAction::Purchase,
            Analytics::GetCurrencyUseTargetFromInventoryGroup(m_consumableConfig.group), 1, m_iap->analyticsAlias);
    }
    InventorySystem::Instance()->LogGained(m_iap->items, InventorySystem::GainType::Paid,
                                           Analytics::CurrencyGainAction::IAP, Analytics::CurrencyGainSource::Purchase,
                                           m_iap->id);
}

// The popup stays, so that the player can buy with the new coins.
void ItemInfoPopup::SendToShop() const {
    Analytics::ShopOpened(Analytics::ShopOpenSource::Inventory, m_iap->id);
    const auto hud = Highfold::MainHud::Instance();
    if (!hud) return;
    hud->ShopRequest([hud] {
        // The callback may run later, so the HUD is checked again.
        if (hud) hud->Coin()->SetBar(true);
    });
}

// ConsumableItemView

void ConsumableItemView::SetConsumable(const ConsumableConfig& config, Ref<ConsumableData> data,
                                       const ConsumableBalance& balance) {
    m_data = data;
    m_config = config;
    m_balance = balance;
    // A view that showed a pack before becomes a plain item again, and SetIAP relies on setting
    // its pack after this call.
    m_iap.reset();
    SetTagContent("icon", data ? data->Icon() : nullptr);
    SetTagContent("title", ConsumableData::GetLocalizationName(config.type));
    SetTagContent("isIAP", false);
    ItemInfoPopup::SetConsumableDescription(*this, config);
    UpdateAmount(balance.amount);
    Signals::Register<GameEvents::ConsumableUpdated, &ConsumableItemView::ConsumableUpdated>(this);
}

void ConsumableItemView::SetIAP(const SoftIAP& iap) {
    // The view shows the first item of the pack, with the amount that the player holds of it and,
    // apart from that, the amount that the pack gives.
    const ConsumableBalance& item = iap.items[0];
    SetConsumable(ConsumableData::GetConfig(item.type), ContentDatabase::FindConsumable(item.type),
                  {item.type, InventorySystem::Instance()->GetAmount(item.type)});
    m_iap = iap;
    SetTagContent("isIAP", true);
    SetTagContent("iapAmount", "x" + std::to_string(item.amount));
    SetTagContent("iapPrice", iap.price ? Formatting::FormatConsumableWithIcon(*iap.price, 1) : "");
}

void ConsumableItemView::UpdateAmount(std::int64_t amount) {
    SetTagContent("amountVisible", true);
    SetTagContent("amount", amount);
}

void ConsumableItemView::ConsumableUpdated() {
    m_balance.amount = InventorySystem::Instance()->GetAmount(m_balance.type);
    UpdateAmount(m_balance.amount);
    // The new amount is stored and shown before listeners hear of it, so they can read it from the
    // view.
    if (m_balance.amount <= 0) OnRemoved.fire(this);
}

void ConsumableItemView::Clicked() {
    const auto popup = Kesmar::UI::PopupHost::Show<ItemInfoPopup>();
    if (!popup) return;
    if (m_iap) {
        popup->SetIAP(*m_iap, m_config, m_data, m_balance);
    } else {
        popup->SetConsumable(m_config, m_data, m_balance, false);
    }
    // The popup receives a copy of the list, so listeners added to this view later are not told of
    // purchases in a popup that is already open.
    popup->OnPurchased = OnPurchasedViaInfoPopup;
}

} // namespace Dunmere
