/*
 * Opens start-up gates in the order of their dependencies. CheckDependencies leaves m_check with
 * each gate that is still closed, and starts the system in the run that finds none. When the
 * system reports back through InitializeFinished, the waiting callbacks are called, among them the
 * checks of dependent gates.
 */
#include "client/online/startup/system_dependency_manager.h"

#include "client/framework/tasks/co.h"
#include "engine/log/log.h"

namespace Dunmere {

SystemDependencyManager::SystemDependencyManager(ISystem& system, std::vector<ISystem*> dependencies)
    : m_system(system), m_dependencies(std::move(dependencies)), m_check([self = std::weak_ptr(m_self)] {
          if (const auto gate = self.lock()) (*gate)->CheckDependencies();
      }) {
    CheckDependencies();
}

void SystemDependencyManager::CheckDependencies() {
    if (m_dependenciesInitialized) return;
    bool isOneMissing = false;
    for (ISystem* dependency : m_dependencies) {
        SystemDependencyManager& gate = dependency->DependencyManager();
        if (gate.IsSystemInitialized()) continue;
        // Taken out first, so that repeated checks leave a single entry per gate.
        gate.RemoveOnInitialized(m_check);
        gate.AddOnInitialized(m_check);
        isOneMissing = true;
    }
    if (isOneMissing) return;
    m_dependenciesInitialized = true;
    m_system.Initialize(*this);
}

void SystemDependencyManager::WaitInitialization(InitializedDelegate callback) {
    if (m_isInitialized) return callback();
    AddOnInitialized(std::move(callback));
}

Kesmar::Task SystemDependencyManager::CoWaitInitialization() const {
    co_yield Kesmar::Co::WaitUntil([this] { return m_isInitialized; });
}

void SystemDependencyManager::InitializeFinished() {
    m_isInitialized = true;
    // A copy, because a callback may add or remove entries of OnInitialized while the loop runs.
    const std::vector<InitializedDelegate> callbacks = OnInitialized;
    for (const InitializedDelegate& callback : callbacks) Engine::guarded([&] { callback(); });
    OnInitialized.clear();
}

void SystemDependencyManager::ReInitialize() {
    if (!m_isInitialized) return;
    // Both flags fall first, or CheckDependencies would return at its first line.
    m_dependenciesInitialized = m_isInitialized = false;
    CheckDependencies();
}

} // namespace Dunmere
