/*
 * Answers the event "RiseShockWave" of a skeleton, or a call from a clip, with a clip of its own
 * or a ripple on the screen. One class listens only while it is enabled; the other listens from
 * its start on and checks at each event whether it is active.
 */
#include "client/piece_visuals/effects/shockwave.h"

#include "client/board_view/effects/post_processing_stack.h"
#include "client/piece_visuals/animation/animation_extensions.h"
#include "engine/objects/transform.h"

using ToldListener = Engine::Event<Engine::TrackEntry::Ptr, const Engine::SkeletonData::Event&>::Listener;

void ShockwaveAnimation::enable() {
    armatureAnim->state().told.add(ToldListener::of<&ShockwaveAnimation::Told>(this));
    // A pooled object may have gone in the middle of its wave, so each life begins with the pose after it.
    if (!m_animation->play()) return;
    // The clip has to be playing before it can be skipped, and is stopped only then, so that it is
    // left in its last pose.
    AnimationExtensions::Skip(*m_animation);
    m_animation->stop();
}
void ShockwaveAnimation::disable() {
    // The skeleton may be gone before this object is. The listener is built from the same method
    // and object as in enable, which is how it is found again.
    if (armatureAnim) armatureAnim->state().told.remove(ToldListener::of<&ShockwaveAnimation::Told>(this));
}
void ShockwaveAnimation::Told(Engine::TrackEntry::Ptr, const Engine::SkeletonData::Event& event) {
    if (event.name == "RiseShockWave") m_animation->play();
}

void ShockwaveEffectAnimation::DetonateOnAnimEvent() {
    PostProcessingStack::AddEffectAt("Ripple", transform()->position());
}

void ShockwaveEffectArmature::OnStart() {
    Behaviour::OnStart();
    if (armatureAnim) armatureAnim->state().told.add(ToldListener::of<&ShockwaveEffectArmature::Told>(this));
}
void ShockwaveEffectArmature::Told(Engine::TrackEntry::Ptr, const Engine::SkeletonData::Event& event) {
    if (event.name == "RiseShockWave" && isActive()) {
        PostProcessingStack::AddEffectAt("Ripple", transform()->position());
    }
}
