#pragma once

#include "client/piece_visuals/effects/piece_effects.h"

#include <string>

namespace Dunmere {

// How a skeleton plays one animation.
struct ArmatureVisualsAnimation {
    ArmatureVisualsAnimation() = default;
    explicit ArmatureVisualsAnimation(bool loop) : loop(loop) {}

    std::string clip; // none: nothing
    bool loop = false;
    int track = 0;
    float minDelay = 0, maxDelay = 0;  // before it begins, by chance; a loop then waits before each round
    bool syncLoopWithMaxDelay = false; // and all rounds take the same time, whatever chance says
};
BOOST_DESCRIBE_STRUCT(ArmatureVisualsAnimation, (), (clip, loop, track, minDelay, maxDelay, syncLoopWithMaxDelay))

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

} // namespace Dunmere
