/*
 * Flushes the queued operations again and again until GameServer reports a login. Two flags steer
 * the loop in CoInitialize: m_isBlocking makes the player login wait and drops at the first
 * failure, while m_isQuiet chooses between silent pauses and a popup. MayAttempt holds back each
 * flush until the other systems allow it.
 */
#include "client/online/startup/game_server_login_system.h"

#include "base/fields.h"
#include "client/data/player.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/online/delivery/asset_update_system.h"
#include "client/online/session/session_manager.h"
#include "client/online/startup/player_login_system.h"
#include "client/online/sync/client_operation_manager.h"
#include "client/online/sync/game_server.h"
#include "client/online/sync/game_server_request_policy.h"

namespace Dunmere {

static constexpr float GameServerRetryPause = 5, GameServerErrorPause = 30; // seconds

void GameServerLoginSystem::OnAwake() {
    m_dependencyManager.emplace(*this, std::vector<ISystem*>{AssetUpdateSystem::Instance().get()});
}

void GameServerLoginSystem::Initialize(SystemDependencyManager& gate) {
    // Without a server no coroutine runs and the gate stays unfinished, which is why IsBlocking
    // asks HasServer too.
    if (GameServerRequestPolicy::HasServer()) Kesmar::RunCoroutine(object(), CoInitialize(&gate));
}

void GameServerLoginSystem::ResetSystem() {
    // Set before ReInitialize, so that a login it begins finds both flags in their first state.
    m_isBlocking = m_isQuiet = true;
    GameServer::Instance()->ResetSystem();
    ClientOperationManager::Instance()->Reset();
    DependencyManager().ReInitialize();
}

bool GameServerLoginSystem::IsBlocking() const { return m_isBlocking && GameServerRequestPolicy::HasServer(); }

// Attempts in the background wait for the player login, so that no answer changes the state under it.
bool GameServerLoginSystem::MayAttempt() const {
    if (!AssetUpdateSystem::Instance()->DependencyManager().IsSystemInitialized()) return false; // since a restart
    if (Player::Instance()->IsRestartingSession()) return false;
    if (SessionManager::Instance()->IsAccountConnectInProgress()) return false;
    // Say a quiet attempt fails while the player login is under way: m_isBlocking turns false,
    // this gives false, and the loop rests until HasFinished is true. If m_isQuiet is false the
    // attempts go on, because the player login is then waiting for a success.
    return PlayerLoginSystem::HasFinished() || !m_isQuiet || m_isBlocking;
}

Task GameServerLoginSystem::CoInitialize(SystemDependencyManager* gate) {
    using enum ClientOperationManager::RequestType;
    OnLoginProgress.fire("Game server login", 0.95f);

    // Shared, because the callback given to Flush holds its own copies of the pointers.
    const auto hasFailed = std::make_shared<bool>(false), hasHadServerError = std::make_shared<bool>(false);
    const auto attempted = [this, hasFailed, hasHadServerError](ServerRequestStatus status) {
        Engine::Log::info("Game server login status: " + std::string(Base::enumName(status)));
        *hasFailed = status != ServerRequestStatus::Success;
        if (!*hasFailed) return;
        if (status == ServerRequestStatus::ServerError500) *hasHadServerError = true;
        Engine::Log::info("Releasing GameServerLoginSystem blocking");
        m_isBlocking = false;
    };
    while (!GameServer::IsLoggedIn()) {
        co_yield Co::WaitUntil([this] { return MayAttempt(); });
        const Running flush = ClientOperationManager::Instance()->Flush(attempted, m_isQuiet ? Optional : Mandatory);
        co_yield Co::Wait(flush);
        if (GameServer::IsLoggedIn()) break;
        // The exchange stands first so that a quiet round clears the failure as well, and it
        // cannot count for the next one. After the popup the next try comes without a pause.
        if (std::exchange(*hasFailed, false) && !m_isQuiet) { // the transport tells only of a broken connection
            const Ref<Kesmar::UI::Popup> popup = GameServerRequestPolicy::ShowNetworkErrorPopup();
            co_yield Co::Wait(popup);
            continue;
        }
        // This flag stays set for the rest of the login. After one ServerError500, a round that
        // gets here and stays logged out pauses for 30 + 5 = 35 seconds instead of 5.
        if (*hasHadServerError) {
            Engine::Log::error("Server side error during login");
            co_yield Co::Wait(GameServerErrorPause);
        }
        if (!GameServer::IsLoggedIn()) co_yield Co::Wait(GameServerRetryPause);
    }
    OnLoginProgress.fire("Game server logged in", 1);
    gate->InitializeFinished();
    // A login that shows its errors is asked for one time; the next begins quiet again.
    m_isQuiet = true;
}

} // namespace Dunmere
