#pragma once

#include "client/common.h"
#include "engine/motion/skeleton_animation.h"
#include "engine/timeline/timeline.h"

#include <memory>
#include <string>
#include <vector>

// Plays an animation of a skeleton in step with the play head. Meanwhile the skeleton does not advance by itself, so
// it stands still while the director rests.
class ArmatureClip final : public Engine::TimelineClip {
public:
    std::string animationName;
    bool loop = false;
    float offset = 0; // seconds of the animation that are left out at its start

    void Begin(double time, Engine::SkeletonAnimation& animation) const;
    static void UpdateClip(double delta, Engine::SkeletonAnimation& animation);
    static void Exit(Engine::SkeletonAnimation& animation) { animation.setEnabled(true); }

private:
    BOOST_DESCRIBE_CLASS(ArmatureClip, (Engine::TimelineClip), (animationName, loop, offset), (), ())
};

// Follows the play head into one clip, through it and out of it, also when the head jumps.
class ArmatureTrackBehaviour {
public:
    explicit ArmatureTrackBehaviour(Ref<ArmatureClip> clip) : armatureClip(clip) {}

    Ref<ArmatureClip> armatureClip;

    void Process(double time, double start, double end, Ref<Engine::SkeletonAnimation> animation);

private:
    double m_prevTime = -1;
};

// Gives the time to each clip of a track.
class ArmatureTrackMixerBehaviour final : public Engine::Mixer {
public:
    std::vector<ArmatureTrackBehaviour> clips;

    void pose(double time, const Ref<Engine::SceneObject>& bound) override;
};

// A track of `ArmatureClip`s for the skeleton on its object.
class ArmatureTrack final : public Engine::Track {
public:
    std::unique_ptr<Engine::Mixer> makeMixer() const override;

private:
    BOOST_DESCRIBE_CLASS(ArmatureTrack, (Engine::Track), (), (), ())
};
