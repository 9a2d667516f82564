// What badges, bars, popups and reports ask about the events.
#include "base/date.h"
#include "client/services/events/event_controller_logic.h"
#include "client/services/events/single_player_event_popup.h"
#include "core/board/runtime/bounded_math.h"

#include <algorithm>

namespace Highfold::Events {

// A match anywhere in the type counts, not just at its start.
static bool CountsMinutes(const ConsumableBalance& item) { return item.type.find("UL_") != std::string::npos; }

// The first skin with the theme wins, and an unknown theme falls back to the default skin, so
// callers don't handle a theme without a skin of its own.
Ref<IEventSkin> EventControllerLogic::GetSkinForEvent(const std::string& theme) const {
    for (const auto& skin : m_controller->Skins()) {
        if (skin->EventTheme() == theme) return skin;
    }
    return m_controller->DefaultSkin();
}

// Badges and bars

EventBadgeInfo EventControllerLogic::BlankBadgeInfo(const SinglePlayerEventPtr& event) const {
    // Score, tier and reward stay at their defaults for the caller to fill in. The event is
    // dereferenced here, so it must not be null.
    EventBadgeInfo info;
    info.ev = event;
    info.skin = GetSkinForEvent(event->Theme());
    // Captures the controller rather than `this`, so a press does not depend on this object still
    // being there.
    info.onPress = [controller = m_controller](const std::string& eventId) { controller->BadgePress(eventId); };
    return info;
}

// Works from the score before the last level, so that the badge can count up from there. With
// tiers at 50 and 100, a score of 120 and a last addition of 30, `before` is 90, the range is 50
// to 100, and the badge starts at 40 of 50 although tier 100 is already reached.
std::optional<EventBadgeInfo> EventControllerLogic::GetBadgeInfoForEvent(const SinglePlayerEventPtr& event) const {
    if (!event) return std::nullopt;
    const int before = Core::GameShared::BoundedDifference(event->Score(), event->LastScoreAddition());
    const Rewards items = event->NextRewardsForScore(before);
    // Tested against the earlier score, so the level that reaches the last tier still gets its
    // badge; from the next one on there is none.
    if (items.IsEmpty()) return std::nullopt;

    const TierRange range = event->TierProgressForScore(before);
    EventBadgeInfo info = BlankBadgeInfo(event);
    info.score = before - range.previous;
    info.tier = range.Span();
    // Several items leave the sprite empty, which the badge takes as a chest.
    if (items.Count() == 1) {
        info.rewardSprite = Model->GetRewardImage(items[0].type);
        info.amount = items[0].amount;
        info.timerReward = CountsMinutes(items[0]);
    }
    return info;
}

std::vector<EventBadgeInfo> EventControllerLogic::GetMetaBadgeInfo() const {
    std::vector<EventBadgeInfo> infos;
    for (const auto& event : FindActiveEvents()) {
        // The reference holds only until the next `emplace_back`, which may move the elements, so
        // it must not outlive this pass.
        EventBadgeInfo& info = infos.emplace_back(BlankBadgeInfo(event));
        info.rewardSprite = info.skin->TimerImg();
    }
    return infos;
}

// An event that runs but needs a higher level than `playerLevel` gives no badge, as does having no
// event at all.
std::optional<EventBadgeInfo> EventControllerLogic::GetStartPopupBadgeInfo(int playerLevel) {
    const auto event = GetEventWithType(EVENT_TYPE::SINGLE_PLAYER);
    return event && event->IsActiveAt(playerLevel) ? GetBadgeInfoForEvent(event) : std::nullopt;
}

// Reads the list taken when the level began, so an event that ended during the level can still
// show what it earned. Only the first one gets a badge.
std::optional<EventBadgeInfo> EventControllerLogic::GetCompletedPopupBadgeInfo() const {
    return ActiveEventsLevelStart.empty() ? std::nullopt : GetBadgeInfoForEvent(ActiveEventsLevelStart.front());
}

ProgressBarInfo EventControllerLogic::GetProgressBarInfo(const ISinglePlayerEvent& event) const {
    TierRange range = event.TierProgress();
    Rewards items = event.GetReward();
    // Empty items mean that the score is past the last tier, where the range is 0 to 0. Asking for
    // one point less than the last price brings that tier back, because a score equal to the price
    // would already count as past it.
    if (items.IsEmpty() && !event.AllRewards().empty()) {
        const EventReward& last = event.AllRewards().back();
        range = event.TierProgressForScore(last.price - 1);
        items = event.HasReward() ? event.NextAvailableReward() : last.items;
    }
    ProgressBarInfo info;
    // The cap keeps a surplus from overfilling the bar. With a last tier from 200 to 300 and a
    // score of 340, it shows 100 of 100 instead of 140.
    info.score = std::min(event.Score(), range.next) - range.previous;
    info.tier = range.Span();
    info.skin = GetSkinForEvent(event.Theme());
    for (const ConsumableBalance& item : items) info.rewards.push_back({Model->GetRewardImage(item.type), item.amount});
    // Looking at the first item is enough, since the bar uses the flag only when there is a single
    // reward.
    info.timerReward = !items.IsEmpty() && CountsMinutes(items[0]);
    return info;
}

void EventControllerLogic::ShowPopup(const std::string& eventId) {
    // Cleared first, so an unknown id or an event of another type leaves no popup behind as the
    // current one.
    CurrentPopup = nullptr;
    const auto event = GetEvent(eventId);
    if (!event || event->EventType() != EVENT_TYPE::SINGLE_PLAYER) return;
    CurrentPopup = m_controller->CreatePopup(Engine::Class::of<SinglePlayerEventPopup>());
    if (CurrentPopup) CurrentPopup->Init(event, m_controller);
}

// The badges that tokens fly to. One may be destroyed with its popup without being removed.

void EventControllerLogic::AddBadge(Ref<IEventBadge> badge) {
    m_badgeList.push_back(badge);
    // Sweeps out badges that were destroyed without being removed, and also the new one if it is
    // null.
    std::erase_if(m_badgeList, [](const auto& each) { return !each; });
}

void EventControllerLogic::RemoveBadge(Ref<IEventBadge> badge) {
    const auto found = std::ranges::find(m_badgeList, badge);
    if (found != m_badgeList.end()) m_badgeList.erase(found);
}

Ref<IEventBadge> EventControllerLogic::TryGetBadgeForEvent(const std::string& theme) const {
    // A badge without an event reports an empty theme, so an empty search would match it.
    if (theme.empty()) return nullptr;
    for (const auto& badge : m_badgeList) {
        // The list is swept only when a badge is added, so destroyed ones can still be in it here.
        if (badge && badge->EventTheme() == theme) return badge;
    }
    return nullptr;
}

void EventControllerLogic::SetBadgePopup(Ref<IEventBadge> badge) {
    // There may be no view, but the badge is listed all the same so that tokens can find it.
    if (View) View->SetBadgePopup(badge);
    AddBadge(badge);
}

void EventControllerLogic::RemoveBadgePopup(Ref<IEventBadge> badge) {
    if (View) View->RemoveBadgePopup(badge);
    RemoveBadge(badge);
}

// What is at stake in a level

// The level is not won yet, so `LevelTagEndLevel` would be the tag of the one before.
int EventControllerLogic::GetLevelCompleteScore(const IScoreUpdate& rule) const {
    return rule.UpdateScore({Model->LevelTag(), Model->LevelAttempts()});
}

bool EventControllerLogic::ShowLossRewardAversion(const SinglePlayerEventPtr& event) const {
    using Core::GameShared::BoundedSum;
    // Asks about the score as it would be after a win: with 90 points, 15 to earn and an unclaimed
    // tier at 100, 105 reaches it and the answer is true. A null event gives false.
    return event && event->HasRewardForScore(BoundedSum(event->Score(), GetLevelCompleteScore(*event)));
}

// Reports

static std::string ReportedDate(std::int64_t milliseconds) {
    const Base::Date date = Base::Epoch + milliseconds * Base::Millisecond;
    const std::string day = Base::isoDay(date);
    // Skips the day and the one separator after it, then takes the eight characters of hh:mm:ss,
    // so 0 becomes "1970-01-01 00:00:00".
    return day + " " + Base::isoSeconds(date).substr(day.size() + 1, 8);
}

std::vector<EventAnalytics> EventControllerLogic::GetEventAnalytics() const {
    std::vector<EventAnalytics> reports;
    // These are the events as the level began, so one that has ended since is still reported. The
    // grand prize is the price of the last tier in points, not its items.
    for (const auto& event : ActiveEventsLevelStart) {
        const TierRange range = event->TierProgress();
        reports.push_back({.event_id = event->EventId(),
                           .event_type = event->EventType(),
                           .event_theme = event->Theme(),
                           .start_date = ReportedDate(event->Start()),
                           .end_date = ReportedDate(event->End()),
                           .player_score = event->Score(),
                           .grand_prize = event->AllRewards().empty() ? 0 : event->AllRewards().back().price,
                           .player_current_tier_score = range.previous,
                           .current_tier_score = range.next});
    }
    return reports;
}

} // namespace Highfold::Events
