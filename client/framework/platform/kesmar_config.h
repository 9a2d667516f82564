#pragma once

#include "engine/loop/per_run.h"

namespace Kesmar {

struct KesmarConfig {
    static inline Engine::PerRun<bool> cheats; // developer tools; the build settings say so
};

} // namespace Kesmar
