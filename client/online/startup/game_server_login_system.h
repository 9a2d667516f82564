#pragma once

#include "client/framework/components/singleton_behaviour.h"
#include "client/online/startup/login_progress.h"
#include "client/online/startup/system_dependency_manager.h"

#include <optional>

namespace Dunmere {

// Logs the player in to the game server.
// TODO(first version): it sends nothing, and has finished at once.
class GameServerLoginSystem : public Kesmar::SingletonBehaviour<GameServerLoginSystem, Kesmar::SingletonScopeGame>,
                              public ISystem {
public:
    LoginProgressEvent OnLoginProgress;

    void OnAwake() override { m_dependencyManager.emplace(*this); }
    SystemDependencyManager& DependencyManager() override { return m_dependencyManager.value(); }
    void Initialize(SystemDependencyManager& gate) override { gate.InitializeFinished(); }
    void ResetSystem() {}
    bool IsBlocking() const { return false; }
    void SetIsQuiet(bool) {}

private:
    std::optional<SystemDependencyManager> m_dependencyManager;

    BOOST_DESCRIBE_CLASS(GameServerLoginSystem, (Kesmar::Behaviour), (), (), ())
};

} // namespace Dunmere
