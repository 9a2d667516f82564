#pragma once

#include "client/services/events/event_interfaces.h"
#include "engine/interface/button.h"
#include "engine/interface/image.h"
#include "engine/interface/ui_rect.h"
#include "engine/text/text.h"

namespace Highfold::Events {

// How far the player has come in the present tier, and what waits at its end: one reward, or a chest that tells at a
// press what it holds.
class EventProgressBar : public Engine::Component {
public:
    using ProgressBarInfo = Events::ProgressBarInfo;

    void InitProgressBar(const ProgressBarInfo& info);
    Engine::Routine AnimateProgressBarSequence(int start, int target, int span);

private:
    void SetScore(int score, int span);
    void SetToken(Ref<Engine::Sprite> sprite) { m_token->setSprite(sprite); }
    void SetRewards(const std::vector<ProgressBarInfo::Reward>& rewards);
    void SetProgressBar(double score, int span);
    void SetButton(bool interactable);
    void CreateReward(Ref<Engine::Sprite> sprite, std::int64_t amount);
    void OpenTooltip(); // or closes it

    Ref<Engine::UiRect> m_progressBar, m_particles;
    Ref<Engine::SdfText> m_score;
    Ref<Engine::Image> m_token;
    Ref<Engine::SceneObject> m_chest, m_tooltip;
    Ref<Engine::SceneObject> m_reward, m_rewardBlueprint; // each with an image and a text below it
    Ref<Engine::Button> m_rewardBtn;
    Ref<Engine::UiRect> m_rewardContainer;
    ProgressBarInfo m_info;

    BOOST_DESCRIBE_CLASS(EventProgressBar, (Engine::Component), (), (),
                         (m_progressBar, m_particles, m_score, m_token, m_chest, m_reward, m_tooltip, m_rewardBtn,
                          m_rewardBlueprint, m_rewardContainer))
};

} // namespace Highfold::Events
