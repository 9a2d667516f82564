#pragma once

#include "base/fields.h"
#include "client/framework/components/singleton_behaviour.h"

#include <atomic>
#include <condition_variable>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <thread>

namespace Kesmar {

// Writes and reads large records as JSON on a thread of its own. Callbacks come on the main thread in a later update,
// in the order of the calls. They get nothing when the text or the record is no good.
class JsonProcessor : public SingletonBehaviour<JsonProcessor, SingletonScopeGame> {
public:
    class ITask {
    public:
        virtual ~ITask() = default;
        virtual void Run() = 0;      // on the thread; touches nothing but the task itself
        virtual void CallBack() = 0; // on the main thread
    };

    // The record is moved in, or shared and constant from now on.
    template<class T>
    void Serialize(std::shared_ptr<const T> object, std::function<void(std::optional<std::string>)> callback) {
        Add(std::make_unique<SerializationTask<T>>(std::move(object), std::move(callback)));
    }
    template<class T> void Deserialize(std::string json, std::function<void(std::unique_ptr<T>)> callback) {
        Add(std::make_unique<DeserializationTask<T>>(std::move(json), std::move(callback)));
    }

    void OnUpdate() override;
    void OnDestroy() override; // what is still queued gets no callback

private:
    using Tasks = std::deque<std::unique_ptr<ITask>>;

    template<class T> class SerializationTask final : public ITask {
    public:
        SerializationTask(std::shared_ptr<const T> object, std::function<void(std::optional<std::string>)> callback)
            : m_objectToSerialize(std::move(object)), m_callback(std::move(callback)) {}
        void Run() override { m_result = m_objectToSerialize ? Base::toJson(*m_objectToSerialize) : "null"; }
        void CallBack() override { m_callback(std::move(m_result)); }

    private:
        std::shared_ptr<const T> m_objectToSerialize;
        std::function<void(std::optional<std::string>)> m_callback;
        std::optional<std::string> m_result;
    };

    template<class T> class DeserializationTask final : public ITask {
    public:
        DeserializationTask(std::string json, std::function<void(std::unique_ptr<T>)> callback)
            : m_json(std::move(json)), m_callback(std::move(callback)) {}
        void Run() override { m_result = Base::fromJson<std::unique_ptr<T>>(m_json); }
        void CallBack() override { m_callback(std::move(m_result)); }

    private:
        std::string m_json;
        std::function<void(std::unique_ptr<T>)> m_callback;
        std::unique_ptr<T> m_result;
    };

    // What both threads share. The worker holds the lock while it runs a task; the main thread only tries it.
    class Worker {
    public:
        ~Worker() { Stop(); }
        void Start() {
            m_workerThread = std::thread([this] { Run(); });
        }
        void Stop();
        bool ExchangeTasks(Tasks& newTasks, Tasks& finishedTasks);
        void Finish(); // waits until it has nothing to do

        std::atomic<bool> hasFinishedTasks = false;

    private:
        void Run();

        std::mutex m_monitorLock;
        std::condition_variable m_pulse, m_idle;
        Tasks m_workQueue, m_finishedTasks;
        std::atomic<bool> m_isStopped = false;
        std::thread m_workerThread;
    };

    void Add(std::unique_ptr<ITask> task);
    void TryExchangeTasks() { m_worker->ExchangeTasks(m_workQueue, m_finishedTasks); }

    Tasks m_workQueue, m_finishedTasks;
    std::unique_ptr<Worker> m_worker; // since the first task

    BOOST_DESCRIBE_CLASS(JsonProcessor, (Behaviour), (), (), ())
};

} // namespace Kesmar
