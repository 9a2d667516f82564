#pragma once

#include "base/callback.h"
#include "client/framework/tasks/coroutine.h"

#include <memory>
#include <vector>

namespace Dunmere {

class SystemDependencyManager;

// A part of the client that has work to do at start-up.
class ISystem {
public:
    virtual ~ISystem() = default;
    virtual SystemDependencyManager& DependencyManager() = 0;
    // Reports to the gate when it has finished. It may be called while the gate is still being constructed, so it uses
    // the argument and not its own field.
    virtual void Initialize(SystemDependencyManager& gate) = 0;
};

// The start-up gate of one system: it initialises the system when all those that it depends on have finished, and lets
// others wait for the system in turn. The order of the start-up follows from the gates alone.
class SystemDependencyManager {
public:
    using InitializedDelegate = Base::Callback<void()>;

    explicit SystemDependencyManager(ISystem& system, std::vector<ISystem*> dependencies = {});
    SystemDependencyManager(const SystemDependencyManager&) = delete;

    bool AreDependenciesInitialized() const { return m_dependenciesInitialized; } // so the system has been started
    bool IsSystemInitialized() const { return m_isInitialized; }

    void WaitInitialization(InitializedDelegate callback); // inside the call when the system has finished
    Kesmar::Task CoWaitInitialization() const;
    // Each callback is called once, at the next finish. One that is added while they are being called is dropped.
    void AddOnInitialized(InitializedDelegate callback) { OnInitialized.push_back(std::move(callback)); }
    void RemoveOnInitialized(const InitializedDelegate& callback) { std::erase(OnInitialized, callback); }

    void InitializeFinished();
    void ReInitialize(); // for a new start-up; nothing happens unless the system has finished

private:
    void CheckDependencies();

    ISystem& m_system;
    std::vector<ISystem*> m_dependencies;
    bool m_dependenciesInitialized = false;
    bool m_isInitialized = false;
    std::vector<InitializedDelegate> OnInitialized;

    // Other gates hold the check, and may outlive this one.
    std::shared_ptr<SystemDependencyManager*> m_self = std::make_shared<SystemDependencyManager*>(this);
    InitializedDelegate m_check;
};

} // namespace Dunmere
