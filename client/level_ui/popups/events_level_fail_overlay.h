#pragma once

#include "client/common.h"
#include "client/framework/views/ui_view.h"
#include "client/level_ui/popups/win_streak_reward.h"
#include "engine/text/text.h"

namespace Dunmere {

// Beside the offer of moves: the win streak, the secret tokens and the energy that a lost level takes away. It is off
// until the popup's opening clip switches it on, and stays on only during such an event.
class EventsLevelFailOverlay : public Kesmar::UI::UIView {
public:
    void OnAwake() override;
    void OnStart() override;

private:
    Ref<WinStreakReward> m_winStreakReward;
    Ref<Engine::SceneObject> m_energyIcon, m_secretTokenCounter;
    Ref<Engine::SdfText> m_secretTokenCountText;

    BOOST_DESCRIBE_CLASS(EventsLevelFailOverlay, (Kesmar::UI::UIView), (), (),
                         (m_winStreakReward, m_energyIcon, m_secretTokenCounter, m_secretTokenCountText))
};

} // namespace Dunmere
