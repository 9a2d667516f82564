#pragma once

#include "core/board/runtime/bounded_math.h"
#include "core/board/runtime/game_random.h"

#include <cstdint>

namespace Core::GameShared {

// The index of an item drawn by weight, -1 when all weights are 0. Takes one draw whatever the weights, also for an
// empty list.
template<class Items, class Weight> int32_t DrawByWeight(const Items& items, GameRandom& random, const Weight& weight) {
    int32_t sum = 0;
    for (const auto& item : items) sum = BoundedSum(sum, weight(item));
    int32_t drawn = random.Range(0, sum);
    int32_t index = 0;
    for (const auto& item : items) {
        drawn = BoundedDifference(drawn, weight(item));
        if (drawn < 0) return index;
        ++index;
    }
    return -1;
}

} // namespace Core::GameShared
