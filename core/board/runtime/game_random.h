#pragma once

#include <cstdint>

namespace Core::GameShared {

template<class T> class GenericList;

// The one source of chance. Its whole behaviour is one number: a generator that gets the state of another
// repeats the other's draws.
class GameRandom {
public:
    static constexpr uint32_t A = 214013;
    static constexpr uint32_t C = 2531011;
    static constexpr uint32_t M = 0x7FFFFFFF;
    static constexpr int32_t RandomMax = 32767;

    explicit GameRandom(int32_t seed) : m_state(seed) {}

    void SetSeed(int32_t seed) { m_state = seed; }
    // The present state, not the seed it began with.
    int32_t GetSeed() const { return m_state; }

    // One draw from 0 to RandomMax.
    int32_t Next() {
        m_state = static_cast<int32_t>((static_cast<uint32_t>(m_state) * A + C) & M);
        return m_state >> 16;
    }

    // One draw from min to max - 1, also when only one value is possible; min when both are equal.
    // At most 32767 values can be told apart: a larger span throws and draws nothing.
    int32_t Range(int32_t min, int32_t max) {
        const int64_t span = int64_t{max} - min;
        if (span < 0 || span > RandomMax) [[unlikely]]
            FailRange(min, max);
        const int32_t drawn = Next();
        return span == 0 ? min : min + drawn % static_cast<int32_t>(span);
    }

    // One draw from min to max - 1 that leaves out the given values, which are ascending and distinct.
    int32_t GetRandomWithExclusion(int32_t min, int32_t max, const GenericList<int32_t>& excluded);

private:
    [[noreturn]] static void FailRange(int32_t min, int32_t max);

    int32_t m_state;
};

} // namespace Core::GameShared
