#pragma once

#include "client/common.h"
#include "client/services/live_events/event_interfaces.h"
#include "engine/content/asset.h"
#include "engine/loop/per_run.h"

namespace Highfold::Events {

// The pictures and texts of one theme.
//
// TODO(first version): only those that the popups around a level show.
class EventSkin : public Engine::DataAsset, public IEventSkin {
public:
    std::string EventTheme() const override { return m_eventTheme; }
    Ref<Engine::Sprite> Token() const override { return m_token; }
    std::string TokenId() const override { return m_tokenId; }
    std::string Title() const override;
    std::string BasicRewardText() const override;
    std::string FinalRewardText() const override;

private:
    std::string m_eventTheme, m_tokenId;
    Ref<Engine::Sprite> m_token;
    std::string m_title, m_basicRewardTxt, m_finalRewardTxt; // keys

    BOOST_DESCRIBE_CLASS(EventSkin, (Engine::DataAsset), (), (),
                         (m_eventTheme, m_tokenId, m_token, m_title, m_basicRewardTxt, m_finalRewardTxt))
};

// Knows the live events, for all scenes.
//
// TODO(first version): there are no events, unless a test gives it answers; a reward is never granted.
class EventController : public Engine::DataAsset, public IEventController {
public:
    struct Answers {
        SinglePlayerEventPtr event;
        int score = 0, tier = 0; // before the last level
        int levelCompleteScore = 0;

        // What it has been told
        std::vector<Ref<IEventBadge>> badges = {};
        int claims = 0;
    };
    static Answers& Script() { return *s_answers; }

    IEventModel& Model() override;
    std::vector<std::shared_ptr<IEvent>> ActiveEventsLevelStart() const override;
    SinglePlayerEventPtr CurrentSinglePlayerEvent() const override { return Script().event; }
    Ref<IEventSkin> GetSkinForEvent(const IEvent&) const override { return m_defaultSkin; }
    Ref<IEventSkin> GetSkinForEvent(const std::string& theme) const;      // none without such an event
    Ref<IEventBadge> TryGetBadgeForEvent(const std::string& theme) const; // the same

    std::optional<EventBadgeInfo> GetBadgeInfoForEvent(const SinglePlayerEventPtr& event) const override;
    std::optional<EventBadgeInfo> GetStartPopupBadgeInfo(int) const override { return GetCompletedPopupBadgeInfo(); }
    std::optional<EventBadgeInfo> GetCompletedPopupBadgeInfo() const override;
    void SetBadgePopup(Ref<IEventBadge> badge) override { Script().badges.push_back(badge); }
    void RemoveBadge(Ref<IEventBadge> badge) override { std::erase(Script().badges, badge); }
    ProgressBarInfo GetProgressBarInfo(const ISinglePlayerEvent& event) const override;

    void TryClaimReward(const SinglePlayerEventPtr&) override { ++Script().claims; }
    int GetLevelCompleteScore(const ISinglePlayerEvent&) const override { return Script().levelCompleteScore; }
    bool ShowLossAversion(const ISinglePlayerEvent& event) const override { return GetLevelCompleteScore(event) > 0; }
    bool ShowLossRewardAversion(const SinglePlayerEventPtr& event) const override;

private:
    Ref<EventSkin> m_defaultSkin;

    static Engine::PerRun<Answers> s_answers;

    BOOST_DESCRIBE_CLASS(EventController, (Engine::DataAsset), (), (), (m_defaultSkin))
};

} // namespace Highfold::Events
