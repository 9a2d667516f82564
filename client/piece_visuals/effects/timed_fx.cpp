/*
 * Starts one delayed call on the host for each effect.
 */
#include "client/piece_visuals/effects/timed_fx.h"

#include "client/framework/tasks/coroutine_extensions.h"

void Dunmere::TimedFX::Run(Ref<Engine::SceneObject> host, const std::vector<TimedFX>& effects) {
    for (const TimedFX& effect : effects) {
        // Copied, since the list may be gone when the delay ends.
        const auto show = [effect] { Engine::instantiate(effect.blueprint, effect.parent); };
        Kesmar::Invoke(host, show, effect.delay);
    }
}
