#pragma once

#include "engine/loop/per_run.h"

namespace Kesmar {

// Switches of the framework that the game sets at its start.
struct KesmarConfig {
    static inline Engine::PerRun<bool> cheats;       // developer tools; the build settings say so
    static inline Engine::PerRun<bool> isUnattended; // the game plays itself, so nothing may wait for a person
};

} // namespace Kesmar
