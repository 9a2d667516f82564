#pragma once

#include "base/date.h"
#include "base/describe.h"
#include "client/framework/tasks/coroutine.h"
#include "engine/objects/ref.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace Engine {
class SceneObject;
class WebRequest;
} // namespace Engine

namespace Kesmar::Networking {

enum class ServerRequestMethod : int { Get = 0, Post = 1 };
BOOST_DESCRIBE_ENUM(ServerRequestMethod, Get, Post)

enum class ServerRequestStatus : int {
    Success = 0,
    Timeout = 1,
    Error = 2,
    ServerError404 = 3,
    ServerError500 = 4,
    DeviceTimeError = 5,
};
BOOST_DESCRIBE_ENUM(ServerRequestStatus, Success, Timeout, Error, ServerError404, ServerError500, DeviceTimeError)

// One request to the server, over all its attempts.
struct ServerRequest {
    using Headers = std::vector<std::pair<std::string, std::optional<std::string>>>; // none: it is not sent

    Engine::Ref<Engine::SceneObject> host; // who has asked; the request is dropped with it
    ServerRequestMethod method = ServerRequestMethod::Get;
    std::string url; // the path until it is sent, then the whole address
    Headers headers = {};
    std::string data = {};
    bool quiet = false; // it shows no popup, and every failure goes to the caller
    // Asked before each attempt and before an answer is handed over. When it says no, the request ends with Error.
    std::function<bool()> isAllowed = {};

    bool suppressConnectionError = false; // the app was paused meanwhile, which explains a broken connection
    Base::Date startTime = {};
    std::shared_ptr<Engine::WebRequest> webRequest = {}; // of the attempt that is under way
};

// Why the server has refused a request.
class IServerRequestError {
public:
    virtual ~IServerRequestError() = default;
    virtual std::string Message() const = 0;
};

// All that the transport needs to know of one particular server.
class IServerRequestPolicy {
public:
    virtual ~IServerRequestPolicy() = default;

    virtual std::string ClientVersion() const = 0;
    virtual int MaxRetries() const = 0;             // attempts for one send
    virtual float TimeoutSeconds() const = 0;       // of one attempt
    virtual int UnauthorizedAbortLimit() const = 0; // so many unauthorised answers one send may get
    virtual bool UnauthorizedLimitReached() = 0;    // true: all begins anew, and nobody waits for this request
    virtual std::string GetUrl(const std::string& path) const = 0;
    virtual std::unique_ptr<IServerRequestError> GetError(const Engine::WebRequest& webRequest) const = 0;
    virtual void RequestStart() = 0;
    virtual void RequestSuccess() = 0;
    virtual void RequestFailure() = 0;
    virtual bool ShouldLogError(const ServerRequest& request, const Engine::WebRequest& webRequest) const = 0;

    // These tell the player. The request is sent again when they have ended.
    virtual Running HandleConnectionError() = 0;
    virtual Running HandleDeviceTimeError() = 0;
};

} // namespace Kesmar::Networking

namespace Dunmere {
using Kesmar::Networking::ServerRequestStatus;
}
