#pragma once

#include "client/piece_visuals/effects/piece_effects.h"

#include <string>

namespace Dunmere {

// When an animation begins, and whether it comes again.
struct AnimationTiming {
    bool loop = false;
    float minDelay = 0, maxDelay = 0;  // before it begins, by chance; a loop then waits before each round
    bool syncLoopWithMaxDelay = false; // and all rounds take the same time, whatever chance says
};
BOOST_DESCRIBE_STRUCT(AnimationTiming, (), (loop, minDelay, maxDelay, syncLoopWithMaxDelay))

// How a skeleton plays one animation.
struct ArmatureVisualsAnimation : AnimationTiming {
    ArmatureVisualsAnimation() = default;
    explicit ArmatureVisualsAnimation(bool loop) : AnimationTiming{.loop = loop} {}

    std::string clip; // none: nothing
    int track = 0;

    const std::string& ClipName() const { return clip; }
};
BOOST_DESCRIBE_STRUCT(ArmatureVisualsAnimation, (AnimationTiming), (clip, track))

struct ArmatureVisualsSkinConfig {
    std::string name; // in the game
    std::string skin; // of the skeleton
};
BOOST_DESCRIBE_STRUCT(ArmatureVisualsSkinConfig, (), (name, skin))

struct ArmatureVisualsCollectFX {
    std::string skin; // in the game
    Effects blueprints;
};
BOOST_DESCRIBE_STRUCT(ArmatureVisualsCollectFX, (), (skin, blueprints))

// An animation that has been handed to its player.
struct PlayedAnimation {
    Running task;            // until it is over; none when there is nothing to wait for
    bool shouldLoop = false; // a loop with a delay is played round by round: it must be asked for again,
    float loopDelay = 0;     // so many seconds after its end

    static PlayedAnimation Of(const AnimationTiming& timing, float delay, Running task) {
        const bool comesAgain = timing.loop && delay > 0;
        return {std::move(task), comesAgain, comesAgain && timing.syncLoopWithMaxDelay ? timing.maxDelay - delay : 0};
    }
};

} // namespace Dunmere
