#pragma once

#include "client/common.h"
#include "client/framework/views/ui_view.h"
#include "client/services/analytics/analytics.h"
#include "client/services/events/event_controller.h"
#include "client/world/hud/consumable_bars.h"
#include "client/world/rewards/reward_item_view.h"
#include "core/board/config/consumable_balance.h"
#include "core/board/runtime/generic_list.h"
#include "engine/input/pointer.h"
#include "engine/interface/image.h"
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
    using Bars = std::vector<Ref<UIBar>>;

    virtual ~IMainHUD() = default;

    // Lets rewards burst out and fly into their bars. It only shows them: a bar adds what arrives to its number, so
    // who has credited them already locks it at the old one first. `hudToShow` names the consumables whose bars are
    // switched on for it.
    virtual void GiveRewards(const Consumables& consumables, Action callback,
                             const std::vector<std::string>& hudToShow) = 0;
    virtual Running GiveRewardsSequence(const Consumables& consumables, Action callback) = 0;

    virtual Ref<Engine::Transform> HudTransform() const = 0;
    virtual void SetBlockingBg(bool value) = 0;          // dims what lies behind the HUD
    virtual void SetHud(bool value, bool forceShow) = 0; // only force shows a bar that is switched off
    virtual void UnlockUIBars() = 0;                     // the coins follow the inventory again
    virtual void SetShop(bool value) = 0;
    virtual void SetUIBars(bool value, const Bars& discard = {}) = 0; // all but these

    virtual Ref<StarsBar> Stars() const = 0;
    virtual Ref<CoinBar> Coin() const = 0;
    virtual Ref<EnergyBar> Energy() const = 0;
    virtual Ref<UIBar> Settings() const = 0;
    virtual const Bars& RewardItems() const = 0;               // all bars
    virtual Ref<Engine::UiRect> PlayerTweenTarget() const = 0; // where rewards fly that have no bar
    virtual void SetPlayerTweenTarget(Ref<Engine::UiRect> target) = 0;

    virtual void ShopRequest(Action onComplete) = 0;
    virtual void ShopRequest(Dunmere::Analytics::ShopOpenSource openSource, Action onClose) = 0;
};

// What the interfaces of the world and of a level share: the bars for coins, stars and energy, and the flight of
// rewards into them.
class MainHud : public Kesmar::UI::UIView, public Engine::PressGate, public IMainHUD {
public:
    // Times in seconds, lengths in the units of the world.
    struct RewardAnimationConfig {
        float spawnOffsetRange = 1;
        float spawnDuration = 1;
        float delayBeforeFlyToHUD = 1;
        float delayBetweenFlyToHUD = 0;
        float flyToHUDDuration = 1;
        float startScale = 1, endScale = 1;
    };

    // What is won. Only the consumables fly.
    struct Rewards {
        Consumables consumables = {};
        std::vector<int> items = {}, avatars = {};
        std::int64_t energy = 0, coins = 0;
    };

    // How rewards fly. The sorting is that of their trails and of the sparks where they land.
    struct FlyIn {
        bool giveIndividualItems = false; // an item for each unit
        std::string sortingLayer = "Popup";
        int sortingOrder = 200;
    };

    static Ref<IMainHUD> Instance() { return *s_instance; } // the one that woke last

    void OnAwake() override;

    void GiveRewards(const Consumables& consumables, Action callback,
                     const std::vector<std::string>& hudToShow) override;
    Running GiveRewardsSequence(const Consumables& consumables, Action callback) override;
    Running GiveRewards(Rewards rewards, FlyIn flyIn, Action callback);

    Ref<Engine::Transform> HudTransform() const override { return transform(); }
    void SetBlockingBg(bool value) override;
    void SetHud(bool value, bool forceShow) override;
    void UnlockUIBars() override { m_coinBar->UnlockValue(); }
    void SetShop(bool value) override;
    void SetUIBars(bool value, const Bars& discard = {}) override;
    virtual void SetStartHUD();

    // Shut for the second half of a double click that opens or closes the shop.
    bool letsPressesThrough() const override;

    Ref<StarsBar> Stars() const override { return m_starsBar; }
    Ref<CoinBar> Coin() const override { return m_coinBar; }
    Ref<EnergyBar> Energy() const override { return m_energyBar; }
    Ref<UIBar> Settings() const override { return nullptr; }
    const Bars& RewardItems() const override { return m_huds; }
    Ref<Engine::UiRect> PlayerTweenTarget() const override { return m_playerTweenTarget; }
    void SetPlayerTweenTarget(Ref<Engine::UiRect> target) override { m_playerTweenTarget = target; }

    void ShopRequest(Action onComplete) override;
    void ShopRequest(Dunmere::Analytics::ShopOpenSource openSource, Action onClose) override;

    void SetCoinBar(bool value);   // shows it above the popups, or hides it
    void SetEnergyBar(bool value); // raises it above the popups, or lowers it

private:
    // One item on its way.
    struct RewardTween {
        Ref<RewardItemView> view;
        Ref<Engine::Transform> target;
        Action onFinished;
    };

    Ref<UIBar> BarOf(const std::string& type) const;
    Engine::Routine FadeBlockingBg(bool show);

    Task CoGiveRewards(Rewards rewards, FlyIn flyIn, Action callback);
    std::vector<RewardTween> CreateRewards(const Rewards& rewards, const FlyIn& flyIn);
    RewardTween CreateConsumableReward(const ConsumableBalance& consumable, const std::string& sortingLayer);
    Ref<Engine::Transform> TargetWithoutBar(const std::string& type) const;
    Task CoSpawnReward(RewardTween tween, float angle);
    Task CoFlyToHUD(RewardTween tween, FlyIn flyIn);
    void SpawnDefaultHitParticles(Ref<Engine::Transform> target, const std::string& sortingLayer);

    Ref<CoinBar> m_coinBar;
    Ref<EnergyBar> m_energyBar;
    Ref<StarsBar> m_starsBar;
    Ref<RewardItemView> m_rewardItemBlueprint;
    Ref<Engine::UiRect> m_rewardContainer; // where the items appear
    RewardAnimationConfig m_rewardAnimationConfig;
    Ref<Engine::UiRect> m_playerTweenTarget;
    Ref<Engine::SceneObject> m_defaultHitFx;
    Ref<Engine::Image> m_blockingBg;
    Bars m_huds;
    Bars m_barsOutsideShop; // those that have made room for it
    double m_shopChange = -SecondsUntilSeen;
    Ref<Events::EventController> m_eventController;
    Ref<Engine::SceneObject> m_raycastBlocker; // takes the touches while rewards fly
    std::vector<Ref<Engine::SceneObject>> m_hitFxInstances;
    Engine::Routine m_blockingBgFade;
    int m_flyIns = 0; // that run now

    static inline Engine::PerRun<Ref<IMainHUD>> s_instance;

    BOOST_DESCRIBE_CLASS(MainHud, (Kesmar::UI::UIView), (), (),
                         (m_coinBar, m_energyBar, m_starsBar, m_rewardItemBlueprint, m_rewardContainer,
                          m_rewardAnimationConfig, m_playerTweenTarget, m_defaultHitFx, m_blockingBg, m_huds,
                          m_eventController, m_raycastBlocker))
};
BOOST_DESCRIBE_STRUCT(MainHud::RewardAnimationConfig, (),
                      (spawnOffsetRange, spawnDuration, delayBeforeFlyToHUD, delayBetweenFlyToHUD, flyToHUDDuration,
                       startScale, endScale))

} // namespace Highfold
