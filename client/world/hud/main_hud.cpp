#include "client/world/hud/main_hud.h"

#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/views/popup.h"
#include "client/services/shop_controller.h"
#include "core/board/config/consumable_type.h"
#include "engine/log/log.h"

namespace Highfold {

void MainHud::OnAwake() {
    UIView::OnAwake();
    *s_instance = Ref<MainHud>(this);
}

Ref<UIBar> MainHud::BarOf(const std::string& type) const {
    if (type == ConsumableType::Coins) return m_coinBar;
    if (type == ConsumableType::Stars) return m_starsBar;
    if (type == ConsumableType::Energy) return m_energyBar;
    return nullptr;
}

void MainHud::SetHud(bool value, bool forceShow) {
    for (const auto& bar : m_huds) bar->ShowBar(value, nullptr, forceShow);
}

void MainHud::SetCoinBar(bool value) {
    // Forced to hide, a bar that is switched off would show for the length of its clip.
    m_coinBar->ShowBar(value, nullptr, value);
    m_coinBar->SetBar(value);
}

void MainHud::SetEnergyBar(bool value) { m_energyBar->SetBar(value); }

// Rewards

void MainHud::GiveRewards(const Consumables& consumables, Action callback, const std::vector<std::string>& hudToShow) {
    for (const std::string& type : hudToShow) {
        if (const auto bar = BarOf(type)) bar->ShowBar(true, nullptr, true);
    }
    GiveRewardsSequence(consumables, std::move(callback));
}

Running MainHud::GiveRewardsSequence(const Consumables& consumables, Action callback) {
    for (const ConsumableBalance& reward : consumables) {
        if (const auto bar = BarOf(reward.type)) bar->ShowBar(true);
    }
    const auto arrive = [this, callback = std::move(callback)] {
        UnlockUIBars();
        if (callback) callback();
    };
    return Kesmar::Invoke(object(), arrive, 0.5f);
}

void MainHud::UnlockUIBars() {
    m_coinBar->UnlockValue();
    m_starsBar->UnlockValue();
}

// The shop

void MainHud::SetShop(bool value) {
    Engine::Log::info("Set shop");
    for (const auto& bar : m_huds) {
        if (bar != m_coinBar) bar->ShowBar(!value);
    }
}

void MainHud::ShopRequest(Action onComplete) {
    ShopRequest(Dunmere::Analytics::ShopOpenSource::ShopButton, std::move(onComplete));
}

void MainHud::ShopRequest(Dunmere::Analytics::ShopOpenSource openSource, Action onClose) {
    Engine::Log::info("-------OPEN SHOP------- ");
    const auto shop = Shop::ShopController::OpenShop(openSource, [self = Ref<MainHud>(this), onClose] {
        if (!self) return;
        self->m_coinBar->Reset();
        self->SetShop(false);
        if (onClose) onClose();
    });
    if (!shop) return;
    SetShop(true);
    m_coinBar->SetBar(true, [shop] {
        if (shop) shop->Close();
    });
}

} // namespace Highfold
