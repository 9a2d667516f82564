/*
 * Shows and hides the bars, fades the dimming behind them and opens the shop. ShopRequest opens it
 * first and rearranges the bars only if that worked; the callback it hands over puts them back on
 * closing. Both ways pass through SetShop, which also notes the time from which letsPressesThrough
 * holds back presses.
 */
#include "client/world/hud/main_hud.h"

#include "client/framework/tasks/wait_until_time.h"
#include "client/services/shop/shop_popup.h"
#include "engine/log/log.h"
#include "engine/loop/time.h"

#include <algorithm>

namespace Highfold {

void MainHud::OnAwake() {
    UIView::OnAwake();
    *s_instance = Ref<MainHud>(this);
}

void MainHud::SetHud(bool value, bool forceShow) {
    for (const auto& bar : m_huds) bar->ShowBar(value, nullptr, forceShow);
}

void MainHud::SetUIBars(bool value, const Bars& discard) {
    for (const auto& bar : m_huds) {
        if (std::ranges::find(discard, bar) == discard.end()) bar->ShowBar(value);
    }
}

void MainHud::SetStartHUD() { Engine::Log::info("Set start"); }

void MainHud::SetCoinBar(bool value) {
    // Forced to hide, a bar that is switched off would show for the length of its clip.
    m_coinBar->ShowBar(value, nullptr, value);
    m_coinBar->SetBar(value);
}

void MainHud::SetEnergyBar(bool value) { m_energyBar->SetBar(value); }

// The dimming

void MainHud::SetBlockingBg(bool value) {
    m_blockingBgFade.stop(); // else the end of a fade-out would switch off what has just been shown
    m_blockingBgFade = Engine::start(this, FadeBlockingBg(value));
}

Engine::Routine MainHud::FadeBlockingBg(bool show) {
    const auto fade = [this, show](float progress) {
        const float share = std::min(progress, 1.f);
        Engine::Colour colour = m_blockingBg->colour();
        // Full dimming is an alpha of 0.4, so halfway through either fade it is 0.2. A fade-out
        // starts from 0.4 even if it cuts a fade-in short.
        colour.a = 0.4f * (show ? share : 1 - share);
        m_blockingBg->setColour(colour);
    };
    if (show) m_blockingBg->object()->setActive(true);
    co_yield WaitUntilTime0_1(0.15f, fade);
    if (!show) m_blockingBg->object()->setActive(false);
}

// The shop

void MainHud::SetShop(bool value) {
    Engine::Log::info("Set shop");
    m_shopChange = Engine::Time::real();
    m_coinBar->SetLeft(value);
    if (value) {
        m_barsOutsideShop = m_huds;
        // Only bars that are showing now are remembered, so closing the shop does not bring up one
        // that was hidden before. The coin bar stays in view.
        std::erase_if(m_barsOutsideShop, [this](const auto& bar) { return bar == m_coinBar || !bar->IsShown(); });
    }
    for (const auto& bar : m_barsOutsideShop) bar->ShowBar(!value);
}

// The initial time lies SecondsUntilSeen before zero, so the gate is open until the shop first
// changes.
bool MainHud::letsPressesThrough() const { return Engine::Time::real() >= m_shopChange + SecondsUntilSeen; }

void MainHud::ShopRequest(Action onComplete) {
    ShopRequest(Dunmere::Analytics::ShopOpenSource::ShopButton, std::move(onComplete));
}

void MainHud::ShopRequest(Dunmere::Analytics::ShopOpenSource openSource, Action onClose) {
    Engine::Log::info("-------OPEN SHOP------- ");
    // The HUD may be gone by the time the shop closes, hence the check of the captured reference.
    const auto shop = Shop::ShopController::OpenShop(openSource, [self = Ref<MainHud>(this), onClose] {
        if (!self) return;
        self->m_coinBar->Reset();
        self->SetShop(false);
        if (onClose) onClose();
    });
    if (!shop) return;
    SetShop(true);
    // While the shop is open, pressing the coin bar closes it; the Reset in the callback above
    // ends that.
    m_coinBar->SetBar(true, [shop] {
        if (shop) shop->Close();
    });
}

} // namespace Highfold
