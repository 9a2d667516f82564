/*
 * Passes the calls of scenes, popups and badges on to one EventControllerLogic, which does the
 * work and holds the state of the run. The controller itself keeps just the skins and creates
 * popups. The logic is made at first use and starts without a model or view; these reach it by
 * signals, so it must exist before they are sent.
 */
#include "client/services/events/event_controller.h"

#include "client/framework/views/popup_host.h"
#include "client/services/events/event_controller_logic.h"

namespace Highfold::Events {

// Constructor and destructor are defined here because the unique_ptr needs the complete type of
// the logic to destroy it, and the header merely declares it.
EventController::EventController() = default;
EventController::~EventController() = default;

void EventController::InitController() {
    Engine::Log::info("[EventController] Enable controller");
    // Called for its effect alone: making the logic registers it for its signals.
    Logic();
}

EventControllerLogic& EventController::Logic() const {
    // Const getters may be the first to need the logic, so it is made here too. The cast is needed
    // as the logic keeps a reference to a controller that it can change.
    if (!m_logic) m_logic = std::make_unique<EventControllerLogic>(const_cast<EventController*>(this));
    return *m_logic;
}

void EventController::SetControllerWithSkin(std::vector<Ref<EventSkin>> skins) {
    // Must come before the move, which empties the parameter. An empty list makes at() throw, and
    // the skins held so far stay.
    m_defaultSkin = skins.at(0);
    m_skins = std::move(skins);
}

Ref<IEventPopup> EventController::CreatePopup(const Engine::Class& type) {
    return Engine::as<IEventPopup>(Kesmar::UI::PopupHost::Show(type));
}

// What the logic does

IEventModel& EventController::Model() const { return *Logic().Model; }
// Empty before the first view is registered and again once a view has announced its end, so
// callers have to check it.
Ref<IEventView> EventController::View() const { return Logic().View; }

void EventController::RegisterEventLevelReady(LevelReady callback) {
    // Fired at the start of a level, after the list for ActiveEventsLevelStart has been taken.
    Logic().RaiseEventLevelReady.add(std::move(callback));
}
void EventController::UnregisterEventLevelReady(const LevelReady& callback) {
    Logic().RaiseEventLevelReady.remove(callback);
}

EventList EventController::CurrentActiveEvents() const { return Logic().CurrentActiveEvents(); }
EventList EventController::ActiveEventsLevelStart() const { return Logic().ActiveEventsLevelStart; }
SinglePlayerEventPtr EventController::CurrentSinglePlayerEvent() const {
    // With several active events of this type, the one that started first is returned.
    return Logic().GetEventWithType(EVENT_TYPE::SINGLE_PLAYER);
}

Ref<IEventSkin> EventController::GetSkinForEvent(const std::string& theme) const {
    return Logic().GetSkinForEvent(theme);
}
std::optional<EventBadgeInfo> EventController::GetBadgeInfoForEvent(const SinglePlayerEventPtr& event) const {
    return Logic().GetBadgeInfoForEvent(event);
}
std::optional<EventBadgeInfo> EventController::GetStartPopupBadgeInfo(int playerLevel) const {
    return Logic().GetStartPopupBadgeInfo(playerLevel);
}
std::optional<EventBadgeInfo> EventController::GetCompletedPopupBadgeInfo() const {
    return Logic().GetCompletedPopupBadgeInfo();
}
ProgressBarInfo EventController::GetProgressBarInfo(const ISinglePlayerEvent& event) const {
    return Logic().GetProgressBarInfo(event);
}

void EventController::AddBadge(Ref<IEventBadge> badge) { Logic().AddBadge(badge); }
void EventController::RemoveBadge(Ref<IEventBadge> badge) { Logic().RemoveBadge(badge); }
Ref<IEventBadge> EventController::TryGetBadgeForEvent(const std::string& theme) const {
    return Logic().TryGetBadgeForEvent(theme);
}
void EventController::SetBadgePopup(Ref<IEventBadge> badge) { Logic().SetBadgePopup(badge); }
void EventController::RemoveBadgePopup(Ref<IEventBadge> badge) { Logic().RemoveBadgePopup(badge); }

void EventController::BadgePress(const std::string& eventId) { Logic().ShowPopup(eventId); }
Ref<IEventPopup> EventController::CurrentPopup() const { return Logic().CurrentPopup; }
// A landing that has introduced an event waits until this is empty, so a popup that closes has to
// be cleared here.
void EventController::SetCurrentPopup(Ref<IEventPopup> popup) { Logic().CurrentPopup = popup; }

// The event is dereferenced without a check, so it must not be null.
void EventController::TryClaimReward(const SinglePlayerEventPtr& event) { Logic().TryClaimReward(*event); }
int EventController::GetLevelCompleteScore(const IScoreUpdate& rule) const {
    return Logic().GetLevelCompleteScore(rule);
}
bool EventController::ShowLossAversion(const ISinglePlayerEvent& event) const {
    return Logic().ShowLossAversion(event);
}
bool EventController::ShowLossRewardAversion(const SinglePlayerEventPtr& event) const {
    return Logic().ShowLossRewardAversion(event);
}
std::vector<EventAnalytics> EventController::GetEventAnalytics() const { return Logic().GetEventAnalytics(); }

void EventController::Init() { Logic().InitLanding(); }
bool EventController::RequireSequence() const { return Logic().RequireSequence(); }
Engine::Routine EventController::LandingSequence() { co_yield Logic().LandingSequence(); }

} // namespace Highfold::Events
