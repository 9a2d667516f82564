/*
 * Sends requests to the server one attempt at a time and sees each through to a verdict: deliver
 * it, repeat it, get a new token, or tell the player and try again. Start wraps a request in a
 * CoSend task, which fetches a token, sends, waits and asks Judge. CoProcessResult turns a
 * delivered answer into a status, and Report passes it to the policy and the caller. Requests
 * under way stand in m_requestsInProgress, where an InProgress object keeps them while their task
 * lives. OnAwake has to run first, since it finds the policy and the token source.
 */
#include "client/online/sync/server_request_manager.h"

#include "base/text.h"
#include "client/framework/signals/kesmar_events.h"
#include "client/framework/tasks/awaited.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "core/wire/backend.h"
#include "engine/web/web_request.h"

#include <algorithm>
#include <optional>

namespace Kesmar::Networking {

namespace Log = Engine::Log;
using Engine::WebRequest;

// Both texts are compared with what the web request reports, so they have to match its wording
// letter by letter.
static constexpr std::string_view TimeoutError = "Request aborted";
static constexpr std::string_view OfflineError = "The Internet connection appears to be offline.";
static constexpr int OkCode = 200, UnauthorizedErrorCode = 401, NotFoundErrorCode = 404, ServerErrorCode = 500;

// What an answer means

static bool IsTimeout(const WebRequest& webRequest) { return webRequest.error() == TimeoutError; }

static bool IsConnectivityError(const WebRequest& webRequest) {
    // Status 0 means that no HTTP answer arrived at all.
    return webRequest.status() == 0 || webRequest.error().find(OfflineError) != std::string::npos;
}

static bool IsDeviceTimeError(const WebRequest& webRequest) {
    return webRequest.error() == "Unable to complete SSL connection";
}

static std::optional<ServerRequestStatus> HttpErrorStatus(const WebRequest& webRequest) {
    if (webRequest.status() == NotFoundErrorCode) return ServerRequestStatus::ServerError404;
    if (webRequest.status() == ServerErrorCode) return ServerRequestStatus::ServerError500;
    // Other codes, such as 403 or 502, have no status of their own and reach the caller as Error.
    return std::nullopt;
}

std::string ServerRequestManager::ErrorMessage(const WebRequest& webRequest) const {
    const auto error = m_policy->GetError(webRequest);
    return error ? error->Message() : webRequest.error();
}

bool ServerRequestManager::IsUnauthorized(const WebRequest& webRequest) const {
    if (webRequest.status() == UnauthorizedErrorCode) return true;
    // An unknown player is treated like a refused token, so a new token is tried. Any other 404
    // goes to the caller as ServerError404.
    return webRequest.status() == NotFoundErrorCode &&
           Base::equalIgnoringCase(ErrorMessage(webRequest), "Player not found");
}

bool ServerRequestManager::ShouldRetry(int attemptsLeft, const WebRequest& webRequest) const {
    // The attempt just made is already taken off attemptsLeft: with three attempts a timeout sees
    // 2, 1 and 0 and is repeated twice. Unauthorised answers ignore this number, and CoSend limits
    // them by its own count.
    return (attemptsLeft > 0 && IsTimeout(webRequest)) || IsUnauthorized(webRequest);
}

// A quiet request tells the player nothing.
ServerRequestManager::Verdict ServerRequestManager::Judge(const ServerRequest& request, int attemptsLeft) const {
    const WebRequest& answer = *request.webRequest;
    // This comes before the test for quiet, so quiet requests get a new token and repeated
    // timeouts as well.
    if (ShouldRetry(attemptsLeft, answer)) return IsUnauthorized(answer) ? Verdict::Unauthorized : Verdict::Repeat;
    if (request.quiet) return Verdict::Deliver;
    // With m_failAllRequestResponses even a good answer counts as a lost connection here. A quiet
    // request has left above, and CoProcessResult makes it an Error.
    if (IsConnectivityError(answer) || IsTimeout(answer) || m_failAllRequestResponses) return Verdict::NoConnection;
    return IsDeviceTimeError(answer) ? Verdict::WrongDeviceTime : Verdict::Deliver;
}

// Texts for the log

static std::string MethodOf(const ServerRequest& request) { return std::string(Base::enumName(request.method)); }
static std::string TargetOf(const ServerRequest& request) { return MethodOf(request) + ": " + request.url; }
static std::string CodeOf(const ServerRequest& request) { return Base::toText(request.webRequest->status()); }
static std::string QuietLineOf(const ServerRequest& request) {
    return request.quiet ? "\nQuiet: True" : "\nQuiet: False";
}

static std::string AttemptText(const ServerRequest& request) {
    std::string text = TargetOf(request) + "\n\nHeaders:\n";
    for (const auto& [name, value] : request.webRequest->headers()) {
        // The token grants access to the account, so its header is kept out of the log.
        if (!Base::equalIgnoringCase(name, Core::Wire::AccessTokenHeader)) text += name + ": " + value + "\n";
    }
    return text + "\nData: " + request.data;
}

static void LogExchange(const ServerRequest& request) {
    Log::info(AttemptText(request) + "\nReturned: " + request.webRequest->answer() +
              "\nError: " + request.webRequest->error() + QuietLineOf(request));
}

void ServerRequestManager::PrintRequests() const {
    std::string text = "RESTServer requests:\n";
    for (const auto& request : m_requestsInProgress) {
        // The host can be destroyed while its request is still listed, hence the test before its
        // name is read.
        text += MethodOf(*request) + " " + request->url + " (host: " + (request->host ? request->host->name() : "") +
                ", started: " + Base::isoSeconds(request->startTime) + ")\n";
    }
    Log::info(text);
}

// Sending

// Keeps a request in the list while its send lives, however that ends.
class ServerRequestManager::InProgress {
public:
    InProgress(ServerRequestManager& manager, std::shared_ptr<ServerRequest> request)
        : m_requests(manager.m_requestsInProgress), m_request(std::move(request)) {
        m_requests.push_back(m_request);
        Signals::Fire<KesmarEvents::ServerRequestsInProgressUpdated>();
    }
    // A copy would abort the request and take it off the list when it is destroyed, while the
    // original still needs it there.
    InProgress(const InProgress&) = delete;
    ~InProgress() { Leave(); }

    // May run more than once, as the destructor calls it again after Finish; the second time there
    // is nothing left to erase. It fires no signal, unlike Finish.
    void Leave() {
        if (m_request->webRequest) m_request->webRequest->abort();
        std::erase(m_requests, m_request);
    }
    void Finish() {
        Leave();
        Signals::Fire<KesmarEvents::ServerRequestsInProgressUpdated>();
    }

private:
    std::vector<std::shared_ptr<ServerRequest>>& m_requests;
    std::shared_ptr<ServerRequest> m_request;
};

void ServerRequestManager::OnAwake() {
    m_policy = get<IServerRequestPolicy>();
    m_velcor = get<IVelcorWrapper>();
}

void ServerRequestManager::appPaused(bool paused) {
    if (!paused) return;
    // The mark holds for the attempt under way, since SendAttempt clears it for the next one.
    for (const auto& request : m_requestsInProgress) request->suppressConnectionError = true;
}

void ServerRequestManager::AbortAllRequests() {
    // This ends all tasks run on this object, token waits and answer processing included. Sends
    // stopped here do not reach their Report, so their callers get no status.
    StopAllCoroutines(object());
    m_requestsInProgress.clear(); // also of the send from whose callback this is called
}

Running ServerRequestManager::Start(ServerRequest request, Receiver receiver) {
    request.startTime = Engine::Time::local();
    // The request moves into shared ownership, because CoSend, CoProcessResult and the list of
    // requests in progress all hold on to it.
    return RunCoroutine(object(), CoSend(std::make_shared<ServerRequest>(std::move(request)), std::move(receiver)));
}

// A request without the function is always allowed.
static bool IsAllowed(const ServerRequest& request) { return !request.isAllowed || request.isAllowed(); }

static bool HasLostItsHost(const ServerRequest& request) {
    if (!request.host) Log::info("Host destroyed, ignoring request: " + request.url);
    return !request.host;
}

Running ServerRequestManager::TellPlayer(const ServerRequest& request, Verdict verdict) {
    if (verdict == Verdict::NoConnection) {
        Log::info("Connectivity error: " + CodeOf(request) + "\n" + request.url);
        // No popup after a pause, but CoSend still refills the attempts and sends again.
        return request.suppressConnectionError ? nullptr : m_policy->HandleConnectionError();
    }
    if (verdict == Verdict::WrongDeviceTime) {
        Log::info("Device time error: " + CodeOf(request));
        return m_policy->HandleDeviceTimeError();
    }
    return nullptr;
}

void ServerRequestManager::GiveUpUnauthorized(const ServerRequest& request, const Receiver& receiver,
                                              InProgress& inProgress) {
    Log::info("Aborting due to multiple unauthorized requests");
    // The request leaves the list before the policy may restart the session, and before the
    // callback runs.
    inProgress.Leave();
    // True means that the session starts over, so the callback is deliberately not called.
    if (m_policy->UnauthorizedLimitReached()) return;
    if (request.host) Report(receiver, ServerRequestStatus::ServerError500); // it refuses what is good
    inProgress.Finish();
}

Task ServerRequestManager::CoSend(std::shared_ptr<ServerRequest> request, Receiver receiver) {
    if (HasLostItsHost(*request)) co_return;
    if (!IsAllowed(*request)) {
        // Waiting a frame keeps the callback from running inside the call to Start, before the
        // caller has its Running.
        co_yield nullptr;
        if (request->host) Report(receiver, ServerRequestStatus::Error);
        co_return;
    }
    InProgress inProgress(*this, request);
    // The path becomes the full address once, so later attempts go to the same server even if the
    // environment changes meanwhile.
    request->url = m_policy->GetUrl(request->url);

    int unauthorizedAnswers = 0;
    bool isUnauthorized = false;
    int attemptsLeft = m_policy->MaxRetries(); // as many again after a new token, and when the player has been told
    while (attemptsLeft-- > 0) {
        // With a limit of 2, the third unauthorised answer raises the count to 3, and the send
        // stops here instead of making a fourth attempt.
        if (isUnauthorized && unauthorizedAnswers > m_policy->UnauthorizedAbortLimit()) {
            GiveUpUnauthorized(*request, receiver, inProgress);
            co_return;
        }

        m_policy->RequestStart();
        // Shared with the callback, because the token task has a frame of its own and must not
        // write into one that is gone.
        const auto token = std::make_shared<Token>();
        const Running gettingToken =
            RunCoroutine(object(), CoGetAccessToken([token](Token given) { *token = given; }, isUnauthorized));
        co_yield Co::WaitOrContinue(gettingToken);
        // Fetching the token may have taken many frames, in which the save or session can have
        // changed. The break leads to Error below.
        if (!IsAllowed(*request)) break;
        if (!*token) {
            Log::error("Velcor access token is null");
            // A missing token uses up an attempt. With MaxRetries at 1 and no refill, the loop
            // ends and the caller gets Error.
            continue;
        }

        SendAttempt(*request, **token);
        const std::shared_ptr<WebRequest> webRequest = request->webRequest;
        co_yield Co::Wait(webRequest);
        // Without a host nobody is left to answer: the break skips the Report below and just
        // clears the list.
        if (HasLostItsHost(*request)) break;

        const Verdict verdict = Judge(*request, attemptsLeft);
        // Kept for the next turn, where it forces CoGetAccessToken to ask for a new token even if
        // the old one has not expired.
        isUnauthorized = verdict == Verdict::Unauthorized;
        if (verdict == Verdict::Deliver) {
            const Running processing = RunCoroutine(object(), CoProcessResult(request, receiver));
            // The request stays in the list until its answer has been decoded and the callback has
            // run.
            co_yield Co::WaitOrContinue(processing);
            inProgress.Finish();
            co_return;
        }
        if (isUnauthorized) {
            LogExchange(*request);
            ++unauthorizedAnswers;
            Log::info("Unauthorized");
        }
        if (isUnauthorized || verdict == Verdict::Repeat) Log::info("Retrying server request");
        const Running telling = TellPlayer(*request, verdict);
        co_yield Co::WaitOrContinue(telling);
        // A silent repeat uses up the attempts; a new token or a message to the player starts the
        // count afresh. So a request that is not quiet goes on for as long as the connection fails
        // and the player is told.
        if (verdict != Verdict::Repeat) attemptsLeft = m_policy->MaxRetries();
    }
    co_yield nullptr; // this may still be the frame of the call
    if (request->host) Report(receiver, ServerRequestStatus::Error);
    inProgress.Finish();
}

Task ServerRequestManager::CoGetAccessToken(std::function<void(Token)> callback, bool force) {
    while (!m_velcor->IsLoggedIn()) co_yield nullptr;
    // With a valid token and no force there are no tries, and the token at hand is returned below.
    const int tries = force || m_velcor->IsAccessTokenExpired() ? m_policy->MaxRetries() : 0;
    for (int i = 0; i < tries; ++i) {
        const Kesmar::Awaited<Token> answer;
        m_velcor->GetAccessToken(answer, force);
        while (!answer) co_yield nullptr;
        if (const Token& token = *answer) {
            callback(token);
            co_return;
        }
    }
    // Also reached when all tries failed. The token may then be the old one or none, and CoSend
    // handles both.
    callback(m_velcor->AccessToken());
}

void ServerRequestManager::SendAttempt(ServerRequest& request, const std::string& token) {
    const bool isPost = request.method == ServerRequestMethod::Post;
    ServerRequest::Headers headers = {{Core::Wire::AccessTokenHeader, token},
                                      {"Kesmar-App-Env", m_velcor->AppEnv()},
                                      {"Accept-Encoding", "gzip"},
                                      {"User-Agent", "gzip"},
                                      {"Client-Version", m_policy->ClientVersion()}};
    if (isPost) headers.emplace_back("Content-Type", "application/json");
    for (const auto& own : request.headers) {
        // The caller's headers replace the defaults whatever the case of their names:
        // "content-type" removes "Content-Type". One without a value just removes the default, as
        // it is skipped below.
        std::erase_if(headers, [&](const auto& header) { return Base::equalIgnoringCase(header.first, own.first); });
        headers.push_back(own);
    }

    // The data goes out with Post alone, although the log shows it for Get too.
    request.webRequest = isPost ? std::make_shared<WebRequest>("POST", request.url, request.data)
                                : std::make_shared<WebRequest>("GET", request.url);
    for (const auto& [name, value] : headers) {
        try {
            if (value) request.webRequest->setHeader(name, *value);
        } catch (const std::invalid_argument& refusal) {
            // A refused header is left out and the request is sent without it.
            Log::error(refusal.what()); // which ends in the name
        }
    }
    // AttemptText reads the headers from the web request, so this has to come after they are set.
    Log::info("REQUEST - " + AttemptText(request) + QuietLineOf(request));
    request.suppressConnectionError = false;
    request.webRequest->timeout = m_policy->TimeoutSeconds();
    request.webRequest->send();
}

// Answers

Task ServerRequestManager::CoProcessResult(std::shared_ptr<ServerRequest> request, Receiver receiver) {
    const WebRequest& webRequest = *request->webRequest;
    m_lastResponseCode = webRequest.status();
    // A timeout gets here when the request is quiet and its attempts are used up. It is tested
    // first, so it stays Timeout whatever status code it carries.
    if (IsTimeout(webRequest)) {
        Log::info("Request timed out: " + TargetOf(*request));
        Report(receiver, ServerRequestStatus::Timeout);
        co_return;
    }
    LogExchange(*request);
    if (const auto status = HttpErrorStatus(webRequest)) {
        Log::error("ServerRequestManager request failed with " + CodeOf(*request) + ": " + TargetOf(*request));
        Report(receiver, *status);
        co_return;
    }
    if (IsDeviceTimeError(webRequest)) {
        Log::warning("ServerRequestManager request failed with device time error: " + TargetOf(*request));
        Report(receiver, ServerRequestStatus::DeviceTimeError);
        Signals::Fire<KesmarEvents::ServerCallDeviceTimeError>();
        co_return;
    }

    Answer answer;
    if (webRequest.status() != OkCode || m_failAllRequestResponses) {
        // A broken connection is no server error and is not logged as one; for the rest the policy
        // decides.
        if (!IsConnectivityError(webRequest) && m_policy->ShouldLogError(*request, webRequest)) {
            Log::error("Server error - " + MethodOf(*request) + " " + request->url + "\n" + CodeOf(*request) + ": " +
                       ErrorMessage(webRequest));
        }
    } else {
        const Kesmar::Awaited<Answer> decoded;
        // Decoding may take several frames. The loop below waits for it, and the host is tested
        // again afterwards because it can vanish meanwhile.
        receiver.decode(webRequest.answer(), decoded);
        while (!decoded) co_yield nullptr;
        if (!request->host) co_return;
        m_lastResponseCode = webRequest.status(); // another send may have ended meanwhile
        if (!*decoded) Log::error("Deserializing server response failed");
        // An answer that is no longer allowed is dropped here and reported as Error, though the
        // server has already handled the request.
        if (IsAllowed(*request)) answer = *decoded;
    }
    Report(receiver, answer ? ServerRequestStatus::Success : ServerRequestStatus::Error, answer);
    Signals::Fire<KesmarEvents::ServerCallSucceeded>();
}

void ServerRequestManager::Report(const Receiver& receiver, ServerRequestStatus status, Answer answer) {
    // Set before the callback runs, so that code called from it already finds the new status.
    m_lastRequestStatus = status;
    if (status == ServerRequestStatus::Success) {
        m_policy->RequestSuccess();
    } else {
        m_policy->RequestFailure();
    }
    // An exception from the caller's code is logged and stops here, so the send can still finish
    // and leave the list.
    try {
        receiver.callback(status, std::move(answer));
    } catch (const std::exception& error) {
        Log::error(std::string("ServerRequestManager callback exception: ") + error.what());
    }
}

} // namespace Kesmar::Networking
