#pragma once

#include "client/framework/tasks/yield.h"
#include "engine/loop/routine.h"

#include <coroutine>
#include <exception>
#include <memory>
#include <source_location>
#include <string>

namespace Kesmar {

// The body of a task, not begun yet:
//
//   Kesmar::Task StartPopup::CoAppear() {
//       co_yield Co::Wait(0.5f);
//       co_yield nullptr; // until the next frame
//       OnAppeared();
//   }
//   RunCoroutine(object(), CoAppear());
//
// Parameters go by value. A member function keeps the memory of its component. See `Co` for the waits.
class [[nodiscard]] Task {
public:
    struct promise_type;

    Task() = default;
    Task(Task&& other) noexcept : m_body(std::exchange(other.m_body, nullptr)) {}
    Task& operator=(Task&& other) noexcept {
        std::swap(m_body, other.m_body);
        return *this;
    }
    ~Task() {
        if (m_body) m_body.destroy();
    }

    explicit operator bool() const { return bool(m_body); }
    Yield* Current() const;          // the wait that it has handed over last; none for the next frame
    bool MoveNext();                 // to the next wait; false at the end. Throws what the body throws
    std::string Description() const; // "Dunmere.StartPopup.CoAppear"

private:
    explicit Task(std::coroutine_handle<promise_type> body) : m_body(body) {}
    std::coroutine_handle<promise_type> m_body;
};

struct Task::promise_type : Engine::BodyPromise {
    promise_type() = default;
    template<class First, class... Rest> explicit promise_type(First&& first, Rest&&...)
        : Engine::BodyPromise(first) {} // GCC 12 cannot forward `*this`

    Task get_return_object() { return Task(std::coroutine_handle<promise_type>::from_promise(*this)); }
    std::suspend_always initial_suspend(std::source_location body = std::source_location::current()) noexcept {
        signature = body.function_name();
        return {};
    }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { failure = std::current_exception(); }

    // A wait lives in the body until it goes on, or is kept here.
    std::suspend_always yield_value(Yield& wait) {
        current = &wait;
        return {};
    }
    std::suspend_always yield_value(Yield&& wait) { return yield_value(wait); }
    std::suspend_always yield_value(std::nullptr_t) {
        current = nullptr;
        return {};
    }
    template<std::derived_from<Yield> Wait> std::suspend_always yield_value(const std::shared_ptr<Wait>& wait) {
        kept = wait;
        current = wait.get();
        return {};
    }

    Yield* current = nullptr;
    std::shared_ptr<Yield> kept;
    std::exception_ptr failure;
    const char* signature = ""; // of the function that is the body
};

// A running task. It ends with its body, when it is stopped, when its host is destroyed, or when the body throws; then
// it gives up the body. It can be waited for itself.
class Coroutine final : public Yield, public std::enable_shared_from_this<Coroutine> {
public:
    Coroutine(Engine::Ref<Engine::SceneObject> host, Task body, Managers::Clock* clock, std::string id,
              std::shared_ptr<Coroutine> parent);

    Engine::Ref<Engine::SceneObject> Host() const { return m_host; }
    const std::string& Id() const { return m_id; }
    const std::string& CallerId() const { return m_callerId; }
    Managers::Clock* Clock() const { return m_clock; } // none: the default one
    const std::shared_ptr<Coroutine>& Parent() const { return m_parent; }
    int YieldCount() const { return m_yieldCount; }

    void UpdateCoroutine(Managers::Clock& clock);
    void Stop(); // the runner drops it in its next pass
    void Update(Managers::Clock& clock) override;

private:
    void Step(Managers::Clock& clock);
    void Release();
    void Fail(const std::exception& reason);

    Engine::Ref<Engine::SceneObject> m_host;
    std::string m_id;
    std::string m_callerId;
    Task m_enumerator;
    Managers::Clock* m_clock;
    std::shared_ptr<Coroutine> m_parent; // the task whose step has started this one; none after the end
    int m_yieldCount = 0;
    bool m_isInside = false;
};

// A task that has been started, to wait for or to stop. None when nothing is left to wait for.
using Running = std::shared_ptr<Coroutine>;

} // namespace Kesmar
