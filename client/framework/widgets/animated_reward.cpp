/*
 * Runs the life of one reward as three routines: it grows into view, flies to a target, then
 * shrinks away and is hidden. The flight must come before the removal, because it stores the
 * position and scale that the removal puts back.
 */
#include "client/framework/widgets/animated_reward.h"

#include "client/framework/tasks/wait_until_time.h"

#include <algorithm>

using Engine::Vector3;

void AnimatedReward::InitForNewItem(Engine::Ref<Engine::Transform> parent) {
    m_reward->transform()->setParent(parent);
    m_reward->transform()->moveLast();
}

void AnimatedReward::ShowReward() {
    m_reward->setActive(true);
    Engine::start(this, ShowRewardSequence());
}

Engine::Routine AnimatedReward::ShowRewardSequence() {
    m_reward->setActive(true);
    const auto scale = [this](float size) { m_reward->transform()->setLocalScale({size, size, 1}); };
    co_yield WaitUntilTime0_1(0.5f, m_showRewardCurve, scale);
}

Engine::Routine AnimatedReward::AnimateRewardSequence(Vector3 targetPosition) {
    const Vector3 start = m_initialPosition = m_reward->transform()->position();
    m_initialScale = transform()->localScale();
    // The scale goes from 1 to 5 and is 3 halfway. Only the position is clamped, so it cannot
    // overshoot the target.
    const auto fly = [this, start, targetPosition](float t) {
        const auto reward = m_reward->transform();
        reward->setLocalScale({1 + 4 * t, 1 + 4 * t, 1});
        reward->setPosition(Engine::mix(start, targetPosition, std::clamp(t, 0.f, 1.f)));
    };
    co_yield WaitUntilTime0_1(0.75f, fly);
    if (!m_animation) co_return;
    m_animation->play();
    // The player is tested again on each check, so the wait also ends if it goes away while the
    // clip runs.
    const auto isOver = [this] { return !m_animation || !m_animation->isPlaying(); };
    co_yield Engine::Until(isOver);
}

Engine::Routine AnimatedReward::RemoveRewardSequence() {
    // Shrinking starts from whatever scale the flight left, so there is no jump between the two.
    const Vector3 scale = m_reward->transform()->localScale();
    const auto shrink = [this, scale](float t) {
        m_reward->transform()->setLocalScale(scale * (1 - std::clamp(t, 0.f, 1.f)));
    };
    co_yield WaitUntilTime0_1(0.25f, shrink);
    object()->setActive(false);
    m_reward->transform()->setPosition(m_initialPosition);
    m_reward->transform()->setLocalScale(m_initialScale);
}
