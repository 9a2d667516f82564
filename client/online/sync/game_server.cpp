/*
 * Posts the queued operations to the game server by its login, apply or wallet path, exchanges the
 * profile, and keeps the offset between the server's clock and the device's. The three operation
 * calls share `SendOperations`, which ties a request to the loaded save and tests whether the
 * answer can be used. Only a login marks the server as logged in and sets the clock. The offset is
 * also put in the player's local data, from which a reset loads it again.
 */
#include "client/online/sync/game_server.h"

#include "base/clock.h"
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/support/date_time_utils.h"
#include "client/online/session/session_manager.h"
#include "client/online/sync/game_server_request_policy.h"
#include "client/online/sync/server_request_manager.h"
#include "client/services/events/single_player_event.h"
#include "core/wire/game_server.h"

namespace Dunmere {

namespace GameServerPath = Core::Wire::GameServerPath;
using Kesmar::Networking::ServerRequest;
using Kesmar::Networking::ServerRequestMethod;
using Network::Data::LoginResponse;

// Aborting comes first, so whatever it sets off is over before the flags drop.
void GameServer::ResetSystem() {
    ServerRequestManager::Instance()->AbortAllRequests();
    m_isLoggedIn = m_serverTimeReceived = false;
    LoadServerTimeOffset();
}

void GameServer::PrintRequests() { ServerRequestManager::Instance()->PrintRequests(); }

// The clock

void GameServer::LoadServerTimeOffset() {
    const auto player = Player::Instance();
    // Without player data the offset is zero. A loaded offset is available from `ServerTimeOffset`
    // at once, but the conversions below leave times unchanged until `ServerTimeReceived` holds.
    m_serverTimeOffset = player && player->HasData() ? player->LocalData().serverTimeOffset : Base::TimeSpan();
    Signals::Fire<GameEvents::ServerTimeUpdated>();
}

Base::TimeSpan GameServer::ServerTimeOffset() {
    const auto server = Instance();
    return server ? server->m_serverTimeOffset : Base::TimeSpan();
}

// The offset is server time minus device time. If the server shows 12:05 when the device shows
// 12:00, it is 5 minutes, and 12:30 on the server becomes 12:25 here.
Base::Date GameServer::ServerToLocalTime(Base::Date time) {
    return ServerTimeReceived() ? time - ServerTimeOffset() : time;
}

Base::Date GameServer::LocalToServerTime(Base::Date time) {
    return ServerTimeReceived() ? time + ServerTimeOffset() : time;
}

// Server time once that has been received, and the device's own clock until then.
Base::Date GameServer::Now() { return LocalToServerTime(Base::now()); }

// Operations

std::function<bool()> GameServer::WatchLoadedSave() {
    // Not by its id, which changes when a guest gets an account.
    return [watched = std::weak_ptr(Player::Instance()->Data().metaGameState)] {
        const auto player = Player::Instance();
        // The state object itself identifies the save. The weak pointer doesn't keep an old one
        // alive, and once that is gone it locks to null, which no longer matches the state of a
        // newly loaded save.
        if (!player->HasData() || player->Data().metaGameState != watched.lock()) return false;
        const auto session = SessionManager::Instance();
        // The session must belong to the save as well, or one account's answer could land in the
        // save of another.
        const std::string account = session->GetAccountID();
        // While an account is being connected, the session is nobody's for as long as the backend takes to answer.
        return account.empty() ? !session->IsAccountConnectInProgress() : account == player->SaveFileUserId();
    };
}

Running GameServer::Login(AnswerCallback callback, const Operations& operations, bool isQuiet) {
    const auto answered = [this, callback](ServerRequestStatus status, Answer answer) { // only while the host lives
        // Done before the callback, which thus already finds the login flag and the new offset.
        if (answer) LoggedIn(*answer);
        if (callback) callback(status, std::move(answer));
    };
    return SendOperations(GameServerPath::Login, answered, operations, isQuiet);
}

// An answer without a time still logs in, but leaves the earlier offset alone. The offset is
// measured when the answer arrives, not when the server wrote it.
void GameServer::LoggedIn(const LoginResponse& answer) {
    m_isLoggedIn = true;
    if (answer.serverTime == 0) return; // it was not sent
    m_serverTimeReceived = true;
    m_serverTimeOffset = Kesmar::DateTimeUtils::FromMillisSinceEpoch(answer.serverTime) - Base::now();
    Player::Instance()->LocalData().serverTimeOffset = m_serverTimeOffset;
    Signals::Fire<GameEvents::ServerTimeUpdated>();
}

Running GameServer::ApplyOperations(AnswerCallback callback, const Operations& operations, bool isQuiet) {
    return SendOperations(GameServerPath::Apply, std::move(callback), operations, isQuiet);
}

Running GameServer::Wallet(AnswerCallback callback, const Operations& operations, bool isQuiet) {
    return SendOperations(GameServerPath::Wallet, std::move(callback), operations, isQuiet);
}

static std::string BodyOf(const std::string& path, const GameServer::Operations& operations) {
    const auto player = Player::Instance();
    Network::Data::ClientOperationRequest request{player->MasterConfig()->signature, operations};
    const auto& queue = player->Data().clientOperations;
    // The index counts the ids handed out. With 3 queued and the index at 3, the operations tell
    // the whole story and go alone. With the index at 10, earlier ones have left the queue, so the
    // login also carries the full state, the events and 9 as the last id.
    if (path == GameServerPath::Login && queue.index > std::int32_t(queue.operations.size())) {
        request.game = {queue.index - 1, {player->State()}, {}};
        for (const auto& event : player->Data().singlePlayerEvents) request.game->singlePlayerEvents.push_back(*event);
    }
    return request.ToJson();
}

Running GameServer::SendOperations(const char* path, AnswerCallback callback, const Operations& operations,
                                   bool isQuiet) {
    const auto player = Player::Instance();
    ServerRequest request{.host = object(), .method = ServerRequestMethod::Post, .url = path, .quiet = isQuiet};
    // The save is noted when the request is made, and the test travels with the request so that it
    // can be asked again later.
    request.isAllowed = [isSameSave = WatchLoadedSave()] {
        return GameServerRequestPolicy::HasServer() && isSameSave();
    };
    if (request.isAllowed()) request.data = BodyOf(path, operations); // without a server the queue grows long

    // Who rejects operations must say what stands in their place. And `{}` accepts nothing, not even operation 0.
    const auto isSound = [newestId = player->Data().clientOperations.index - 1](const LoginResponse& answer) {
        // With the index at 8, an answer without a state must name 7 and bear a time. The newest
        // id is fixed at sending, so operations made while waiting don't spoil the answer.
        return answer.state || (answer.lastOperationId == newestId && answer.serverTime != 0);
    };
    return ServerRequestManager::Instance()->Send<LoginResponse>(std::move(request), std::move(callback), isSound);
}

// The profile

Running GameServer::Profile(ProfileCallback callback, std::string jsonObject, bool isQuiet) {
    return SendProfile(ServerRequestMethod::Post, std::move(callback), std::move(jsonObject), isQuiet);
}

Running GameServer::GetProfile(ProfileCallback callback, bool isQuiet) {
    return SendProfile(ServerRequestMethod::Get, std::move(callback), {}, isQuiet);
}

// Unlike operations, a profile request isn't tied to the loaded save and its answer isn't tested
// for soundness here. The answer goes to the callback alone; nothing in this class changes. The
// body is sent as the caller wrote it, and is empty for a get.
Running GameServer::SendProfile(ServerRequestMethod method, ProfileCallback callback, std::string body, bool isQuiet) {
    ServerRequest request{.host = object(),
                          .method = method,
                          .url = GameServerPath::Profile,
                          .data = std::move(body),
                          .quiet = isQuiet,
                          .isAllowed = GameServerRequestPolicy::HasServer};
    return ServerRequestManager::Instance()->Send<Player::PlayerProfile>(std::move(request), std::move(callback));
}

} // namespace Dunmere
