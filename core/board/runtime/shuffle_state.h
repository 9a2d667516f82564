#pragma once

#include "base/describe.h"

#include <array>
#include <cstdint>

namespace Core::GameShared {

// Walks a list of a fixed length without repeats by stepping a large prime; kept between sessions.
struct ShuffleState {
    // Owners choose the prime by a draw over this table.
    static constexpr std::array<int32_t, 63> SHUFFLE_PRIMES = {
        105253, 105263, 105269, 105277, 105319, 105323, 105331, 105337, 105341, 108533, 108541, 108553, 108557,
        108571, 108587, 108631, 108637, 108643, 109789, 109793, 109807, 109819, 109829, 109831, 109841, 109843,
        109847, 138629, 138637, 138641, 138647, 138661, 138679, 138683, 138727, 138763, 143159, 143177, 143197,
        143239, 143243, 143249, 143257, 143261, 143519, 203363, 203381, 203383, 203387, 203393, 203417, 203419,
        203429, 203431, 214559, 214561, 214589, 214603, 214607, 214631, 214639, 214651, 216289};

    int32_t prime = 0;
    int32_t quotient = 0; // the position reached
    int32_t count = 0;    // steps taken

    ShuffleState() = default;
    explicit ShuffleState(int32_t prime) : prime(prime) {}

    int32_t GetCurrent(int32_t length) const;
    void Next(int32_t length);
};
BOOST_DESCRIBE_STRUCT(ShuffleState, (), (prime, quotient, count))

} // namespace Core::GameShared
