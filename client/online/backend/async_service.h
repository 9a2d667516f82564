#pragma once

#include "base/fields.h"
#include "client/online/backend/application.h"
#include "core/wire/backend.h"

#include <functional>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>

namespace Velcor {

class Session;

struct ObjectDisposedError : std::logic_error {
    using std::logic_error::logic_error;
};

// Why a request has brought no result. Each service turns it into a code of its own.
struct RequestFailure {
    enum class Kind { Network, Refused, Unreadable, Disposed };

    Kind kind;
    std::string message;
    int status = 0;
    std::optional<Core::Wire::Refusal> refusal; // when the backend itself has said why

    static RequestFailure Unreadable(const std::string& reason) { return {Kind::Unreadable, "Parse error: " + reason}; }
    static RequestFailure Disposed() { return {Kind::Disposed, "Session was disposed"}; }

    bool IsNetwork() const { return kind == Kind::Network; }
    // The choice that most services have.
    template<class Code> Code Choose(Code network, Code invalidParameters, Code other) const {
        return IsNetwork() ? network : status == 400 ? invalidParameters : other;
    }
};

// What all services have in common. Whatever one still has to deliver keeps it alive, so a callback may dispose of it.
class AsyncService : public std::enable_shared_from_this<AsyncService> {
public:
    AsyncService(const AsyncService&) = delete;
    virtual ~AsyncService();

    void Dispose(); // requests under way end in their error callbacks
    bool IsDisposed() const { return m_isDisposed; }

    // The application calls these.
    virtual void OnUpdate() {}
    virtual void OnSuspend() {}
    virtual void OnActivate() {}

protected:
    using Received = std::function<void(const std::string& body)>;
    using Failed = std::function<void(const RequestFailure&)>;
    template<class Request> using Answered = std::function<void(const typename Request::Answer&)>;

    explicit AsyncService(const char* name);
    virtual void OnDispose() {}

    // How every operation begins.
    template<class... Callbacks> void Require(const Callbacks&... callbacks) const {
        if (m_isDisposed) throw ObjectDisposedError(std::string(m_name) + " was disposed!");
        if ((!callbacks || ...)) throw std::invalid_argument(std::string(m_name) + ": a callback is missing");
    }

    void Queue(std::function<void()> event);
    void Send(std::shared_ptr<Engine::WebRequest> request, Received received, Failed failed);

    template<class Request> static Received Reading(Answered<Request> answered, Failed failed) {
        return [answered = std::move(answered), failed = std::move(failed)](const std::string& body) {
            typename Request::Answer answer;
            try {
                answer = Base::fromJson<typename Request::Answer>(body);
            } catch (const Base::JsonError& error) {
                return failed(RequestFailure::Unreadable(error.withoutQuotation()));
            }
            answered(answer);
        };
    }

private:
    const char* const m_name;
    const std::weak_ptr<Application::State> m_application;
    bool m_isDisposed = false;
};

// A service whose requests are those of a session's player. Before the login they fail as if there were no network.
class SessionService : public AsyncService {
protected:
    static constexpr const char* SessionDisposedText = "Can't perform request - session was disposed!";

    SessionService(const char* name, std::weak_ptr<Session> session)
        : AsyncService(name), m_session(std::move(session)) {}

    std::shared_ptr<Session> LiveSession() const; // none when it is disposed
    bool HasPlayer() const;

    // An expired token is refreshed first. `withoutSession` is logged when the session is gone.
    template<class Request> void Call(const Request& request, Answered<Request> answered, Failed failed,
                                      const char* withoutSession = SessionDisposedText) {
        Post(Request::Path, Base::toJson(request), Reading<Request>(std::move(answered), failed), failed,
             withoutSession);
    }

private:
    void Post(const char* path, std::string body, Received received, Failed failed, const char* withoutSession);

    const std::weak_ptr<Session> m_session;
};

// The locale as the backend wants it, "en-US"; the device's for an empty one.
std::string BackendLocale(std::string locale);

} // namespace Velcor
