/*
 * Shows the energy and the time to the next point, and sells a refill at the price of a configured
 * product. SetContent reads the product and starts a refresh that repeats; UpdateAmount renews the
 * texts and closes the popup once energy is back. A purchase goes through the inventory system to
 * Refill, or to the shop when payment fails. In a level the popup also borrows the coin bar, and
 * which way it closes decides who puts that away.
 */
#include "client/level_ui/popups/out_of_energy_popup.h"

#include "base/clock.h"
#include "client/data/configuration/game_data.h"
#include "client/data/player.h"
#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/views/popup_host.h"
#include "client/level/game_scene.h"
#include "client/level_ui/inventory/formatting.h"
#include "client/level_ui/inventory/inventory_system.h"
#include "client/scenes/scene_manager.h"
#include "client/services/shop/shop_controller.h"
#include "client/world/hud/main_hud.h"
#include "core/board/config/consumable_type.h"

namespace Highfold {

// In a level the bars show only when a popup asks for them. None elsewhere.
static Ref<IMainHUD> BarsOfLevel() {
    return Dunmere::SceneManager::IsIn<Dunmere::GameScene>() ? MainHud::Instance() : nullptr;
}

void OutOfEnergyPopup::ShowUnlessOpen() { Kesmar::UI::PopupHost::GetOrShow<OutOfEnergyPopup>(); }

void OutOfEnergyPopup::OnStart() {
    Popup::OnStart();
    AudioWrappers::Core::AudioWrapper::Post("sfx/ui/ui_outoflives");
}

// The heart starts over each time the popup is enabled: one second of its entrance, then the idle
// clip.
void OutOfEnergyPopup::OnEnable() { Engine::start(this, PlayHeart()); }

Engine::Routine OutOfEnergyPopup::PlayHeart() {
    m_animation->play("OutOfEnergyPopup_heart_show");
    co_yield Engine::Seconds(1);
    m_animation->play("OutOfEnergyPopup_heart_idle");
}

void OutOfEnergyPopup::SetContent(std::optional<Kesmar::ContentTable> content) {
    Popup::SetContent(std::move(content));
    m_keepOpen = GetContentValue("keepOpen", false);
    m_iap = Dunmere::Data::GameData::Get()->GetEconomyConfiguration()->energyRefill;
    // The same popup serves a player who lacks energy for something and one who merely wants more;
    // a required amount above 0 tells them apart.
    SetTagContent("title", m_requiredEnergy > 0 ? "ENERGY/outOfEnergyTitle" : "ENERGY/moreEnergyTitle");
    SetTagContent("iapAmount", Dunmere::Player::Instance()->GetMetaGame()->MaxEnergy());
    SetTagContent("iapPrice", m_iap.price ? Dunmere::Formatting::FormatConsumableWithIcon(*m_iap.price, 1) : "");

    // The repeating refresh first fires after 0.2 seconds, so the texts are filled here. This call
    // may already close the popup, and then neither the refresh nor the coin bar may be started.
    UpdateAmount();
    if (IsDisappearing()) return; // there is energy
    Kesmar::InvokeRepeatingRealtime(object(), Base::Callback<void()>::of<&OutOfEnergyPopup::UpdateAmount>(this),
                                    REFRESH_SECONDS, REFRESH_SECONDS);
    if (const auto hud = BarsOfLevel()) {
        hud->Coin()->ShowBar(true, nullptr, true);
        hud->Coin()->SetBar(true, ShowUnlessOpen);
    }
}

void OutOfEnergyPopup::UpdateAmount() {
    if (IsDisappearing()) return; // a refresh may still fall into the frame in which its texts go
    Dunmere::Player::Instance()->GetMetaGame()->Update(); // else only an energy bar that shows lets energy come back
    bool isFull = false;
    Base::Date nextEnergyTime;
    const std::int64_t energy = Dunmere::Player::GetEnergy(isFull, nextEnergyTime);
    if (m_requiredEnergy > 0) SetTagContent("energyRequired", m_requiredEnergy);
    SetTagContent("energyAmount", energy);
    // The timer shows what is left: with the next point due at 12:05:00 and the clock at 12:03:30
    // it reads 90 seconds.
    SetTagContent("energyTimer", nextEnergyTime - Base::now());
    // One point is enough, even if more is required. This Close also runs "OnCancel".
    if (energy >= 1 && !m_keepOpen) Close();
}

void OutOfEnergyPopup::PurchaseClicked() {
    using Dunmere::Analytics;
    if (IsDisappearing() || !m_iap.price) return;
    // Energy may have come back since the last refresh, or "keepOpen" may have held the popup open
    // with some left. Nothing is sold then, and it closes in spite of "keepOpen".
    if (Dunmere::Player::GetEnergy() > 0) return Close();

    // Analytics gets the alias of the product if it has one, else its id.
    const std::string detail = m_iap.analyticsAlias.empty() ? m_iap.id : m_iap.analyticsAlias;
    const auto refill = [self = Ref<OutOfEnergyPopup>(this), detail](const std::function<void()>& logPurchase) {
        if (self) self->Refill(detail, logPurchase);
    };
    // Only a purchase that failed leads to the shop; after any other refusal the popup stays as it
    // is.
    const auto refused = [](bool hasFailed) {
        if (hasFailed) SendToShop();
    };
    Dunmere::InventorySystem::Instance()->TryPurchase(*m_iap.price, Analytics::CurrencyUseTarget::Energy,
                                                      Dunmere::Player::Instance()->GetMetaGame()->MaxEnergy(),
                                                      Analytics::ShopOpenSource::OutOfEnergy, detail, refill, refused);
}

void OutOfEnergyPopup::Refill(const std::string& detail, const std::function<void()>& logPurchase) {
    using Dunmere::InventorySystem;
    MetaGame& metaGame = *Dunmere::Player::Instance()->GetMetaGame();
    // When the product cannot be bought, the popup stays open, and neither "OnPurchase" nor the
    // logging of the purchase takes place.
    if (!metaGame.PurchaseSoftIAP(m_iap.id)) return Engine::Log::error("Soft IAP purchase failed: " + m_iap.id);

    RunCallback("OnPurchase");
    AudioWrappers::Core::AudioWrapper::Post("SFX/UI/Purchase");
    logPurchase();
    InventorySystem::Instance()->LogGained(ConsumableBalance{ConsumableType::Energy, metaGame.MaxEnergy()},
                                           InventorySystem::GainType::Paid, InventorySystem::GainAction::IAP,
                                           InventorySystem::GainSource::Purchase, detail);
    Popup::Close(); // nothing is cancelled, and the coin bar stays to show what was paid
}

void OutOfEnergyPopup::SendToShop() {
    const auto hud = MainHud::Instance();
    if (!hud) return;
    // What is passed along puts the bars right afterwards. If the popup has closed meanwhile, the
    // coin bar is hidden here, because Close leaves it alone while the shop is open. If it is
    // still open, both bars get their settings back.
    hud->ShopRequest(Dunmere::Analytics::ShopOpenSource::OutOfEnergy, [] {
        const auto bars = BarsOfLevel();
        if (!bars) return;
        if (!Kesmar::UI::PopupHost::IsOpen<OutOfEnergyPopup>()) return bars->Coin()->ShowBar(false);
        bars->Energy()->SetBar(true, ShowUnlessOpen);
        bars->Coin()->SetBar(true);
    });
}

void OutOfEnergyPopup::Close() {
    // A refresh and a press may both ask to close; the check lets "OnCancel" run only once.
    if (!exists() || IsDisappearing()) return;
    RunCallback("OnCancel", false);
    Popup::Close();
    if (Shop::ShopController::IsOpen()) return; // the bar is the shop's until that closes
    if (const auto hud = BarsOfLevel()) hud->Coin()->ShowBar(false);
}

} // namespace Highfold
