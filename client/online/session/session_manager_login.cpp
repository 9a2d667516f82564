/*
 * Brings a player into a Velcor session by restoring, registering or logging in, and remembers the
 * account to return to while another is being connected. Each way in describes itself with a
 * SessionStart and a request, and StartSession takes them all through the same states: Running,
 * then Success or Error. The outcome reaches the caller through its callback, with Velcor's error
 * codes mapped to Result. The account connect keeps its state in the player's local data, and has
 * to be started before it can be finished.
 */
#include "base/fields.h"
#include "client/data/player.h"
#include "client/online/session/session_manager.h"

namespace Dunmere {

namespace Log = Engine::Log;

// In what the ways to a session differ.
struct SessionManager::SessionStart {
    // Goes out with Running, Success and Error alike, so the state names the way in at each stage.
    Dunmere::VelcorState step;
    UserLoginStatus status; // after a success
    const char* failureText;
};

void SessionManager::StartSession(const SessionStart& start, const SessionRequest& request, ResultCallback callback) {
    if (!m_session) return Later([callback] { callback(Result::NetworkUnavailable); });
    // A player is already there when one session replaces another. The services are then
    // instantiated before the request, and m_session is read after that, so the request goes to
    // the session in place by then.
    if (m_hasPlayer) InstantiateServices();
    SetVelcorState(start.step, Dunmere::VelcorErrorStatus::Running, 0);
    const auto started = [this, start, callback] {
        // The flag and LoginStatus are set before the callback, so that it sees the new player.
        // OnSessionInitialized follows the callback and can rely on what that has done.
        m_hasPlayer = true;
        LoginStatus = start.status;
        SetVelcorState(start.step, Dunmere::VelcorErrorStatus::Success, 0);
        callback(Result::Success);
        OnSessionInitialized();
    };
    request(*m_session, started, [this, start, callback](Velcor::Session::ErrorCode code) {
        Log::info(start.failureText + std::string(Base::enumName(code)));
        // With no player, the next attempt skips InstantiateServices. LoginStatus keeps its former
        // value.
        m_hasPlayer = false;
        SetVelcorState(start.step, Dunmere::VelcorErrorStatus::Error, std::int32_t(code));
        callback(GetResultFromErrorCode(code));
    });
}

void SessionManager::RestorePlayer(const std::string& refreshToken, ResultCallback callback) {
    // A copy: the text may be that of the session which is about to be replaced.
    const auto request = [refreshToken](Velcor::Session& session, auto success, auto failure) {
        session.Restore(refreshToken, success, failure);
    };
    StartSession({Dunmere::VelcorState::RestorePlayer, UserLoginStatus::SameUser, "Failed to restore Velcor Session: "},
                 request, std::move(callback));
}

void SessionManager::RestoreLastSession(ResultCallback callback) {
    const auto request = [](Velcor::Session& session, auto success, auto failure) {
        session.Restore(success, failure);
    };
    StartSession(
        {Dunmere::VelcorState::RestoreSession, UserLoginStatus::SameUser, "Velcor session restore failed with: "},
        request, std::move(callback));
}

void SessionManager::RegisterPlayer(ResultCallback callback) {
    // The member function is the request itself: called with the session first, it takes the two
    // callbacks as its arguments.
    StartSession({Dunmere::VelcorState::Register, UserLoginStatus::NewUser, "Velcor register player failed with: "},
                 &Velcor::Session::RegisterPlayer, std::move(callback));
}

void SessionManager::LogInWithCredentials(const Velcor::NetworkCredentials& credentials, ResultCallback callback) {
    // A reference to the credentials is enough because StartSession calls the request before it
    // returns. A request kept for later would need a copy.
    const auto request = [&](Velcor::Session& session, auto success, auto failure) {
        Log::info("Logging in with credentials");
        session.Login(credentials, success, failure);
    };
    StartSession(
        {Dunmere::VelcorState::ConnectNetwork, UserLoginStatus::SwitchedUser, "Velcor session login failed with: "},
        request, [this, callback](Result result) {
            if (result == Result::Success) Log::info("Successfully logged in, id = " + GetCustomerID());
            callback(result);
        });
}

bool SessionManager::HasRestorableSession() const { return m_session && m_session->HasRestorableSession(); }

// Several codes share one Result, since the caller reacts to the kind of failure. A code without a
// case ends as Result::Error.
SessionManager::Result SessionManager::GetResultFromErrorCode(Velcor::Session::ErrorCode code) {
    using enum Velcor::Session::ErrorCode;
    switch (code) {
    case ErrorInvalidParameters:
    case ErrorSessionAlreadyInitialized:
        return Result::ClientLogicError;
    case ErrorPlayerNotFound:
    case ErrorPlayerDeleted:
        return Result::PlayerNotFoundError;
    case ErrorNotAvailable:
        return Result::NetworkUnavailable;
    case ErrorNetworkFailure:
    case ErrorOtherReason:
        return Result::NetworkError;
    case ErrorBanned:
        return Result::Banned;
    }
    return Result::Error;
}

SessionManager::Result SessionManager::GetResultFromErrorCode(Velcor::Player::ErrorCode code) {
    return code == Velcor::Player::ErrorCode::ErrorNetworkFailure ? Result::NetworkError : Result::Error;
}

// The account to return to

void SessionManager::StartAccountConnect() {
    // A second start must not overwrite the data, or the first account to return to would be lost.
    if (IsAccountConnectInProgress()) {
        return Log::error("Session rollback data is not null when starting account connect");
    }
    const auto player = Player::Instance();
    player->LocalData().sessionRollbackData = RollbackData{GetPlayerId(), GetRefreshToken()};
    player->Save();
}

void SessionManager::FinishAccountConnect() {
    if (!IsAccountConnectInProgress()) return Log::error("Finishing non-existing account connect");
    const auto player = Player::Instance();
    // Logged before the reset, which destroys the id.
    Log::info("Finished account connect: " + player->LocalData().sessionRollbackData->playerId);
    player->LocalData().sessionRollbackData.reset();
    player->Save();
}

bool SessionManager::IsAccountConnectInProgress() const {
    const auto player = Player::Instance();
    // Also false while there is no player or the player has no data.
    return player && player->HasData() && player->LocalData().sessionRollbackData;
}

} // namespace Dunmere
