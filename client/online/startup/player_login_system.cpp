/*
 * Leads the player from the start to a playable session: backend login and asset update, master
 * configuration, game server, then the story. CoLogin takes these steps in order and polls the
 * other login systems, which work on their own. Finishing the dependency manager is the signal for
 * those who called WhenFinished. A forced update or an invalid story ends the run without it, and
 * they go on waiting. ResetSystem stops a run and begins all the systems anew.
 */
#include "client/online/startup/player_login_system.h"

#include "base/text.h"
#include "client/data/cache/file_cache.h"
#include "client/data/player.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/views/popup_host.h"
#include "client/online/accounts/tracking_authorization_handler.h"
#include "client/online/delivery/asset_update_system.h"
#include "client/online/session/session_manager.h"
#include "client/online/startup/game_server_login_system.h"
#include "client/online/startup/velcor_login_system.h"
#include "client/online/sync/client_operation_manager.h"
#include "client/online/sync/network_error_popup.h"
#include "client/services/ads/ads.h"
#include "client/services/analytics/analytics.h"
#include "client/story/content/story_manager.h"
#include "client/world/force_update.h"
#include "core/meta/meta_game_exception.h"

namespace Dunmere {

namespace Log = Engine::Log;

template<class System> static bool IsThrough() { return System::Instance()->DependencyManager().IsSystemInitialized(); }
// A wait on this ends in two ways: the system has finished, or it has stopped blocking.
// LogWaitedFor records which it was.
template<class System> static bool HoldsUp() { return System::Instance()->IsBlocking() && !IsThrough<System>(); }

template<class System> static void LogWaitedFor(const std::string& what) {
    Log::info("PlayerLoginSystem finished waiting for " + what +
              ", initialized: " + (IsThrough<System>() ? "True" : "False"));
}

bool PlayerLoginSystem::HasFinished() {
    const auto login = Instance();
    // Without an instance the login counts as unfinished.
    return login && login->DependencyManager().IsSystemInitialized();
}

void PlayerLoginSystem::WhenFinished(SystemDependencyManager::InitializedDelegate callback) {
    if (const auto login = Instance()) login->DependencyManager().WaitInitialization(std::move(callback));
}

// The gate passed in is not used; CoLogin finishes through DependencyManager() at its end.
void PlayerLoginSystem::Initialize(SystemDependencyManager&) { Kesmar::RunCoroutine(object(), CoLogin()); }

void PlayerLoginSystem::ResetSystem() {
    // Cleared so that the old flag does not cut the new run short, and the popup can show again.
    m_isForceUpdate = false;
    ForwardProgress(false);
    Kesmar::StopAllCoroutines(object()); // a login under way waits for what begins anew, too
    // A finished login has to start over in the dependency manager. One still under way has just
    // lost its coroutine and needs a new one.
    if (HasFinished()) {
        DependencyManager().ReInitialize();
    } else {
        Initialize(DependencyManager());
    }
    // The other systems are reset after the new run has been set going. That works because CoLogin
    // yields before it looks at them; without the yield it could take their old finished state for
    // the new one.
    VelcorLoginSystem::Instance()->ResetSystem();
    AssetUpdateSystem::Instance()->ResetSystem();
    GameServerLoginSystem::Instance()->ResetSystem();
    ClientOperationManager::Instance()->Reset();
}

void PlayerLoginSystem::LoginProgress(const std::string& message, float progress) {
    OnLoginProgress.fire(message, progress);
    Log::info("Login progress: " + message);
}

void PlayerLoginSystem::ForwardProgress(bool forwards) {
    const auto listener = LoginProgressDelegate::of<&PlayerLoginSystem::LoginProgress>(this);
    for (LoginProgressEvent* progress :
         {&VelcorLoginSystem::Instance()->OnLoginProgress, &AssetUpdateSystem::Instance()->OnLoginProgress,
          &GameServerLoginSystem::Instance()->OnLoginProgress}) {
        // Removed even when it is about to be added, so the listener is in each event at most
        // once, however often this is called with true.
        progress->remove(listener);
        if (forwards) progress->add(listener);
    }
}

void PlayerLoginSystem::ForceUpdate() {
    // The popup shows once for each run, although both the configuration and the start of the
    // session can lead here.
    if (std::exchange(m_isForceUpdate, true)) return;
    LoginProgress("Force Update", 1);
    Kesmar::UI::PopupHost::Show<ForceUpdatePopup>();
}

// The meta game refuses a state that a newer version of the game has written.
void PlayerLoginSystem::ForceUpdateIfTooOld(const std::function<void()>& step) {
    try {
        step();
    } catch (const Core::GameShared::MetaGameException& reason) {
        // The reason is matched by its exact text. An exception with another text goes on to the
        // caller unchanged.
        if (std::string_view(reason.what()) != "Old client version") throw;
        Log::error(reason.what());
        ForceUpdate();
    }
}

void PlayerLoginSystem::InstallMasterConfiguration() {
    const auto player = Player::Instance();
    // The cached configuration is used for a build with offline assets. If there is none, the
    // player's current one is loaded again.
    const auto cached = BuildInfo::Get()->offlineAssets ? FileCache::GetMasterConfiguration() : nullptr;
    ForceUpdateIfTooOld([&] { player->LoadMasterConfiguration(cached ? cached : player->MasterConfig()); });
    // The configuration can ask for the update itself. If loading it has already led there, this
    // second call does nothing.
    if (player->MasterConfig()->forceUpdate) ForceUpdate();
}

Task PlayerLoginSystem::CoLogin() {
    co_yield nullptr; // until the other systems have woken up, or have been reset too
    const auto player = Player::Instance();
    const auto run = [this](Task step) { return Co::WaitOrContinue(Kesmar::RunCoroutine(object(), std::move(step))); };

    ForwardProgress(true);
    co_yield run(CoWaitForBackend());
    InstallMasterConfiguration();
    // The login stays unfinished, so the splash scene does not go on to the world behind the
    // popup.
    if (m_isForceUpdate) co_return;
    co_yield run(CoWaitForGameServer());
    // Comes after the wait for the game server, whose answer may change the state.
    ForceUpdateIfTooOld([&] { player->GetMetaGame()->StartSession(); });
    if (m_isForceUpdate) co_return;

    // A missing game server does not stop the login here; it is reported and the run goes on.
    if (!IsThrough<GameServerLoginSystem>()) Analytics::Error(Analytics::ErrorType::SessionStartNetworkDisconnected);
    ClientOperationManager::Instance()->Init();

    if (const auto tracking = SessionManager::Instance()->TrackingAuthorizationHandler()) {
        co_yield run(
            tracking->TrackingAuthorizationCheck(Highfold::TrackingAuthorizationHandler::Placement::AfterLogin));
    }
    // Asked after a finished update alone, since waiting for this check without one could hold up
    // a start that has no connection.
    if (IsThrough<AssetUpdateSystem>()) {
        while (!AssetUpdateSystem::Instance()->CheckedUpdatedAssets()) co_yield nullptr;
    }
    co_yield run(player->StoryManager().LoadAssetBundles());
    player->InitStoryManager();
    if (!player->StoryManager().Validate()) {
        Log::error("Cannot complete login: StoryManager is in invalid state");
        co_return;
    }
    Ads::Instance()->Init(); // for a session that begins from now on, its owner does it
    // From here the world may load, and the game server's quiet attempts may go on in the
    // background. The asset update need not have finished, so its progress is forwarded until it
    // has.
    DependencyManager().InitializeFinished();

    co_yield run(AssetUpdateSystem::Instance()->DependencyManager().CoWaitInitialization());
    ForwardProgress(false);
}

Task PlayerLoginSystem::CoWaitForBackend() {
    Log::info("PlayerLoginSystem waiting for Velcor login");
    while (HoldsUp<VelcorLoginSystem>()) co_yield nullptr;
    LogWaitedFor<VelcorLoginSystem>("Velcor login");
    Log::info("Time spent on Velcor login " + Base::toText(float(Engine::Time::unscaledNow())));

    // The asset update is waited for after a backend login that succeeded. If that login merely
    // stopped blocking, the run goes on to the warning below.
    if (IsThrough<VelcorLoginSystem>()) {
        Log::info("PlayerLoginSystem waiting for asset update");
        while (HoldsUp<AssetUpdateSystem>()) co_yield nullptr;
        LogWaitedFor<AssetUpdateSystem>("asset update");
        co_return;
    }
    Log::warning("PlayerLoginSystem login failed.");
    // A player without an account gets no popup about the account connection.
    if (Player::Instance()->AccountType() == AccountType::None) co_return;
    const Ref<Kesmar::UI::Popup> popup = NetworkErrorPopup::Show(NetworkErrorPopup::Message::AccountConnectionError);
    co_yield Co::Wait(popup);
}

Task PlayerLoginSystem::CoWaitForGameServer() {
    const auto login = GameServerLoginSystem::Instance();
    // Here a failure does not end the wait: the loop asks IsThrough, not HoldsUp, so the run goes
    // on after a real login.
    if (IsConnectingAccount || VelcorLoginSystem::Instance()->RequireLogin()) {
        Log::info("PlayerLoginSystem waiting for game server login due to required login");
        // Needed for the loop below to end after a failed attempt. If the system stayed quiet,
        // MayAttempt would wait for the player login while the player login waited here.
        login->SetIsQuiet(false);
        while (!IsThrough<GameServerLoginSystem>()) co_yield nullptr;
    } else if (IsThrough<AssetUpdateSystem>() && login->IsBlocking()) { // else it cannot begin before the backend login
        Log::info("PlayerLoginSystem waiting for game server login");
        while (HoldsUp<GameServerLoginSystem>()) co_yield nullptr;
    } else {
        co_return;
    }
    LogWaitedFor<GameServerLoginSystem>("game server login");
}

} // namespace Dunmere
