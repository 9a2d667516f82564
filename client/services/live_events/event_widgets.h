#pragma once

#include "client/common.h"
#include "client/services/live_events/event_interfaces.h"
#include "engine/interface/image.h"
#include "engine/interface/ui_rect.h"
#include "engine/text/text.h"

namespace Highfold::Events {

// The sign of a live event on a popup.
//
// TODO(first version): the token and "score/tier", which jumps to its new value. No timer, reward or button.
class EventBadge : public Engine::Component, public IEventBadge {
public:
    void ShowBadge(const std::optional<EventBadgeInfo>& info) override;
    void DisableBadgeAnimation() override;
    Engine::Routine StartProgressionSequence(int targetScore, OnReward onReward, InfoSource getBadgeInfo) override;
    Engine::Routine AnimateReward() override { co_return; }
    Engine::Routine RemoveReward() override { co_return; }

private:
    Ref<Engine::SdfText> m_progress;
    Ref<Engine::Image> m_token;
    std::optional<EventBadgeInfo> m_info;

    BOOST_DESCRIBE_CLASS(EventBadge, (Engine::Component), (), (), (m_progress, m_token))
};

// How far the player has come in the present tier of a live event.
//
// TODO(first version): the token, "score/tier" and the fill. No reward, tooltip or particles.
class EventProgressBar : public Engine::Component {
public:
    using ProgressBarInfo = Events::ProgressBarInfo;

    void InitProgressBar(const ProgressBarInfo& info);
    Engine::Routine AnimateProgressBarSequence(int start, int target, int span);

private:
    void Show(float score, int span);

    Ref<Engine::UiRect> m_progressBar;
    Ref<Engine::SdfText> m_score;
    Ref<Engine::Image> m_token;

    BOOST_DESCRIBE_CLASS(EventProgressBar, (Engine::Component), (), (), (m_progressBar, m_score, m_token))
};

} // namespace Highfold::Events
