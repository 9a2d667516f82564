#pragma once

#include "engine/loop/routine.h"
#include "engine/math/curve.h"
#include "engine/motion/clip_player.h"
#include "engine/objects/transform.h"

// A reward that pops up on a panel, flies to a target while it grows, and shrinks away there. Whoever shows one runs
// the sequences and waits for them.
class AnimatedReward : public Engine::Component {
public:
    const Engine::Ref<Engine::SceneObject>& Reward() const { return m_reward; }
    const Engine::Ref<Engine::ClipPlayer>& Animation() const { return m_animation; }

    void InitForNewItem(Engine::Ref<Engine::Transform> parent); // in front of all that lies below it
    void ShowReward();

    Engine::Routine ShowRewardSequence();
    Engine::Routine AnimateRewardSequence(Engine::Vector3 targetPosition);
    Engine::Routine RemoveRewardSequence(); // then everything is ready for the next one

private:
    Engine::Ref<Engine::SceneObject> m_reward;
    Engine::Ref<Engine::ClipPlayer> m_animation; // may be none
    Engine::Curve m_showRewardCurve;
    Engine::Vector3 m_initialScale, m_initialPosition;

    BOOST_DESCRIBE_CLASS(AnimatedReward, (Engine::Component), (), (), (m_reward, m_animation, m_showRewardCurve))
};
