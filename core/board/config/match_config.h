#pragma once

#include "base/describe.h"
#include "core/board/config/piece_types.h"

#include <cstdint>

namespace Core::GameShared {

// The shape of a match. The last two are no shapes: a swap of two boosters, and a booster that was set off.
enum class MatchType : int32_t {
    None = 0,
    MatchLinear3 = 1,
    MatchLinear4 = 2,
    MatchLinear5 = 3,
    MatchLinear6 = 4,
    MatchLinear7 = 5,
    MatchSquare4 = 6,
    MatchCross3 = 7,
    MatchCross4 = 8,
    MatchCross5 = 9,
    MatchCross5Stub = 10,
    BoosterCombo = 11,
    BoosterTrigger = 12,
};
BOOST_DESCRIBE_ENUM(MatchType, None, MatchLinear3, MatchLinear4, MatchLinear5, MatchLinear6, MatchLinear7, MatchSquare4,
                    MatchCross3, MatchCross4, MatchCross5, MatchCross5Stub, BoosterCombo, BoosterTrigger)

// What a match of a given shape leaves behind. The first entry that fits decides.
struct MatchConfig {
    enum class Direction : int32_t { Horizontal = 0, Vertical = 1, AnyDirection = 2 };
    BOOST_DESCRIBE_NESTED_ENUM(Direction, Horizontal, Vertical, AnyDirection)

    MatchType matchType = MatchType::None;
    Direction swipeDirection = Direction::AnyDirection;
    TileType tileToCreate = TileType::None;
};
BOOST_DESCRIBE_STRUCT(MatchConfig, (), (matchType, swipeDirection, tileToCreate))

} // namespace Core::GameShared
