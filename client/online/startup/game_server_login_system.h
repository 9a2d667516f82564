#pragma once

#include "client/common.h"
#include "client/framework/components/singleton_behaviour.h"
#include "client/online/startup/login_progress.h"
#include "client/online/startup/system_dependency_manager.h"

#include <optional>

namespace Dunmere {

// Logs the player in to the game server once the asset update has finished, by flushing the queue of operations until
// that has succeeded. After the first failure it stops blocking, and goes on in the background. In Offline it neither
// blocks nor ever finishes.
class GameServerLoginSystem : public Kesmar::SingletonBehaviour<GameServerLoginSystem, Kesmar::SingletonScopeGame>,
                              public ISystem {
public:
    LoginProgressEvent OnLoginProgress;

    void OnAwake() override;
    SystemDependencyManager& DependencyManager() override { return m_dependencyManager.value(); }
    void Initialize(SystemDependencyManager& gate) override;
    void ResetSystem(); // the session restarts

    bool IsBlocking() const; // the player login must wait
    bool IsQuiet() const { return m_isQuiet; }
    void SetIsQuiet(bool isQuiet) { m_isQuiet = isQuiet; } // one that is not tells the player of a broken connection

private:
    Task CoInitialize(SystemDependencyManager* gate);
    bool MayAttempt() const;

    bool m_isQuiet = true;
    bool m_isBlocking = true;
    std::optional<SystemDependencyManager> m_dependencyManager;

    BOOST_DESCRIBE_CLASS(GameServerLoginSystem, (Kesmar::Behaviour), (), (), ())
};

} // namespace Dunmere
