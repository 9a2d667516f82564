#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {
class WebRequest;
}

// The client of the backend. Its services are made with `std::make_shared`, all but the session on a session. Every
// request ends in exactly one callback, which runs inside `Application::Update` and never inside the call.
namespace Velcor {

class AsyncService;

class DLQSDK {
public:
    static constexpr const char* Version = "1.0.0";

    static void Initialize(const std::string& publisherName, const std::string& productName);
    static void RemoveSessionRefreshToken(); // the last session can no longer be restored
};

// The pump that delivers the callbacks of all services.
class Application {
public:
    static void Initialize();
    static bool IsInitialized();

    static void Update(); // once a frame
    static void Suspend();
    static void Activate();

    // Counts in whole seconds; none at all means a minute.
    static void SetRequestTimeout(std::int32_t milliseconds);
    static float RequestTimeout();
    static void EnableInternalLogger(bool logsWebRequests);

    // For the services
    static void Log(std::string_view text); // only the internal logger shows it
    static void Queue(std::function<void()> event);
    // Queues the event once the request is done. The service's disposal aborts it.
    static void Send(std::shared_ptr<Engine::WebRequest> request, std::shared_ptr<AsyncService> service,
                     std::function<void()> event);
    static std::vector<std::shared_ptr<AsyncService>> Services(); // that are not disposed

private:
    friend class AsyncService;
    struct State;
    static const std::shared_ptr<State>& Shared();
};

} // namespace Velcor
