/*
 * Picks a reward amount by moving a random percentage of the way from the minimum to the maximum.
 */
#include "core/meta/rewards/gameplay_reward.h"

#include "core/board/runtime/bounded_math.h"
#include "core/board/runtime/game_random.h"

namespace Core::GameShared {

int64_t GameplayReward::RandomizeAmount(GameRandom& random) const {
    const int64_t percent = random.Range(0, 101);
    // Multiplying before dividing keeps the fraction: for 10 to 20 at 25 percent, 250 / 100 gives
    // 2, so the result is 12.
    return BoundedSum(minAmount, BoundedProduct(BoundedDifference(maxAmount, minAmount), percent) / 100);
}

} // namespace Core::GameShared
