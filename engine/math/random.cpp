/*
 * Draws pseudo-random numbers from one shared 64-bit state that every draw moves on, so a seed
 * fixes the sequence for a given order of calls. The plane noise does not touch that state: the
 * same point has the same height whatever the seed.
 */
#include "engine/math/random.h"

#include "engine/math/vector.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace Engine {

std::uint64_t Random::next() { // splitmix64
    std::uint64_t bits = s_state += 0x9e3779b97f4a7c15u;
    bits = (bits ^ (bits >> 30)) * 0xbf58476d1ce4e5b9u;
    bits = (bits ^ (bits >> 27)) * 0x94d049bb133111ebu;
    return bits ^ (bits >> 31);
}

int Random::range(int from, int below) {
    if (below <= from) return from;
    // Widened first, since an int cannot hold the distance from -2147483648 to 2147483647.
    const auto size = std::uint64_t(std::int64_t(below) - from);
    return int(from + std::int64_t(next() % size)); // the bias is far below what a player could see
}

float Random::range(float from, float to) {
    const float part = float(next() >> 40) / float((1 << 24) - 1); // both ends can come
    return mix(from, to, part);
}

// The height of a corner of the unit grid.
static float corner(int x, int y) {
    std::uint32_t bits = std::uint32_t(x) * 0x8da6b343u ^ std::uint32_t(y) * 0xd8163841u;
    bits = (bits ^ (bits >> 15)) * 0x2c1b3c6du;
    bits = (bits ^ (bits >> 12)) * 0x297a2d39u;
    return float((bits ^ (bits >> 15)) >> 8) / float((1 << 24) - 1);
}

float noise(float x, float y) {
    // Keeps the conversion to int, and the i + 1 after it, within the range of int.
    constexpr float Far = 1e9f;
    x = std::clamp(x, -Far, Far);
    y = std::clamp(y, -Far, Far);
    const float left = std::floor(x), bottom = std::floor(y);
    // Flat at 0 and at 1, so that neighbouring cells join without a crease.
    const auto smooth = [](float t) { return t * t * t * (t * (t * 6 - 15) + 10); };
    const float tx = smooth(x - left), ty = smooth(y - bottom);
    const int i = int(left), j = int(bottom);
    return mix(mix(corner(i, j), corner(i + 1, j), tx), mix(corner(i, j + 1), corner(i + 1, j + 1), tx), ty);
}

} // namespace Engine
