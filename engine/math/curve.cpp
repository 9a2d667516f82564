#include "engine/math/curve.h"

#include <algorithm>
#include <cmath>

namespace Engine {

Curve::Curve(std::vector<Key> keys) : m_keys(std::move(keys)) {
    std::stable_sort(m_keys.begin(), m_keys.end(), [](const Key& a, const Key& b) { return a.time < b.time; });
}

// The slope at a key: flat at both ends of the curve and at its turning points, so that it never leaves the range of
// its neighbours.
static float slope(const std::vector<Curve::Key>& keys, std::size_t i) {
    if (i == 0 || i + 1 == keys.size()) return 0;
    const Curve::Key &last = keys[i - 1], &key = keys[i], &next = keys[i + 1];
    if (last.time == key.time || key.time == next.time) return 0; // a jump
    const float before = (key.value - last.value) / (key.time - last.time);
    const float after = (next.value - key.value) / (next.time - key.time);
    return before * after > 0 ? 2 * before * after / (before + after) : 0;
}

float Curve::at(float time) const {
    if (m_keys.empty()) return 0;
    if (!(time > m_keys.front().time)) return m_keys.front().value;
    const auto next = std::upper_bound(m_keys.begin(), m_keys.end(), time,
                                       [](float wanted, const Key& key) { return wanted < key.time; });
    if (next == m_keys.end()) return m_keys.back().value;

    const auto i = std::size_t(next - m_keys.begin()) - 1;
    const Key &a = m_keys[i], &b = m_keys[i + 1];
    const float length = b.time - a.time, t = (time - a.time) / length;
    const float out = slope(m_keys, i) * length, in = slope(m_keys, i + 1) * length;
    const float t2 = t * t, t3 = t2 * t;
    return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * out + (3 * t2 - 2 * t3) * b.value + (t3 - t2) * in;
}

} // namespace Engine
