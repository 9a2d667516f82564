/*
 * Shows the score within a tier as text, on a badge and on a bar that can fill over time. The
 * badge remembers what ShowBadge was given, and its progression does nothing before that. The bar
 * draws through Show, both at setup and for each step of the animation.
 */
#include "client/services/live_events/event_widgets.h"

#include "client/framework/tasks/wait_until_time.h"
#include "engine/motion/clip_player.h"

#include <algorithm>
#include <cmath>

namespace Highfold::Events {

static std::string ProgressText(int score, int span) { return std::to_string(score) + "/" + std::to_string(span); }

void EventBadge::ShowBadge(const std::optional<EventBadgeInfo>& info) {
    object()->setActive(info.has_value());
    if (!info) return;
    m_info = info;
    m_progress->setText(ProgressText(info->score, info->tier));
    m_token->setSprite(info->skin->Token());
}

void EventBadge::DisableBadgeAnimation() { get<Engine::ClipPlayer>()->setEnabled(false); }

Engine::Routine EventBadge::StartProgressionSequence(int, OnReward onReward, InfoSource) {
    if (!m_info) co_return;
    const SinglePlayerEventPtr event = m_info->ev;
    // Capped at the tier: 8 points plus 5 new ones in a tier of 10 read "10/10".
    m_progress->setText(ProgressText(std::min(m_info->score + event->LastScoreAddition(), m_info->tier), m_info->tier));
    // Cleared once shown, so that a later run does not add the same points again.
    event->SetLastScoreAddition(0);
    if (event->HasReward()) co_yield onReward();
}

void EventProgressBar::InitProgressBar(const ProgressBarInfo& info) {
    m_token->setSprite(info.skin->Token());
    Show(float(info.score), info.tier);
}

Engine::Routine EventProgressBar::AnimateProgressBarSequence(int start, int target, int span) {
    Show(float(start), span);
    co_yield Engine::Seconds(0.5f);
    // The time is capped at 1 so the bar cannot pass its target; from 2 to 6, t = 0.5 shows 4.
    WaitUntilTime0_1 filling(
        [this, start, target, span](float t) { Show(std::lerp(float(start), float(target), std::min(t, 1.f)), span); });
    co_yield filling;
    co_yield Engine::Seconds(0.5f);
}

void EventProgressBar::Show(float score, int span) {
    m_score->setText(ProgressText(int(score), span));
    // The fill keeps the fraction that the text drops: 3.5 of 10 reads "3/10" but fills 0.35. A
    // span of 0 counts as full, which avoids dividing by it.
    m_progressBar->setAnchorMax({span > 0 ? score / float(span) : 1, 0.5f});
}

} // namespace Highfold::Events
