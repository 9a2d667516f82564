/*
 * Names the boosters, their combinations, directions and timings as 32-bit numbers with fixed
 * values. Each enum is also described to Boost.Describe, whose lists must be kept in step by hand:
 * an enumerator left out still compiles but is missing from the reflection.
 */
#pragma once

#include "base/describe.h"

#include <cstdint>

namespace Core::GameShared {

// The values skip 5 and 6, so 13 names reach up to 14, and an array indexed by them needs 15
// places.
enum class BoosterType : int32_t {
    None = 0,
    LineCleaner = 1,
    Bomb = 2,
    Lightning = 3,
    Cross = 4,
    ClusterSmall = 7,
    ClusterLarge = 8,
    Butterfly = 9,
    Hammer = 10,
    Lollipop = 11,
    ExplodeOnCollect = 12,
    DamageRandom = 13,
    ClearLineOnCollect = 14,
};
BOOST_DESCRIBE_ENUM(BoosterType, None, LineCleaner, Bomb, Lightning, Cross, ClusterSmall, ClusterLarge, Butterfly,
                    Hammer, Lollipop, ExplodeOnCollect, DamageRandom, ClearLineOnCollect)

// What two boosters swapped together do.
enum class BoosterCombinations : int32_t {
    // Four boosters make ten pairs, 4 doubles and 6 mixed, numbered 1 to 10, so a mixed pair has
    // one name for both orders.
    None = 0,
    LineClearDouble = 1,
    LineClearBomb = 2,
    BombDouble = 3,
    LightningLineClear = 4,
    LightningBomb = 5,
    LightningDouble = 6,
    LightningButterfly = 7,
    ButterflyLineClear = 8,
    ButterflyBomb = 9,
    ButterflyDouble = 10,
};
BOOST_DESCRIBE_ENUM(BoosterCombinations, None, LineClearDouble, LineClearBomb, BombDouble, LightningLineClear,
                    LightningBomb, LightningDouble, LightningButterfly, ButterflyLineClear, ButterflyBomb,
                    ButterflyDouble)

enum class BoosterActivationDirection : int32_t {
    None = 0,
    Horizontal = 1,
    Vertical = 2,
};
BOOST_DESCRIBE_ENUM(BoosterActivationDirection, None, Horizontal, Vertical)

// Which set of delays the boosters read from their settings.
enum class BoosterTimingVariant : int32_t {
    Full = 0,
    HalfDuration = 1,
    Immediate = 2,
};
BOOST_DESCRIBE_ENUM(BoosterTimingVariant, Full, HalfDuration, Immediate)

} // namespace Core::GameShared
