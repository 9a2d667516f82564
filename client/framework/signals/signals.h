#pragma once

#include "base/callback.h"
#include "engine/log/log.h"
#include "engine/loop/per_run.h"

#include <algorithm>
#include <stdexcept>
#include <string>
#include <vector>

namespace Kesmar {

// Base of every signal; it says what the signal carries.
//     struct LevelEnded : Kesmar::Signal<void(bool completed)> {};
template<class Signature> struct Signal { using Listener = Base::Callback<Signature>; };

// How the rooms of the client talk to each other. A signal reaches its listeners inside the call that fires it, in the
// order of their registration.
//     Signals::Register<LevelEnded, &PauseButton::HandleLevelEnded>(this);
//     Signals::Fire<LevelEnded>(true);
// A listener whose object is destroyed is forgotten.
class Signals {
public:
    // The same listener counts once.
    template<class T> static void Register(typename T::Listener listener) {
        if (!listener) throw std::invalid_argument("A signal needs a listener");
        auto& listeners = handlers<T>->listeners;
        if (std::find(listeners.begin(), listeners.end(), listener) == listeners.end()) {
            listeners.push_back(std::move(listener));
        }
    }

    template<class T, auto function, class Object> static void Register(Object* object) {
        Register<T>(T::Listener::template of<function>(object));
    }

    template<class T, auto function, class Object> static void Unregister(Object* object) {
        Unregister<T>(T::Listener::template of<function>(object));
    }
    template<class T> static void Unregister(const typename T::Listener& listener) {
        auto& listeners = handlers<T>->listeners;
        const auto found = std::find(listeners.begin(), listeners.end(), listener);
        if (found != listeners.end()) listeners.erase(found);
    }

    // Calls those who listen now. What a listener throws is logged, and the next one is called.
    template<class T, class... Args> static void Fire(Args&&... args) {
        static const std::string text = "[EventManager] " + std::string(Base::typeName<T>());
        Engine::Log::info(text);

        Handlers<T>& all = *handlers<T>;
        std::erase_if(all.listeners, [](const auto& listener) { return !listener; });
        if (all.listeners.empty()) return;
        typename Handlers<T>::List now = all.TakeSpare(); // a listener may fire the same signal
        now = all.listeners;
        for (const auto& listener : now) Engine::guarded([&] { listener(args...); });
        now.clear();
        all.spare.push_back(std::move(now));
    }

private:
    template<class T> struct Handlers {
        using List = std::vector<typename T::Listener>;
        List listeners;
        std::vector<List> spare; // keep their memory for the next fire

        List TakeSpare() {
            if (spare.empty()) return {};
            List list = std::move(spare.back());
            spare.pop_back();
            return list;
        }
    };
    template<class T> static inline Engine::PerRun<Handlers<T>> handlers;
};

} // namespace Kesmar
