#pragma once

#include <cstdint>

namespace Engine {

// Chance for everything that the rules of the game do not depend on.
class Random {
public:
    static void seed(std::uint64_t seed) { s_state = seed; }

    static int range(int from, int below); // `from` when the range is empty
    static float range(float from, float to);
    static float value() { return range(0.f, 1.f); }

private:
    static std::uint64_t next();
    static inline std::uint64_t s_state = 0;
};

// Smooth noise in the plane, from 0 to 1.
float noise(float x, float y);

} // namespace Engine
