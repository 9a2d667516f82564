#pragma once

namespace Kesmar {

struct KesmarConfig {
    static inline bool cheats = false; // developer tools; the build settings say so
};

} // namespace Kesmar
