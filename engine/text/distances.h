#pragma once

#include <cstdint>
#include <vector>

namespace Engine {

// A picture of distances to the outline of a shape: 128 on it, more inside, and 0 and 255 at the reach.
// FreeType can make these itself, but takes 2.3 ms for a letter where this takes 0.4, and letters are made in
// mid-frame.
struct Distances {
    // The coverage is `fineness` times as large as the picture, which makes it exact. The picture is larger than the
    // shape by the reach to all sides.
    Distances(const std::uint8_t* coverage, int width, int height, int pitch, int fineness, int reach);

    int width, height;
    std::vector<std::uint8_t> values; // the highest row first
};

} // namespace Engine
