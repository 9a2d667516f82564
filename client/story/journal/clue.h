#pragma once

#include "client/common.h"
#include "client/framework/widgets/animated_reward.h"
#include "engine/interface/image.h"

// The slot of a lead in the progress of a chapter. Its reward is the marker that promises one.
class Clue : public AnimatedReward {
public:
    Ref<Engine::Transform> Container() const { return m_container; } // of the lead's picture
    Ref<Engine::Image> QuestionMarkIcon() const { return m_questionMarkIcon; }
    Ref<Engine::SceneObject> Halo() const { return m_halo; }

    void Setup() {
        m_questionMarkIcon->object()->setActive(true);
        Reward()->setActive(false);
    }
    void SetCollected() {
        m_questionMarkIcon->object()->setActive(false);
        Reward()->setActive(false);
    }

private:
    Ref<Engine::Transform> m_container;
    Ref<Engine::Image> m_questionMarkIcon;
    Ref<Engine::SceneObject> m_halo;

    BOOST_DESCRIBE_CLASS(Clue, (AnimatedReward), (), (), (m_container, m_questionMarkIcon, m_halo))
};
