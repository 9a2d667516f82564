/*
 * Runs the events from joining to their end. Signals bring in the model and the view of a scene;
 * the start of a level fixes which events it counts for, and its end gives those their points. In
 * the world, a timer refreshes the badges, while a landing goes through the events one by one,
 * presents and claims a reached tier and introduces a new event. What changes the saved state is
 * sent through the model, so most methods need one to be registered.
 */
#include "client/services/events/event_controller_logic.h"

#include "client/services/events/event_signals.h"
#include "client/services/events/event_texts.h"
#include "core/board/runtime/bounded_math.h"
#include "core/meta/operations/event_operations.h"

#include <algorithm>
#include <stdexcept>

namespace Highfold::Events {

EventControllerLogic::EventControllerLogic(Ref<IEventController> controller, Ref<IEventModel> model,
                                           Ref<IEventView> view)
    : Model(model), View(view), m_controller(controller) {
    Signals::Register<Events::EventViewCreated, &EventControllerLogic::EventViewCreated>(this);
    Signals::Register<Events::ModelCreated, &EventControllerLogic::ModelCreated>(this);
    Signals::Register<Events::LevelStarted, &EventControllerLogic::LevelStarted>(this);
    Signals::Register<EndLevelComplete, &EventControllerLogic::LevelComplete>(this);
}

// Signals, view and routines all hold a pointer to this object, so each tie is cut before it goes.
EventControllerLogic::~EventControllerLogic() {
    Signals::Unregister<Events::EventViewCreated, &EventControllerLogic::EventViewCreated>(this);
    Signals::Unregister<Events::ModelCreated, &EventControllerLogic::ModelCreated>(this);
    Signals::Unregister<Events::LevelStarted, &EventControllerLogic::LevelStarted>(this);
    Signals::Unregister<EndLevelComplete, &EventControllerLogic::LevelComplete>(this);
    EventView_RaiseDestroy();
    m_updateSequence.stop();
    m_rewarding.stop();
}

void EventControllerLogic::ModelCreated(Ref<IEventModel> model) {
    Engine::Log::info("[EventController] Register model");
    // Thrown before the assignment, so a model registered earlier stays in use.
    if (!model) throw std::runtime_error("Missing IEventModel Object");
    Model = model;
}

void EventControllerLogic::EventViewCreated(Ref<IEventView> view) {
    Engine::Log::info("[EventController] Register event view");
    if (!view) throw std::runtime_error("Missing IEventView Object");
    EventView_RaiseDestroy(); // else the end of an earlier view would take this one along
    View = view;
    View->RaiseDestroy.add(Base::Callback<void()>::of<&EventControllerLogic::EventView_RaiseDestroy>(this));
}

void EventControllerLogic::EventView_RaiseDestroy() {
    // Also reached without a view: from the destructor and ahead of the first registration.
    if (View)
        View->RaiseDestroy.remove(Base::Callback<void()>::of<&EventControllerLogic::EventView_RaiseDestroy>(this));
    View = nullptr;
}

// Which events there are

static EventList SortedByStart(EventList events) {
    // Stable, so events with the same start keep the order of the model's list.
    std::ranges::stable_sort(events, {}, [](const SinglePlayerEventPtr& event) { return event->Start(); });
    return events;
}

EventList EventControllerLogic::FindActiveEvents() const {
    // Without a model the list is empty, and the filter below, which reads the model, is never
    // called.
    EventList events = Model ? Model->SinglePlayerEvents() : EventList();
    std::erase_if(events, [this](const auto& event) { return !event->IsActiveAt(Model->CurrentPlayerLevel()); });
    return events;
}

void EventControllerLogic::ReloadActiveEvents() { m_currentActiveEvents = SortedByStart(FindActiveEvents()); }

const EventList& EventControllerLogic::CurrentActiveEvents() {
    // Each call also resets the list that GetNewEvents compares with. The returned reference shows
    // the next reload as well, so a caller that needs a fixed list must copy it, as LevelStarted
    // does.
    ReloadActiveEvents();
    return m_currentActiveEvents;
}

std::optional<EventList> EventControllerLogic::GetNewEvents() const {
    EventList events = SortedByStart(FindActiveEvents());
    if (events.empty()) return std::nullopt;
    // What was known at the last reload is taken out, so the result can be present and yet empty.
    for (const auto& known : m_currentActiveEvents) std::erase(events, known);
    return events;
}

SinglePlayerEventPtr EventControllerLogic::GetEvent(const std::string& eventId) const {
    if (eventId.empty()) return nullptr;
    for (const auto& event : Model->SinglePlayerEvents()) {
        if (event->EventId() == eventId) return event;
    }
    return nullptr;
}

SinglePlayerEventPtr EventControllerLogic::GetEventWithType(const std::string& type) {
    // The list is sorted by start, so the earliest of several matches wins.
    for (const auto& event : CurrentActiveEvents()) {
        if (event->EventType() == type) return event;
    }
    return nullptr;
}

EventList EventControllerLogic::GetEvents(const std::string& type) const {
    // A copy, so the filter leaves the model's own list alone. Unlike GetEventWithType, this
    // includes events that are not active.
    EventList events = Model->SinglePlayerEvents();
    std::erase_if(events, [&](const auto& event) { return event->EventType() != type; });
    return events;
}

// A level

void EventControllerLogic::LevelStarted() {
    // Copied before the callbacks fire, so that they find the events of this level and not those
    // of the last one.
    ActiveEventsLevelStart = CurrentActiveEvents();
    RaiseEventLevelReady.fire();
}

// An event that has ended meanwhile still gets its points; one that has begun meanwhile gets none.
void EventControllerLogic::LevelComplete() {
    for (const auto& event : ActiveEventsLevelStart) {
        // An event without a saved state is joined first, so that its points are sent after the
        // join.
        if (!GetGameEventState(*event)) SetupEvent(*event);
        const int points = event->UpdateScore({Model->LevelTagEndLevel(), Model->LevelAttempts()});
        // Kept apart from the total so that the badge can count up from the old score. With 70
        // points and 50 new ones, the score becomes 120, the last addition 50, and only the 50 are
        // sent.
        event->SetLastScoreAddition(points);
        event->SetScore(Core::GameShared::BoundedSum(event->Score(), points));
        Model->SendEventUpdate(event->EventId(), points);
    }
}

// Joining, claiming and ending

std::shared_ptr<Core::GameShared::GameEventState> EventControllerLogic::GetGameEventState(const IEvent& event) const {
    return Core::GameShared::GameEventOperation::GetGameEventState(Model->GameEventState(), event.EventId());
}

void EventControllerLogic::SetupEvent(const ISinglePlayerEvent& event) {
    IEventModel::Tiers tiers;
    // The tiers keep the order of AllRewards, because a claim names its tier by the index in that
    // list.
    for (const EventReward& tier : event.AllRewards()) tiers.Add({.price = tier.price, .items = tier.items});
    Model->SendEventJoin(event.EventId(), event.EventType(), tiers, event.LastUpdated());
}

void EventControllerLogic::CheckEventsUpdateFromVelcor() {
    for (const auto& event : Model->SinglePlayerEvents()) CheckEventUpdateFromVelcor(*event);
}

void EventControllerLogic::CheckEventUpdateFromVelcor(const ISinglePlayerEvent& event) {
    const auto state = GetGameEventState(event);
    // Joined again only if the definition is newer: with a saved 100, an event updated at 100 is
    // left alone and one at 101 is sent again.
    if (!state || state->lastUpdated < event.LastUpdated()) SetupEvent(event);
}

void EventControllerLogic::TryClaimReward(ISinglePlayerEvent& event) {
    const int index = event.HasRewardIndex();
    if (index < 0) return;
    // Copied before SetClaimed changes the event, so that the analytics report the tier being
    // claimed.
    const Rewards items = event.NextAvailableReward();
    event.SetClaimed(index);
    Model->SendEventClaim(event.EventId(), index);
    Model->SendRewardAnalytics(items);
    // With five tiers, index 4 is the last, and claiming it ends the event. It stays in the
    // model's list here, unlike in RemoveEvent.
    if (index == std::ssize(event.AllRewards()) - 1) Model->SendEventEnd(event.EventId());
}

void EventControllerLogic::RemoveEvent(const std::string& eventId) {
    const auto event = GetEvent(eventId);
    // An unknown or empty id changes nothing and sends nothing.
    if (!event) return;
    std::erase(Model->SinglePlayerEvents(), event);
    Model->SendEventEnd(eventId);
}

void EventControllerLogic::RemoveExpiredEvents() {
    EventList& events = Model->SinglePlayerEvents();
    // Backwards, since erasing moves the later elements down and would make a forward loop skip
    // one. The id is sent before the erase, which invalidates the iterator.
    for (auto i = std::ssize(events) - 1; i >= 0; --i) {
        const auto event = events.begin() + i;
        if (!(*event)->IsOver() || (*event)->HasReward()) continue; // a landing pays that first
        Model->SendEventEnd((*event)->EventId());
        events.erase(event);
    }
}

// In the world

void EventControllerLogic::InitLanding() {
    if (!View) throw std::runtime_error("No view object registered");
    if (!Model) throw std::runtime_error("No model object registered");
    // Each landing starts the sequence again. Two at once would both add to m_timer and check too
    // often.
    m_updateSequence.stop();
    m_updateSequence = Engine::start(Model->Behaviour(), UpdateSequence());
    InitController();
    RemoveExpiredEvents();
}

void EventControllerLogic::InitController() {
    if (View) View->ShowBadgeMeta(GetMetaBadgeInfo());
}

// Gives a badge to an event that begins while the player stands in the world. It rests on the title screen, which has
// no view, and where the save may be without its meta game.
Engine::Routine EventControllerLogic::UpdateSequence() {
    while (true) {
        m_timer += Engine::Time::delta();
        if (m_timer > m_updateFrequency) {
            // The view is tested at each check, as it can go while the sequence keeps running.
            if (View && GetNewEvents()) {
                ReloadActiveEvents();
                InitController();
            }
            m_timer = 0;
        }
        co_yield Engine::NextFrame();
    }
}

bool EventControllerLogic::RequireSequence() {
    const auto hasNews = [level = Model->CurrentPlayerLevel()](const SinglePlayerEventPtr& event) {
        // Broader than the test in LandingSequence: an event that is joined but has no points
        // counts here, and is passed over there.
        return event->HasReward() || (event->IsActiveAt(level) && event->Score() == 0);
    };
    return std::ranges::any_of(Model->SinglePlayerEvents(), hasNews) || IsLanding();
}

Engine::Routine EventControllerLogic::LandingSequence() {
    // Two landings can overlap. The second would present the same tier again, since it is claimed only afterwards.
    while (IsLanding()) co_yield Engine::NextFrame();
    // Its value has no meaning, only its lifetime. It ends with the coroutine, also when that is
    // stopped midway, and m_landing then expires. No wait lies between the loop above and the next
    // line, so only one waiting landing takes the turn.
    const auto turn = std::make_shared<const bool>();
    m_landing = turn;

    // By index: an answer of the server may replace the list during any wait.
    for (std::size_t i = 0; i < Model->SinglePlayerEvents().size(); ++i) {
        // An own reference, which keeps the event alive if the list is replaced during a wait.
        const SinglePlayerEventPtr event = Model->SinglePlayerEvents()[i];
        const auto isNew = [&] {
            return event->IsActiveAt(Model->CurrentPlayerLevel()) && event->Score() < 1 && !GetGameEventState(*event);
        };
        const auto isDue = [&] { return event->HasReward() || isNew(); }; // a tier also when the event is over
        while (isDue() && Model->IsBusy()) co_yield Engine::NextFrame();  // the world is free to use meanwhile
        // Tested again after the wait, during which the reward may have been claimed or the event
        // may have ended.
        if (!isDue()) continue;
        if (event->HasReward()) {
            // The claim follows also when the player leaves the world meanwhile, which ends the landing.
            m_rewarding = Engine::start(Model->Behaviour(), RewardSequence(event));
            // The landing waits, but the routine was started on its own. While it runs, IsLanding
            // stays true and holds back the next landing.
            co_yield m_rewarding;
        }
        if (!isNew()) continue;
        // Joined before the popup opens, so the event counts as joined even if the player leaves
        // while it is open.
        SetupEvent(*event);
        ShowPopup(event->EventId());
        // If no popup came up, both this and the wait are passed over and the loop goes on.
        if (CurrentPopup) CurrentPopup->ShowNewTooltip();
        while (CurrentPopup) co_yield Engine::NextFrame();
    }
}

Engine::Routine EventControllerLogic::RewardSequence(SinglePlayerEventPtr event) {
    const auto skin = GetSkinForEvent(event->Theme());
    // Read before the presentation, while the tier is still unclaimed.
    const bool isLast = event->IsLastReward();
    const std::string subText = isLast ? skin->FinalRewardText() : skin->BasicRewardText();
    const Engine::Routine presenting =
        Model->ProcessReward(Texts::RewardTitle(*skin), subText, isLast, event->NextAvailableReward());
    co_yield presenting;
    // Looks up the reward again after the wait, so nothing is claimed if it is gone by then.
    TryClaimReward(*event);
    Engine::Log::info("Reward end");
}

} // namespace Highfold::Events
