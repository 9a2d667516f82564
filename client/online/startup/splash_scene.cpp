/*
 * Runs the title screen from its creation to the load of the world map. OnAwake takes over the
 * scene data, OnStart subscribes to the login's messages and schedules BeginLogin, and the end of
 * the login arrives in PlayerLoggedIn. From there either the buttons appear or an account action
 * is completed in a popup, and each way leads on to LoadWorldMap. The buttons and the spinner are
 * switched together in SetButtonState.
 */
#include "client/online/startup/splash_scene.h"

#include "base/text.h"
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/devtools/automation/tessik_automation_hud.h"
#include "client/devtools/cheats/cheats_popup.h"
#include "client/framework/input/input_manager.h"
#include "client/framework/platform/kesmar_config.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/views/popup_host.h"
#include "client/online/accounts/account_login_popup.h"
#include "client/online/session/session_manager.h"
#include "client/online/startup/game_server_login_system.h"
#include "client/online/startup/player_login_system.h"
#include "client/online/sync/client_operation_manager.h"
#include "client/scenes/scene_manager.h"
#include "client/services/analytics/analytics.h"
#include "client/services/helpdesk/quit_game_popup.h"
#include "client/services/notifications/local_notification_manager.h"
#include "client/world/world_scene.h"
#include "core/board/runtime/bounded_math.h"
#include "engine/app/app.h"
#include "engine/content/files.h"
#include "engine/device/device.h"

#include <algorithm>

namespace Dunmere {

namespace Log = Engine::Log;
using Kesmar::Managers::InputManager;
using Kesmar::UI::PopupHost;

void SplashScene::OnAwake() {
    SceneView::OnAwake();
    if (const auto data = GetSceneData<Data>()) m_data = *data;
    // The cheat question is asked only when a reset was requested. CheatReset then replaces the
    // rest of the set-up: no controller is initialised and no opening is counted.
    if (m_data.cheatReset && BuildInfo::HasCheats("To reset the player")) return CheatReset();

    for (const auto& controller : m_controllers) {
        if (controller) controller->InitController();
    }
    Analytics::SetEventController(m_eventController);
    if (m_data.restartSession) {
        Player::Instance()->SessionRestarted();
    } else {
        std::int32_t& openings = Player::Instance()->LocalData().splashScreenOpened;
        openings = Core::GameShared::BoundedSum(openings, 1);
    }
    // A start without an account action clears the flag as well. It has to stand before
    // BeginLogin, because a network failure during the login asks AllowPlayingAsGuest, which reads
    // it.
    PlayerLoginSystem::Instance()->IsConnectingAccount = m_data.accountAction != AccountAction::None;
    const BuildInfo& build = *BuildInfo::Get();
    if (build.cheats && build.enableAutomation && SceneManager::IsFirstScene()) StartAutomation(build);
}

void SplashScene::OnStart() {
    SceneView::OnStart();
    m_version->setText(Engine::device().version + " (" + BuildInfo::Get()->buildRevision + ")");
    SetButtonState(Hidden, true);
    m_statusMessage->setText("");
    PlayerLoginSystem::Instance()->OnLoginProgress.add(
        PlayerLoginSystem::LoginProgressDelegate::of<&SplashScene::LoginProgress>(this));

    Log::info("Invoke begin login");
    const auto begin = [this] { BeginLogin(); };
    Kesmar::Invoke(object(), begin, 0);
    if (SceneManager::IsFirstScene()) {
        // The time is captured here, as the scene starts, and not when the report runs, so the
        // wait for the login does not lengthen the measured step.
        const auto report = [end = float(Engine::Time::real())] {
            Analytics::LoadingTime(Analytics::LoadingTimeStep::EngineStart, 0, end);
        };
        Player::Instance()->WaitLogin(report, false);
    }
    InputManager::Instance()->AddBackButtonHandler(
        InputManager::BackButtonHandler::of<&SplashScene::OnBackButtonPressed>(this));
}

void SplashScene::OnDestroy() {
    // The handlers were registered with this object's address, so they must go before it does.
    // IsInstantiated is asked first because the singleton may be gone already, as
    // PlayerLoginSystem is after CheatReset.
    if (PlayerLoginSystem::IsInstantiated()) {
        PlayerLoginSystem::Instance()->OnLoginProgress.remove(
            PlayerLoginSystem::LoginProgressDelegate::of<&SplashScene::LoginProgress>(this));
    }
    if (InputManager::IsInstantiated()) {
        InputManager::Instance()->RemoveBackButtonHandler(
            InputManager::BackButtonHandler::of<&SplashScene::OnBackButtonPressed>(this));
    }
    SceneView::OnDestroy();
}

// The login

void SplashScene::BeginLogin() {
    Log::info("Begin login");
    // Comes before the wait, since WhenFinished calls PlayerLoggedIn inside the call when the
    // login has already finished, and that may show the buttons at once.
    SceneLoaded();
    PlayerLoginSystem::WhenFinished(Base::Callback<void()>::of<&SplashScene::PlayerLoggedIn>(this));
}

// For developers: a player has the spinner.
void SplashScene::LoginProgress(const std::string& message, float) {
    if (*Kesmar::KesmarConfig::cheats) m_statusMessage->setText(message);
}

void SplashScene::PlayerLoggedIn() {
    // OnDestroy does not withdraw the callback given to WhenFinished, so a late finish can arrive
    // when another scene is current. It is then ignored.
    if (!SceneManager::IsIn<SplashScene>()) return;
    m_isPlayerLoggedIn = true;
    Log::info(std::string("Player logged in, play button has been clicked: ") + (m_isWaiting ? "True" : "False"));
    if (m_data.accountAction == AccountAction::None) return ShowButtons();
    // An account action needs the game server too, and PlayerLoginSystem waits for that only as
    // long as it blocks. An open gate calls FinishAccountAction inside the call.
    const auto login = GameServerLoginSystem::Instance();
    login->SetIsQuiet(false);
    login->DependencyManager().WaitInitialization(Base::Callback<void()>::of<&SplashScene::FinishAccountAction>(this));
}

void SplashScene::FinishAccountAction() {
    // From here on the action no longer rules out playing as a guest.
    PlayerLoginSystem::Instance()->IsConnectingAccount = false;
    PopupHost::Show<AccountLoginPopup>()->onClose.push_back(
        Base::Callback<void()>::of<&SplashScene::LoadWorldMap>(this));
}

// Buttons

void SplashScene::ShowButtons() {
    const auto player = Player::Instance();
    Log::info("Game starts: " + Base::toText(player->LocalData().splashScreenOpened));
    const bool offersSignIn = player->AccountType() == AccountType::None && player->AnySignInAvailable();
    // The states are bits: with sign-in on offer the value is 1 | 2 = 3, which passes both tests
    // in SetButtonState, while PlayVisible alone, 1, leaves the sign-in button hidden.
    SetButtonState(offersSignIn ? PlayVisible | SignInVisible : PlayVisible, false);
    m_statusMessage->setText("");
}

void SplashScene::SetButtonState(int state, bool spinnerVisible) {
    m_playBtn->setActive(state & PlayVisible);
    m_signInBtn->setActive(state & SignInVisible);
    m_spinner->setActive(spinnerVisible);
}

void SplashScene::PlayButtonClicked() {
    Log::info(std::string("Play button clicked, is logged in: ") + (m_isPlayerLoggedIn ? "True" : "False") +
              ", is player login system initialized: " + (PlayerLoginSystem::HasFinished() ? "True" : "False"));
    Analytics::LogFTUEStep(Analytics::FTUEStep::SplashPressPlay, false);
    if (m_isPlayerLoggedIn) {
        LoadWorldMap();
    } else {
        m_isWaiting = true;
    }
    SetButtonState(Hidden, m_isWaiting);
}

void SplashScene::SignIn() {
    Log::info("SplashView.SignIn()");
    // Both callbacks hold a Ref to the scene and test it, because the popup can answer after the
    // scene has gone. A successful sign-in is logged as pressing Play, and a cancelled one brings
    // the buttons back.
    const std::function<void()> connected = [splash = Ref(this)] {
        Log::info("SplashView.SignIn() success");
        Analytics::LogFTUEStep(Analytics::FTUEStep::SplashPressPlay, false);
        if (splash) splash->LoadWorldMap();
    };
    const std::function<void()> cancelled = [splash = Ref(this)] {
        Log::info("SplashView.SignIn() cancel");
        if (splash) splash->ShowButtons();
    };
    PopupHost::Show<AccountLoginInfoPopup>(
        {{"entryPoint", Analytics::LoginEntryPoint::Splash}, {"OnConnect", connected}, {"OnCancel", cancelled}});
    SetButtonState(Hidden, true);
}

void SplashScene::LoadWorldMap() {
    Log::info("Entering map");
    if (const auto reminders = GameNotifications::LocalNotificationManager::Instance())
        reminders->CreateStartAnalytics();
    SceneManager::LoadScene<WorldScene>();
}

bool SplashScene::OnBackButtonPressed() {
    if (SceneManager::Instance()->IsChangingScene()) return false; // the question would outlast the scene
    if (!PopupHost::Empty()) {
        Engine::App::quit();
        return false;
    }
    PopupHost::Show<QuitGamePopup>();
    return true;
}

void SplashScene::LogInitialBalance() {
    const auto& consumables = Player::Instance()->State().Consumables;
    // A state without consumables reports nothing; otherwise there is one event per entry, with
    // the free and paid amounts kept apart.
    if (!consumables) return;
    for (const auto& consumable : *consumables) {
        Analytics::CurrencyGained(consumable->type, consumable->amountFree, consumable->amountPaid,
                                  Analytics::CurrencyGainAction::InitialBalance,
                                  Analytics::CurrencyGainSource::InitialBalance, "game_start");
    }
}

// For developers

void SplashScene::OpenCheats() {
    if (BuildInfo::HasCheats("To open the cheats")) Kesmar::UI::PopupHost::GetOrShow<CheatsPopup>();
}

void SplashScene::StartAutomation(const BuildInfo& build) {
    const auto& runs = m_automationHudBlueprint->Configs();
    const auto named = std::ranges::find(runs, build.automationConfig, &TessikAutomationHUD::Config::name);
    // An empty name asks for no particular run and goes on to the first one. A name that is given
    // but not found ends the app before a HUD exists.
    if (named == runs.end() && !build.automationConfig.empty()) {
        const std::string reason = "There is no automated run " + build.automationConfig;
        Log::error(reason);
        Engine::Files::write(TessikAutomationHUD::ErrorFile(), reason); // ./play ends with it
        return Engine::App::quit();
    }
    const auto hud = Engine::instantiate(m_automationHudBlueprint);
    hud->SetSpeed(build.automationSpeedIndex);
    hud->ToggleMore();
    hud->SetMetaGameOperationValidationEnabled(true);
    // ConfigChanged gets a number that starts at 1: with runs A, B and C, the name C has index 2
    // and passes 3. Without a match the first run is taken.
    hud->ConfigChanged(named == runs.end() ? 1 : int(named - runs.begin()) + 1);
}

void SplashScene::CheatReset() {
    SetButtonState(Hidden, true);
    ClientOperationManager::Instance()->DestroySingleton();
    PlayerLoginSystem::Instance()->DestroySingleton();
    // Captures nothing of the scene, so it can run later, from Invoke or in the answer to the
    // registration.
    const auto forgetAll = [] {
        Player::Instance()->DeleteLocalPlayers();
        Engine::App::quit();
    };
    if (Player::Environment() == BuildInfo::Environment::Offline) {
        Kesmar::Invoke(object(), forgetAll, 0);
        return;
    }
    // Online, a new player is registered before the local ones are deleted. With a result other
    // than Success the saves stay as they are.
    SessionManager::Instance()->RegisterPlayer([forgetAll](SessionManager::Result result) {
        if (result != SessionManager::Result::Success) return;
        Log::info("Account ID: " + SessionManager::Instance()->GetAccountID());
        forgetAll();
    });
}

} // namespace Dunmere
