/*
 * Shows the score within a tier as text and as a bar, along with the reward at its end.
 * `InitProgressBar` sets everything from one info; the animation then moves only the text, the bar
 * and the particles at its tip. The score and span it is given must be relative to the tier, as in
 * the info.
 */
#include "client/services/events/event_progress_bar.h"

#include "client/framework/tasks/wait_until_time.h"
#include "client/services/events/event_texts.h"

#include <algorithm>
#include <cmath>

namespace Highfold::Events {

static void ShowRewardOn(Engine::SceneObject& item, Ref<Engine::Sprite> sprite, const std::string& amount) {
    item.getInChildren<Engine::Image>(Engine::See::All)->setSprite(sprite);
    item.getInChildren<Engine::SdfText>(Engine::See::All)->setText(amount);
}

void EventProgressBar::InitProgressBar(const ProgressBarInfo& info) {
    // Kept before `SetRewards` runs, which reads the timer flag from it.
    m_info = info;
    SetScore(info.score, info.tier);
    SetToken(info.skin->Token());
    SetRewards(info.rewards);
    SetProgressBar(info.score, info.tier);
}

void EventProgressBar::SetScore(int score, int span) { m_score->setText(Texts::Progress(score, span)); }

void EventProgressBar::SetRewards(const std::vector<ProgressBarInfo::Reward>& rewards) {
    // Anything but exactly one reward, even none, shows the chest and makes the button work.
    const bool isSingle = rewards.size() == 1;
    m_chest->setActive(!isSingle);
    m_reward->setActive(isSingle);
    m_tooltip->setActive(false);
    SetButton(!isSingle);
    if (isSingle)
        return ShowRewardOn(*m_reward, rewards[0].sprite, Texts::Amount(rewards[0].amount, m_info.timerReward));
    for (const auto& reward : rewards) CreateReward(reward.sprite, reward.amount);
}

void EventProgressBar::CreateReward(Ref<Engine::Sprite> sprite, std::int64_t amount) {
    ShowRewardOn(*Engine::instantiate(m_rewardBlueprint, m_rewardContainer), sprite, std::to_string(amount));
}

void EventProgressBar::SetProgressBar(double score, int span) {
    // Anchors are fractions of the parent, so 40 of 50 puts the end at 0.8. A span of 0 counts as
    // full, which also avoids dividing by it.
    const Vector2 end(span > 0 ? float(std::clamp(score / span, 0., 1.)) : 1, 0.5f);
    m_progressBar->setAnchorMax(end);
    m_particles->setAnchorMin(end);
    m_particles->setAnchorMax(end);
}

void EventProgressBar::SetButton(bool interactable) {
    m_rewardBtn->setInteractable(interactable);
    if (!interactable) return;
    // Without this a second setup would add the handler again, and one press would open the
    // tooltip and close it at once.
    m_rewardBtn->click.removeAll();
    m_rewardBtn->click.add(Base::Callback<void()>::of<&EventProgressBar::OpenTooltip>(this));
}

void EventProgressBar::OpenTooltip() { m_tooltip->setActive(!m_tooltip->isActiveSelf()); }

Engine::Routine EventProgressBar::AnimateProgressBarSequence(int start, int target, int span) {
    SetProgressBar(start, span);
    co_yield Engine::Seconds(0.5f);

    m_particles->object()->setActive(true);
    const auto show = [=, this](float t) {
        // Time may run past 1, and the cap stops the score from overshooting the target. From 10
        // to 50, half the time gives 30.
        const double score = std::lerp(start, target, std::min(t, 1.f));
        SetScore(int(score), span);
        SetProgressBar(score, span);
    };
    co_yield WaitUntilTime0_1(1, show);
    m_particles->object()->setActive(false);
    SetProgressBar(target, span);
    co_yield Engine::Seconds(0.5f);
}

} // namespace Highfold::Events
