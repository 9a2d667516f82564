/*
 * Turns a body or a plain callback into a running task. Every start ends up in the RunCoroutine
 * that takes a clock, which makes the Coroutine and gives it to the runner; the other functions
 * choose the clock or wrap a callback in a small body. Stopping goes through the same runner, and
 * without one each call does nothing.
 */
#include "client/framework/tasks/coroutine_extensions.h"

#include "client/framework/platform/kesmar_config.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_runner.h"
#include "client/framework/tasks/game_time_manager.h"

namespace Kesmar {
inline namespace CoroutineExtensions {

std::shared_ptr<Coroutine> RunCoroutine(Host host, Task body, std::string id) {
    return RunCoroutine(host, std::move(body), GameTimeManager::DefaultClock(), std::move(id));
}

std::shared_ptr<Coroutine> RunCoroutine(Host host, Task body, Managers::Clock* clock, std::string id) {
    // The name has to be read here, because the body is moved away below.
    if (id.empty() && *KesmarConfig::cheats) id = body.Description();
    const auto runner = CoroutineRunner::Instance();
    if (!runner) return nullptr;
    // The runner's current task becomes the parent, which Coroutine::Fail follows to print its
    // trace.
    const auto task = std::make_shared<Coroutine>(host, std::move(body), clock, std::move(id), runner->Current());
    runner->Run(task);
    return task;
}

// The task alone says what to stop; the host plays no part.
bool StopCoroutine(Host, const std::shared_ptr<Coroutine>& task) {
    const auto runner = CoroutineRunner::Instance();
    return runner && runner->Stop(task);
}
bool StopCoroutine(Host host, const std::string& id) {
    const auto runner = CoroutineRunner::Instance();
    return runner && runner->Stop(host, id);
}
void StopAllCoroutines(Host host, const std::string& id) {
    if (const auto runner = CoroutineRunner::Instance()) runner->StopAll(host, id);
}

// The wait comes first, so even a delay of 0 puts the callback off to a later step.
static Task CoInvoke(Callback callback, float delaySeconds) {
    co_yield Co::Wait(delaySeconds);
    callback();
}
// Has no end of its own: it goes on until it is stopped, the host is gone or the callback throws.
// Delays of 2 and 0.5 call at about 2, 2.5 and 3 seconds; each wait starts afresh after a call, so
// what a frame overshoots adds up.
static Task CoInvokeRepeating(Callback callback, float delaySeconds, float repeatDelaySeconds) {
    co_yield Co::Wait(delaySeconds);
    for (;;) {
        callback();
        co_yield Co::Wait(repeatDelaySeconds);
    }
}
static Task CoInvokeRealtime(Callback callback, float delaySeconds) {
    // The end time is fixed when the wait is made, but Step does not look at it while the task's
    // own clock is paused, so the callback can come later.
    co_yield Co::WaitRealtime(delaySeconds);
    callback();
}
static Task CoInvokeRepeatingRealtime(Callback callback, float delaySeconds, float repeatDelaySeconds) {
    co_yield Co::WaitRealtime(delaySeconds);
    for (;;) {
        callback();
        co_yield Co::WaitRealtime(repeatDelaySeconds);
    }
}

std::shared_ptr<Coroutine> Invoke(Host host, Callback callback, float delaySeconds, Managers::Clock* clock) {
    // Only the object's own flag is asked, not whether its parents are active.
    if (!host || !host->isActiveSelf()) return nullptr;
    if (!clock) clock = GameTimeManager::DefaultClock();
    return RunCoroutine(host, CoInvoke(std::move(callback), delaySeconds), clock);
}
std::shared_ptr<Coroutine> InvokeRepeating(Host host, Callback callback, float delaySeconds, float repeatDelaySeconds,
                                           Managers::Clock* clock) {
    if (!clock) clock = GameTimeManager::DefaultClock();
    return RunCoroutine(host, CoInvokeRepeating(std::move(callback), delaySeconds, repeatDelaySeconds), clock);
}
std::shared_ptr<Coroutine> InvokeRealtime(Host host, Callback callback, float delaySeconds) {
    return RunCoroutine(host, CoInvokeRealtime(std::move(callback), delaySeconds));
}
std::shared_ptr<Coroutine> InvokeRepeatingRealtime(Host host, Callback callback, float delaySeconds,
                                                   float repeatDelaySeconds) {
    return RunCoroutine(host, CoInvokeRepeatingRealtime(std::move(callback), delaySeconds, repeatDelaySeconds));
}

} // namespace CoroutineExtensions
} // namespace Kesmar

inline namespace SceneObjectExtensions {

// The clock decides what holds the task: Step returns early while it is paused, and Co::Wait
// counts its Dt.
std::shared_ptr<Kesmar::Coroutine> RunGameCoroutine(Kesmar::Host host, Kesmar::Task body, std::string id) {
    return Kesmar::RunCoroutine(host, std::move(body), GameTimeManager::GameClock(), std::move(id));
}
std::shared_ptr<Kesmar::Coroutine> RunGameGridCoroutine(Kesmar::Host host, Kesmar::Task body, std::string id) {
    return Kesmar::RunCoroutine(host, std::move(body), GameTimeManager::GameGridClock(), std::move(id));
}
std::shared_ptr<Kesmar::Coroutine> RunGameUICoroutine(Kesmar::Host host, Kesmar::Task body, std::string id) {
    return Kesmar::RunCoroutine(host, std::move(body), GameTimeManager::GameUIClock(), std::move(id));
}
std::shared_ptr<Kesmar::Coroutine> RunNetworkCoroutine(Kesmar::Host host, Kesmar::Task body, std::string id) {
    // Naming no clock picks the overload that fills in the default one.
    return Kesmar::RunCoroutine(host, std::move(body), std::move(id));
}

} // namespace SceneObjectExtensions
