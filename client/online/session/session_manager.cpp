/*
 * Creates the backend session and the services built on it, starts payment after the login, and
 * gives out ids and tokens. In Offline waking stops at once and `m_session` stays null, which the
 * getters take as their sign to answer empty. A new set of services first disposes of the old one,
 * so an answer can still arrive for a service that has been replaced; the callbacks that start
 * payment check for this. Payment waits for the login system and needs `m_hasPlayer`, and paid
 * goods are fetched through `ClientOperationManager` once the game server login is done.
 */
#include "client/online/session/session_manager.h"

#include "base/fields.h"
#include "base/text.h"
#include "client/data/player.h"
#include "client/framework/signals/game_events.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/level/game_scene.h"
#include "client/online/accounts/tracking_authorization_handler.h"
#include "client/online/backend/app_configuration.h"
#include "client/online/backend/backend_ads.h"
#include "client/online/backend/backend_analytics.h"
#include "client/online/backend/billing.h"
#include "client/online/backend/game_logs.h"
#include "client/online/backend/server_settings.h"
#include "client/online/startup/game_server_login_system.h"
#include "client/online/startup/player_login_system.h"
#include "client/online/startup/velcor_login_system.h"
#include "client/online/sync/client_operation_manager.h"
#include "client/scenes/scene_manager.h"
#include "client/services/ads/ads.h"
#include "client/world/world_scene.h"
#include "engine/device/device.h"

#include <algorithm>

namespace Dunmere {

namespace Log = Engine::Log;

static constexpr float ReachabilityPollSeconds = 3, BillingRetrySeconds = 1;

void SessionManager::OnAwake() {
    if (Player::Environment() == BuildInfo::Environment::Offline) return;
    RegisterUpdate();
    Velcor::DLQSDK::Initialize("Velcor", "TKV");
    Log::info(std::string("Velcor SDK version: ") + Velcor::DLQSDK::Version);
    if (BuildInfo::Get()->cheats) Velcor::Application::EnableInternalLogger(false);
    InstantiateServices();
    Dunmere::Analytics::Initialize();
    Kesmar::RunCoroutine(object(), CoCheckInternetReachability());
}

void SessionManager::OnUpdate() { Velcor::Application::Update(); }

void SessionManager::OnDestroy() {
    Log::info("SessionManager Dispose");
    DisposeServices();
    SingletonBehaviour::OnDestroy();
}

void SessionManager::appPaused(bool paused) {
    // Without a session there is nothing to suspend, and in Offline the SDK was not even
    // initialized.
    if (!m_session) return;
    if (paused) return Velcor::Application::Suspend();
    Velcor::Application::Activate();
    // The polled value may date from before the pause, so it is read anew at once instead of at
    // the next poll.
    m_internetReachability = Engine::Network::reachability();
}

void SessionManager::appFocused(bool focused) {
    if (focused && m_session) m_internetReachability = Engine::Network::reachability();
}

Task SessionManager::CoCheckInternetReachability() {
    for (;;) {
        m_internetReachability = Engine::Network::reachability();
        co_yield Co::Wait(ReachabilityPollSeconds);
    }
}

// An answer sent this way comes after the caller has returned, as the answer to a real request
// would.
void SessionManager::Later(Action action) { Kesmar::Invoke(object(), std::move(action), 0); }

// Services

void SessionManager::InstantiateServices() {
    // The old set must be disposed of before its pointers are overwritten below.
    DisposeServices();
    const BuildInfo::Environment environment = Player::Environment();
    const Base::Settings::Backend backend = ServerSettings::Of(environment);
    Log::info("Server Environment: " + std::string(Base::enumName(environment)));
    m_session = std::make_shared<Velcor::Session>(
        Velcor::IdentitySessionParameters{.ServerUrl = backend.serverUrl,
                                          .ClientId = backend.clientId,
                                          .ClientVersion = Engine::device().version,
                                          .ClientSecret = backend.clientSecret,
                                          .DistributionChannel = BuildInfo::Get()->distributionChannel});
    m_analytics = std::make_shared<Velcor::Analytics>(m_session);
    m_billing = std::make_shared<Velcor::Billing>(m_session, GetPaymentProvider());
    m_appConfiguration = std::make_shared<Velcor::AppConfiguration>(m_session);
    m_assets = std::make_shared<Velcor::Assets>(m_session);
    m_ads = std::make_shared<Velcor::Ads>(m_session);
    m_consents = std::make_shared<Velcor::Consents>(m_session);
    m_gameLogs = std::make_shared<Velcor::GameLogs>(m_session);
    m_trackingAuthorizationHandler = std::make_shared<Highfold::TrackingAuthorizationHandler>();
    LoginStatus = UserLoginStatus::Unknown;
    // Back to None, or a payment still initializing for the old set would make InitializePayment
    // return at once for the new one.
    m_billingStatus = Dunmere::BillingStatus::None;
    m_lastPurchaseStatus = PurchaseStatus::Succeeded;
}

void SessionManager::DisposeServices() {
    // Empties the pointer before calling Dispose, so code that runs during it already finds no
    // service here. Null pointers are skipped, so a second call disposes of nothing.
    const auto dispose = [](auto&... services) {
        ((services ? std::exchange(services, nullptr)->Dispose() : void()), ...);
    };
    // Runs from left to right: the session goes after the services that were built on it.
    dispose(m_ads, m_analytics, m_billing, m_appConfiguration, m_assets, m_consents, m_gameLogs, m_session,
            m_trackingAuthorizationHandler);
    m_hasPlayer = false;
}

void SessionManager::SetVelcorState(Dunmere::VelcorState state, Dunmere::VelcorErrorStatus error,
                                    std::int32_t errorCode) {
    m_velcorState = state;
    m_velcorErrorStatus = error;
    m_velcorErrorCode = errorCode;
}

// Billing

bool SessionManager::IsBillingInitialized() const { return m_billing && m_billing->IsInitialized(); }

void SessionManager::OnSessionInitialized() {
    Signals::Fire<GameEvents::VelcorSessionInitialized>();
    // The signal goes out first; payment then waits until the login system as a whole is
    // initialized, not just the session.
    VelcorLoginSystem::Instance()->DependencyManager().WaitInitialization(
        Base::Callback<void()>::of<&SessionManager::OnLoggedIn>(this));
}

void SessionManager::OnLoggedIn() {
    InitializePayment();
    if (!Player::Instance()->HasData()) return;                             // a developer resets the player
    if (PlayerLoginSystem::HasFinished()) Dunmere::Ads::Instance()->Init(); // else that login does it
}

// In the world the player gets the goods at once, in a level in its shop, elsewhere on the next way to the world.
static void FetchPaidGoods() {
    ClientOperationManager::Instance()->AddPendingWalletRequest();
    // The request is queued at once, and only the sending waits for the game server. The scene is
    // looked at when that wait ends, as the player may have moved on meanwhile.
    GameServerLoginSystem::Instance()->DependencyManager().WaitInitialization([] {
        if (SceneManager::IsIn<WorldScene>() || SceneManager::IsIn<GameScene>())
            ClientOperationManager::Instance()->Flush();
    });
}

void SessionManager::InitializePayment() {
    // Login and retry both come through here, so a call during or after a successful start must
    // not begin another. The status Failed does not stop it, which is what lets the retry through.
    if (!m_hasPlayer || IsBillingInitialized() || m_billingStatus == Dunmere::BillingStatus::Initializing) return;
    m_billingStatus = Dunmere::BillingStatus::Initializing;
    // Holds the billing weakly, so a waiting callback does not keep an old one alive. Once a new
    // one is in `m_billing` the two differ, and the late answer is dropped before it can touch the
    // state of the new one.
    const auto isReplaced = [this, billing = std::weak_ptr(m_billing)] { return billing.lock() != m_billing; };
    const auto ready = [this, isReplaced] {
        if (isReplaced()) return;
        Log::info("Payment initialized for provider: " + std::string(Base::enumName(GetPaymentProvider())));
        m_billingStatus = Dunmere::BillingStatus::Initialized;
        // Paid for in an earlier run, and never fetched.
        if (!m_billing->GetConsumables().empty()) FetchPaidGoods();
        Signals::Fire<GameEvents::VelcorPaymentInitialized>();
    };
    const auto failed = [this, isReplaced](Velcor::Billing::ErrorCode code, const std::string& message) {
        if (isReplaced()) return;
        LogFilteredError(message,
                         "Failed to initialize Payment: " + message + " (" + std::string(Base::enumName(code)) + ")");
        m_billingStatus = Dunmere::BillingStatus::Failed;
        // The retry goes through the checks again: if by then the player is gone or a new billing
        // is already initializing, it does nothing.
        const auto again = [this] { InitializePayment(); };
        Kesmar::Invoke(object(), again, BillingRetrySeconds);
    };
    m_billing->Initialize(ready, failed, [](const Velcor::PurchaseInfo& purchase) {
        Log::info("Payment progress: " + purchase.Product.VirtualProductName + ", status: " +
                  std::string(Base::enumName(purchase.Status)) + ", transaction id: " + purchase.StorePurchaseId);
        FetchPaidGoods();
    });
}

// Ids and tokens

std::shared_ptr<Velcor::Player> SessionManager::BackendPlayer() const {
    return m_session ? m_session->GetCurrentPlayer() : nullptr;
}

Velcor::AccessToken SessionManager::GetAccessToken() const {
    return m_session ? m_session->GetAccessToken() : Velcor::AccessToken();
}

void SessionManager::GetAccessToken(TextCallback callback, bool forceRefresh) {
    if (!m_session) return Later([callback] { callback(std::nullopt); });
    // The callback may run before this method returns, so the caller must have its own state ready
    // before the call.
    if (const auto token = GetAccessToken(); !forceRefresh && !token.IsExpired()) return callback(token.Token);
    Log::info(forceRefresh ? "Forcing Velcor access token refresh" : "Velcor access token has expired, refreshing");
    if (LoginStatus == UserLoginStatus::Unknown) {
        Log::info("Not logged in to Velcor, can't refresh access token");
        // Also answered inside the call, unlike the case without a session above.
        return callback(std::nullopt);
    }
    // Both callbacks capture the caller's callback and not `this`, so they do not touch the
    // manager's members when the answer comes.
    const auto refreshed = [callback](const Velcor::AccessToken& token) {
        Log::info("Velcor access token refreshed");
        callback(token.Token);
    };
    m_session->UpdateAccessToken(refreshed, [callback](Velcor::Session::ErrorCode code) {
        if (code == Velcor::Session::ErrorCode::ErrorPlayerDeleted) {
            Log::info("Failed to refresh Velcor access token because the player has been deleted");
            return Player::Instance()->RestartSession(AccountAction::None);
        }
        Log::info("Failed to refresh Velcor access token: " + std::string(Base::enumName(code)));
        callback(std::nullopt);
    });
}

std::string SessionManager::GetEncodedAppEnvironment() const { return m_session ? m_session->GetEncodedAppEnv() : ""; }
std::string SessionManager::GetPlayerId() const { return BackendPlayer() ? BackendPlayer()->PlayerId() : ""; }
std::string SessionManager::GetCustomerID() const { return BackendPlayer() ? BackendPlayer()->CustomerId() : ""; }
std::string SessionManager::GetAccountID() const { return m_session ? m_session->GetAccountId().value_or("") : ""; }
std::uint64_t SessionManager::GetSessionID() const { return m_session ? m_session->SessionId() : 0; }
std::string SessionManager::GetRefreshToken() const { return m_session ? m_session->RefreshToken() : ""; }

void SessionManager::SetProfileField(const std::string& key, const std::string& value) {
    if (m_session) m_session->SetProfileField(key, value);
}

void SessionManager::SetProfileFields(Core::Wire::Texts data) {
    if (m_session) m_session->SetProfileFields(std::move(data));
}

std::string SessionManager::AppId() { return ServerSettings::Of(Player::Environment()).clientId; }

std::string SessionManager::GetGameLogURL(std::int64_t id) {
    return ServerSettings::Of(Player::Environment()).dashboardUrl + "/dashboard/apps/" + AppId() + "/tools/gamelogs/" +
           Base::toText(id);
}

// The log

static std::string BackendHostName() {
    // Checked first, since the settings throw for Offline.
    if (Player::Environment() == BuildInfo::Environment::Offline) return {};
    std::string address = ServerSettings::Of(Player::Environment()).serverUrl;
    // The scheme has to go first, with the 3 characters of its separator: its colon would
    // otherwise end the host name too early in the cut below, which stops at the first colon or
    // slash and so drops port and path.
    if (const auto scheme = address.find("://"); scheme != address.npos) address.erase(0, scheme + 3);
    return Base::lower(address.substr(0, address.find_first_of(":/")));
}

void SessionManager::LogFilteredError(const std::string& error, const std::string& errorToLog) {
    // Written in lower case, because the text is lowered before the search. The first phrase names
    // the backend's host, so online a failure to resolve another host stays an error.
    const std::string phrases[] = {"could not resolve: " + BackendHostName(),
                                   "operation timed out",
                                   "connection timed out",
                                   "request timed out",
                                   "could not connect to the server",
                                   "server with the specified hostname could not be found",
                                   "software caused connection abort"};
    const std::string text = Base::lower(error);
    // Only `error` is searched, and a phrase may stand anywhere in it: "Connection timed out after
    // 5000 ms" contains the third phrase and gives a warning, while "Invalid token" matches none
    // and gives an error.
    if (std::ranges::any_of(phrases, [&](const std::string& phrase) { return text.find(phrase) != text.npos; })) {
        Log::warning(errorToLog);
    } else {
        Log::error(errorToLog);
    }
}

} // namespace Dunmere
