#pragma once

#include "client/common.h"
#include "client/framework/components/singleton_behaviour.h"
#include "client/online/startup/system_dependency_manager.h"

#include <optional>

namespace Dunmere {

// Brings the player into a state that can be played. There is no meta game before its gate has opened.
// TODO(first version): it waits for no backend, asset update or game server, and tells no progress.
class PlayerLoginSystem : public Kesmar::SingletonBehaviour<PlayerLoginSystem, Kesmar::SingletonScopeGame>,
                          public ISystem {
public:
    static bool HasFinished();
    static void WhenFinished(SystemDependencyManager::InitializedDelegate callback); // inside the call when it has

    void OnAwake() override { m_dependencyManager.emplace(*this); }
    SystemDependencyManager& DependencyManager() override { return m_dependencyManager.value(); }
    void Initialize(SystemDependencyManager& gate) override;
    void ResetSystem(); // the session restarts

private:
    Task CoLogin();

    std::optional<SystemDependencyManager> m_dependencyManager;

    BOOST_DESCRIBE_CLASS(PlayerLoginSystem, (Kesmar::Behaviour), (), (), ())
};

} // namespace Dunmere
