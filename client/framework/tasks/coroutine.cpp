/*
 * Drives the body of a task from one wait to the next. UpdateCoroutine enters Step, which updates
 * the wait last handed over and resumes the body once that wait is finished. The end of the body,
 * a stop, a lost host and an exception all set m_isFinished, and the body is released only when
 * control has left it.
 */
#include "client/framework/tasks/coroutine.h"

#include "client/framework/tasks/coroutine_runner.h"
#include "engine/log/log.h"

namespace Kesmar {

Yield* Task::Current() const { return m_body.promise().current; }

bool Task::MoveNext() {
    promise_type& promise = m_body.promise();
    // The old wait may live in the body and die when it goes on, so the pointers are cleared
    // before the resume.
    promise.current = nullptr;
    promise.kept = nullptr;
    m_body.resume();
    if (promise.failure) std::rethrow_exception(std::exchange(promise.failure, nullptr));
    return !m_body.done();
}

std::string Task::Description() const {
    if (!m_body) return {};
    std::string name = m_body.promise().signature; // "virtual Kesmar::Task Dunmere::StartPopup::CoAppear(int)"
    const auto replace = [&](std::string_view text, std::string_view by) {
        for (std::size_t at; (at = name.find(text)) != name.npos;) name.replace(at, text.size(), by);
    };
    // Both go before the cut, since the second text itself holds a '('.
    replace("{anonymous}::", "");
    replace("(anonymous namespace)::", "");
    name = name.substr(0, name.find('('));
    // Leaves "Dunmere::StartPopup::CoAppear" of the example; without a space, npos + 1 is 0 and
    // nothing is erased.
    name.erase(0, name.rfind(' ', name.find('<')) + 1); // the result
    replace("::", ".");
    return name;
}

Coroutine::Coroutine(Engine::Ref<Engine::SceneObject> host, Task body, Managers::Clock* clock, std::string id,
                     std::shared_ptr<Coroutine> parent)
    : m_host(host), m_id(std::move(id)), m_enumerator(std::move(body)), m_clock(clock), m_parent(std::move(parent)) {}

void Coroutine::Stop() {
    m_isFinished = true;
    // A body may stop its own task, and must not be destroyed while it runs; UpdateCoroutine then
    // releases it.
    if (!m_isInside) Release();
}

// Else tasks that each start their successor would keep all who came before them.
void Coroutine::Release() {
    m_enumerator = {};
    m_parent = nullptr;
}

void Coroutine::Update(Managers::Clock&) {
    if (!m_host) Stop();
}

void Coroutine::UpdateCoroutine(Managers::Clock& clock) {
    // The body may drop the last other reference to this task.
    const auto self = shared_from_this();
    const Engine::KeepAlive<Engine::SceneObject> host = m_host;
    m_isInside = true;
    try {
        Step(clock);
    } catch (const std::exception& reason) {
        Fail(reason);
    } catch (...) {
        Fail(std::runtime_error("Something that is no exception was thrown"));
    }
    m_isInside = false;
    if (m_isFinished) Release();
}

void Coroutine::Step(Managers::Clock& clock) {
    Managers::Clock& used = m_clock ? *m_clock : clock;
    Yield* wait = nullptr;
    do {
        if (!m_host) m_isFinished = true;
        if (m_isFinished || used.IsPaused()) return;
        wait = m_enumerator.Current();
        if (wait) wait->Update(used);
        if ((wait && !wait->IsFinished()) || m_isFinished) return; // a condition may stop its own task
        if (!m_enumerator.MoveNext()) m_isFinished = true;
        ++m_yieldCount;
        // A new wait is first updated in the next step, unless it is a continue, which loops at
        // once.
        wait = m_isFinished ? nullptr : m_enumerator.Current();
    } while (wait && wait->IsContinue());
}

// Runs before Release, so the body and the parents can still be named.
void Coroutine::Fail(const std::exception& reason) {
    std::string trace;
    for (const Coroutine* task = this; task; task = task->m_parent.get()) {
        trace += "  " + (task->m_host ? task->m_host->name() : std::string()) + ": " + task->m_id + '\n';
    }
    Engine::Log::error("Coroutine exception: " + std::string(reason.what()) + "\n\n" + m_id + '\n' +
                       m_enumerator.Description() + "\n\nCoroutine trace:\n" + trace);
    m_isFinished = true;
}

} // namespace Kesmar
