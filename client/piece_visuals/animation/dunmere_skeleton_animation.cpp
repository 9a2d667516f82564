/*
 * Moves skeletons by a chosen clock, or by the engine's time without one, and keeps their skin
 * when they are rebuilt. SetSkin records the name, and initialise uses that record to dress the
 * new skeleton. The two ResetAnimation helpers replace what plays on track 0 and refresh the
 * skeleton at once.
 */
#include "client/piece_visuals/animation/dunmere_skeleton_animation.h"

#include "engine/loop/time.h"

#include <algorithm>

void SkeletonAnimationWithClock::update() { advance(m_clock ? m_clock->Dt() : Engine::Time::delta()); }

namespace Dunmere {

void DunmereSkeletonAnimation::wake() {
    SkeletonAnimationWithClock::wake();
    // Taken once at waking: renderers added below it later are not in Renderers or in the check of
    // HasInvalidMaterials.
    m_meshRenderers = getAllInChildren<Engine::MeshRenderer>();
}

void DunmereSkeletonAnimation::initialise(bool anew) {
    SkeletonAnimationWithClock::initialise(anew);
    // This must follow the base call, since SetSkin works on the skeleton which that call makes.
    if (anew && !m_skinName.empty()) SetSkin(m_skinName);
}

void DunmereSkeletonAnimation::SetSkin(const std::string& skinName) {
    m_skinName = skinName;
    skeleton().setSkin(skinName);
    skeleton().setSlotsToSetupPose(); // what only the last skin had, goes
}

void DunmereSkeletonAnimation::ResetSkin() {
    if (!initialSkin.empty()) SetSkin(initialSkin);
}

bool DunmereSkeletonAnimation::HasInvalidMaterials() const {
    return std::any_of(m_meshRenderers.begin(), m_meshRenderers.end(),
                       [](const auto& renderer) { return !renderer->sharedMaterial(); });
}

} // namespace Dunmere

Engine::TrackEntry::Ptr ArmatureExtensions::ResetAnimation(Engine::SkeletonAnimation& skeleton,
                                                           const std::string& animationName, bool loop) {
    const Engine::TrackEntry::Ptr entry = skeleton.state().setAnimation(0, animationName, loop);
    skeleton.lateUpdate();
    return entry;
}
Engine::TrackEntry::Ptr ArmatureExtensions::ResetAnimation(Engine::SkeletonGraphic& skeleton,
                                                           const std::string& animationName, bool loop) {
    const Engine::TrackEntry::Ptr entry = skeleton.state().setAnimation(0, animationName, loop);
    skeleton.update();
    return entry;
}
