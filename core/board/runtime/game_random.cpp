/*
 * Picks from a range with gaps in a single draw, and words the error for a bad range.
 */
#include "core/board/runtime/game_random.h"

#include "core/board/runtime/debug_util.h"
#include "core/board/runtime/generic_list.h"

namespace Core::GameShared {

int32_t GameRandom::GetRandomWithExclusion(int32_t min, int32_t max, const GenericList<int32_t>& excluded) {
    int32_t value = min + Range(0, max - min - excluded.Count());
    // From 0 to 4 without 1 and 3, the draws 0, 1, 2 become 0, 2, 4.
    for (const int32_t gap : excluded) {
        if (value < gap) break;
        ++value;
    }
    return value;
}

void GameRandom::FailRange(int32_t min, int32_t max) {
    throw Exception("Random min max error: " + std::to_string(min) + "," + std::to_string(max));
}

} // namespace Core::GameShared
