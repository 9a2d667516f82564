/*
 * Helpers that choose, emit, place and renew the effects of a piece, with templates coming in as
 * lists and copies taken from the pool.
 */
#include "client/piece_visuals/effects/piece_effects.h"

#include "client/board_view/effects/shared_particle_system_cache.h"
#include "client/framework/components/scene_object_pool.h"
#include "client/framework/tasks/game_time_manager.h"

#include <algorithm>

namespace Dunmere {

// The hit points must match exactly, and the first match wins: with entries for 3 and 1, a hit at
// 2 gives the usual effects. The result refers into one of the two arguments, so it lasts only as
// long as they do.
const Effects& ChooseHitFx(const std::vector<HPHitFx>& byHitPoints, const Effects& usual, int hitPoints) {
    const auto found = std::find_if(byHitPoints.begin(), byHitPoints.end(),
                                    [hitPoints](const HPHitFx& hit) { return hit.hp == hitPoints; });
    return found != byHitPoints.end() ? found->fx : usual;
}

void EmitFx(const Effects& effects, Vector3 place) {
    for (const auto& effect : effects) {
        SharedParticleSystemCache::Instance()->Emit(effect, place, GameTimeManager::GameGridClock());
    }
}

void PlacePooledFx(const Effects& effects, Ref<Engine::Transform> parent, Vector3 place, float seconds) {
    for (const auto& blueprint : effects) {
        const Ref<Engine::SceneObject> effect = Kesmar::SceneObjectPool::New(blueprint);
        effect->transform()->setParent(parent);
        // Set after the parent, so that place holds in the world whatever the parent's own place
        // is.
        effect->transform()->setPosition(place);
        Kesmar::SceneObjectPool::Dispose(effect, seconds);
    }
}

Tween ShrinkInBlast(Ref<Engine::Transform> visualsRoot) {
    return Tween::scale(visualsRoot, {}, 0.1f).ease(Ease::InSine).on(GameTimeManager::GameGridClock());
}

void RenewIdleFx(Effects& created, const Effects& effects, Ref<Engine::Transform> parent) {
    // The list is emptied before anything is destroyed, and entries that are already gone are
    // skipped. An empty list of templates therefore just clears the old effects.
    for (const auto& effect : std::exchange(created, {})) {
        if (effect) Engine::destroy(effect);
    }
    for (const auto& blueprint : effects) {
        const auto& effect = created.emplace_back(Kesmar::SceneObjectPool::New(blueprint));
        effect->transform()->setParent(parent);
        effect->transform()->setLocalPosition({});
    }
}

} // namespace Dunmere
