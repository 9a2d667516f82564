/*
 * Lists the rewards and ties the claim button to their flight. Setup hides the HUD; a click starts
 * the flight and closes the popup, and the callback handed to the flight shows the HUD again.
 */
#include "client/world/rewards/reward_popup.h"

#include "client/world/hud/main_hud.h"

namespace Highfold {

void RewardPopup::Setup(const GenericList<ConsumableBalance>& rewards, std::function<void()> onComplete) {
    const auto hud = MainHud::Instance();
    hud->SetHud(false, false);
    const auto arrived = [hud, onComplete = std::move(onComplete)] {
        if (onComplete) onComplete();
        hud->SetHud(true, false);
    };
    // Drops the listener of an earlier Setup, or one click would give both sets of rewards.
    m_claimButton->click.removeAll();
    m_claimButton->click.add([this, hud, rewards, arrived] {
        hud->GiveRewardsSequence(rewards, arrived);
        Close();
    });
    for (const ConsumableBalance& reward : rewards) {
        Engine::instantiate(m_rewardBlueprint, m_rewardContainer)->Init(reward, false);
    }
}

void RewardPopup::SetAnimation(const std::string& name) {
    if (!name.empty()) get<Engine::ClipPlayer>()->play(name);
}

} // namespace Highfold
