/*
 * Keeps the started tasks in a list and steps them on their clocks. Run adds a task and steps it
 * at once; OnUpdate then steps it once a frame until it is finished and leaves the list. Stop
 * takes a task out early and fires CoroutineStopped. Bodies and listeners may start or stop tasks
 * in the middle of a pass, so the loops that go on after calling them walk a copy of the list.
 */
#include "client/framework/tasks/coroutine_runner.h"

#include "base/text.h"
#include "engine/log/log.h"

#include <algorithm>

namespace Kesmar {

CoroutineRunner::CoroutineRunner() {
    // Only room to start with, not a limit on the number of tasks.
    m_coroutines.reserve(100);
    m_coroutinesToUpdate.reserve(100);
}

// Calls Stop of the tasks themselves, not of the runner, so the runner fires no CoroutineStopped
// here.
void CoroutineRunner::OnDestroy() {
    // Bodies clean up while the engine still works.
    for (const auto& task : Tasks(m_coroutines)) task->Stop();
    SingletonBehaviour::OnDestroy();
}

// Does nothing for a task that has already left the list, as when Stop took it out during its own
// step.
void CoroutineRunner::Remove(const std::shared_ptr<Coroutine>& task) {
    const auto found = std::find(m_coroutines.begin(), m_coroutines.end(), task);
    if (found != m_coroutines.end()) m_coroutines.erase(found);
}

void CoroutineRunner::Run(const std::shared_ptr<Coroutine>& task) {
    // Listed before its first step, so that Stop can already find it while that step runs.
    m_coroutines.push_back(task);
    CoroutineStarted.fire(*task);
    if (UpdateCoroutine(task)) Remove(task);
}

void CoroutineRunner::OnUpdate() {
    // Tasks started during the pass are not in this copy: Run has given them their first step, and
    // their next one comes in the next frame.
    m_coroutinesToUpdate = m_coroutines;
    // The test comes before the decrement: three tasks give the indices 2, 1 and 0, and an empty
    // list gives none.
    for (std::size_t i = m_coroutinesToUpdate.size(); i-- > 0;) {
        if (UpdateCoroutine(m_coroutinesToUpdate[i])) Remove(m_coroutinesToUpdate[i]);
    }
    // Lets go of finished tasks now instead of in the next frame, but keeps the memory for the
    // next copy.
    m_coroutinesToUpdate.clear();
}

bool CoroutineRunner::UpdateCoroutine(const std::shared_ptr<Coroutine>& task) {
    // A task that is over already gets no step and is reported as finished, even if its clock is
    // paused.
    if (!task->IsFinished()) {
        Managers::Clock* clock = task->Clock();
        if (!clock) {
            const auto manager = Managers::TimeManager::Instance();
            clock = manager ? manager->DefaultClock() : nullptr;
        }
        if (!clock || clock->IsPaused()) return false; // a paused clock above it only stops the time
        m_currentCoroutine = task;
        task->UpdateCoroutine(*clock);
        m_currentCoroutine = nullptr;
        if (!task->IsFinished()) return false;
    }
    CoroutineFinished.fire(*task);
    return true;
}

bool CoroutineRunner::Stop(const std::shared_ptr<Coroutine>& stopped) {
    const auto task = stopped; // the list may have held the last reference
    if (std::find(m_coroutines.begin(), m_coroutines.end(), task) == m_coroutines.end()) return false;
    // Taken out before its body ends, so a second Stop of the same task from the cleanup or a
    // listener returns false and fires nothing.
    Remove(task);
    task->Stop();
    CoroutineStopped.fire(*task);
    return true;
}

bool CoroutineRunner::Stop(Engine::Ref<Engine::SceneObject> host, const std::string& id) {
    for (const auto& task : m_coroutines) {
        // Must return at once, as Stop erases from the list that this loop walks.
        if (task->Id() == id && task->Host() == host) return Stop(task);
    }
    return false;
}

void CoroutineRunner::StopAll(Engine::Ref<Engine::SceneObject> host, const std::string& id) {
    const Tasks tasks = m_coroutines; // a body that ends may stop others
    for (auto task = tasks.rbegin(); task != tasks.rend(); ++task) {
        // A task that an earlier one has stopped meanwhile is still in the copy, but Stop no
        // longer finds it listed and skips it.
        if ((*task)->Host() == host && (id.empty() || (*task)->Id() == id)) Stop(*task);
    }
}

std::string CoroutineRunner::GetStack(const Coroutine& task) {
    std::string stack = "Yield #" + std::to_string(task.YieldCount()) + '\n';
    // Goes from the task up to its outermost parent. A task "b" started by "a" that has yielded 3
    // times gives the lines "Yield #3", "b" and "a".
    for (const Coroutine* one = &task; one; one = one->Parent().get()) stack += one->Id() + '\n';
    return stack;
}

void CoroutineRunner::PrintStack() const {
    if (m_currentCoroutine) Engine::Log::info(GetStack(*m_currentCoroutine));
}

void CoroutineRunner::PrintState() const {
    std::string text = "Coroutine runner state:\n";
    for (std::size_t i = 0; i < m_coroutines.size(); ++i) {
        const Coroutine& task = *m_coroutines[i];
        text +=
            "INDEX: " + std::to_string(i) + '\n' + task.Id() + '\n' + task.CallerId() + "\n\nSTACK\n" + GetStack(task);
        // A task without a clock of its own prints no clock line, although it is stepped on the
        // default clock.
        if (const Managers::Clock* clock = task.Clock()) {
            text += "CLOCK " + clock->Name() + " - Paused: " + (clock->IsPaused() ? "True" : "False") +
                    " - Time scale: " + Base::toText(clock->TimeScale()) + "\n\n";
        }
    }
    Engine::Log::info(text);
}

} // namespace Kesmar
