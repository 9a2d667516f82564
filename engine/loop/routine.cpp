/*
 * Drives coroutines: a step asks whether the routine's wait is over and, if so, resumes the body
 * up to its next wait. yield_value records in the State what the body waits for, and keepsWaiting
 * reads it. Only routines given to start are in the list; an awaited one that was not started is
 * stepped by the routine that waits for it. A failure is kept in the State until the waiting
 * routine or Routines::step takes it.
 */
#include "engine/loop/routine.h"

#include "engine/log/log.h"
#include "engine/loop/per_run.h"
#include "engine/loop/routines.h"

#include <utility>
#include <vector>

namespace Engine {

// Its handles and the list of the running ones own it; it owns the body, until that has ended.
struct Routine::State {
    std::coroutine_handle<promise_type> body;
    Ref<Component> host;
    bool isPart = true; // of the routine that waits for it, as long as nobody has started it by itself

    // What it waits for: one of these, or else for `end`.
    Wait* wait = nullptr; // lies in the body, or is the operation
    std::shared_ptr<Wait> operation;
    std::shared_ptr<State> awaited;
    double end = 0; // in scaled time
    bool waitsForEndOfFrame = false;

    std::int64_t frame = 0; // of its last step
    // isInside is true during a step: a nested step then returns at once, and a stop only sets
    // isStopped, because a body may be destroyed only while it is suspended. The step frees it
    // afterwards.
    bool isInside = false, isStopped = false, isWaitedFor = false;
    std::exception_ptr failure;

    ~State() { free(); }

    bool isRunning() const { return body && !isStopped; }
    // A routine follows the part that it waits for: if the inner one waits for the end of the
    // frame, the outer one must be stepped then too, since it is what steps the inner.
    bool isForEndOfFrame() const {
        return waitsForEndOfFrame || (awaited && awaited->isPart && awaited->isForEndOfFrame());
    }

    bool keepsWaiting() {
        if (awaited) {
            if (awaited->isPart) awaited->step();
            return awaited->isRunning();
        }
        // After NextFrame or EndOfFrame there is no wait and end is 0, so the next step resumes
        // the body.
        return wait ? wait->keepWaiting() : Time::now() < end;
    }

    void step() {
        if (!isRunning() || isInside) return;
        const KeepAlive<Component> alive = host;
        isInside = true;
        frame = Time::frame();
        waitsForEndOfFrame = false;
        try {
            if (!keepsWaiting()) {
                wait = nullptr;
                operation = nullptr;
                end = 0;
                body.resume();
            }
        } catch (...) { // only a wait throws here
            failure = std::current_exception();
            isStopped = true;
        }
        isInside = false;
        if (isStopped || body.done()) free();
    }

    void stop() {
        isStopped = true;
        if (!isInside) free();
    }

    void free() {
        if (!body) return;
        if (awaited) awaited->isWaitedFor = false;
        if (awaited && awaited->isPart) awaited->stop(); // the inner body may use what lies in the outer one
        awaited = nullptr;
        // The handle is null before the destruction begins, so a destructor in the body that stops
        // this routine again finds nothing to free.
        std::exchange(body, nullptr).destroy();
    }
};

static PerRun<std::vector<std::shared_ptr<Routine::State>>> routines;

bool Routine::isRunning() const { return m_state && m_state->isRunning(); }

void Routine::stop() const {
    if (const auto state = m_state) state->stop();
}

const Routine& start(Ref<Component> component, const Routine& routine) {
    const auto state = routine.m_state;
    if (!state || !state->isPart) return routine;
    if (!component->object()->isActive()) {
        Log::error("A routine cannot start on the inactive object " + component->name(), component);
        state->stop();
        return routine;
    }
    Routine::mark(*component);
    state->host = component;
    state->isPart = false;
    routines->push_back(state);
    Routines::step(state);
    return routine;
}

void stopRoutines(Ref<Component> component) {
    const auto all = *routines; // a body that ends may start or stop others
    for (const auto& state : all) {
        if (state->host == component) state->stop();
    }
}

void Routines::step(const std::shared_ptr<Routine::State>& state) {
    state->step();
    // A failure that a waiting routine will take in await_resume is not logged here.
    if (!state->failure || state->isWaitedFor) return;
    try {
        std::rethrow_exception(std::exchange(state->failure, nullptr));
    } catch (...) {
        Log::exception(state->host);
    }
}

void Routines::step() {
    const std::size_t count = routines->size(); // those that start meanwhile have made their step
    for (std::size_t i = 0; i < count; ++i) {
        // A copy of the pointer, because a routine started during the step may move the vector's
        // elements.
        const auto state = (*routines)[i];
        // One that was started earlier in this frame has made its step inside start and carries
        // this frame's number, so it is left for the next.
        if (state->frame < Time::frame() && !state->isForEndOfFrame()) step(state);
    }
    std::erase_if(*routines, [](const auto& state) { return !state->isRunning(); });
}

void Routines::stepEndOfFrame() {
    const std::size_t count = routines->size();
    for (std::size_t i = 0; i < count; ++i) {
        const auto state = (*routines)[i];
        if (state->isForEndOfFrame()) step(state);
    }
}

// The promise

Routine Routine::promise_type::get_return_object() {
    auto state = std::make_shared<State>();
    state->body = std::coroutine_handle<promise_type>::from_promise(*this);
    m_state = state.get();
    return Routine(std::move(state));
}

void Routine::promise_type::unhandled_exception() { m_state->failure = std::current_exception(); }

void Routine::promise_type::Pause::await_resume() const {
    // Taken out of the state, or keepsWaiting would go on asking the finished routine instead of
    // the body's next wait.
    const auto awaited = std::exchange(state->awaited, nullptr);
    if (awaited && awaited->failure) std::rethrow_exception(std::exchange(awaited->failure, nullptr));
}

Routine::promise_type::Pause Routine::promise_type::yield_value(NextFrame) { return {m_state, false}; }

Routine::promise_type::Pause Routine::promise_type::yield_value(EndOfFrame) {
    m_state->waitsForEndOfFrame = true;
    return {m_state, false};
}

Routine::promise_type::Pause Routine::promise_type::yield_value(Seconds wait) {
    m_state->end = wait.end;
    return {m_state, false};
}

Routine::promise_type::Pause Routine::promise_type::yield_value(Wait& wait) {
    if (!wait.keepWaiting()) return {m_state, true};
    m_state->wait = &wait;
    return {m_state, false};
}

Routine::promise_type::Pause Routine::promise_type::yield_value(std::shared_ptr<Wait> wait) {
    if (!wait) return {m_state, true};
    m_state->operation = wait;
    return yield_value(*wait);
}

Routine::promise_type::Pause Routine::promise_type::yield_value(const Routine& routine) {
    if (!routine.m_state) return {m_state, true};
    m_state->awaited = routine.m_state;
    m_state->awaited->isWaitedFor = true;
    // For a part this makes its first step at once; if it ends without waiting, the outer body
    // goes on without a pause.
    return {m_state, !m_state->keepsWaiting()};
}

} // namespace Engine
