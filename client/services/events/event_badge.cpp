/*
 * Fills an event's sign from an EventBadgeInfo and plays the count of new points after a level.
 * The init methods store the info first, since later steps read it from there, and a press hands
 * the event's id to the info's onPress. The progression alternates between counting to the end of
 * a tier and handing out its reward, then asks for new info, so that the next reward appears
 * before the count goes on.
 */
#include "client/services/events/event_badge.h"

#include "client/framework/tasks/wait_until_time.h"
#include "client/services/events/event_texts.h"
#include "core/board/runtime/bounded_math.h"

#include <algorithm>
#include <cmath>

namespace Highfold::Events {

void EventBadge::InitBadge(const EventBadgeInfo& info) {
    // Stored before the setters run, because SetReward and SetToken read m_info and not the
    // parameter.
    m_info = info;
    SetBackground(info.skin->HangingBackground());
    SetProgress(info.score, info.tier);
    SetTimer();
    SetReward();
    SetButton();
    SetToken(info.skin->Token());
}

void EventBadge::InitBadgeMeta(const EventBadgeInfo& info) {
    m_info = info;
    SetBackground(info.skin->BadgeBackground());
    SetTimer();
    SetButton();
    SetToken(info.skin->Badge());
}

void EventBadge::ShowBadge(const std::optional<EventBadgeInfo>& info) {
    // Without info the object is only switched off; m_info keeps what it had.
    object()->setActive(info.has_value());
    if (info) InitBadge(*info);
}

bool EventBadge::ShowBadge(const SinglePlayerEventPtr& event, int currentLevelNumber,
                           const IEventController& controller) {
    // A missing event and one that is not active at this level are treated alike: the badge is
    // hidden and the result is false.
    const bool isActive = event && event->IsActiveAt(currentLevelNumber);
    const auto info = isActive ? controller.GetBadgeInfoForEvent(event) : std::nullopt;
    ShowBadge(info);
    return info.has_value();
}

void EventBadge::DisableBadgeAnimation() { get<Engine::ClipPlayer>()->setEnabled(false); }

void EventBadge::SetBadgeInfo(const InfoSource& getBadgeInfo) {
    // When the source has no info, m_info becomes empty, Event() is then null, and SetReward
    // leaves the reward shown so far in place.
    m_info = getBadgeInfo(Event());
    if (!m_info) Engine::Log::warning("Missing info for badge");
    SetReward();
}

void EventBadge::SetToken(Ref<Engine::Sprite> sprite) {
    m_token->setSprite(sprite);
    if (m_timerBg) m_timerBg->setSprite(m_info->rewardSprite);
}

void EventBadge::SetTimer() { UpdateTimer(Texts::TimeLeft(EventEndTimestamp())); }

void EventBadge::SetButton() {
    // A badge can be initialised more than once, and without this one press would call onPress
    // once for each time. It also drops handlers that others have added through ClickHandler().
    m_button->click.removeAll();
    m_button->click.add(Base::Callback<void()>::of<&EventBadge::Pressed>(this));
}

void EventBadge::Pressed() {
    if (m_info && m_info->onPress) m_info->onPress(EventId());
}

void EventBadge::SetProgress(int score, int span) {
    m_progress->setText(Texts::Progress(score, span));
    // The division is done in float: 30 of 120 fills 0.25 of the bar, where whole numbers would
    // give 0.
    m_progressImg->setFillAmount(float(score) / float(span));
}

void EventBadge::SetReward() {
    if (!Event()) return;
    Ref<Engine::SceneObject> shown = m_defaultChest;
    // The last reward takes precedence over a sprite in the info; with neither, the default chest
    // stays.
    if (Event()->IsLastReward()) {
        shown = m_grandPrize->object();
        m_grandPrize->setText(R"(<sprite="tmp_ui" name="coin">)" + std::to_string(m_info->amount));
    } else if (m_info->rewardSprite) {
        shown = m_rewardImg->object();
        m_rewardImg->setSprite(m_info->rewardSprite);
        m_amount->setText(Texts::Amount(m_info->amount, m_info->timerReward));
    }
    for (const auto& each : {m_defaultChest, m_grandPrize->object(), m_rewardImg->object()}) {
        each->setActive(each == shown);
    }
    m_amount->object()->setActive(shown == m_rewardImg->object());
    // The animations act on this reference, so it must follow each change of the shown reward.
    m_animatedReward = shown->get<AnimatedReward>();
}

// After a level

Engine::Routine EventBadge::StartProgressionSequence(OnReward onReward, InfoSource getBadgeInfo,
                                                     std::function<void()> onComplete) {
    using Core::GameShared::BoundedDifference;
    const SinglePlayerEventPtr event = Event();
    if (!event) co_return;
    // With a score of 120 and a last addition of 50 the count starts at 70. If tiers end at 100
    // and 200, it runs to 100, presents that reward, and then goes from 0 to 20 within the next
    // tier.
    int current = BoundedDifference(event->Score(), event->LastScoreAddition());
    event->SetLastScoreAddition(0);

    // The score is read anew each time: an answer of the server may change it during any wait.
    const auto hasTierAhead = [&] { return event->TierProgressForScore(current).Span() > 0; };
    while (current < event->Score() && hasTierAhead()) {
        const TierRange range = event->TierProgressForScore(current);
        const int reached = std::min(event->Score(), range.next);
        co_yield CountUp(current - range.previous, reached - range.previous, range.Span());
        current = reached;
        // Nothing to hand out at this boundary, so the count moves straight on to the next tier or
        // ends at the score.
        if (!event->HasReward()) continue;

        Engine::Log::info("Rewarding process");
        co_yield onReward();
        if (event->IsCompleted() || !hasTierAhead()) {
            object()->setActive(false);
            break;
        }
        // The info is that of the score without the last addition. So it tells the reward that the count comes to
        // next, also when the level has crossed several tiers.
        event->SetLastScoreAddition(BoundedDifference(event->Score(), current));
        SetBadgeInfo(getBadgeInfo);
        event->SetLastScoreAddition(0);
        if (m_info) SetProgress(m_info->score, m_info->tier);
        co_yield m_animatedReward->ShowRewardSequence();
    }
    if (onComplete) onComplete();
}

Engine::Routine EventBadge::CountUp(int from, int to, int span) {
    SetProgress(from, span);
    // The time may overshoot 1, hence the limit. The cast cuts off fractions, so the exact end
    // value is set once more after the wait.
    const auto show = [=, this](float t) { SetProgress(int(std::lerp(from, to, std::min(t, 1.f))), span); };
    co_yield WaitUntilTime0_1(0.75f, show);
    SetProgress(to, span);
}

} // namespace Highfold::Events
