#pragma once

#include "base/describe.h"

#include <cstdint>

namespace Core::GameShared {

enum class TileType : int32_t;

// A booster that a move left at the end of a won level may turn into.
struct LevelCompleteBooster {
    TileType type{};
    int32_t percentage = 0; // share of the remaining moves
    int64_t coins = 0;      // worth of one such booster
};
BOOST_DESCRIBE_STRUCT(LevelCompleteBooster, (), (type, percentage, coins))

} // namespace Core::GameShared
