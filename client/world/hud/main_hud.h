#pragma once

#include "client/common.h"
#include "client/framework/views/ui_view.h"
#include "client/services/analytics.h"
#include "client/world/hud/consumable_bars.h"
#include "core/board/config/consumable_balance.h"
#include "core/board/runtime/generic_list.h"
#include "engine/loop/per_run.h"

#include <functional>
#include <string>
#include <vector>

namespace Highfold {

// The bars of the scene that is loaded, for whoever grants or takes consumables.
class IMainHUD {
public:
    using Action = std::function<void()>;
    using Consumables = GenericList<ConsumableBalance>;

    virtual ~IMainHUD() = default;

    // Brings rewards into their bars. `hudToShow` names the consumables whose bars are switched on for it.
    virtual void GiveRewards(const Consumables& consumables, Action callback,
                             const std::vector<std::string>& hudToShow) = 0;
    virtual Running GiveRewardsSequence(const Consumables& consumables, Action callback) = 0;
    virtual void SetHud(bool value, bool forceShow) = 0; // only force shows a bar that is switched off
    virtual void UnlockUIBars() = 0;
    virtual void SetShop(bool value) = 0;

    virtual Ref<StarsBar> Stars() const = 0;
    virtual Ref<CoinBar> Coin() const = 0;
    virtual Ref<EnergyBar> Energy() const = 0;
    virtual Ref<UIBar> Settings() const = 0;
    virtual Ref<Engine::UiRect> PlayerTweenTarget() const = 0; // where rewards fly that have no bar
    virtual void SetPlayerTweenTarget(Ref<Engine::UiRect> target) = 0;

    virtual void ShopRequest(Action onComplete) = 0;
    virtual void ShopRequest(Dunmere::Analytics::ShopOpenSource openSource, Action onClose) = 0;
};

// What the interfaces of the world and of a level share: the bars for coins, stars and energy.
//
// TODO(first version): no reward flies. Its bar shows and takes the new amount half a second later.
class MainHud : public Kesmar::UI::UIView, public IMainHUD {
public:
    static Ref<IMainHUD> Instance() { return *s_instance; } // the one that woke last

    void OnAwake() override;

    void GiveRewards(const Consumables& consumables, Action callback,
                     const std::vector<std::string>& hudToShow) override;
    Running GiveRewardsSequence(const Consumables& consumables, Action callback) override;
    void SetHud(bool value, bool forceShow) override;
    void UnlockUIBars() override;
    void SetShop(bool value) override;

    Ref<StarsBar> Stars() const override { return m_starsBar; }
    Ref<CoinBar> Coin() const override { return m_coinBar; }
    Ref<EnergyBar> Energy() const override { return m_energyBar; }
    Ref<UIBar> Settings() const override { return nullptr; }
    Ref<Engine::UiRect> PlayerTweenTarget() const override { return m_playerTweenTarget; }
    void SetPlayerTweenTarget(Ref<Engine::UiRect> target) override { m_playerTweenTarget = target; }

    void ShopRequest(Action onComplete) override;
    void ShopRequest(Dunmere::Analytics::ShopOpenSource openSource, Action onClose) override;

    void SetUIBars(bool value, const std::vector<Ref<UIBar>>& discard) {
        for (const auto& bar : m_huds) {
            if (std::ranges::find(discard, bar) == discard.end()) bar->ShowBar(value);
        }
    }
    void SetCoinBar(bool value);   // shows it above the popups, or hides it
    void SetEnergyBar(bool value); // raises it above the popups, or lowers it

private:
    Ref<UIBar> BarOf(const std::string& type) const;

    Ref<CoinBar> m_coinBar;
    Ref<EnergyBar> m_energyBar;
    Ref<StarsBar> m_starsBar;
    Ref<Engine::UiRect> m_playerTweenTarget;
    std::vector<Ref<UIBar>> m_huds; // all bars

    static inline Engine::PerRun<Ref<IMainHUD>> s_instance;

    BOOST_DESCRIBE_CLASS(MainHud, (Kesmar::UI::UIView), (), (),
                         (m_coinBar, m_energyBar, m_starsBar, m_playerTweenTarget, m_huds))
};

} // namespace Highfold
