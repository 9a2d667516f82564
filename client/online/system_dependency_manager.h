#pragma once

#include <functional>

namespace Dunmere {

class SystemDependencyManager;

// A part of the client that has work to do at start-up.
class ISystem {
public:
    virtual ~ISystem() = default;
    virtual SystemDependencyManager& DependencyManager() = 0;
    virtual void Initialize(SystemDependencyManager& gate) = 0; // reports to the gate when it has finished
};

// The start-up gate of one system.
//
// TODO(first version): every gate is open at once. It knows no dependencies, and its system finishes inside the call.
class SystemDependencyManager {
public:
    explicit SystemDependencyManager(ISystem& system) { system.Initialize(*this); }

    void InitializeFinished() { m_isInitialized = true; }
    bool IsSystemInitialized() const { return m_isInitialized; }
    void WaitInitialization(const std::function<void()>& callback) const { callback(); }

private:
    bool m_isInitialized = false;
};

} // namespace Dunmere
