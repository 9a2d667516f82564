/*
 * Runs the daily reward from the turning in of the coins to the claim. Setup copies the week and
 * starts ShowButtons, which opens the invitation once the coins are in. A tap on the dog activates
 * today's coin, and the end of that starts CoShowTodayReward: the reward flies out, a chest is
 * opened, and the claim text appears. ClaimRewards then claims the bundle, locks the bars that
 * gain something and closes. The steps work on the bundle, state and cycle that ReadWeek has
 * stored.
 */
#include "client/world/daily_login/daily_login_popup.h"

#include "base/fields.h"
#include "client/data/player.h"
#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/signals/notification_events.h"
#include "client/framework/tasks/wait_until_time.h"
#include "client/level_ui/inventory/inventory_system.h"
#include "client/online/sync/client_operation_manager.h"
#include "client/services/notifications/local_notification_manager.h"
#include "client/world/hud/main_hud.h"
#include "core/board/config/consumable_type.h"
#include "core/meta/meta_game_host.h"
#include "engine/math/random.h"

#include <algorithm>

namespace Highfold::DailyLogin {

using Dunmere::InventorySystem;
using Dunmere::Player;

void DailyLoginPopup::Setup() {
    if (!ReadWeek()) {
        Engine::Log::error("Daily login: the week has no day " + std::to_string(Today()));
        return ClaimRewards(); // they lie in the bundle, and no day counts while that waits
    }
    Engine::Log::info(
        "DailyLoginBonusState: lastClaimTimestamp=" + std::to_string(m_dailyLoginState.lastClaimTimestamp) +
        " cyclesComplete=" + std::to_string(m_dailyLoginState.cyclesComplete) +
        " currentCycleStreak=" + std::to_string(Today()));
    // Due one day after the popup opens, whether or not the reward is then claimed.
    Signals::Fire<Dunmere::GameEvents::Notifications::NotificationRequest>(GameNotifications::NotificationRequestEvent{
        .NotificationId = "DailyReward", .DeliveryTime = Engine::Time::local() + Base::Day});
    Engine::Log::info("Reward: " + Base::toJson(m_rewardsData.rewardsCycle[Today()]));
    if (m_dailyRewardBundle) Engine::Log::info("Bundle: " + Base::toJson(*m_dailyRewardBundle));

    m_mascotRoot->setActive(false);
    ShowInvitation(false);
    Engine::start(this, ShowButtons());
    m_tapToPetButton->click.add(Base::Callback<void()>::of<&DailyLoginPopup::HandleTapToPet>(this));
    m_claimText->get<Engine::Button>()->click.add(Base::Callback<void()>::of<&DailyLoginPopup::ClaimRewards>(this));
    m_claimText->setActive(false);
}

// Copies, because the server's next answer may replace state and configuration. False when they do not fit together.
bool DailyLoginPopup::ReadWeek() {
    using Core::GameShared::DailyLoginBonusConfig;
    const auto& metaGame = Player::Instance()->GetMetaGame();
    m_dailyRewardBundle = metaGame->GetBundle(ItemBundle::SourceType::DailyLoginWeekly);
    m_dailyLoginState = metaGame->State().DailyLoginBonusState.value_or(m_dailyLoginState);
    const auto& config = Player::Instance()->MasterConfig()->economyConfig.dailyLoginBonusConfig;
    const auto cycle =
        config ? DailyLoginBonusConfig::GetCycleForOrder(m_dailyLoginState.cyclesComplete, *config) : nullptr;
    if (cycle) m_rewardsData = *cycle;
    // Today must have both a reward and a button: with 7 rewards but 5 buttons, only streaks 0 to
    // 4 pass. ShowButtons and the log in Setup index the cycle on the strength of this.
    return Today() >= 0 && Today() < std::min(m_rewardsData.rewardsCycle.Count(), int(m_buttons.size()));
}

void DailyLoginPopup::ShowInvitation(bool show) {
    m_infoText->setActive(show);
    m_tapToPetText->setActive(show);
    m_tapToPetButton->setInteractable(show);
}

Engine::Routine DailyLoginPopup::ShowButtons() {
    // Set to the full number before the first Show, because each callback takes one off and the
    // loop at the end waits for zero.
    m_buttonsToShow = int(m_buttons.size());
    for (int day = 0; const auto& button : m_buttons) {
        // The callback runs after the loop has moved on, so it holds its own copies of button and
        // day.
        button->Show(day, Today(), [this, button, day] {
            // Today's reward is left out: it appears only when its coin is activated.
            if (day < Today()) CreateReward(button->RewardContainer(), m_rewardsData.rewardsCycle[day].rewards);
            --m_buttonsToShow;
        });
        ++day;
        co_yield Engine::RealSeconds(0.25);
    }
    while (m_buttonsToShow > 0) co_yield Engine::NextFrame();
    m_mascotRoot->setActive(true);
    ShowInvitation(true);
}

void DailyLoginPopup::CreateReward(Ref<Engine::Transform> container, const Consumables& rewards) {
    // An empty list also gets a chest.
    if (rewards.Count() == 1) {
        Engine::instantiate(m_rewardItemViewBlueprint, container)->Init(rewards[0], false);
    } else {
        Engine::instantiate(m_chestBlueprint, container);
    }
}

// Today's reward

void DailyLoginPopup::HandleTapToPet() {
    AudioWrappers::Core::AudioWrapper::Post("SFX/UI/DogBark");
    // Activate leads to TodaysRewards, which reads through the bundle, so without one the popup
    // just closes.
    if (!m_dailyRewardBundle) return Close();
    Activate();
}

void DailyLoginPopup::Activate() {
    // Switched off first, so that a second tap cannot activate the coin again.
    ShowInvitation(false);
    for (int day = 0; const auto& button : m_buttons) {
        if (day++ == Today()) {
            button->StartActivation([this](Ref<DailyLoginButton> today) { OnTodayButtonActivated(today); });
        } else {
            button->Hide();
        }
    }
}

void DailyLoginPopup::OnTodayButtonActivated(Ref<DailyLoginButton> button) {
    // Has to come before the coroutine, which takes the first child of this container.
    CreateReward(button->RewardContainer(), TodaysRewards());
    Engine::start(this, CoShowTodayReward(button));
}

Engine::Routine DailyLoginPopup::CoShowTodayReward(Ref<DailyLoginButton> button) {
    const auto view = button->RewardContainer()->child(0);
    co_yield Engine::RealSeconds(1);
    // Moved out before the button hides, since Hide switches the reward container off and the view
    // would vanish with it.
    view->setParent(m_animationContainer);
    const auto chest = view->get<AnimatedReward>();
    // With the popup at scale 1, a chest grows to 2 and a single item ends at 1.
    const float addScale = chest ? 1 : 0;
    co_yield AnimateRewardSequence(view, m_animationContainer->position(), addScale);
    button->Hide();
    StartRandomGumballAnimation();

    if (chest) {
        chest->Animation()->play();
        AudioWrappers::Core::AudioWrapper::Post("SFX/UI/DailyChestOpen");
        while (chest->Animation()->isPlaying()) co_yield Engine::NextFrame();
        Engine::destroy(view->object());
        // Passed one by one, so that CreateReward makes an item view for each and not another
        // chest.
        for (const ConsumableBalance& reward : TodaysRewards()) CreateReward(m_rewardsContainer, {reward});
    } else {
        view->setParent(m_rewardsContainer);
    }
    m_claimText->setActive(true);
}

Engine::Routine DailyLoginPopup::AnimateRewardSequence(Ref<Engine::Transform> view, Vector3 target, float addScale) {
    const Vector3 start = view->position(), startScale = view->localScale();
    const Vector3 scale = transform()->localScale() + Vector3(addScale, addScale);
    const auto fly = [=](float progress) {
        const float share = std::min(progress, 1.f);
        view->setLocalScale(Engine::mix(startScale, scale, share));
        view->setPosition(Engine::mix(start, target, share));
    };
    // A tenth of a second per unit of distance: 5 units take 0.5 s.
    const float seconds = std::max((target - start).length() * 0.1f, 0.001f); // the wait divides by it
    co_yield WaitUntilTime0_1(seconds, fly);
}

void DailyLoginPopup::StartRandomGumballAnimation() {
    if (m_gumballRewardAnimations.empty()) return;
    const int chosen = Engine::Random::range(0, int(m_gumballRewardAnimations.size()));
    m_gumball->state().setAnimation(0, m_gumballRewardAnimations[std::size_t(chosen)], true)->mixDuration = 0.2f;
}

// The claim

// The inventory has the rewards already, and the bar is to count them as they arrive.
static void LockBeforeRewards(UIBar& bar, const std::string& type, const GenericList<ConsumableBalance>& rewards) {
    // With 150 coins in the inventory, 50 of them just gained, the bar is locked at 100. Entries
    // of the same type add up, and a bar without a gain is not locked.
    std::int64_t gained = 0;
    for (const ConsumableBalance& reward : rewards) gained += reward.type == type ? reward.amount : 0;
    if (gained != 0) bar.LockValue(InventorySystem::Instance()->GetAmount(type) - gained);
}

void DailyLoginPopup::ClaimRewards() {
    if (m_dailyRewardBundle) {
        Dunmere::Analytics::UiAction("click", "day" + std::to_string(Today() + 1), "daily_reward_claimed", "");
        if (const auto claimed = TryClaimReward(*m_dailyRewardBundle); claimed && claimed->consumables) {
            const auto hud = MainHud::Instance();
            LockBeforeRewards(*hud->Coin(), ConsumableType::Coins, *claimed->consumables);
            LockBeforeRewards(*hud->Stars(), ConsumableType::Stars, *claimed->consumables);
            hud->GiveRewardsSequence(*claimed->consumables, nullptr);
        }
    }
    // Reached also without a bundle or after a failed claim, so the popup does not stay open.
    Close();
}

std::shared_ptr<ItemBundle> DailyLoginPopup::TryClaimReward(const ItemBundle& bundle) {
    std::shared_ptr<ItemBundle> claimed;
    Engine::guarded([&] {
        // Assigned before the flush, so a claim that went through is returned even if the flush
        // fails.
        claimed = Player::Instance()->GetMetaGame()->ClaimBundle(bundle.id);
        // No later: a claim that comes with the next day's login keeps that day from counting.
        Dunmere::ClientOperationManager::Instance()->Flush();
    });
    if (claimed && claimed->consumables) {
        InventorySystem::Instance()->LogGained(*claimed->consumables, InventorySystem::GainType::Free,
                                               InventorySystem::GainAction::Reward, bundle.source, claimed->sourceId);
    }
    return claimed;
}

} // namespace Highfold::DailyLogin
