#include "base/fields.h"
#include "client/data/player.h"
#include "client/framework/input/input_manager.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/views/popup_host.h"
#include "client/framework/views/spinner_popup.h"
#include "client/online/accounts/account_conflict_popup.h"
#include "client/online/accounts/account_login_popup.h"
#include "client/online/accounts/network_provider_manager.h"
#include "client/online/session/session_manager.h"
#include "client/online/startup/velcor_login_system.h"
#include "client/online/sync/game_server.h"
#include "client/online/sync/game_server_request_policy.h"
#include "client/world/world_scene.h"
#include "engine/device/preferences.h"

// Every request of a connect runs behind a spinner, or the player could begin a second connect as the other account. A
// restart of the session destroys that spinner, and its login returns to the previous account. So a step whose spinner
// is gone does nothing more.
//
// The managers of the networks live for the whole run, which is why callbacks may refer to them.
namespace Dunmere {

namespace Log = Engine::Log;
using Kesmar::UI::PopupHost;
using NetworkResult = NetworkProviderManagerResult;

static Ref<SpinnerPopup> ShowConnectSpinner(const std::string& message) {
    return PopupHost::Show<SpinnerPopup>(
        {{"message", message}, {"overrideSortingLayer", std::string(PopupHost::CriticalLayer)}});
}

// What the connect has come to is told in a popup, which the key may close.
static void ReturnBackKey() { Kesmar::Managers::InputManager::Instance()->DisableBackButton = false; }

static void ReportConnect(const INetworkProviderManager& manager, Analytics::LoginEntryPoint entryPoint,
                          NetworkResult result) {
    Analytics::NetworkProviderLogin(entryPoint, manager.SessionAccountType(), result);
}

// Gives the connect up while the session may be another account's, or none at all.
static void FailConnect(INetworkProviderManager& manager, const std::string& refreshToken, Ref<SpinnerPopup> spinner,
                        SessionManager::Action onFailure, Analytics::LoginEntryPoint entryPoint) {
    ReportConnect(manager, entryPoint, NetworkResult::Error);
    manager.Logout();
    SessionManager::Instance()->RestoreSessionAfterFailedLogin(refreshToken, spinner, [onFailure] {
        SessionManager::Instance()->FinishAccountConnect();
        if (onFailure) onFailure();
    });
}

// The player has signed in with the network; now it is the backend's turn.
static void ConnectSignedIn(INetworkProviderManager& manager, SessionManager::Action onSuccess,
                            SessionManager::Action onFailure, Analytics::LoginEntryPoint entryPoint) {
    const auto session = SessionManager::Instance();
    const auto spinner = ShowConnectSpinner("Logging in to Velcor with " +
                                            std::string(Base::enumName(manager.SessionAccountType())) + " account...");
    const std::string refreshToken = session->GetRefreshToken();
    session->StartAccountConnect();

    const auto complete = [=, &manager] {
        session->CompleteLogin(manager, onSuccess);
        ReportConnect(manager, entryPoint, NetworkResult::Success);
        if (spinner) spinner->Close();
    };
    const auto keepProgress = [=, &manager] {
        session->TransferNetworkAndCompleteLogin(manager, refreshToken, onSuccess, onFailure, spinner, entryPoint);
    };
    session->LogInWithNetworkProvider(manager, [=, &manager](SessionManager::Result result) {
        if (!spinner) return;
        Log::info("### Velcor login status: " + std::string(Base::enumName(session->LoginStatus)));
        if (result != SessionManager::Result::Success) {
            return FailConnect(manager, refreshToken, spinner, onFailure, entryPoint);
        }
        if (session->LoginStatus != SessionManager::UserLoginStatus::SwitchedUser) return complete();
        spinner->object()->setActive(false);
        session->HandleAccountConflict(keepProgress, complete);
    });
}

void SessionManager::ConnectAfterLogin(INetworkProviderManager& manager, Action onSuccess, Action onFailure,
                                       LoginEntryPoint entryPoint) {
    const auto login = VelcorLoginSystem::Instance();
    if (!login->DependencyManager().IsSystemInitialized()) {
        Log::error("Trying to sign in with " + std::string(Base::enumName(manager.Provider())) +
                   " but session is not initialized yet");
        if (onFailure) onFailure();
        return;
    }
    const auto spinner =
        ShowConnectSpinner("Logging in to " + std::string(Base::enumName(manager.SessionAccountType())) + "...");
    SetVelcorState(Dunmere::VelcorState::LoginNetwork, Dunmere::VelcorErrorStatus::Running, 0);
    login->SetSkipTermsAndErasureResumeChecks(false, object()->name());

    manager.Login([=, this, &manager](NetworkResult result) {
        Log::info("Network provider login result: " + std::string(Base::enumName(result)));
        VelcorLoginSystem::Instance()->SetSkipTermsAndErasureResumeChecks(true, object()->name());
        if (!spinner) return;
        spinner->Close();
        if (result == NetworkResult::None) return;

        const bool isError = result == NetworkResult::Error;
        SetVelcorState(Dunmere::VelcorState::LoginNetwork,
                       isError ? Dunmere::VelcorErrorStatus::Error : Dunmere::VelcorErrorStatus::Success, 0);
        if (result == NetworkResult::Success) {
            Log::info("### Network login succeeded");
            return ConnectSignedIn(manager, onSuccess, onFailure, entryPoint);
        }
        manager.Logout();
        using enum NetworkErrorPopup::Message;
        const auto popup = NetworkErrorPopup::Show(isError ? SignInError : SignInCancel, manager.SessionAccountType());
        if (onFailure) popup->onClose.push_back(onFailure);
        ReturnBackKey();
        ReportConnect(manager, entryPoint, result);
    });
}

// To whom the network belongs

void SessionManager::LogInWithNetworkProvider(INetworkProviderManager& manager, ResultCallback callback) {
    Log::info("LogInWithNetworkProvider");
    const auto player = BackendPlayer();
    if (!player) return callback(Result::Error);

    if (const auto link = player->Networks().find(manager.Provider()); link != player->Networks().end()) {
        if (link->second == manager.UserId()) return callback(Result::Success);
        Log::error("### User mismatch: " + link->second + " (Velcor) vs. " + manager.UserId());
        return DoLogInWithNetworkProvider(manager, [this, &manager, callback](Result result) {
            if (result != Result::PlayerNotFoundError) return callback(result);
            RegisterPlayer([this, &manager, callback](Result registered) {
                registered == Result::Success ? LogInWithNetworkProvider(manager, callback) : callback(registered);
            });
        });
    }

    Log::info("Adding network");
    const auto credentials = manager.CreateCredentials();
    if (!credentials) return callback(Result::Error);
    const auto added = [this, callback] {
        LoginStatus = UserLoginStatus::UpgradedUser;
        Log::info("### Successfully added network");
        callback(Result::Success);
    };
    player->AddNetwork(*credentials, added, [this, &manager, callback](Velcor::Player::ErrorCode code) {
        Log::info("### Failed to add network: " + std::string(Base::enumName(code)));
        if (code != Velcor::Player::ErrorCode::ErrorConflict) return callback(GetResultFromErrorCode(code));
        Log::info("### Given network credentials appear to be attached to another user, performing a reinit + login");
        DoLogInWithNetworkProvider(manager, callback);
    });
}

void SessionManager::DoLogInWithNetworkProvider(INetworkProviderManager& manager, ResultCallback callback) {
    const auto credentials = manager.CreateCredentials();
    credentials ? LogInWithCredentials(*credentials, std::move(callback)) : callback(Result::Error);
}

void SessionManager::HandleAccountConflict(Action onKeepCurrentProgress, Action onLoadGame) {
    using Core::GameShared::PlayerProfile;
    const auto spinner = ShowConnectSpinner("Loading the other account's profile...");
    const auto answered = [=, this](ServerRequestStatus status, std::shared_ptr<const PlayerProfile> answer) {
        if (!spinner) return;
        spinner->Close();
        if (status != ServerRequestStatus::Success && status != ServerRequestStatus::ServerError404) {
            return GameServerRequestPolicy::ShowNetworkErrorPopup()->onClose.push_back(
                [=, this] { HandleAccountConflict(onKeepCurrentProgress, onLoadGame); });
        }
        const PlayerProfile profile = answer ? *answer : PlayerProfile();
        PopupHost::Show<AccountConflictPopup>({{"existingProgress", profile.sagaProgress},
                                               {"existingCoins", profile.coins},
                                               {"OnKeepCurrentProgress", onKeepCurrentProgress},
                                               {"OnLoadGame", onLoadGame}});
    };
    GameServer::Instance()->GetProfile(answered, false);
}

// The ways out

static void TakeConnectedSave(INetworkProviderManager& manager) {
    Player::Instance()->LoadPendingPlayer();
    manager.CompleteLogin(Player::Instance()->Data());
}

// Another save has no meta game until its login, and the world needs one until it has faded out.
static Task CoTakeSaveAfterWorld(INetworkProviderManager* manager) {
    while (WorldScene::Instance()) co_yield nullptr;
    TakeConnectedSave(*manager);
}

void SessionManager::CompleteLogin(INetworkProviderManager& manager, Action onSuccess) {
    FinishAccountConnect();
    if (LoginStatus == UserLoginStatus::NewUser || LoginStatus == UserLoginStatus::SwitchedUser) {
        Engine::Preferences::removeAll();
        Engine::Preferences::save();
    }
    const auto player = Player::Instance();
    player->Login(GetAccountID(), true);

    // An upgraded user may be one that was registered on the way, and so have another save too.
    const bool isSameUser = LoginStatus == UserLoginStatus::SameUser || LoginStatus == UserLoginStatus::UpgradedUser;
    if (isSameUser && player->SaveFileUserId() == GetAccountID()) {
        TakeConnectedSave(manager);
        return ShowLoggedInPopup(std::move(onSuccess));
    }
    player->RestartSession(AccountAction::ConnectNetwork);
    Kesmar::RunCoroutine(object(), CoTakeSaveAfterWorld(&manager));
}

void SessionManager::ShowLoggedInPopup(Action onClose) {
    ReturnBackKey();
    const auto popup = PopupHost::Show<AccountLoginPopup>();
    if (onClose) popup->onClose.push_back(std::move(onClose));
}

void SessionManager::TransferNetworkAndCompleteLogin(INetworkProviderManager& manager, std::string refreshToken,
                                                     Action onSuccess, Action onFailure, Ref<SpinnerPopup> spinner,
                                                     LoginEntryPoint entryPoint) {
    const auto added = [=, this, &manager](bool isAdded) {
        if (isAdded) {
            CompleteLogin(manager, onSuccess);
            return ReportConnect(manager, entryPoint, NetworkResult::Success);
        }
        Log::info("Adding network failed");
        FinishAccountConnect();
        ReportConnect(manager, entryPoint, NetworkResult::Error);
        manager.Logout();
        if (onFailure) onFailure();
    };
    const auto restored = [this, &manager, added] {
        const auto credentials = manager.CreateCredentials();
        if (!credentials) return added(false);
        AddNetwork(*credentials, [added, linking = ShowConnectSpinner("Adding network...")](bool isAdded) {
            if (!linking) return;
            linking->Close();
            added(isAdded);
        });
    };
    spinner->object()->setActive(true);
    RemoveNetwork(manager.Provider(), [=, this, &manager](bool isRemoved) {
        if (!spinner) return;
        if (!isRemoved) return FailConnect(manager, refreshToken, spinner, onFailure, entryPoint);
        RestoreSessionAfterFailedLogin(refreshToken, spinner, restored);
    });
}

void SessionManager::RestoreSessionAfterFailedLogin(std::string refreshToken, Ref<SpinnerPopup> spinner,
                                                    Action callback) {
    spinner->SetMessage("Restoring previous Velcor account...");
    RestorePlayer(refreshToken, [=, this](Result result) {
        if (!spinner) return;
        if (result != Result::Success) {
            return GameServerRequestPolicy::ShowNetworkErrorPopup()->onClose.push_back(
                [=, this] { RestoreSessionAfterFailedLogin(refreshToken, spinner, callback); });
        }
        Log::info("Restored Velcor session after failed login");
        spinner->Close();
        callback();
    });
}

} // namespace Dunmere
