/*
 * Runs the player object from its creation to its end: it saves when the app leaves the
 * foreground, restarts the session after a long absence, and changes accounts. A restart goes from
 * RestartSession through the splash scene to SessionRestarted, and m_isRestartingSession stays set
 * for that whole way. An account change has two steps as well: Login only notes which save is
 * wanted, and LoadPendingPlayer loads it later.
 */
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/data/player/player_model.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/views/popup_host.h"
#include "client/framework/views/spinner_popup.h"
#include "client/level/game_scene.h"
#include "client/online/accounts/apple_sign_in_manager.h"
#include "client/online/accounts/facebook_manager.h"
#include "client/online/session/session_manager.h"
#include "client/online/startup/player_login_system.h"
#include "client/online/startup/splash_scene.h"
#include "client/online/sync/client_operation_manager.h"
#include "client/online/sync/server_request_manager.h"
#include "client/scenes/scene_manager.h"
#include "client/services/ads/ads.h"
#include "client/services/events/event_signals.h"
#include "client/services/helpdesk/kesmar_help_desk.h"
#include "client/services/shop/shop_controller.h"
#include "client/story/content/story_manager.h"
#include "client/world/force_update.h"
#include "client/world/level_tutorials/ftue.h"

#include <algorithm>
#include <cmath>

namespace Dunmere {

namespace Log = Engine::Log;
using Kesmar::UI::PopupHost;

void Player::OnAwake() {
    // It is static because the core keeps a plain pointer to it, which has to stay valid after
    // this player is gone.
    static EngineMetaGameLogger s_coreLogger;
    Core::GameShared::DebugUtil::SetLogger(&s_coreLogger);
    // The story manager must exist before a configuration is loaded, as LoadMasterConfiguration
    // uses it without a check.
    m_storyManager = std::make_shared<Highfold::StoryManager>();
    object()->add<PlayerModel>()->Init(this);
    LoadLastPlayer();
    LoadTessikConfigurations();
}

void Player::OnStart() {
    Log::info("[EventController] Player start");
    Signals::Fire<Highfold::Events::ModelCreated>(Ref<Player>(this));
    // From here on a loss of focus saves. Until then appFocused leaves the save alone.
    m_isGameStart = false;
}

void Player::OnDestroy() {
    Save();
    SingletonBehaviour::OnDestroy();
}

void Player::appFocused(bool focused) {
    if (!focused && !m_isGameStart) Save();
}

void Player::appPaused(bool paused) {
    if (paused) {
        m_timeWentToBackground = Base::now();
        m_wasShowingAdOnPause = Ads::Instance()->IsShowingAd();
        return Save();
    }
    // A save dated later than now shows that the clock was set back, for example one from 12:00
    // when it is now 11:00. A clock set forward goes unnoticed here.
    if (m_data && m_metaGame && m_data->saveTime > State().Now()) {
        Log::warning("Time has moved backwards, clearing temporary effects");
        m_metaGame->Update();
    }
    const Base::TimeSpan away = Base::now() - m_timeWentToBackground;
    // The clock may have been set back meanwhile, which makes the span negative. Listeners get its
    // size without the sign.
    Signals::Fire<GameEvents::ResumedFromBackground>(float(std::abs(away.in(Base::Second))));
    if (ShouldRestartSessionAfterUnpause()) RestartSession(AccountAction::None);
    m_wasShowingAdOnPause = false; // or a login in the background could not restart the session later
}

// Restarts

bool Player::ShouldRestartSessionAfterUnpause() const {
    int minutes = m_masterConfig->clientConfig.loginAgainAfterMinutes;
    // A negative setting switches restarts off. It is checked before the debug option sets 0, so
    // that option cannot switch them on again.
    if (minutes < 0 || !m_data || !PlayerLoginSystem::HasFinished()) return false;
    if (m_data->debug.shortSessionRestartTimers && BuildInfo::Get()->cheats) minutes = 0;
    // The absence must be longer than the limit: with 15 minutes, exactly 15 do not count. With 0
    // any measurable absence does, while a negative span never restarts.
    const bool should = CanRestartSession() && Base::now() - m_timeWentToBackground > minutes * Base::Minute;
    Log::info(std::string("Should restart game session ") + (should ? "True" : "False"));
    return should;
}

bool Player::CanRestartSession() const {
    // Each condition stands for something that a change to the splash scene would cut off, such as
    // a level, a purchase, a login or a tutorial.
    if (SceneManager::Instance()->IsChangingScene() || GameScene::Instance()) return false;
    if (Highfold::Shop::ShopController::IsOpen() || PopupHost::IsOpen<ForceUpdatePopup>()) return false;
    if (Facebook::FacebookManager::IsLoggingIn() || AppleSignInManager::IsLoggingIn()) return false;
    // The ad is remembered from the moment of the pause, because it may already be closed when the
    // app returns.
    return !FTUE::IsRunning() && !m_wasShowingAdOnPause && !Ads::Instance()->IsWaitingForVideoReward();
}

static void DropWhatIsUnderWay() {
    // This runs when a restart begins and again in SessionRestarted, so that what was opened or
    // queued in between is dropped too.
    if (const auto helpDesk = KesmarHelpDesk::Instance()) helpDesk->CloseHelpDeskMenu();
    PopupHost::CloseAll();
    ServerRequestManager::Instance()->AbortAllRequests();
    ClientOperationManager::Instance()->Reset();
}

void Player::RestartSession(AccountAction accountAction) {
    // The flag makes further calls do nothing until SessionRestarted clears it, so only one splash
    // scene is loaded for a restart.
    if (std::exchange(m_isRestartingSession, true)) return;
    Log::info("Restarting game session");
    DropWhatIsUnderWay();
    SceneManager::LoadScene<SplashScene>(
        std::make_shared<SplashScene::Data>(SplashScene::Data{.restartSession = true, .accountAction = accountAction}));
}

void Player::SessionRestarted() {
    FTUE::Clear();
    DropWhatIsUnderWay();
    PlayerLoginSystem::Instance()->ResetSystem();
    // It is cleared last, so that a restart asked for during this cleanup is still ignored.
    m_isRestartingSession = false;
}

void Player::WaitLogin(std::function<void()> callback, bool showSpinner) {
    Kesmar::RunCoroutine(object(), CoWaitLogin(std::move(callback), showSpinner));
}

Task Player::CoWaitLogin(std::function<void()> callback, bool showSpinner) {
    Ref<SpinnerPopup> spinner;
    // If the login has already finished, no spinner appears, the loop is skipped and the callback
    // runs without waiting a frame.
    if (showSpinner && !PlayerLoginSystem::HasFinished()) spinner = PopupHost::Show<SpinnerPopup>("Waiting login...");
    while (!PlayerLoginSystem::HasFinished()) co_yield nullptr;
    if (spinner) spinner->Close();
    if (callback) callback();
}

// Accounts

void Player::Login(const std::string& id, bool isRestore, const std::string& replaced) {
    // Only a guest's save, or that of the account being replaced, may pass to the new id. A save
    // of some other account keeps its owner.
    const bool isTakenOver = SaveFileUserId() == GUEST_ID || SaveFileUserId() == replaced;
    if (m_data && !isRestore && !id.empty() && id != m_velcorUserId && isTakenOver) {
        Log::info("Upgrading " + SaveFileUserId() + " to: " + id);
        // The progress in memory now belongs to the new id, and LoadPendingPlayer will find that
        // id already current and load nothing. A restore skips this step, so that the save of the
        // given id is loaded instead.
        m_velcorUserId = id;
        Save();
    }
    const auto session = SessionManager::Instance();
    std::vector<PlayerListItem> players = LoadPlayers();
    // Removing the old entry before inserting the new one avoids duplicates and puts the latest
    // login first: from B, A a login of A makes A, B.
    std::erase_if(players, [&](const PlayerListItem& player) { return player.id == id; });
    players.insert(players.begin(), {id, session->GetRefreshToken(), session->IsLinkedWithFacebook()});
    SavePlayers(players);
    m_playerToLoad = id.empty() ? GUEST_ID : id;
    Signals::Fire<GameEvents::PlayerLoggedIn>();
}

bool Player::LoadPendingPlayer() {
    // Taking the id out clears it, so a second call does not load the same player again.
    const std::string id = std::exchange(m_playerToLoad, {});
    // The result is true only when another save was loaded. A login to the current account ends in
    // false.
    if (!id.empty() && id != m_velcorUserId) {
        Load(id);
        return true;
    }
    const auto session = SessionManager::Instance();
    // An empty customer id from the session does not overwrite the saved one.
    if (session->IsSessionInitialized() && !session->GetCustomerID().empty())
        Data().customerId = session->GetCustomerID();
    return false;
}

void Player::DisconnectFacebook() {
    const auto player = Instance();
    PlayerData& data = player->Data();
    data.facebookUserId = data.facebookAccessToken = data.facebookFirstName = data.facebookName = "";
    player->Save();

    std::vector<PlayerListItem> players = LoadPlayers();
    // Only the entry of the current account loses its Facebook mark. If it has none, the list is
    // not written again.
    const auto own = std::find_if(players.begin(), players.end(),
                                  [&](const PlayerListItem& item) { return item.id == player->m_velcorUserId; });
    if (own == players.end()) return;
    own->hasFacebook = false;
    SavePlayers(players);
}

void Player::DisconnectApple() {
    // Unlike with Facebook, the player list is left as it is.
    Instance()->Data().appleIdentityToken.clear();
    Instance()->Save();
}

void Player::DisconnectGoogle() {
    Instance()->Data().googleIdentityToken.clear();
    Instance()->Save();
}

} // namespace Dunmere
