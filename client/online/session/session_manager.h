#pragma once

#include "client/common.h"
#include "client/data/account_type.h"
#include "client/framework/components/singleton_behaviour.h"
#include "client/online/backend/assets.h"
#include "client/online/backend/billing_records.h"
#include "client/online/backend/consents.h"
#include "client/online/backend/session.h"
#include "client/services/analytics/analytics.h"
#include "engine/device/network.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace Velcor {
class Ads;
class Analytics;
class AppConfiguration;
class Billing;
class GameLogs;
} // namespace Velcor

namespace Highfold {
class TrackingAuthorizationHandler;
}

namespace Dunmere {

class INetworkProviderManager;
class SpinnerPopup;
struct RollbackData;

// The step of the backend login that has run last, and how it stands.
enum class VelcorState : std::int32_t {
    None = 0,
    Register = 1,
    RestorePlayer = 2,
    RestoreSession = 3,
    LoginNetwork = 4,
    ConnectNetwork = 5,
    Ads = 6,
    Payments = 7,
};
enum class VelcorErrorStatus : std::int32_t { None = 0, Running = 1, Success = 2, Error = 3 };
enum class BillingStatus : std::int32_t { None = 0, Failed = 1, Initialized = 2, Initializing = 3 };

// Owns the session with the backend and its services, and pumps their callbacks. A new login replaces all of them, so
// nobody keeps one: ask each time.
//
// In the environment Offline there are none: getters are empty, and requests fail through their callback in a later
// frame.
class SessionManager : public Kesmar::SingletonBehaviour<SessionManager, Kesmar::SingletonScopeGame> {
public:
    // How the backend's present player came to be.
    enum class UserLoginStatus : std::int32_t {
        Unknown = 0,
        SameUser = 1,
        NewUser = 2,
        SwitchedUser = 3,
        UpgradedUser = 4,
    };
    enum class Result : std::int32_t {
        Error = 0,
        Success = 1,
        NetworkUnavailable = 2,
        NetworkError = 3,
        PlayerNotFoundError = 4,
        Banned = 5,
        ClientLogicError = 6,
    };
    enum class YesNoResult : std::int32_t { Yes = 0, No = 1, NetworkError = 2 }; // the last: it could not be asked

    using RollbackData = Dunmere::RollbackData;
    using PurchaseStatus = Velcor::PurchaseInfo::PurchaseStatus;
    using LoginEntryPoint = Dunmere::Analytics::LoginEntryPoint;
    using Action = std::function<void()>;
    using ResultCallback = std::function<void(Result)>;
    using YesNoCallback = std::function<void(YesNoResult)>;
    using FlagCallback = std::function<void(bool)>;
    using TextCallback = std::function<void(std::optional<std::string>)>; // none: it has failed

    static constexpr const char* PERSONALIZED_OFFER_ID = "gdpr.personalised-offers";
    static constexpr const char* SELL_PERSONAL_INFO_ID = "sell-personal-info";

    UserLoginStatus LoginStatus = UserLoginStatus::Unknown;

    void OnAwake() override;
    void OnUpdate() override;
    void OnDestroy() override;

    // Services and state (session_manager.cpp)

    const std::shared_ptr<Velcor::Session>& Session() const { return m_session; }
    const std::shared_ptr<Velcor::Analytics>& Analytics() const { return m_analytics; }
    const std::shared_ptr<Velcor::Billing>& Billing() const { return m_billing; }
    const std::shared_ptr<Velcor::AppConfiguration>& AppConfiguration() const { return m_appConfiguration; }
    const std::shared_ptr<Velcor::Assets>& Assets() const { return m_assets; }
    const std::shared_ptr<Velcor::Ads>& Ads() const { return m_ads; }
    const std::shared_ptr<Velcor::GameLogs>& GameLogs() const { return m_gameLogs; }
    const std::shared_ptr<Highfold::TrackingAuthorizationHandler>& TrackingAuthorizationHandler() const {
        return m_trackingAuthorizationHandler;
    }

    bool IsSessionInitialized() const { return m_hasPlayer; }
    bool IsBillingInitialized() const;
    static Velcor::Provider GetPaymentProvider() { return Velcor::Provider::Default; }
    Engine::Reachability InternetReachability() const { return m_internetReachability; } // a few seconds old

    // For the diagnostics
    Dunmere::VelcorState VelcorState() const { return m_velcorState; }
    Dunmere::VelcorErrorStatus VelcorErrorStatus() const { return m_velcorErrorStatus; }
    std::int32_t VelcorErrorCode() const { return m_velcorErrorCode; }
    Dunmere::BillingStatus BillingStatus() const { return m_billingStatus; }
    PurchaseStatus LastPurchaseStatus() const { return m_lastPurchaseStatus; }
    void SetVelcorState(Dunmere::VelcorState state, Dunmere::VelcorErrorStatus error, std::int32_t errorCode);
    void SetPurchaseStatus(PurchaseStatus status) { m_lastPurchaseStatus = status; }

    // Of the backend's present player; empty without one
    Velcor::AccessToken GetAccessToken() const;
    // A token that is still good comes inside the call. Nothing comes when the player is deleted: the session restarts.
    void GetAccessToken(TextCallback callback, bool forceRefresh);
    std::string GetEncodedAppEnvironment() const;
    std::string GetPlayerId() const;
    std::string GetCustomerID() const;
    std::string GetAccountID() const;
    std::uint64_t GetSessionID() const;
    std::string GetRefreshToken() const;
    void SetProfileField(const std::string& key, const std::string& value);
    void SetProfileField(const std::string& key, std::int64_t value) { SetProfileField(key, std::to_string(value)); }
    void SetProfileFields(Core::Wire::Texts data);

    static std::string AppId(); // these two throw in Offline
    static std::string GetGameLogURL(std::int64_t id);
    // Only a warning when `error` tells of a failure of the network.
    static void LogFilteredError(const std::string& error, const std::string& errorToLog);

    // Starting a session, one at a time (session_manager_login.cpp)

    void RestorePlayer(const std::string& refreshToken, ResultCallback callback);
    void RestoreLastSession(ResultCallback callback);
    void RegisterPlayer(ResultCallback callback);
    bool HasRestorableSession() const;
    static Result GetResultFromErrorCode(Velcor::Session::ErrorCode code);
    static Result GetResultFromErrorCode(Velcor::Player::ErrorCode code);

    // Sign-in networks (session_manager_links.cpp). After a failure of the network the player is asked whether to try
    // again. The callbacks may be empty, and tell whether the link is now as it was asked for.

    bool IsLinkedWithNetworkProvider(Velcor::NetworkProvider provider) const;
    bool IsLinkedWithFacebook() const;
    bool IsLinkedWithApple() const;
    bool IsLinkedWithGoogle() const;
    Dunmere::AccountType AccountType() const;
    Running AddNetwork(const Velcor::NetworkCredentials& credentials, FlagCallback callback);
    void RemoveNetwork(Velcor::NetworkProvider network, FlagCallback callback);
    void DisconnectAccount(bool shouldRestartSession, FlagCallback callback);
    void Disconnect(Velcor::NetworkProvider provider, bool shouldRestartSession, FlagCallback callback);

    // Between these two the save holds the account to return to, should the app end (session_manager_login.cpp)

    void StartAccountConnect();
    void FinishAccountConnect();
    bool IsAccountConnectInProgress() const;

    // Connecting an account (session_manager_connect.cpp)

    void ConnectAfterLogin(INetworkProviderManager& networkProviderManager, Action onSuccess, Action onFailure,
                           LoginEntryPoint entryPoint);
    void LogInWithNetworkProvider(INetworkProviderManager& networkProviderManager, ResultCallback callback);
    void DoLogInWithNetworkProvider(INetworkProviderManager& networkProviderManager, ResultCallback callback);
    void CompleteLogin(INetworkProviderManager& networkProviderManager, Action onSuccess);
    void HandleAccountConflict(Action onKeepCurrentProgress, Action onLoadGame);
    void TransferNetworkAndCompleteLogin(INetworkProviderManager& networkProviderManager, std::string refreshToken,
                                         Action onSuccess, Action onFailure, Ref<SpinnerPopup> spinner,
                                         LoginEntryPoint entryPoint);
    void RestoreSessionAfterFailedLogin(std::string refreshToken, Ref<SpinnerPopup> spinner, Action callback);
    void ShowLoggedInPopup(Action onClose);

    // Terms, erasure and consents (session_manager_privacy.cpp). With `showNetworkError` a dialog insists on an answer
    // of the backend; without, the game goes on.

    void ShowTermsOfServiceDialog(YesNoCallback callback, bool showNetworkError);
    void ShowErasureDialog(YesNoCallback callback, bool showNetworkError); // no answer: erased, the session restarts
    void OpenPrivacyWeb();
    // Who asks while a request is under way gets the answer of that one. The callbacks may be empty.
    void RefreshConsents(const std::string& locale, Velcor::Consents::GetConsentsSuccessCallback callback,
                         Velcor::Consents::ErrorCallback failureCallback);
    void UpdateConsentAnswer(const std::string& id, const std::string& version, Velcor::Consents::Answer answer,
                             Velcor::Consents::UpdateAnswerSuccessCallback callback,
                             Velcor::Consents::ErrorCallback failureCallback);
    bool CanShowPersonalizedOffers() const { return m_canShowPersonalizedOffers; }
    bool CanSellPersonalInfo() const { return m_canSellPersonalInfo; }

    // Delivered content (session_manager_content.cpp)

    void GetAppConfig(TextCallback callback);
    void LoadAssets(const Velcor::Assets::Names& assetList, Velcor::Assets::SuccessCallback onSuccess,
                    Velcor::Assets::ErrorCallback onError, Velcor::Assets::ProgressCallback onProgress = {});
    void LoadAssetsMetadata(const Velcor::Assets::Names& assetList,
                            Velcor::Assets::LoadMetadataSuccessCallback onSuccess,
                            Velcor::Assets::ErrorCallback onError);
    void RemoveObsoleteAssets();

private:
    struct SessionStart;
    struct LinkChange;
    using SessionRequest = std::function<void(Velcor::Session&, Action success, Velcor::Session::FailureCallback)>;

    static constexpr const char* OfflineText = "Could not connect to the server: the game is offline";

    void appPaused(bool paused) override;
    void appFocused(bool focused) override;
    void InstantiateServices();
    void DisposeServices();
    void InitializePayment();
    Task CoCheckInternetReachability();
    std::shared_ptr<Velcor::Player> BackendPlayer() const;
    void Later(Action action);

    void StartSession(const SessionStart& start, const SessionRequest& request, ResultCallback callback);
    void LogInWithCredentials(const Velcor::NetworkCredentials& credentials, ResultCallback callback);
    void OnSessionInitialized();
    void OnLoggedIn();

    Task CoChangeLink(LinkChange change, FlagCallback callback);
    Task CoDisconnect(Velcor::NetworkProvider provider, bool shouldRestartSession, FlagCallback callback);

    void VerifyTerms(YesNoCallback callback);
    Task CoAfterNetworkError(Action again);

    std::shared_ptr<Velcor::Session> m_session;
    std::shared_ptr<Velcor::Analytics> m_analytics;
    std::shared_ptr<Velcor::Billing> m_billing;
    std::shared_ptr<Velcor::AppConfiguration> m_appConfiguration;
    std::shared_ptr<Velcor::Assets> m_assets;
    std::shared_ptr<Velcor::Ads> m_ads;
    std::shared_ptr<Velcor::Consents> m_consents;
    std::shared_ptr<Velcor::GameLogs> m_gameLogs;
    std::shared_ptr<Highfold::TrackingAuthorizationHandler> m_trackingAuthorizationHandler;

    Dunmere::VelcorState m_velcorState = Dunmere::VelcorState::None;
    Dunmere::VelcorErrorStatus m_velcorErrorStatus = Dunmere::VelcorErrorStatus::None;
    std::int32_t m_velcorErrorCode = 0;
    Dunmere::BillingStatus m_billingStatus = Dunmere::BillingStatus::None;
    PurchaseStatus m_lastPurchaseStatus = PurchaseStatus::Succeeded;
    Engine::Reachability m_internetReachability = Engine::Reachability::None;
    bool m_hasPlayer = false;
    bool m_canShowPersonalizedOffers = false;
    bool m_canSellPersonalInfo = false;
    std::vector<std::pair<Velcor::Consents::GetConsentsSuccessCallback, Velcor::Consents::ErrorCallback>>
        m_waitingForConsents;

    BOOST_DESCRIBE_CLASS(SessionManager, (Kesmar::Behaviour), (), (), ())
};
BOOST_DESCRIBE_ENUM(SessionManager::UserLoginStatus, Unknown, SameUser, NewUser, SwitchedUser, UpgradedUser)
BOOST_DESCRIBE_ENUM(SessionManager::Result, Error, Success, NetworkUnavailable, NetworkError, PlayerNotFoundError,
                    Banned, ClientLogicError)

} // namespace Dunmere
