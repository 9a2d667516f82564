/*
 * Declares the state of one player's login and the calls that start, renew and use it.
 * RegisterPlayer, Login and the two forms of Restore each take a success and a failure callback;
 * the failure callback carries only a code, and the fuller account is kept for LastFailure. The
 * access token, refresh token, player and session id are one shared state, which the public
 * getters only read. UpdateAccessToken renews the access token, and callers who wait for it are
 * kept as pairs of callbacks in m_waitingForToken.
 */
#pragma once

#include "base/date.h"
#include "client/online/backend/async_service.h"
#include "client/online/backend/backend_player.h"
#include "client/online/backend/network_credentials.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace Core::Wire {
struct AccessGrant;
}

namespace Velcor {

struct IdentitySessionParameters {
    std::string ServerUrl; // without a separator at the end
    std::string ClientId;
    std::string ClientVersion;
    std::string ClientSecret;
    std::string Locale; // empty: the device's
    std::string DistributionChannel;
    std::string Definition;
    std::string BuildId;
};

struct AccessToken {
    std::string Token;           // empty before the login
    std::int64_t Expiration = 0; // in seconds since 1970

    bool IsExpired() const;
};

// One player's time with the backend. It starts once; an attempt that has failed may be made again.
class Session : public AsyncService {
public:
    enum class InitStatus : std::int32_t { NotInitialized = 0, InProgress = 1, Initialized = 2 };
    enum class ErrorCode : std::int32_t {
        ErrorInvalidParameters = 0,
        ErrorPlayerNotFound = 1,
        ErrorPlayerDeleted = 2,
        ErrorNotAvailable = 3,
        ErrorNetworkFailure = 4,
        ErrorSessionAlreadyInitialized = 5,
        ErrorBanned = 6,
        ErrorOtherReason = 7,
    };
    struct FailureDetails {
        // The field has the same name as its type, so the type is written with Session:: in front;
        // plain ErrorCode inside this struct would mean the field.
        Session::ErrorCode ErrorCode = Session::ErrorCode::ErrorOtherReason;
        std::string Message;
        std::int32_t ReasonCode = 0; // of a ban
        Base::Date BannedUntil;
    };
    using NewSessionSuccessCallback = std::function<void()>;
    using FailureCallback = std::function<void(ErrorCode)>;
    using UpdateAccessTokenCallback = std::function<void(const AccessToken&)>;

    explicit Session(IdentitySessionParameters parameters);

    void RegisterPlayer(NewSessionSuccessCallback success, FailureCallback failure);
    void Login(const NetworkCredentials& credentials, NewSessionSuccessCallback success, FailureCallback failure);
    void Restore(NewSessionSuccessCallback success, FailureCallback failure); // the last session on this device
    void Restore(const std::string& refreshToken, NewSessionSuccessCallback success, FailureCallback failure);
    bool HasRestorableSession() const;

    // Hands out a copy, so a token taken before a refresh keeps its old text and expiry; ask again
    // for each use.
    AccessToken GetAccessToken() const { return m_accessToken; }
    // All who ask while a refresh is under way get the result of that one.
    void UpdateAccessToken(UpdateAccessTokenCallback callback, FailureCallback failure);
    // Sets only the expiry, to the start of 1970, and leaves the token's text in place, so an
    // empty Token still means that there was no login.
    void ExpireAccessToken() { m_accessToken.Expiration = 0; }

    InitStatus Status() const { return m_status; }
    std::uint64_t SessionId() const { return m_sessionId; }
    // A reference into the session: copy it if it has to outlast the session or a change of the
    // token.
    const std::string& RefreshToken() const { return m_refreshToken; }
    std::shared_ptr<Player> GetCurrentPlayer() const; // none before the login
    std::optional<std::string> GetAccountId() const;
    const std::optional<FailureDetails>& LastFailure() const { return m_lastFailure; }
    const IdentitySessionParameters& Parameters() const { return m_parameters; }
    const std::string& GetEncodedAppEnv() const { return m_encodedAppEnv; }

    // The backend may choose what it delivers by these.
    void SetProfileField(const std::string& name, const std::optional<std::string>& value);
    // The number goes to the overload above as decimal text: -5 becomes "-5".
    void SetProfileField(const std::string& name, std::int64_t value) { SetProfileField(name, std::to_string(value)); }
    void SetProfileFields(Core::Wire::Texts fields);
    const Core::Wire::Texts& ProfileFields() const { return m_profileFields; }

    std::string Signature(const std::string& path, const std::string& body) const;

private:
    friend class SessionService;

    template<class Request>
    void Start(const Request& request, NewSessionSuccessCallback success, FailureCallback failure);
    void Begin(const Core::Wire::SessionGrant& grant, const NewSessionSuccessCallback& success);
    void TakeAccess(const Core::Wire::AccessGrant& grant);
    void Refresh(UpdateAccessTokenCallback refreshed, Failed failed);
    void Expire(const AccessToken& refused);
    ErrorCode NoteFailure(const RequestFailure& why);
    void FailLater(FailureCallback failure, ErrorCode code);
    std::shared_ptr<Engine::WebRequest> NewRequest(const char* path, std::string body) const;

    IdentitySessionParameters m_parameters;
    std::string m_encodedAppEnv;
    InitStatus m_status = InitStatus::NotInitialized;
    std::uint64_t m_sessionId = 0;
    AccessToken m_accessToken;
    std::string m_refreshToken;
    std::shared_ptr<Player> m_player;
    Core::Wire::Texts m_profileFields;
    // Success and failure stay paired per caller, so that one refresh can answer each of them
    // through its own callback.
    std::vector<std::pair<UpdateAccessTokenCallback, Failed>> m_waitingForToken;
    std::optional<FailureDetails> m_lastFailure;
};
// The enumerators are listed by hand: one that is added to ErrorCode must be added here too, or
// code that goes through the description will not find it.
BOOST_DESCRIBE_ENUM(Session::ErrorCode, ErrorInvalidParameters, ErrorPlayerNotFound, ErrorPlayerDeleted,
                    ErrorNotAvailable, ErrorNetworkFailure, ErrorSessionAlreadyInitialized, ErrorBanned,
                    ErrorOtherReason)

} // namespace Velcor
