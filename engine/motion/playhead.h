#pragma once

#include <cstddef>
#include <limits>

namespace Engine {

// How far something is that is played: a clip, or an animation of a skeleton. It knows what each step has passed, so
// that everything on the way is told once and in order, however long the step.
class Playhead {
public:
    float time = 0; // one that is set by hand shows in the next step; what lies before it counts as skipped

    void begin() { *this = {}; }
    void move(float seconds, float length, bool loops); // backwards when it is less than 0

    // Calls `visit` with the index of each moment that the last step has passed, until it gives false. There are
    // `count` of them, and `timeOf` gives their times, in order.
    template<class TimeOf, class Visit> void tell(std::size_t count, TimeOf timeOf, Visit visit) const {
        const float begin = m_isForward ? 0 : m_length, end = m_length - begin;
        for (int round = 0; round <= m_rounds; ++round) {
            const float from = round == 0 ? m_from : begin, to = round == m_rounds ? m_until : end;
            const bool countsFrom = round > 0 || m_wasSet;
            for (std::size_t i = 0; i < count; ++i) {
                const std::size_t index = m_isForward ? i : count - 1 - i;
                const float at = timeOf(index);
                const bool isBehindFrom = at == from ? countsFrom : m_isForward == (at > from);
                const bool isReached = at == to || m_isForward == (at < to);
                if (isBehindFrom && isReached && !visit(index)) return;
            }
        }
    }

private:
    float m_from = 0, m_until = std::numeric_limits<float>::quiet_NaN(); // of the last step
    float m_length = 0;
    int m_rounds = 0; // how often it went on from the other end
    bool m_isForward = true, m_wasSet = true;
};

} // namespace Engine
