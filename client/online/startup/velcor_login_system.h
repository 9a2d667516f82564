#pragma once

#include "client/common.h"
#include "client/framework/components/singleton_behaviour.h"
#include "client/framework/tasks/co.h"
#include "client/online/session/session_manager.h"
#include "client/online/startup/login_progress.h"
#include "client/online/startup/system_dependency_manager.h"

#include <functional>
#include <optional>
#include <set>
#include <string>

namespace Dunmere {

// Logs the player in to the backend: as one of the accounts saved on the device, by the last session, or as a new
// player. Then it asks about a scheduled erasure and the terms. It tries until it has succeeded; after a failure of the
// network it stops blocking, and does so in the background while the player plays on the local save.
class VelcorLoginSystem : public Kesmar::SingletonBehaviour<VelcorLoginSystem, Kesmar::SingletonScopeGame>,
                          public ISystem {
public:
    LoginProgressEvent OnLoginProgress;

    void OnAwake() override { m_dependencyManager.emplace(*this); }
    SystemDependencyManager& DependencyManager() override { return m_dependencyManager.value(); }
    void Initialize(SystemDependencyManager& gate) override;
    void ResetSystem(); // the session restarts

    bool IsBlocking() const { return m_isBlocking; }
    bool RequireLogin() const { return m_requireLogin; } // the local save alone will not do
    bool IsWaitingForRetry() const { return m_isWaitingForRetry; }
    void Retry(); // ends the pause between two attempts in the background

    // For those who send the app to the background themselves. Nothing is checked on resume so far.
    void SetSkipTermsAndErasureResumeChecks(bool enabled, const std::string& key);
    bool SkipsResumeChecks() const { return !m_resumeTermsAndErasureCheckLocks.empty(); }
    // Only when logged in, and unless that dialog's task is running.
    void TryShowErasureDialog(bool showNetworkError, bool retry);
    void TryShowTosDialog(bool showNetworkError, bool retry);

    static void IncrementTotalNetworkRequests();
    static void IncrementSuccessfulNetworkRequests();

private:
    using Result = SessionManager::Result;
    using Request = std::function<void(SessionManager&, SessionManager::ResultCallback)>;
    enum class Dialog { Erasure, Terms };

    Task CoLogin(SystemDependencyManager* gate);
    Task CoAttempts();
    Task CoSavedAccounts();
    Task CoLastSession();
    Task CoRollBack();
    Task CoRegister(std::string replacedId);
    Task CoWaitForRetry();
    Task CoRestartForOtherSave();
    Task CoTellNetworkFailure();
    Task CoDialog(Dialog dialog, bool showNetworkError, bool retry);
    Running Run(Task task);

    // Gives the wait for the answer. `loggedIn` runs inside the backend's callback, before that stores its token.
    Kesmar::YieldWaitUntil Ask(const char* what, const Request& request, std::function<void()> loggedIn);
    void OnRolledBack();
    void OnRegistered(const std::string& replacedId);
    // A newly registered player takes over the save of the one who is replaced.
    void TakeAccount(bool isRestore, const std::string& replacedId = {});
    void OnNetworkFailure(const std::string& saveId);
    void ReleaseBlocking();
    bool HasSession() const; // these two by the last answer
    bool HasFailedOnNetwork() const;
    bool DropSessionIfRefused();

    bool m_isVelcorInitialized = false;
    bool m_isFacebookInitialized = false;
    bool m_hasLoggedNetworkUnavailable = false;
    bool m_isBlocking = true;
    bool m_requireLogin = false;
    bool m_isWaitingForRetry = false;
    bool m_needsOtherSave = false; // than the one with which the game is running
    Result m_velcorLoginResult = Result::Error;
    Running m_tosCo, m_erasureCo;
    std::set<std::string> m_resumeTermsAndErasureCheckLocks;
    std::optional<SystemDependencyManager> m_dependencyManager;

    BOOST_DESCRIBE_CLASS(VelcorLoginSystem, (Kesmar::Behaviour), (), (), ())
};

} // namespace Dunmere
