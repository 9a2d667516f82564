#pragma once

#include "client/framework/widgets/animated_reward.h"
#include "client/services/events/event_interfaces.h"
#include "engine/interface/button.h"
#include "engine/interface/image.h"
#include "engine/text/text.h"

namespace Highfold::Events {

// The sign of one event: its token and its time, and on a level's popup also the way to the next reward. A press opens
// the event's popup.
class EventBadge : public Engine::Component, public IEventBadge {
public:
    void InitBadge(const EventBadgeInfo& info) override;
    void InitBadgeMeta(const EventBadgeInfo& info) override;
    void ShowBadge(const std::optional<EventBadgeInfo>& info) override;
    bool ShowBadge(const SinglePlayerEventPtr& event, int currentLevelNumber,
                   const IEventController& controller) override;
    void UpdateTimer(const std::string& text) override { m_timer->setText(text); }
    void DisableBadgeAnimation() override;
    void RemoveBadge() override {} // it stays on its popup

    SinglePlayerEventPtr Event() const override { return m_info ? m_info->ev : nullptr; }
    Ref<Engine::Button> ClickHandler() const override { return m_button; }
    Ref<Engine::Transform> Transform() const override { return m_background->transform(); }

    Engine::Routine StartProgressionSequence(OnReward onReward, InfoSource getBadgeInfo,
                                             std::function<void()> onComplete) override;
    Engine::Routine AnimateReward() override { return m_animatedReward->AnimateRewardSequence({}); }
    Engine::Routine RemoveReward() override { return m_animatedReward->RemoveRewardSequence(); }

private:
    void SetBadgeInfo(const InfoSource& getBadgeInfo);
    void SetBackground(Ref<Engine::Sprite> sprite) { m_background->setSprite(sprite); }
    void SetToken(Ref<Engine::Sprite> sprite);
    void SetTimer();
    void SetButton();
    void SetProgress(int score, int span);
    void SetReward();
    void Pressed();
    Engine::Routine CountUp(int from, int to, int span);

    Ref<Engine::Image> m_background, m_token;
    Ref<Engine::SdfText> m_timer;
    Ref<Engine::Image> m_timerBg; // may be none
    Ref<Engine::Button> m_button;
    Ref<Engine::SdfText> m_progress, m_amount;
    Ref<Engine::Image> m_progressImg;

    // One of these three shows the reward. Each has an `AnimatedReward`.
    Ref<Engine::Image> m_rewardImg;
    Ref<Engine::SceneObject> m_defaultChest;
    Ref<Engine::SdfText> m_grandPrize;

    Ref<AnimatedReward> m_animatedReward;
    std::optional<EventBadgeInfo> m_info;

    BOOST_DESCRIBE_CLASS(EventBadge, (Engine::Component), (), (),
                         (m_background, m_progress, m_timer, m_timerBg, m_amount, m_rewardImg, m_button, m_defaultChest,
                          m_progressImg, m_token, m_grandPrize))
};

// A badge in the world's HUD, which goes with its event.
class MetaEventBadge : public EventBadge {
public:
    void RemoveBadge() override { Engine::destroy(object()); }

private:
    BOOST_DESCRIBE_CLASS(MetaEventBadge, (EventBadge), (), (), ())
};

} // namespace Highfold::Events
