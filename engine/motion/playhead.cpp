/*
 * Moves the time and records the stretch passed, which tell then walks through.
 */
#include "engine/motion/playhead.h"

#include <algorithm>
#include <cmath>

namespace Engine {

void Playhead::move(float seconds, float length, bool loops) {
    m_isForward = seconds >= 0;
    m_length = length;
    m_rounds = 0;
    // After begin, m_until is NaN and equals nothing, so the first step shows the starting time
    // without advancing.
    m_wasSet = time != m_until;
    if (!m_wasSet) time += seconds;
    m_from = m_wasSet ? time : m_until;

    if (loops && length > 0 && (time > length || time < 0)) {
        // Landing exactly on an end does not wrap. With length 2, time 5 gives 2 rounds and time
        // 1, but time 4 gives 1 round and time 2.
        const float ends = time < 0 ? std::ceil(-time / length) : std::ceil(time / length) - 1;
        m_rounds = int(std::min(ends, 1e6f));
        time += float(time < 0 ? m_rounds : -m_rounds) * length;
    }
    m_until = time = std::clamp(time, 0.f, length);
}

} // namespace Engine
