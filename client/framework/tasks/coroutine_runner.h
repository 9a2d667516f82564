#pragma once

#include "client/framework/tasks/coroutine.h"

#include <memory>
#include <string>
#include <vector>

namespace Kesmar {

// Steps all tasks once a frame, the newest first.
class CoroutineRunner : public SingletonBehaviour<CoroutineRunner, SingletonScopeGame> {
public:
    using Tasks = std::vector<std::shared_ptr<Coroutine>>;

    Engine::Event<Coroutine&> CoroutineStarted;
    Engine::Event<Coroutine&> CoroutineFinished;
    Engine::Event<Coroutine&> CoroutineStopped;

    CoroutineRunner();
    void Run(const std::shared_ptr<Coroutine>& task); // to its first wait
    bool Stop(const std::shared_ptr<Coroutine>& task);
    bool Stop(Engine::Ref<Engine::SceneObject> host, const std::string& id);    // the oldest of that name
    void StopAll(Engine::Ref<Engine::SceneObject> host, const std::string& id); // of any name when it is empty

    const Tasks& Coroutines() const { return m_coroutines; }
    const std::shared_ptr<Coroutine>& Current() const { return m_currentCoroutine; }

    void PrintState() const;
    static std::string GetStack(const Coroutine& task);
    void PrintStack() const;

    void OnAwake() override { RegisterUpdate(); }
    void OnUpdate() override;
    void OnDestroy() override;

private:
    bool UpdateCoroutine(const std::shared_ptr<Coroutine>& task); // whether it is over
    void Remove(const std::shared_ptr<Coroutine>& task);

    Tasks m_coroutines;         // the oldest first
    Tasks m_coroutinesToUpdate; // in the running pass
    std::shared_ptr<Coroutine> m_currentCoroutine;

    BOOST_DESCRIBE_CLASS(CoroutineRunner, (Behaviour), (), (), ())
};

} // namespace Kesmar
