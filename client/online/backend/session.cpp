/*
 * Opens a player's session with the backend and keeps its access token fresh. RegisterPlayer,
 * Login and Restore all lead to Start, which lets one attempt run at a time and hands a complete
 * answer to Begin. Begin sets up the player and the tokens, marks the session as initialized and
 * stores the refresh token for a later Restore. After that, Refresh renews the access token for
 * everyone who waits for it. Failures become error codes, and NoteFailure keeps the details of the
 * last one it was given.
 */
#include "client/online/backend/session.h"

#include "base/clock.h"
#include "base/pack/crypto.h"
#include "client/online/backend/storage.h"
#include "core/wire/accounts.h"
#include "engine/device/device.h"
#include "engine/log/log.h"
#include "engine/loop/time.h"
#include "engine/web/web_request.h"

#include <algorithm>

namespace Velcor {

namespace {

// What the servers are told about the app and its device.
struct AppEnvironment {
    std::string deviceType, clientVersion, os, osVersion, distChannel, locale;
    std::int64_t utcOffsetInSeconds = 0;
    std::string installationId, buildId, definition;

    // These two are missing from the JSON when they are empty, instead of being sent as empty
    // texts.
    static void describe(Base::Record& record) { record.leftOutAtDefault({"buildId", "definition"}); }
};
BOOST_DESCRIBE_STRUCT(AppEnvironment, (),
                      (deviceType, clientVersion, os, osVersion, distChannel, locale, utcOffsetInSeconds,
                       installationId, buildId, definition))

} // namespace

static std::int64_t SecondsSince1970() { return (Base::now() - Base::Epoch).whole(Base::Second); }

// The second of Expiration itself still counts as good: a grant taken at 1000 with a lifetime of
// 60 expires at 1061.
bool AccessToken::IsExpired() const { return SecondsSince1970() > Expiration; }

static std::string InstallationId() {
    constexpr const char* Key = "Application.installation_id";
    std::string id = Storage::Read(Key);
    // Made once, from 16 random bytes as 32 hex digits, then read back in later runs.
    if (id.empty()) Storage::Write(Key, id = Base::Pack::hex(Base::Pack::randomBytes(16)));
    return id;
}

Session::Session(IdentitySessionParameters parameters)
    : AsyncService("Velcor.Session"), m_parameters(std::move(parameters)) {
    Application::Initialize();
    const Engine::Device& device = Engine::device();
    const bool isApple = device.platform == Engine::Platform::IPhonePlayer;
    if (m_parameters.DistributionChannel.empty()) m_parameters.DistributionChannel = isApple ? "apple" : "googleplay";
    // Encoded once, so the language and UTC offset are those of the moment the session object was
    // made.
    m_encodedAppEnv = Base::Pack::base64(Base::toJson(AppEnvironment{
        .deviceType = device.model,
        .clientVersion = m_parameters.ClientVersion,
        .os = isApple ? "iOS" : "Android",
        .osVersion = device.operatingSystem,
        .distChannel = m_parameters.DistributionChannel,
        .locale = m_parameters.Locale.empty() ? device.language : m_parameters.Locale,
        .utcOffsetInSeconds = Engine::Time::utcOffset().whole(Base::Second),
        .installationId = InstallationId(),
        .buildId = m_parameters.BuildId,
        .definition = m_parameters.Definition,
    }));
}

// Covers the path and the body exactly as sent, so the body must not be changed after signing.
std::string Session::Signature(const std::string& path, const std::string& body) const {
    return Base::Pack::hex(Base::Pack::hmacSha256(m_parameters.ClientSecret, path + body));
}

std::shared_ptr<Engine::WebRequest> Session::NewRequest(const char* path, std::string body) const {
    auto request = std::make_shared<Engine::WebRequest>("POST", m_parameters.ServerUrl + path, std::move(body));
    request->setHeader("Content-Type", "application/json");
    return request;
}

// Failures

// A status alone never says that the player is gone: a stray 404 would cost the account.
static Session::ErrorCode SessionErrorOf(const RequestFailure& why) {
    using enum Session::ErrorCode;
    using Reason = Core::Wire::Refusal::Reason;
    if (why.IsNetwork()) return ErrorNetworkFailure;
    const Reason reason = why.refusal ? why.refusal->reason : Reason::Other;
    if (reason == Reason::PlayerNotFound) return ErrorPlayerNotFound;
    if (reason == Reason::PlayerDeleted) return ErrorPlayerDeleted;
    return reason == Reason::Banned ? ErrorBanned : ErrorOtherReason;
}

Session::ErrorCode Session::NoteFailure(const RequestFailure& why) {
    FailureDetails details{SessionErrorOf(why), why.message};
    if (details.ErrorCode == ErrorCode::ErrorBanned) {
        // SessionErrorOf gives ErrorBanned only when there is a refusal, so it can be read here
        // without a check.
        details.ReasonCode = why.refusal->banCode;
        details.BannedUntil = Base::Epoch + why.refusal->bannedUntil * Base::Second;
    }
    m_lastFailure = details;
    return details.ErrorCode;
}

// For failures found before anything is sent. They bypass NoteFailure, so m_lastFailure keeps what
// it had.
void Session::FailLater(FailureCallback failure, ErrorCode code) {
    Queue([failure = std::move(failure), code] { failure(code); });
}

// Starting

// Such a text goes into headers and the names of files.
static bool IsPlainWord(const std::string& text) {
    // Allows the ASCII characters from '!' to '~', so spaces, line breaks and bytes beyond ASCII
    // are refused.
    return !text.empty() && std::ranges::all_of(text, [](char letter) { return letter > ' ' && letter <= '~'; });
}

static bool IsUsable(const Core::Wire::AccessGrant& grant) {
    return IsPlainWord(grant.accessToken) && grant.lifetime > 0;
}

template<class Request>
void Session::Start(const Request& request, NewSessionSuccessCallback success, FailureCallback failure) {
    Require(success, failure);
    // A session that is in progress or initialized is not started again; a failed attempt goes
    // back to NotInitialized and may be repeated.
    if (m_status != InitStatus::NotInitialized) return FailLater(failure, ErrorCode::ErrorSessionAlreadyInitialized);
    const auto web = NewRequest(Request::Path, Base::toJson(request));
    if constexpr (std::is_same_v<Request, Core::Wire::Restore>) {
        // Turned away before the status changes, so the session can still be started another way.
        if (request.refreshToken.empty()) {
            Engine::Log::warning("Unable to restore player: refresh token is null or empty");
            return FailLater(failure, ErrorCode::ErrorOtherReason);
        }
    } else {
        // Register and LogIn have no refresh token to show, so they are signed with the client
        // secret.
        web->setHeader(Core::Wire::SignatureHeader, Signature(Request::Path, web->body));
    }

    m_status = InitStatus::InProgress;
    const Failed failed = [this, failure](const RequestFailure& why) {
        // Reset before the callback, which may then start a new attempt at once.
        m_status = InitStatus::NotInitialized;
        failure(NoteFailure(why));
    };
    const auto answered = [this, success, failed](const Core::Wire::SessionGrant& grant) {
        // The whole grant is checked before Begin touches any member, so an incomplete one ends as
        // a failure with no player or token set.
        const bool isWhole = IsUsable(grant) && IsPlainWord(grant.playerId) && IsPlainWord(grant.refreshToken);
        isWhole ? Begin(grant, success) : failed(RequestFailure::Unreadable("no session"));
    };
    Send(web, Reading<Request>(answered, failed), failed);
}

void Session::Begin(const Core::Wire::SessionGrant& grant, const NewSessionSuccessCallback& success) {
    // shared_from_this needs the session to be owned by a shared_ptr.
    m_player = std::make_shared<Player>(std::static_pointer_cast<Session>(shared_from_this()), grant);
    m_sessionId = grant.sessionId;
    m_refreshToken = grant.refreshToken;
    TakeAccess(grant);
    // Set before `success` runs, so that the game finds a finished session in its callback.
    m_status = InitStatus::Initialized;
    success();
    // Only now, when the game has made its save this player's. A guest who is killed before registers anew and keeps
    // all progress; with the token stored first, they would be restored as a player who has none.
    Storage::Write(Storage::RefreshToken, grant.refreshToken);
}

void Session::RegisterPlayer(NewSessionSuccessCallback success, FailureCallback failure) {
    Start(Core::Wire::Register{m_parameters.ClientId, m_encodedAppEnv}, std::move(success), std::move(failure));
}

void Session::Login(const NetworkCredentials& credentials, NewSessionSuccessCallback success, FailureCallback failure) {
    const Core::Wire::Credential credential{credentials.GetNetworkName(), credentials.Credentials()};
    Start(Core::Wire::LogIn{m_parameters.ClientId, m_encodedAppEnv, credential}, std::move(success),
          std::move(failure));
}

void Session::Restore(NewSessionSuccessCallback success, FailureCallback failure) {
    Restore(Storage::Read(Storage::RefreshToken), std::move(success), std::move(failure));
}

void Session::Restore(const std::string& refreshToken, NewSessionSuccessCallback success, FailureCallback failure) {
    Start(Core::Wire::Restore{refreshToken}, std::move(success), std::move(failure));
}

bool Session::HasRestorableSession() const { return !Storage::Read(Storage::RefreshToken).empty(); }

// Tokens

void Session::TakeAccess(const Core::Wire::AccessGrant& grant) {
    m_accessToken = {grant.accessToken, SecondsSince1970() + grant.lifetime};
}

// Two requests may be refused for the same token A. The first leads to token B; the second still
// names A, which no longer matches, so B stays.
void Session::Expire(const AccessToken& refused) {
    if (refused.Token == m_accessToken.Token) ExpireAccessToken();
}

void Session::UpdateAccessToken(UpdateAccessTokenCallback callback, FailureCallback failure) {
    Require(callback, failure);
    if (m_refreshToken.empty()) {
        Engine::Log::warning("Unable to update access token: Session hasn't been properly initialized yet!");
        return FailLater(failure, ErrorCode::ErrorOtherReason);
    }
    Refresh(std::move(callback), [this, failure](const RequestFailure& why) { failure(NoteFailure(why)); });
}

// Callers share one request: the first in the list sends it, and later ones only wait for its
// answer.
void Session::Refresh(UpdateAccessTokenCallback refreshed, Failed failed) {
    m_waitingForToken.emplace_back(std::move(refreshed), std::move(failed));
    if (m_waitingForToken.size() > 1) return;

    const Failed failAll = [this](const RequestFailure& why) {
        // The list is emptied before the callbacks run, so one that calls Refresh again is first
        // in a new list and sends a new request.
        for (const auto& waiting : std::exchange(m_waitingForToken, {})) Engine::guarded([&] { waiting.second(why); });
    };
    const auto answered = [this, failAll](const Core::Wire::AccessGrant& grant) {
        // An unusable grant fails everyone waiting and leaves the old token in place.
        if (!IsUsable(grant)) return failAll(RequestFailure::Unreadable("no token"));
        TakeAccess(grant);
        for (const auto& waiting : std::exchange(m_waitingForToken, {})) {
            Engine::guarded([&] { waiting.first(GetAccessToken()); });
        }
    };
    using Request = Core::Wire::Refresh;
    Send(NewRequest(Request::Path, Base::toJson(Request{m_refreshToken})), Reading<Request>(answered, failAll),
         failAll);
}

// The player

std::shared_ptr<Player> Session::GetCurrentPlayer() const {
    Require();
    return m_player;
}

// Can be asked before there is a player, and then gives nullopt.
std::optional<std::string> Session::GetAccountId() const {
    return m_player ? std::optional(m_player->PlayerId()) : std::nullopt;
}

void Session::SetProfileField(const std::string& name, const std::optional<std::string>& value) {
    Require();
    // An empty text is allowed as a value; only a missing one throws.
    if (name.empty() || !value) throw std::invalid_argument("A profile field needs a name and a value");
    m_profileFields[name] = *value;
}

// Replaces the whole set, including fields set one by one before.
void Session::SetProfileFields(Core::Wire::Texts fields) {
    Require();
    m_profileFields = std::move(fields);
}

} // namespace Velcor
