#pragma once

#include "engine/motion/clip_player.h"

// Jumps in the clips of a player. One that plays nothing stays as it is.
inline namespace AnimationExtensions {
void Skip(Engine::ClipPlayer& animation); // to the end, and takes that pose
void SkipTo(Engine::ClipPlayer& animation, float time, bool callSample);

// Poses as that clip begins, and plays nothing: for a pooled object, which its last life has left in any pose.
void TakeFirstPose(Engine::ClipPlayer& animation, std::string_view clipName);
} // namespace AnimationExtensions
