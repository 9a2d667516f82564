#pragma once

#include <initializer_list>
#include <vector>

namespace Engine {

// A value over time, smooth through its keys. Before the first and behind the last it stays as it is there.
class Curve {
public:
    struct Key {
        float time = 0, value = 0;
        bool operator==(const Key&) const = default;
    };

    Curve() = default;
    Curve(std::initializer_list<Key> keys) : Curve(std::vector<Key>(keys)) {}
    explicit Curve(std::vector<Key> keys); // sorted by time

    explicit operator bool() const { return !m_keys.empty(); }
    float at(float time) const; // 0 without keys
    const std::vector<Key>& keys() const { return m_keys; }
    bool operator==(const Curve&) const = default;

private:
    std::vector<Key> m_keys;
};

} // namespace Engine
