/*
 * Answers questions about the current live event from one record, Script(), which all controllers
 * share. Without an event in it, the lookups by theme give null and the popup badge info is empty.
 * Badges and progress bars get the score and tier of that record, whichever event is passed in.
 */
#include "client/services/live_events/event_controller.h"

#include "client/data/player.h"
#include "client/framework/localization/localizer.h"

namespace Highfold::Events {

std::string EventSkin::Title() const { return Kesmar::UI::Localizer::Localize(m_title); }
std::string EventSkin::BasicRewardText() const { return Kesmar::UI::Localizer::Localize(m_basicRewardTxt); }
std::string EventSkin::FinalRewardText() const { return Kesmar::UI::Localizer::Localize(m_finalRewardTxt); }

Engine::PerRun<EventController::Answers> EventController::s_answers;

std::vector<std::shared_ptr<IEvent>> EventController::ActiveEventsLevelStart() const {
    if (!Script().event) return {};
    return {Script().event};
}

Ref<IEventSkin> EventController::GetSkinForEvent(const std::string& theme) const {
    // Unlike the overload that takes an event, this one gives the skin only if the theme matches
    // the current event.
    return Script().event && Script().event->Theme() == theme ? m_defaultSkin : nullptr;
}

Ref<IEventBadge> EventController::TryGetBadgeForEvent(const std::string& theme) const {
    // The skin lookup serves as the test of the theme; the badge that was registered first wins.
    return GetSkinForEvent(theme) && !Script().badges.empty() ? Script().badges.front() : nullptr;
}

std::optional<EventBadgeInfo> EventController::GetBadgeInfoForEvent(const SinglePlayerEventPtr& event) const {
    if (!event) return {};
    return EventBadgeInfo{event, Script().score, Script().tier, GetSkinForEvent(*event)};
}

std::optional<EventBadgeInfo> EventController::GetCompletedPopupBadgeInfo() const {
    return GetBadgeInfoForEvent(Script().event);
}

ProgressBarInfo EventController::GetProgressBarInfo(const ISinglePlayerEvent& event) const {
    return {Script().score, Script().tier, GetSkinForEvent(event)};
}

bool EventController::ShowLossRewardAversion(const SinglePlayerEventPtr& event) const {
    // With a score of 8, a tier of 10 and 2 points for the level, 8 + 2 >= 10 holds.
    return event && Script().score + GetLevelCompleteScore(*event) >= Script().tier;
}

IEventModel& EventController::Model() { return *Dunmere::Player::Instance(); }

} // namespace Highfold::Events
