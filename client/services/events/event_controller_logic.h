#pragma once

#include "client/services/events/event_interfaces.h"

namespace Highfold::Events {

// The life of the events: it joins them, scores the levels, claims the tiers and ends them, each as an operation of
// the model. It also makes what badges and bars show. It lives as long as its controller, so for the whole run.
class EventControllerLogic {
public:
    explicit EventControllerLogic(Ref<IEventController> controller, Ref<IEventModel> model = {},
                                  Ref<IEventView> view = {});
    EventControllerLogic(const EventControllerLogic&) = delete;
    EventControllerLogic& operator=(const EventControllerLogic&) = delete;
    ~EventControllerLogic();

    Ref<IEventModel> Model;
    Ref<IEventView> View; // of the present scene
    EventList ActiveEventsLevelStart;
    Engine::Event<> RaiseEventLevelReady;
    Ref<IEventPopup> CurrentPopup;

    // Which events there are
    const EventList& CurrentActiveEvents();
    std::optional<EventList> GetNewEvents() const; // since the last reload; none when no event is active at all
    SinglePlayerEventPtr GetEvent(const std::string& eventId) const;
    SinglePlayerEventPtr GetEventWithType(const std::string& type); // an active one
    EventList GetEvents(const std::string& type) const;

    // Joining, claiming and ending
    void SetupEvent(const ISinglePlayerEvent& event);
    void CheckEventsUpdateFromVelcor(); // joins again where the definition is newer than the saved state
    void TryClaimReward(ISinglePlayerEvent& event);
    void RemoveEvent(const std::string& eventId);

    // In the world
    void InitLanding();
    void InitController(); // shows the badges
    bool RequireSequence();
    Engine::Routine LandingSequence();
    bool IsLanding() const { return !m_landing.expired() || m_rewarding.isRunning(); }

    // For what shows an event: event_controller_logic_views.cpp
    Ref<IEventSkin> GetSkinForEvent(const std::string& theme) const;
    std::optional<EventBadgeInfo> GetBadgeInfoForEvent(const SinglePlayerEventPtr& event) const;
    std::vector<EventBadgeInfo> GetMetaBadgeInfo() const;
    std::optional<EventBadgeInfo> GetStartPopupBadgeInfo(int playerLevel);
    std::optional<EventBadgeInfo> GetCompletedPopupBadgeInfo() const;
    ProgressBarInfo GetProgressBarInfo(const ISinglePlayerEvent& event) const;
    void ShowPopup(const std::string& eventId);
    void AddBadge(Ref<IEventBadge> badge);
    void RemoveBadge(Ref<IEventBadge> badge);
    Ref<IEventBadge> TryGetBadgeForEvent(const std::string& theme) const;
    void SetBadgePopup(Ref<IEventBadge> badge);
    void RemoveBadgePopup(Ref<IEventBadge> badge);
    int GetLevelCompleteScore(const IScoreUpdate& rule) const;
    bool ShowLossAversion(const ISinglePlayerEvent& event) const { return GetLevelCompleteScore(event) > 0; }
    bool ShowLossRewardAversion(const SinglePlayerEventPtr& event) const;
    std::vector<EventAnalytics> GetEventAnalytics() const;

private:
    void ModelCreated(Ref<IEventModel> model);
    void EventViewCreated(Ref<IEventView> view);
    void EventView_RaiseDestroy();
    void LevelStarted();
    void LevelComplete();

    EventList FindActiveEvents() const; // in the order of the model's list
    void ReloadActiveEvents();
    Engine::Routine UpdateSequence();
    void RemoveExpiredEvents();
    void CheckEventUpdateFromVelcor(const ISinglePlayerEvent& event);
    std::shared_ptr<Core::GameShared::GameEventState> GetGameEventState(const IEvent& event) const; // none: not joined
    Engine::Routine RewardSequence(SinglePlayerEventPtr event);
    EventBadgeInfo BlankBadgeInfo(const SinglePlayerEventPtr& event) const;

    Ref<IEventController> m_controller;
    float m_updateFrequency = 30, m_timer = 0; // seconds
    Engine::Routine m_updateSequence;
    std::weak_ptr<const void> m_landing; // held by the landing sequence that has its turn, however that ends
    Engine::Routine m_rewarding;         // goes on when the world and its landing have ended
    EventList m_currentActiveEvents;
    std::vector<Ref<IEventBadge>> m_badgeList;
};

} // namespace Highfold::Events
