#pragma once

#include "client/common.h"
#include "client/framework/components/singleton_behaviour.h"
#include "client/online/startup/login_progress.h"
#include "client/online/startup/system_dependency_manager.h"

#include <functional>
#include <optional>
#include <string>

namespace Dunmere {

// Brings the player into a state that can be played. It waits for the backend login, the asset update and the game
// server's login, each for as long as it blocks. There is no meta game before its gate has opened.
class PlayerLoginSystem : public Kesmar::SingletonBehaviour<PlayerLoginSystem, Kesmar::SingletonScopeGame>,
                          public ISystem {
public:
    using LoginProgressDelegate = LoginProgressEvent::Listener;

    LoginProgressEvent OnLoginProgress; // also that of the systems for which it waits
    bool IsConnectingAccount = false;   // this start-up finishes an account action, and needs the servers

    static bool HasFinished();
    static void WhenFinished(SystemDependencyManager::InitializedDelegate callback); // inside the call when it has

    void OnAwake() override { m_dependencyManager.emplace(*this); }
    SystemDependencyManager& DependencyManager() override { return m_dependencyManager.value(); }
    void Initialize(SystemDependencyManager& gate) override;
    void ResetSystem(); // the session restarts: all login systems begin anew

    bool AllowPlayingAsGuest() const { return !IsConnectingAccount; }
    void LoginProgress(const std::string& message, float progress);
    void ForceUpdate(); // the login goes no further

private:
    Task CoLogin();
    Task CoWaitForBackend();
    Task CoWaitForGameServer();
    void ForwardProgress(bool forwards);
    void InstallMasterConfiguration();
    void ForceUpdateIfTooOld(const std::function<void()>& step);

    bool m_isForceUpdate = false;
    std::optional<SystemDependencyManager> m_dependencyManager;

    BOOST_DESCRIBE_CLASS(PlayerLoginSystem, (Kesmar::Behaviour), (), (), ())
};

} // namespace Dunmere
