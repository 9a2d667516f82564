/*
 * Declares the controller through which all scenes reach the live events. Its methods serve four
 * kinds of callers: skins for the look, infos for badges and bars, popups and claims, and the
 * landing hooks. Apart from the skins, the state sits in the logic behind m_logic, whose type is
 * only declared here, so that users of this header do not depend on it.
 */
#pragma once

#include "client/framework/components/landing_loop.h"
#include "client/framework/components/mvc_concept.h"
#include "client/services/events/event_interfaces.h"
#include "client/services/events/event_skin.h"

namespace Highfold::Events {

class EventControllerLogic;

// The live events for all scenes: an asset that holds the skins, and leaves the rest to its logic. At a landing it
// hands out a tier that is reached, and introduces a new event.
class EventController : public Kesmar::MVCConcept::Controller<>, public IEventController, public ILandingItem {
public:
    EventController();
    // Has to be defined where EventControllerLogic is complete; a default in this header would not
    // compile with the unique_ptr.
    ~EventController() override;

    void InitController() override; // before the player starts, whose signal the logic must hear
    // Needs at least one skin, and the first becomes the default.
    void SetControllerWithSkin(std::vector<Ref<EventSkin>> skins);
    // Makes the logic if there is none yet, even though it is const.
    EventControllerLogic& Logic() const;

    IEventModel& Model() const override;
    Ref<IEventView> View() const override;
    void RegisterEventLevelReady(LevelReady callback) override;
    void UnregisterEventLevelReady(const LevelReady& callback) override;
    // Looks the events up anew at each call, by the player's present level.
    EventList CurrentActiveEvents() const override;
    // Stays as it was when the level began, so it can differ from the list above once an event
    // starts or ends during play.
    EventList ActiveEventsLevelStart() const override;
    SinglePlayerEventPtr CurrentSinglePlayerEvent() const override;

    // Builds a new vector at each call, because a vector of EventSkin references does not convert
    // to one of the interface.
    std::vector<Ref<IEventSkin>> Skins() const override { return {m_skins.begin(), m_skins.end()}; }
    Ref<IEventSkin> DefaultSkin() const override { return m_defaultSkin; }
    Ref<IEventSkin> GetSkinForEvent(const std::string& theme) const override;
    Ref<IEventSkin> GetSkinForEvent(const IEvent& event) const override { return GetSkinForEvent(event.Theme()); }

    std::optional<EventBadgeInfo> GetBadgeInfoForEvent(const SinglePlayerEventPtr& event) const override;
    std::optional<EventBadgeInfo> GetStartPopupBadgeInfo(int playerLevel) const override;
    std::optional<EventBadgeInfo> GetCompletedPopupBadgeInfo() const override;
    ProgressBarInfo GetProgressBarInfo(const ISinglePlayerEvent& event) const override;

    void AddBadge(Ref<IEventBadge> badge) override;
    void RemoveBadge(Ref<IEventBadge> badge) override;
    Ref<IEventBadge> TryGetBadgeForEvent(const std::string& theme) const override;
    void SetBadgePopup(Ref<IEventBadge> badge) override;
    void RemoveBadgePopup(Ref<IEventBadge> badge) override;

    void BadgePress(const std::string& eventId) override;
    Ref<IEventPopup> CreatePopup(const Engine::Class& type) override;
    Ref<IEventPopup> CurrentPopup() const override;
    void SetCurrentPopup(Ref<IEventPopup> popup) override;

    void TryClaimReward(const SinglePlayerEventPtr& event) override;
    int GetLevelCompleteScore(const IScoreUpdate& rule) const override;
    bool ShowLossAversion(const ISinglePlayerEvent& event) const override;
    bool ShowLossRewardAversion(const SinglePlayerEventPtr& event) const override;
    std::vector<EventAnalytics> GetEventAnalytics() const override;

    void Init() override;
    bool RequireSequence() const override;
    Engine::Routine LandingSequence() override;
    bool IsBlocking() const override { return false; }

private:
    Ref<EventSkin> m_defaultSkin;
    std::vector<Ref<EventSkin>> m_skins;
    mutable std::unique_ptr<EventControllerLogic> m_logic; // made at its first use

    // Lists the skins and leaves m_logic out, as that belongs to a run and not to the asset. A
    // renamed field has to be renamed here too.
    BOOST_DESCRIBE_CLASS(EventController, (Kesmar::MVCConcept::Controller<>), (), (), (m_defaultSkin, m_skins))
};

} // namespace Highfold::Events
