#pragma once

#include "engine/loop/async_op.h"
#include "engine/objects/scene_object.h"

#include <coroutine>
#include <exception>
#include <memory>

namespace Engine {

// Base of the promise of a resumable function: if that is a member function of an engine object, the body keeps the
// object's memory.
class BodyPromise {
public:
    BodyPromise() = default;
    template<class First, class... Rest> explicit BodyPromise(First&& first, Rest&&...) {
        // GCC 12 deduces a wrong First for `*this`.
        if constexpr (std::derived_from<std::remove_cvref_t<decltype(first)>, Object>) {
            m_self = const_cast<std::remove_cvref_t<decltype(first)>*>(std::addressof(first));
        }
    }

private:
    KeepAlive<Object> m_self;
};

// A function that goes on over several frames:
//
//   Engine::Routine Bar::slide() {
//       while (move()) co_yield Engine::NextFrame();
//       co_yield Engine::Seconds(0.5);
//       co_yield wobble();                       // another routine, as a part of this one
//   }
//   m_slide = Engine::start(this, slide());
//
// It runs to its first wait inside `start`, and then one step a frame. It ends with its component, and when its object
// is no longer active; switching off the component does not stop it. An exception passes to the routine that waits for
// it, or goes to the log.
class [[nodiscard]] Routine {
public:
    struct promise_type;
    struct State;

    Routine() = default;
    explicit Routine(std::shared_ptr<State> state) : m_state(std::move(state)) {}

    bool isRunning() const;
    explicit operator bool() const { return isRunning(); }
    void stop() const; // from inside: at its next wait

private:
    friend class Routines;
    friend const Routine& start(Ref<Component> component, const Routine& routine);
    friend void stopRoutines(Ref<Component> component);
    static void mark(Component& host) { host.m_state |= Component::Routines; }

    std::shared_ptr<State> m_state;
};

// Gives back the routine. Refused, with an error in the log, when the component's object is not active.
const Routine& start(Ref<Component> component, const Routine& routine);
void stopRoutines(Ref<Component> component);

struct Routine::promise_type : BodyPromise {
    using BodyPromise::BodyPromise;

    Routine get_return_object();
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception();

    struct Pause {
        State* state;
        bool ready;
        bool await_ready() const { return ready; }
        void await_suspend(std::coroutine_handle<>) const {}
        void await_resume() const; // throws what the awaited routine threw
    };
    Pause yield_value(NextFrame);
    Pause yield_value(EndOfFrame);
    Pause yield_value(Seconds wait);
    Pause yield_value(Wait& wait);
    Pause yield_value(Wait&& wait) { return yield_value(wait); } // it lives in the body until this one goes on
    Pause yield_value(std::shared_ptr<Wait> wait);               // none counts as done
    Pause yield_value(const Routine& routine);

private:
    State* m_state = nullptr; // its handles own it, and it owns the body
};

} // namespace Engine
