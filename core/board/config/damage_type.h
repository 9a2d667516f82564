#pragma once

#include "base/describe.h"

#include <cstdint>

namespace Core::GameShared {

// What hits a layer.
enum class DamageType : int32_t {
    None = 0,
    Match = 1,
    Booster = 2,
    BoosterNeighbor = 3,
};
BOOST_DESCRIBE_ENUM(DamageType, None, Match, Booster, BoosterNeighbor)

} // namespace Core::GameShared
