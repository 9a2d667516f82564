/*
 * Moves the clips of a player to a given time or to their first pose, without waiting for
 * playback.
 */
#include "client/piece_visuals/animation/animation_extensions.h"

#include <algorithm>
#include <limits>

void AnimationExtensions::Skip(Engine::ClipPlayer& animation) {
    SkipTo(animation, std::numeric_limits<float>::max(), true);
}

void AnimationExtensions::SkipTo(Engine::ClipPlayer& animation, float time, bool callSample) {
    if (!animation.isPlaying()) return;
    // Each state stops at its own end: time 2 in a clip of length 0.5 gives 0.5.
    for (const auto& state : animation.states()) state->time = std::min(time, state->length());
    if (callSample) animation.sample();
}

void AnimationExtensions::TakeFirstPose(Engine::ClipPlayer& animation, std::string_view clipName) {
    if (!animation.play(clipName)) return;
    animation.sample();
    animation.stop();
}
