/*
 * Drives a skeleton's animation from the play head of a timeline. The mixer gives the time to one
 * behaviour for each clip, which compares it with the time it saw last and then begins, advances
 * or leaves the clip. Each step switches the skeleton's own updating off again, and `Exit`
 * switches it back on.
 */
#include "client/story/cutscene/armature_track.h"

#include <algorithm>
#include <utility>

void ArmatureClip::Begin(double time, Engine::SkeletonAnimation& animation) const {
    animation.state().setAnimation(0, animationName, loop);
    animation.advance(0); // the first step of an animation only shows its start
    UpdateClip(double(offset) + time, animation);
}

void ArmatureClip::UpdateClip(double delta, Engine::SkeletonAnimation& animation) {
    animation.advance(float(delta));
    animation.lateUpdate();
    animation.setEnabled(false);
}

void ArmatureTrackBehaviour::Process(double time, double start, double end, Ref<Engine::SkeletonAnimation> animation) {
    constexpr double Tolerance = 0.0001;
    if (!animation) return;
    const double previous = std::exchange(m_prevTime, time);
    if (time >= end - Tolerance) {
        // A time just short of the end is stored as the end, so that `Exit` runs once. For an end
        // of 5, the time 4.99995 is kept as 5.
        m_prevTime = std::max(time, end);
        if (previous < end) ArmatureClip::Exit(*animation);
    } else if (time >= start - Tolerance) {
        // Entering from either side starts the animation afresh at the right place. In a clip from
        // 2 to 5, a jump from 6 back to 3 begins it 1 second in.
        if (previous <= start || previous >= end) return armatureClip->Begin(std::max(time - start, 0.0), *animation);
        ArmatureClip::UpdateClip(time - previous, *animation);
    }
}

void ArmatureTrackMixerBehaviour::pose(double time, const Ref<Engine::SceneObject>& bound) {
    const auto animation = bound->get<Engine::SkeletonAnimation>();
    for (ArmatureTrackBehaviour& clip : clips) {
        clip.Process(time, clip.armatureClip->start, clip.armatureClip->end(), animation);
    }
}

std::unique_ptr<Engine::Mixer> ArmatureTrack::makeMixer() const {
    auto mixer = std::make_unique<ArmatureTrackMixerBehaviour>();
    for (const Ref<Engine::TimelineClip>& clip : clips) {
        if (const auto own = Engine::as<ArmatureClip>(clip)) mixer->clips.emplace_back(own);
    }
    return mixer;
}
