/*
 * Steps through positions by adding the prime and taking the remainder: prime 105253 with length
 * 10 gives 3, 6, 9, 2.
 */
#include "core/board/runtime/shuffle_state.h"

#include "core/board/runtime/debug_util.h"

namespace Core::GameShared {

int32_t ShuffleState::GetCurrent(int32_t length) const {
    DebugUtil::AssertTrue(length > 0 && length < prime);
    // The sum is made in 64 bits so that it cannot overflow.
    return static_cast<int32_t>((int64_t{prime} + quotient) % length);
}

void ShuffleState::Next(int32_t length) {
    quotient = GetCurrent(length);
    ++count;
}

} // namespace Core::GameShared
