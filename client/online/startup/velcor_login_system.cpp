/*
 * Gets the player a backend session and opens the gate once the erasure and terms dialogs are
 * dealt with; offline it opens the gate directly. CoLogin runs CoAttempts until there is a
 * session, then the two dialogs. Restores and registrations go through Ask, which leaves the
 * outcome in m_velcorLoginResult and m_isVelcorInitialized for the caller to read. While
 * m_isBlocking is set the start-up waits; once it is released the attempts go on in the
 * background, and a change of save needs a session restart first.
 */
#include "client/online/startup/velcor_login_system.h"

#include "base/fields.h"
#include "base/text.h"
#include "client/data/player.h"
#include "client/framework/tasks/awaited.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/online/accounts/facebook_manager.h"
#include "client/online/backend/billing.h"
#include "client/online/startup/player_login_system.h"
#include "client/online/sync/game_server_request_policy.h"
#include "core/board/runtime/bounded_math.h"
#include "engine/device/preferences.h"

#include <algorithm>

namespace Dunmere {

namespace Log = Engine::Log;

static constexpr float BackgroundRetrySeconds = 10, BackendLoginProgress = 0.25f;
static constexpr std::int32_t FirstAttemptMilliseconds = 15'000;

Running VelcorLoginSystem::Run(Task task) { return Kesmar::RunCoroutine(object(), std::move(task)); }

void VelcorLoginSystem::Initialize(SystemDependencyManager& gate) { Run(CoLogin(&gate)); }

void VelcorLoginSystem::ResetSystem() {
    // The flags change before the gate is asked, because ReInitialize can start CoLogin inside the
    // call. If a run is still under way the gate does nothing, and that run finds
    // m_isVelcorInitialized false and begins again.
    m_isVelcorInitialized = false;
    m_isBlocking = true;
    DependencyManager().ReInitialize();
}

void VelcorLoginSystem::Retry() {
    // Ends CoWaitForRetry early, but only for attempts in the background.
    if (!m_isBlocking) m_isWaitingForRetry = false;
}

void VelcorLoginSystem::SetSkipTermsAndErasureResumeChecks(bool enabled, const std::string& key) {
    if (enabled) {
        // A set, so enabling twice under one key is undone by a single disable, and one key does
        // not lift the lock of another.
        m_resumeTermsAndErasureCheckLocks.insert(key);
    } else {
        m_resumeTermsAndErasureCheckLocks.erase(key);
    }
}

static void CountRequest(std::int32_t AnalyticsData::*counter) {
    const auto player = Player::Instance();
    if (!player || !player->HasData()) return;
    std::int32_t& count = player->LocalData().analytics.*counter;
    count = Core::GameShared::BoundedSum(count, 1);
}

void VelcorLoginSystem::IncrementTotalNetworkRequests() { CountRequest(&AnalyticsData::sessionTotalNetworkRequests); }

void VelcorLoginSystem::IncrementSuccessfulNetworkRequests() {
    CountRequest(&AnalyticsData::sessionSuccessfulNetworkRequests);
}

// One run

Task VelcorLoginSystem::CoLogin(SystemDependencyManager* gate) {
    if (Player::Environment() == BuildInfo::Environment::Offline) {
        gate->InitializeFinished();
        co_return;
    }
    do { // A restart of the session during the dialogs starts no new run, so this one begins again.
        const auto player = Player::Instance();
        // With this set, OnNetworkFailure does not release the blocking.
        m_requireLogin = player->LocalData().isScheduledForErasure ||
                         (SessionManager::Instance()->HasRestorableSession() && player->PlayerLoadCausedReset());
        Log::info(std::string("Starting Velcor login, require login: ") + (m_requireLogin ? "True" : "False"));
        co_yield Run(CoAttempts());

        m_erasureCo = Run(CoDialog(Dialog::Erasure, m_requireLogin, true));
        co_yield m_erasureCo;
        // A restart during the dialog has cleared the flag. In a do-while loop, continue goes to
        // the condition, which is then true, so the next round starts without showing the terms.
        if (!m_isVelcorInitialized) continue;
        m_tosCo = Run(CoDialog(Dialog::Terms, m_requireLogin, true));
        co_yield m_tosCo;
    } while (!m_isVelcorInitialized);

    if (!std::exchange(m_isFacebookInitialized, true)) Facebook::FacebookManager::Init();
    gate->InitializeFinished();
}

Task VelcorLoginSystem::CoAttempts() {
    OnLoginProgress.fire("Initializing Velcor", BackendLoginProgress);
    Velcor::Application::SetRequestTimeout(FirstAttemptMilliseconds);
    for (int retries = 0;;) {
        co_yield Run(CoSavedAccounts());
        Velcor::Application::SetRequestTimeout(0);
        // Tested before the session, since TakeAccount can leave both flags set: the login
        // succeeded, but its save is not loaded yet.
        if (m_needsOtherSave) {
            co_yield Run(CoRestartForOtherSave());
            continue;
        }
        if (m_isVelcorInitialized) co_return;

        if (!m_isBlocking) m_isWaitingForRetry = true; // no popup slows the attempts down
        if (m_isWaitingForRetry) co_yield Run(CoWaitForRetry());
        if (m_isBlocking) co_yield Run(CoTellNetworkFailure());
        OnLoginProgress.fire("Initializing Velcor\nRetry: " + Base::toText(++retries), BackendLoginProgress);
    }
}

Task VelcorLoginSystem::CoWaitForRetry() {
    // Lasts until Retry clears the flag or BackgroundRetrySeconds have passed. If the flag is not
    // set, there is nothing to wait for.
    co_yield Co::WaitUntil([this] { return !m_isWaitingForRetry; }, BackgroundRetrySeconds);
    m_isWaitingForRetry = false;
}

Task VelcorLoginSystem::CoTellNetworkFailure() {
    const bool isUnavailable = m_velcorLoginResult == Result::NetworkUnavailable || !Engine::Network::isReachable();
    // The exchange is reached only when the network is unavailable, so other failures do not use
    // up the single report.
    if (isUnavailable && !std::exchange(m_hasLoggedNetworkUnavailable, true)) {
        Analytics::Error(Analytics::ErrorType::SessionStartNetworkDisconnected);
    }
    const Ref<Kesmar::UI::Popup> popup = Networking::GameServerRequestPolicy::ShowNetworkErrorPopup();
    co_yield Co::Wait(popup);
}

// Loading a save would take the meta game away under the player. After the restart the login blocks again, and may.
Task VelcorLoginSystem::CoRestartForOtherSave() {
    // Tries again at each step until a restart is allowed. The loop ends when ResetSystem has set
    // m_isBlocking, and only then is m_needsOtherSave cleared for the next pass.
    while (!m_isBlocking) {
        const auto player = Player::Instance();
        if (PlayerLoginSystem::HasFinished() && player->CanRestartSession())
            player->RestartSession(AccountAction::None);
        co_yield nullptr;
    }
    m_needsOtherSave = false;
}

// The ways to a session

static void ForgetSocialIdentity() {
    PlayerData& data = Player::Instance()->Data();
    data.facebookUserId = data.facebookAccessToken = data.appleIdentityToken = data.googleIdentityToken = "";
}

// A server that has lost its database no longer knows the player. The save is then all that is left of the game, and
// goes to the next one. An erased player has asked for the contrary.
static bool HasBackendLostPlayer() {
    // Concerns the latest failure, so it has to be read before the next request is sent.
    const auto& failure = SessionManager::Instance()->Session()->LastFailure();
    return failure && failure->ErrorCode == Velcor::Session::ErrorCode::ErrorPlayerNotFound;
}

// Nothing of an erased game goes to the next player: not what the guide and the story's rewards remember, nor the game
// that the erased one had begun as a guest.
static void BeginAnewAsGuest() {
    // The guest's save is loaded before Reset, so that the reset applies to it and not to the save
    // that was in use.
    const auto player = Player::Instance();
    player->LoadGuest();
    player->Reset();
    player->Save();
    Engine::Preferences::removeAll();
    Engine::Preferences::save();
}

// Reads the list anew, because a login has put its account first.
static void DropAccounts(const std::set<std::string>& ids) {
    if (ids.empty()) return;
    std::vector<Player::PlayerListItem> accounts = Player::LoadPlayers();
    std::erase_if(accounts, [&](const Player::PlayerListItem& account) { return ids.contains(account.id); });
    Player::SavePlayers(accounts);
}

Task VelcorLoginSystem::CoSavedAccounts() {
    const std::vector<Player::PlayerListItem> accounts = Player::LoadPlayers();
    // An unfinished account connection goes first, whatever the list holds. The last session is
    // used only when the list is empty; otherwise the accounts are tried in their order, and
    // registration comes last.
    if (SessionManager::Instance()->IsAccountConnectInProgress()) {
        co_yield Run(CoRollBack());
        co_return;
    }
    if (accounts.empty() && SessionManager::Instance()->HasRestorableSession()) {
        co_yield Run(CoLastSession());
        co_return;
    }

    const std::function<void()> restored = [this] { TakeAccount(true); };
    std::set<std::string> refused;
    for (const Player::PlayerListItem& account : accounts) {
        const Request restore = [&](SessionManager& session, SessionManager::ResultCallback answer) {
            session.RestorePlayer(account.refreshToken, std::move(answer));
        };
        co_yield Ask("restore", restore, restored);
        if (m_velcorLoginResult == Result::PlayerNotFoundError) {
            const bool isLost = HasBackendLostPlayer();
            const std::string saveId = isLost ? account.id : Player::GUEST_ID;
            // Example: the guest's save is in play in the background and the backend has lost
            // account A. saveId is A, the two differ, and the pass ends so that CoAttempts can
            // restart the session; the next pass blocks and loads A's save. If A's save is in play
            // already, registration goes on at once.
            m_needsOtherSave = !m_isBlocking && Player::Instance()->SaveFileUserId() != saveId;
            if (m_needsOtherSave) co_return;
            if (!isLost) {
                BeginAnewAsGuest();
                break;
            }
            Player::Instance()->Load(account.id);
            ForgetSocialIdentity();
            refused.insert(account.id);
            co_yield Run(CoRegister(account.id));
            if (HasSession()) DropAccounts(refused); // until then the list leads to the save
            co_return;
        }
        if (HasFailedOnNetwork()) {
            OnNetworkFailure(account.id);
            m_isWaitingForRetry = true;
        }
        // These results end the search. With A refused and B restored, the set holds A alone, so B
        // stays in the list. After a network failure or a client logic error the current account
        // is kept too, for the next pass.
        if (HasSession() || HasFailedOnNetwork() || m_velcorLoginResult == Result::ClientLogicError) {
            DropAccounts(refused);
            co_return;
        }
        Log::error("Player restore failed: " + std::string(Base::enumName(m_velcorLoginResult)));
        refused.insert(account.id);
    }
    // Reached with an empty list, with all accounts refused, or after an erasure.
    Player::SavePlayers({});
    co_yield Run(CoRegister(Player::GUEST_ID));
}

Task VelcorLoginSystem::CoLastSession() {
    const Request restore = &SessionManager::RestoreLastSession;
    const std::function<void()> restored = [this] { TakeAccount(true); };
    co_yield Ask("restore", restore, restored);
    if (HasFailedOnNetwork()) OnNetworkFailure(Player::GUEST_ID);
    if (DropSessionIfRefused()) co_yield Run(CoRegister(Player::GUEST_ID));
}

// The app has ended while an account was being connected.
Task VelcorLoginSystem::CoRollBack() {
    const std::string token = Player::Instance()->LocalData().sessionRollbackData->refreshToken;
    const Request restore = [&](SessionManager& session, SessionManager::ResultCallback answer) {
        session.RestorePlayer(token, std::move(answer));
    };
    const std::function<void()> rolledBack = [this] { OnRolledBack(); };
    // Repeats here instead of in CoAttempts and without OnNetworkFailure, so a restore that fails
    // on the network does not release the blocking.
    for (;;) {
        co_yield Ask("session roll back", restore, rolledBack);
        if (!HasFailedOnNetwork()) break;
        Log::info("Network failure");
        co_yield Run(CoTellNetworkFailure());
    }
    // After a ban or a client logic error the connection stays in progress, and the next pass
    // comes back to the roll-back.
    if (!DropSessionIfRefused()) co_return;
    SessionManager::Instance()->FinishAccountConnect();
    const std::string saveId = HasBackendLostPlayer() ? Player::Instance()->SaveFileUserId() : Player::GUEST_ID;
    co_yield Run(CoRegister(saveId));
}

// The ID is taken by value, because the coroutine can outlive its caller's string; the callback
// keeps a copy of its own.
Task VelcorLoginSystem::CoRegister(std::string replacedId) {
    const Request registration = &SessionManager::RegisterPlayer;
    const std::function<void()> registered = [this, replacedId] { OnRegistered(replacedId); };
    co_yield Ask("registration", registration, registered);
    if (!HasFailedOnNetwork()) co_return;
    OnNetworkFailure(replacedId);
    m_isWaitingForRetry = true;
}

// Answers

Kesmar::YieldWaitUntil VelcorLoginSystem::Ask(const char* what, const Request& request,
                                              std::function<void()> loggedIn) {
    // The copies of isAnswered share one state, and the request is sent before the wait is
    // returned. An answer given inside the call therefore ends the wait at once.
    const Kesmar::Awaited<> isAnswered;
    request(*SessionManager::Instance(), [this, what, loggedIn, isAnswered](Result result) {
        isAnswered();
        m_velcorLoginResult = result;
        m_isVelcorInitialized = HasSession();
        IncrementTotalNetworkRequests();
        Log::info(std::string("### Velcor ") + what + (result == Result::Success ? " succeeded" : " failed"));
        if (m_isVelcorInitialized) loggedIn();
        // A refusal counts as a successful request, since the backend did answer.
        if (!HasFailedOnNetwork()) IncrementSuccessfulNetworkRequests();
    });
    return Kesmar::YieldWaitUntil([isAnswered] { return bool(isAnswered); });
}

bool VelcorLoginSystem::HasSession() const {
    return m_velcorLoginResult == Result::Success && !SessionManager::Instance()->GetAccessToken().Token.empty();
}

bool VelcorLoginSystem::HasFailedOnNetwork() const {
    return m_velcorLoginResult == Result::NetworkUnavailable || m_velcorLoginResult == Result::NetworkError;
}

void VelcorLoginSystem::OnRolledBack() {
    SessionManager::Instance()->FinishAccountConnect();
    TakeAccount(true);
}

void VelcorLoginSystem::OnRegistered(const std::string& replacedId) {
    Velcor::Billing::HandOverReceipts(replacedId, SessionManager::Instance()->GetAccountID());
    TakeAccount(false, replacedId);
    if (m_isBlocking) ForgetSocialIdentity();
}

void VelcorLoginSystem::TakeAccount(bool isRestore, const std::string& replacedId) {
    const auto player = Player::Instance();
    const std::string id = SessionManager::Instance()->GetAccountID();
    Log::info("Account ID: " + id);
    // In the background the player may have gone on playing, so the progress is written out before
    // Login changes the account.
    if (!m_isBlocking) player->Save();
    player->Login(id, isRestore, replacedId);
    // Example: A's save is in play, A is refused and B is restored. If the save is then not B's,
    // the pending player is not loaded, and CoAttempts waits for a restart.
    m_needsOtherSave = !m_isBlocking && player->SaveFileUserId() != id; // a guest's save has just become the account's
    if (!m_needsOtherSave) player->LoadPendingPlayer();
}

void VelcorLoginSystem::OnNetworkFailure(const std::string& saveId) {
    Log::info("Network failure");
    // Once the blocking is released, a further failure must not load a save over the game in play.
    // A required login or a pending account action keeps the blocking on.
    if (!m_isBlocking || m_requireLogin || !PlayerLoginSystem::Instance()->AllowPlayingAsGuest()) return;
    ReleaseBlocking();
    Player::Instance()->Load(saveId);
}

void VelcorLoginSystem::ReleaseBlocking() {
    Log::info("Releasing VelcorLoginSystem blocking");
    m_isBlocking = false;
}

bool VelcorLoginSystem::DropSessionIfRefused() {
    // Neither result counts as a refusal: the refresh token stays and the caller does not register
    // a new player. PlayerNotFoundError, for instance, does count, and the token is removed.
    const bool mayComeBack = m_velcorLoginResult == Result::Banned || m_velcorLoginResult == Result::ClientLogicError;
    if (HasSession() || HasFailedOnNetwork() || mayComeBack) return false;
    Log::error("Session restore failed, registering new player: " + std::string(Base::enumName(m_velcorLoginResult)));
    Velcor::DLQSDK::RemoveSessionRefreshToken();
    return true;
}

// Erasure and terms

void VelcorLoginSystem::TryShowErasureDialog(bool showNetworkError, bool retry) {
    // Needs a session and no dialog of the same kind still running, including the one that CoLogin
    // has started.
    if (!m_isVelcorInitialized || (m_erasureCo && !m_erasureCo->IsFinished())) return;
    m_erasureCo = Run(CoDialog(Dialog::Erasure, showNetworkError, retry));
}

void VelcorLoginSystem::TryShowTosDialog(bool showNetworkError, bool retry) {
    if (!m_isVelcorInitialized || (m_tosCo && !m_tosCo->IsFinished())) return;
    m_tosCo = Run(CoDialog(Dialog::Terms, showNetworkError, retry));
}

Task VelcorLoginSystem::CoDialog(Dialog dialog, bool showNetworkError, bool retry) {
    using Answer = SessionManager::YesNoResult;
    const bool isErasure = dialog == Dialog::Erasure;
    const auto show = isErasure ? &SessionManager::ShowErasureDialog : &SessionManager::ShowTermsOfServiceDialog;
    for (;;) {
        const Kesmar::Awaited<Answer> answer;
        (*SessionManager::Instance().*show)(answer, showNetworkError);
        while (!answer) {
            if (isErasure && !m_isVelcorInitialized) co_return; // an erased account restarts the session instead
            co_yield nullptr;
        }
        if (*answer == Answer::Yes) break;

        // A player can put the terms off, but the erasure has one button: its No means that the backend was not
        // reached.
        if (*answer == Answer::NetworkError || isErasure) {
            if (PlayerLoginSystem::Instance()->AllowPlayingAsGuest()) ReleaseBlocking();
            // Without retry the flag is false and CoWaitForRetry does not hold the dialog up; with
            // it the question comes again after Retry or the time limit.
            m_isWaitingForRetry = retry;
            co_yield Run(CoWaitForRetry());
        }
        // A plain No to the terms comes here without the wait, so with retry the question is shown
        // again directly.
        if (retry) continue;
        Log::info(isErasure ? "Not retrying erasure dialog" : "Not retrying ToS dialog");
        break;
    }
    Log::info(isErasure ? "Erasure dialog handled" : "ToS dialog handled");
}

} // namespace Dunmere
