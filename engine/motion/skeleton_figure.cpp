/*
 * Makes a skeleton and its animation state from the data when they are first asked for, and hands
 * both out by reference; in each advance the state moves first, then poses the skeleton, and then
 * the bones are placed.
 */
#include "engine/motion/skeleton_figure.h"

#include <stdexcept>

namespace Engine {

Skeleton& SkeletonFigure::skeleton() {
    make(false);
    return *m_skeleton;
}

SkeletonState& SkeletonFigure::state() {
    make(false);
    return *m_state;
}

void SkeletonFigure::make(bool anew) {
    if (m_state && !anew) return;
    if (!data) throw std::logic_error("A skeleton component needs its data first");
    m_skeleton = std::make_shared<Skeleton>(data);
    m_state = std::make_shared<SkeletonState>(data);
    if (!initialSkin.empty()) m_skeleton->setSkin(initialSkin);
    m_skeleton->setSlotsToSetupPose();
    if (!initialAnimation.empty()) m_state->setAnimation(0, initialAnimation, loops);
}

void SkeletonFigure::clearState() {
    state().clearTracks();
    m_skeleton->setToSetupPose();
    m_skeleton->placeBones();
}

void SkeletonFigure::advance(float seconds) {
    if (!data) return;
    make(false);
    const auto state = m_state; // whom it tells may make another
    state->move(seconds * timeScale);
    // Read afresh from the members: if a listener had both made anew, the new state poses the new
    // skeleton.
    m_state->pose(*m_skeleton);
    m_skeleton->placeBones();
}

} // namespace Engine
