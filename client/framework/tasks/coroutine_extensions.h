#pragma once

#include "client/framework/tasks/coroutine.h"

#include <functional>

namespace Kesmar {

// How client code starts and stops tasks. A task belongs to an object and ends with it. Without a runner, when the app
// quits, nothing starts and the result is none.
inline namespace CoroutineExtensions {

using Host = Engine::Ref<Engine::SceneObject>;
using Callback = std::function<void()>;

// The task has run to its first wait when this returns. Without a clock it runs on the default one.
std::shared_ptr<Coroutine> RunCoroutine(Host host, Task body, std::string id = {});
std::shared_ptr<Coroutine> RunCoroutine(Host host, Task body, Managers::Clock* clock, std::string id = {});

bool StopCoroutine(Host host, const std::shared_ptr<Coroutine>& task);
bool StopCoroutine(Host host, const std::string& id);
void StopAllCoroutines(Host host, const std::string& id = {}); // of that name, or all of them

// Calls back later, never inside this call. Nothing starts when the host is missing or not active itself.
std::shared_ptr<Coroutine> Invoke(Host host, Callback callback, float delaySeconds, Managers::Clock* clock = nullptr);
std::shared_ptr<Coroutine> InvokeRepeating(Host host, Callback callback, float delaySeconds, float repeatDelaySeconds,
                                           Managers::Clock* clock = nullptr);
std::shared_ptr<Coroutine> InvokeRealtime(Host host, Callback callback, float delaySeconds);
std::shared_ptr<Coroutine> InvokeRepeatingRealtime(Host host, Callback callback, float delaySeconds,
                                                   float repeatDelaySeconds);

} // namespace CoroutineExtensions
} // namespace Kesmar

inline namespace SceneObjectExtensions {

// The same on the clocks of a level; the last one on the default clock.
std::shared_ptr<Kesmar::Coroutine> RunGameCoroutine(Kesmar::Host host, Kesmar::Task body, std::string id = {});
std::shared_ptr<Kesmar::Coroutine> RunGameGridCoroutine(Kesmar::Host host, Kesmar::Task body, std::string id = {});
std::shared_ptr<Kesmar::Coroutine> RunGameUICoroutine(Kesmar::Host host, Kesmar::Task body, std::string id = {});
std::shared_ptr<Kesmar::Coroutine> RunNetworkCoroutine(Kesmar::Host host, Kesmar::Task body, std::string id = {});

} // namespace SceneObjectExtensions
