#pragma once

#include <cstdint>

namespace Engine {

// How something gets from one value to another: "In" begins slowly, "Out" ends slowly.
enum class Ease : std::uint8_t {
    Linear,
    InSine,
    OutSine,
    InOutSine,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InBack, // swings a little beyond the ends
    OutBack,
    InOutBack,
    OutElastic,
    InOutBounce,
    Punch // swings out to the other value and settles where it began
};

// How much of the way is done after a share of the time, both from 0 to 1. Exact at the ends.
float eased(Ease ease, float time);

} // namespace Engine
