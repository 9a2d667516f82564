/*
 * Carries a request from a service to its callbacks and turns the ways it can fail into a
 * `RequestFailure`. `Post` checks for a live session with a player, sees to an access token that
 * has not expired, and passes the request to `Send`, which adds the timeout and sorts the outcome.
 * Failures found before sending go through `Queue`, so that they too arrive after the call has
 * returned.
 */
#include "client/online/backend/async_service.h"

#include "client/online/backend/session.h"
#include "engine/device/device.h"
#include "engine/log/log.h"
#include "engine/web/web_request.h"

#include <algorithm>

namespace Velcor {

// The flag goes up first, so `OnDispose` runs once even if it leads back here.
void AsyncService::Dispose() {
    if (m_isDisposed) return;
    m_isDisposed = true;
    OnDispose();
}

// The captured pointer lets events use a bare `this`. A constructor cannot queue anything, since
// `shared_from_this` throws until a shared pointer owns the service.
void AsyncService::Queue(std::function<void()> event) {
    Application::Queue([held = shared_from_this(), event = std::move(event)] { event(); });
}

// The game knows the messages of network failures by their words, and logs those as warnings.
static RequestFailure FailureOf(const Engine::WebRequest& request) {
    using Kind = RequestFailure::Kind;
    // An abort by disposal does not get here, since `Send` looks at `m_isDisposed` first.
    if (request.error() == "Request aborted") return {Kind::Network, "The request timed out"};
    if (request.status() <= 0) return {Kind::Network, "Could not connect to the server: " + request.error()};
    if (request.status() == 200) return RequestFailure::Unreadable(request.error());
    // Stands for any other status unless the body is a refusal with a message. Without one,
    // `refusal` stays empty, by which callers can tell that the backend itself has not spoken.
    RequestFailure failure{Kind::Refused, "Refused with status " + std::to_string(request.status()), request.status()};
    try {
        const auto refusal = Base::fromJson<Core::Wire::Refusal>(request.answer());
        if (!refusal.message.empty()) failure = {Kind::Refused, refusal.message, request.status(), refusal};
    } catch (const Base::JsonError&) { // somebody on the way has answered
    }
    return failure;
}

void AsyncService::Send(std::shared_ptr<Engine::WebRequest> request, Received received, Failed failed) {
    if (m_isDisposed) return Queue([failed] { failed(RequestFailure::Disposed()); });
    // Added, not assigned, so that what `Assets` allows for the size of a file is kept.
    request->timeout += Application::RequestTimeout();
    Application::Send(request, shared_from_this(), [this, held = shared_from_this(), request, received, failed] {
        // The service may have been disposed of since the request left; even a complete answer is
        // then dropped.
        if (m_isDisposed) return failed(RequestFailure::Disposed());
        if (request->status() != 200 || !request->error().empty()) return failed(FailureOf(*request));
        received(request->answer());
    });
}

std::shared_ptr<Session> SessionService::LiveSession() const {
    auto session = m_session.lock();
    return session && !session->IsDisposed() ? session : nullptr;
}

bool SessionService::HasPlayer() const {
    const auto session = LiveSession();
    return session && session->Status() == Session::InitStatus::Initialized;
}

void SessionService::Post(const char* path, std::string body, Received received, Failed failed,
                          const char* withoutSession) {
    const auto fail = [&](const RequestFailure& why) { Queue([failed, why] { failed(why); }); };
    const auto session = LiveSession();
    if (!session) {
        Engine::Log::warning(withoutSession);
        return fail(RequestFailure::Disposed());
    }
    if (!HasPlayer()) return fail({RequestFailure::Kind::Network, "Could not connect to the server: not logged in"});

    const auto request = session->NewRequest(path, std::move(body));
    const auto send = [this, held = shared_from_this(), request, received, failed](const AccessToken& token) {
        request->setHeader(Core::Wire::AccessTokenHeader, token.Token);
        Send(request, received, [this, token, failed](const RequestFailure& why) {
            // The request is not repeated and still fails with its 401.
            if (why.status == 401 && LiveSession()) LiveSession()->Expire(token); // the next request gets a new one
            failed(why);
        });
    };
    if (const AccessToken token = session->GetAccessToken(); !token.IsExpired()) return send(token);
    // A refused refresh is passed on as 401 even if its own status was 400, which `Choose` would
    // take for invalid parameters. Other failures get status 0.
    session->Refresh(send, [held = shared_from_this(), failed](const RequestFailure& why) {
        // Its status would be taken for that of the request, which was never sent.
        failed({why.kind, why.message, why.kind == RequestFailure::Kind::Refused ? 401 : 0});
    });
}

// "pt_BR" becomes "pt-BR". For an empty locale, language "de" and country "AT" give "de-AT", and
// without a country just "de".
std::string BackendLocale(std::string locale) {
    const Engine::Device& device = Engine::device();
    if (locale.empty()) locale = device.country.empty() ? device.language : device.language + "-" + device.country;
    std::replace(locale.begin(), locale.end(), '_', '-');
    return locale;
}

} // namespace Velcor
