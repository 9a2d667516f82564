/*
 * Reads what the player owns, checks whether a price can be paid, and reports spending and gains
 * to analytics. A purchase becomes one shared PurchaseAttempt: Try goes through its price,
 * collects a summary for each entry, and then either calls onSuccess or offers what is missing.
 * onSuccess receives a function that logs the purchase, so the report is made when that function
 * is called and not by Try. The energy popup can run the same attempt again.
 */
#include "client/level_ui/inventory/inventory_system.h"

#include "client/data/player.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/views/popup_host.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/level_ui/inventory/consumable_data.h"
#include "client/level_ui/inventory/item_info_popup.h"
#include "client/level_ui/popups/out_of_energy_popup.h"
#include "client/services/notifications/local_notification_manager.h"
#include "core/board/config/consumable_type.h"

namespace Dunmere {

// Shared by the callbacks that it hands out, which may run long after the call that began it.
struct InventorySystem::PurchaseAttempt {
    // The order counts, since summaries are matched to these entries by index when the purchase is
    // logged.
    Balances price;
    UseTarget target;
    std::int64_t amountToGain;
    Analytics::ShopOpenSource source;
    std::string detail;
    // Called without a check, so it has to be set; onFailure may be left empty.
    OnSuccess onSuccess;
    OnFailure onFailure;
    std::vector<Summary> summaries = {}; // one for each entry of the price

    // Also called with false just before a success, so the argument and not the call itself tells
    // whether the attempt failed.
    void TellFailure(bool hasFailed) const {
        if (onFailure) onFailure(hasFailed);
    }
};

void InventorySystem::OnAwake() {
    m_dependencyManager.emplace(*this,
                                std::vector<ISystem*>{&*GameNotifications::LocalNotificationManager::Instance()});
}

std::int64_t InventorySystem::GetAmount(const std::string& type) const {
    const auto scene = GameScene::Instance();
    const auto level = scene ? scene->GameStateManager() : nullptr;
    // A running level answers with its own count. Energy is taken from the meta game even then,
    // and so is everything else before the game logic exists and after the level has ended.
    if (type != ConsumableType::Energy && level && level->Gamelogic() && !level->HasLevelEnded()) {
        return level->GetConsumableAmount(type);
    }
    return Player::Instance()->GetMetaGame()->GetConsumables(type);
}

// Unlimited energy counts even when the stored amount is 0.
bool InventorySystem::HasEnergy() const { return Player::IsEnergyInfinite() || GetAmount(ConsumableType::Energy) > 0; }

void InventorySystem::NotifyConsumablesUpdated() { Signals::Fire<GameEvents::ConsumableUpdated>(); }

// Prices

void InventorySystem::TryPurchase(const ConsumableBalance& price, UseTarget target, std::int64_t amountToGain,
                                  Analytics::ShopOpenSource source, std::string detail, OnSuccess onSuccess,
                                  OnFailure onFailure) {
    // A single price becomes a list of one, so both overloads take the same path.
    TryPurchase(Balances{price}, target, amountToGain, source, std::move(detail), std::move(onSuccess),
                std::move(onFailure));
}

void InventorySystem::TryPurchase(Balances price, UseTarget target, std::int64_t amountToGain,
                                  Analytics::ShopOpenSource source, std::string detail, OnSuccess onSuccess,
                                  OnFailure onFailure) {
    Try(std::make_shared<PurchaseAttempt>(PurchaseAttempt{std::move(price), target, amountToGain, source,
                                                          std::move(detail), std::move(onSuccess),
                                                          std::move(onFailure)}));
}

void InventorySystem::Try(const std::shared_ptr<PurchaseAttempt>& attempt) {
    // A retry walks the whole price again, and summaries left from the last run would no longer
    // line up with its entries.
    attempt->summaries.clear();
    for (const ConsumableBalance& entry : attempt->price) {
        if (GetAmount(entry.type) >= entry.amount) {
            const auto summary = Player::Instance()->GetConsumptionSummary(entry.type, entry.amount);
            // A missing summary is stored as an empty one, because leaving it out would shift the
            // later ones by a place.
            attempt->summaries.push_back(summary.value_or(Summary{}));
        } else if (entry.type != ConsumableType::Coins && Player::IsEnergyInfinite()) {
            attempt->summaries.emplace_back(); // unlimited energy covers it, so nothing is spent
        } else {
            // The first entry that falls short ends the check, so just one missing item is offered
            // at a time.
            OfferWhatIsMissing(entry, attempt);
            // Told right away, while the energy popup may still lead to another attempt. One
            // purchase can therefore report true first and later false, followed by onSuccess.
            return attempt->TellFailure(true);
        }
    }
    attempt->TellFailure(false);
    // The function holds the attempt itself, which keeps the price and summaries alive for as long
    // as the receiver keeps the function.
    attempt->onSuccess([attempt] {
        Instance()->LogPurchase(attempt->price, attempt->summaries, attempt->target, attempt->amountToGain,
                                attempt->detail);
    });
}

// Missing energy opens a popup whose purchase runs the whole attempt again, and other items open
// their info popup. A missing currency, such as one in the Currency group, opens nothing here, so
// the caller has to respond to the failure.
void InventorySystem::OfferWhatIsMissing(const ConsumableBalance& price,
                                         const std::shared_ptr<PurchaseAttempt>& attempt) {
    using Kesmar::UI::PopupHost;
    if (price.type == ConsumableType::Energy) {
        PopupHost::Show<Highfold::OutOfEnergyPopup>(
            Kesmar::ContentTable{{"OnPurchase", [attempt] { Instance()->Try(attempt); }},
                                 {"OnCancel", [attempt](bool hasFailed) { attempt->TellFailure(hasFailed); }},
                                 {"openSource", std::int32_t(attempt->source)}});
    } else if (!ConsumableData::IsCurrency(price.type)) {
        if (const auto popup = PopupHost::Show<ItemInfoPopup>()) popup->SetConsumable(price.type, true, price);
    }
}

// Reports

void InventorySystem::LogItemUse(const ConsumableBalance& price, const Summary& summary, UseTarget target) {
    // An activation reports 0 as the amount gained and an empty detail.
    Analytics::CurrencyUsed(price.type, summary.free, summary.paid, Analytics::CurrencyUseAction::Activation, target, 0,
                            {});
}

void InventorySystem::LogPurchase(const ConsumableBalance& price, const Summary& summary, UseTarget target,
                                  std::int64_t amountToGain, const std::string& detail) {
    Analytics::CurrencyUsed(price.type, summary.free, summary.paid, Analytics::CurrencyUseAction::Purchase, target,
                            amountToGain, detail);
}

void InventorySystem::LogPurchase(const Balances& price, const std::vector<Summary>& summaries, UseTarget target,
                                  std::int64_t amountToGain, const std::string& detail) {
    for (int i = 0; i < price.Count(); ++i) {
        // at() throws when there are fewer summaries than prices, so a broken pairing does not go
        // unnoticed.
        LogPurchase(price[i], summaries.at(std::size_t(i)), target, amountToGain, detail);
    }
}

void InventorySystem::LogGained(const ConsumableBalance& item, GainType gainType, GainAction action, GainSource source,
                                const std::string& detail) {
    const bool isPaid = gainType == GainType::Paid;
    // The whole amount goes to one side: 50 paid items are reported as 0 and 50, and otherwise as
    // 50 and 0.
    Analytics::CurrencyGained(item.type, isPaid ? 0 : item.amount, isPaid ? item.amount : 0, action, source, detail);
}

void InventorySystem::LogGained(const Balances& items, GainType gainType, GainAction action, GainSource source,
                                const std::string& detail) {
    // Each item gets its own report, and an empty list makes none.
    for (const ConsumableBalance& item : items) LogGained(item, gainType, action, source, detail);
}

void InventorySystem::LogGained(const Balances& items, GainType gainType, GainAction action,
                                ItemBundle::SourceType sourceType, const std::string& detail) {
    // The source of the bundle is translated first, and then the list overload above does the
    // reporting.
    LogGained(items, gainType, action, Analytics::ItemBundleSourceToCurrencyGainSource(sourceType), detail);
}

} // namespace Dunmere
