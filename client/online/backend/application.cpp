/*
 * Drives the backend services from the game loop, with one shared state per run of the engine.
 * `Send` starts a request and lists it; `Update` looks for those that have ended, queues their
 * events, runs what is queued and then calls the services' `OnUpdate`. `Queue` puts an event in
 * the same list without a request. Services add themselves when made and remove themselves when
 * destroyed.
 */
#include "client/online/backend/application.h"

#include "client/online/backend/async_service.h"
#include "client/online/backend/storage.h"
#include "engine/log/log.h"
#include "engine/loop/per_run.h"
#include "engine/web/web_request.h"

#include <utility>

namespace Velcor {

struct Application::State {
    struct Exchange {
        std::shared_ptr<Engine::WebRequest> request;
        // Keeps the service alive while its request is under way.
        std::shared_ptr<AsyncService> service;
        std::function<void()> event;
    };

    bool isInitialized = false, logs = false, logsWebRequests = false;
    std::int32_t timeoutSeconds = 0;
    // These pointers do not own. `~AsyncService` takes its own out, so none is left dangling.
    std::vector<AsyncService*> services;
    std::vector<Exchange> exchanges;
    std::vector<std::function<void()>> events;
};

const std::shared_ptr<Application::State>& Application::Shared() {
    static Engine::PerRun<std::shared_ptr<State>> state;
    if (!*state) *state = std::make_shared<State>();
    return *state;
}

// A service may outlive the run of the engine, and the pump with it.
AsyncService::AsyncService(const char* name) : m_name(name), m_application(Application::Shared()) {
    Application::Shared()->services.push_back(this);
}

AsyncService::~AsyncService() {
    if (const auto application = m_application.lock()) std::erase(application->services, this);
}

void DLQSDK::Initialize(const std::string& publisherName, const std::string& productName) {
    // Logs before the flag is set, so that a repeated call stays silent.
    if (!Application::IsInitialized()) Application::Log("Initializing for " + publisherName + " " + productName);
    Application::Initialize();
}

void DLQSDK::RemoveSessionRefreshToken() { Storage::Remove(Storage::RefreshToken); }

void Application::Initialize() { Shared()->isInitialized = true; }
bool Application::IsInitialized() { return Shared()->isInitialized; }

std::vector<std::shared_ptr<AsyncService>> Application::Services() {
    std::vector<std::shared_ptr<AsyncService>> services;
    for (AsyncService* service : Shared()->services) {
        auto held = service->weak_from_this().lock(); // none while it is being made
        if (held && !held->IsDisposed()) services.push_back(std::move(held));
    }
    return services;
}

// Goes through a copy that holds the services, so a hook may create or release some without
// upsetting the loop. Disposal is tested again because an earlier hook may have disposed a later
// service.
static void TellServices(void (AsyncService::*hook)()) {
    for (const auto& service : Application::Services()) {
        if (!service->IsDisposed()) Engine::guarded([&] { (*service.*hook)(); });
    }
}

void Application::Update() {
    State& state = *Shared();
    // The list is taken out first, so that unfinished exchanges can be put back into the empty one
    // in their old order.
    for (State::Exchange& exchange : std::exchange(state.exchanges, {})) {
        // A disposed service's request is aborted, yet its event is still queued, so that the
        // exchange comes to an end like any other.
        if (exchange.service->IsDisposed()) exchange.request->abort();
        if (exchange.service->IsDisposed() || exchange.request->isDone()) {
            state.events.push_back(std::move(exchange.event));
        } else {
            state.exchanges.push_back(std::move(exchange));
        }
    }
    // What these queue waits for the next frame, so a caller that asks again at once cannot keep this one from ending.
    for (const auto& event : std::exchange(state.events, {})) Engine::guarded(event);
    // Comes after the events, so the services see what this frame's answers have changed.
    TellServices(&AsyncService::OnUpdate);
}

void Application::Suspend() { TellServices(&AsyncService::OnSuspend); }
void Application::Activate() { TellServices(&AsyncService::OnActivate); }

// Whole seconds only: 1500 becomes 1, and 999 becomes 0, for which `RequestTimeout` gives its
// default of 60.
void Application::SetRequestTimeout(std::int32_t milliseconds) { Shared()->timeoutSeconds = milliseconds / 1000; }
float Application::RequestTimeout() { return Shared()->timeoutSeconds > 0 ? float(Shared()->timeoutSeconds) : 60; }

void Application::EnableInternalLogger(bool logsWebRequests) {
    Shared()->logs = true;
    Shared()->logsWebRequests = logsWebRequests;
}

void Application::Log(std::string_view text) {
    if (Shared()->logs) Engine::Log::info(text);
}

void Application::Queue(std::function<void()> event) { Shared()->events.push_back(std::move(event)); }

void Application::Send(std::shared_ptr<Engine::WebRequest> request, std::shared_ptr<AsyncService> service,
                       std::function<void()> event) {
    if (Shared()->logsWebRequests) Log(request->method + " " + request->address); // tokens are in headers and bodies
    request->send();
    // The pointers are moved only here, as the lines above still use `request`.
    Shared()->exchanges.push_back({std::move(request), std::move(service), std::move(event)});
}

} // namespace Velcor
