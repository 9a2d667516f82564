#pragma once

#include <optional>

namespace Engine {

// A value that belongs to a class and not to an object, and that is made anew with each run of the engine.
template<class T> class PerRun {
public:
    T& operator*() {
        if (!m_value) {
            m_value.emplace();
            atEndOfRun(this, [](void* self) { static_cast<PerRun*>(self)->m_value.reset(); });
        }
        return m_value->value;
    }
    T* operator->() { return &**this; }

private:
    // Clang remembers a nested record with defaults as not constructible when it is asked inside the outer class.
    struct Held {
        Held() : value() {}
        T value;
    };
    std::optional<Held> m_value;
};

void atEndOfRun(void* object, void (*clear)(void*));

} // namespace Engine
