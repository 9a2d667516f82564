/*
 * Chooses the reward cycle for a number of completed cycles. The first pass goes through the pool
 * in order; later passes can be shuffled, with the pass number as the seed, so that the order can
 * be worked out again instead of being saved.
 */
#include "core/meta/events/login_bonus_configuration.h"

#include <algorithm>

namespace Core::GameShared {

const DailyRewardCycle* DailyLoginBonusConfig::GetCycleForOrder(int32_t order, const DailyLoginBonusConfig& config) {
    // These names bind by position and have to follow the order of the fields in CyclePool.
    const auto& [randomizedCycles, cycles] = config.cyclePool;
    if (cycles.IsEmpty()) return nullptr;
    order = std::max(order, 0); // a streak that is broken begins with the first cycle
    // With three cycles and an order of 7, the index is 1 and the pass 2.
    const int32_t index = order % cycles.Count();
    const int32_t pass = order / cycles.Count();
    return &cycles[pass > 0 && randomizedCycles ? GetRandomIndicesOrder(cycles.Count(), pass)[index] : index];
}

static GenericList<int32_t> Shuffled(int32_t count, int32_t pass) {
    GenericList<int32_t> indices;
    for (int32_t i = 0; i < count; ++i) indices.Add(i);
    // Multiplied as unsigned, because a large pass would overflow a signed integer.
    GameRandom random(static_cast<int32_t>(static_cast<uint32_t>(pass) * 2));
    DailyLoginBonusConfig::FisherYatesShuffle(indices, random);
    return indices;
}

GenericList<int32_t> DailyLoginBonusConfig::GetRandomIndicesOrder(int32_t count, int32_t pass) {
    GenericList<int32_t> indices = Shuffled(count, pass);
    // No cycle comes twice in a row.
    if (count > 0 && indices[0] == Shuffled(count, pass - 1)[count - 1]) std::swap(indices[0], indices[count / 2]);
    return indices;
}

void DailyLoginBonusConfig::FisherYatesShuffle(GenericList<int32_t>& values, GameRandom& random) {
    // Lists of one entry or none are left as they are, and no random number is drawn.
    for (int32_t last = values.Count() - 1; last > 0; --last) {
        const int32_t other = random.Range(0, last);
        std::swap(values[other], values[last]);
    }
}

} // namespace Core::GameShared
