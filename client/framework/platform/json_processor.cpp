/*
 * Carries tasks from the main thread to a worker thread and back. Add queues a task and starts the
 * worker with the first one; the exchange hands over new tasks and fetches finished ones under the
 * worker's lock. OnUpdate then makes the callbacks.
 */
#include "client/framework/platform/json_processor.h"

#include "engine/loop/background.h"

namespace Kesmar {

void JsonProcessor::Worker::Run() {
    std::unique_lock lock(m_monitorLock);
    for (;;) {
        m_pulse.wait(lock, [this] { return m_isStopped || !m_workQueue.empty(); });
        if (m_isStopped) return;
        auto task = std::move(m_workQueue.front());
        m_workQueue.pop_front();
        try {
            task->Run();
        } catch (const std::exception&) {
            // the callback gets nothing
        }
        m_finishedTasks.push_back(std::move(task));
        hasFinishedTasks = true;
        if (m_workQueue.empty()) m_idle.notify_all();
        lock.unlock(); // the main thread may exchange tasks now
        lock.lock();
    }
}

void JsonProcessor::Worker::Stop() {
    m_isStopped = true;
    {
        // Taking the lock once keeps the worker from checking the flag just before it is set and
        // then missing the wake-up, which would leave join waiting forever.
        const std::lock_guard lock(m_monitorLock); // the worker waits or will look at the flag
    }
    m_pulse.notify_all();
    if (m_workerThread.joinable()) m_workerThread.join();
}

// Never blocks the main thread: if the worker holds the lock, both queues stay as they are and a
// later call tries again.
bool JsonProcessor::Worker::ExchangeTasks(Tasks& newTasks, Tasks& finishedTasks) {
    const std::unique_lock lock(m_monitorLock, std::try_to_lock);
    if (!lock) return false;
    const bool hasNew = !newTasks.empty();
    for (auto& task : std::exchange(newTasks, {})) m_workQueue.push_back(std::move(task));
    for (auto& task : std::exchange(m_finishedTasks, {})) finishedTasks.push_back(std::move(task));
    hasFinishedTasks = false;
    if (hasNew) m_pulse.notify_one();
    return true;
}

// The worker holds the lock while it runs a task, so an empty queue seen under the lock means that
// the last task has ended too.
void JsonProcessor::Worker::Finish() {
    std::unique_lock lock(m_monitorLock);
    m_idle.wait(lock, [this] { return m_workQueue.empty(); });
}

void JsonProcessor::Add(std::unique_ptr<ITask> task) {
    m_workQueue.push_back(std::move(task));
    if (!m_worker) {
        m_worker = std::make_unique<Worker>();
        m_worker->Start();
        RegisterUpdate();
    }
    TryExchangeTasks();
}

void JsonProcessor::OnUpdate() {
    if (Engine::Background::isWaitedFor()) { // the number of frames must not depend on the machine
        while (!m_workQueue.empty()) TryExchangeTasks();
        m_worker->Finish();
        while (m_worker->hasFinishedTasks) TryExchangeTasks();
    }
    if (!m_workQueue.empty() || m_worker->hasFinishedTasks) TryExchangeTasks();
    while (!m_finishedTasks.empty()) {
        const auto task = std::move(m_finishedTasks.front());
        // Taken off the queue before its callback, because the callback may add tasks and so
        // change this queue.
        m_finishedTasks.pop_front();
        task->CallBack();
    }
}

void JsonProcessor::OnDestroy() {
    m_worker.reset();
    SingletonBehaviour::OnDestroy();
}

} // namespace Kesmar
