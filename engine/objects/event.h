#pragma once

#include "base/callback.h"
#include "engine/content/stored_calls.h"
#include "engine/log/log.h"
#include "engine/objects/object.h"

#include <algorithm>
#include <vector>

namespace Engine {

// What buttons, toggles, clips and directors tell. Content can store calls in it; they come first.
//     button->clicked.add(Base::Callback<void()>::of<&Popup::Close>(this));
// A listener whose object is destroyed is skipped and dropped.
template<class... Args> class Event {
public:
    using Listener = Base::Callback<void(Args...)>;

    void add(Listener listener) { m_listeners.push_back(std::move(listener)); }
    void remove(const Listener& listener) { std::erase(m_listeners, listener); }
    void removeAll() { m_listeners.clear(); } // those of the content stay

    // Calls everybody who listens now. What a listener throws is logged, and the next one is called.
    void fire(Args... args) {
        stored.run(args...);
        std::erase_if(m_listeners, [](const Listener& listener) { return !listener; });
        if (m_listeners.empty()) return;
        const std::vector<Listener> listeners = m_listeners;
        for (const Listener& listener : listeners) guarded([&] { listener(args...); });
    }

    StoredCalls stored;

private:
    std::vector<Listener> m_listeners;
};

} // namespace Engine
