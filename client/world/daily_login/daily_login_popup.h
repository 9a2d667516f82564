#pragma once

#include "client/common.h"
#include "client/framework/views/popup.h"
#include "client/framework/widgets/animated_reward.h"
#include "client/world/daily_login/daily_login_button.h"
#include "client/world/rewards/reward_item_view.h"
#include "core/meta/events/login_bonus_configuration.h"
#include "core/meta/rewards/rewards.h"
#include "core/meta/state/synced_save_data.h"

#include <memory>
#include <string>
#include <vector>

namespace Highfold::DailyLogin {

// The week of daily rewards. The days turn in, the player pets the dog, today's coin gives up its reward, and that is
// claimed. Nothing is stored before the claim, so a day that is left half-way is offered again.
class DailyLoginPopup : public Kesmar::UI::Popup {
public:
    void Setup(); // when the streak is no day of the configured week, it claims and closes at once

    void HandleTapToPet();
    void ClaimRewards();

private:
    using Consumables = GenericList<ConsumableBalance>;

    bool ReadWeek();
    int Today() const { return m_dailyLoginState.currentCycleStreak; }
    Consumables TodaysRewards() const { return m_dailyRewardBundle->consumables.value_or(Consumables()); }
    void ShowInvitation(bool show);

    Engine::Routine ShowButtons();
    void CreateReward(Ref<Engine::Transform> container, const Consumables& rewards); // a chest, unless it is one
    void Activate();
    void OnTodayButtonActivated(Ref<DailyLoginButton> button);
    Engine::Routine CoShowTodayReward(Ref<DailyLoginButton> button);
    Engine::Routine AnimateRewardSequence(Ref<Engine::Transform> view, Vector3 target, float addScale);
    void StartRandomGumballAnimation();
    static std::shared_ptr<ItemBundle> TryClaimReward(const ItemBundle& bundle); // none when it fails

    std::vector<Ref<DailyLoginButton>> m_buttons; // by day
    Ref<Engine::Button> m_tapToPetButton;
    Ref<AnimatedReward> m_chestBlueprint;
    Ref<RewardItemView> m_rewardItemViewBlueprint;
    Ref<Engine::Transform> m_rewardsContainer;
    Ref<Engine::SceneObject> m_infoText, m_tapToPetText, m_claimText;
    Ref<Engine::Transform> m_animationContainer; // where today's reward flies
    Ref<Engine::SceneObject> m_mascotRoot;
    Ref<Engine::SkeletonGraphic> m_gumball; // the dog
    std::vector<std::string> m_gumballRewardAnimations;

    Core::GameShared::DailyLoginBonusState m_dailyLoginState;
    std::shared_ptr<const ItemBundle> m_dailyRewardBundle; // may be none
    Core::GameShared::DailyRewardCycle m_rewardsData;
    int m_buttonsToShow = 0;

    BOOST_DESCRIBE_CLASS(DailyLoginPopup, (Kesmar::UI::Popup), (), (),
                         (m_buttons, m_tapToPetButton, m_chestBlueprint, m_rewardItemViewBlueprint, m_rewardsContainer,
                          m_infoText, m_tapToPetText, m_claimText, m_animationContainer, m_mascotRoot, m_gumball,
                          m_gumballRewardAnimations))
};

} // namespace Highfold::DailyLogin
