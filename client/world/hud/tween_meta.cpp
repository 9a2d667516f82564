/*
 * Flies an object to a target along a curve, as a task that ends after a short rest, and starts a
 * wobble clip on objects that have one.
 */
#include "client/world/hud/tween_meta.h"

#include "client/framework/tasks/co.h"
#include "client/framework/tasks/game_time_manager.h"
#include "engine/objects/transform.h"

#include <cmath>
#include <numbers>

namespace Highfold {

Task TweenMeta::CoTweenToUI(Ref<Engine::SceneObject> obj, Ref<Engine::SceneObject> target, float speed) {
    const Vector3 from = obj->transform()->position();
    // The object keeps its own depth.
    const Vector3 to(Vector2(target->transform()->position()), from.z);
    const auto place = [obj, from, to](float t) {
        // The sine is 0 at both ends, so the bow changes neither start nor goal. The cube makes a
        // slow start: at half time an eighth of the way is done.
        const Vector3 bow = Vector3(-0.1f * from.x, 0.9f) * std::sin(std::numbers::pi_v<float> * t);
        obj->transform()->setPosition(Engine::mix(from, to, t * t * t) + bow);
    };
    // Distance 4 at speed 1 takes 0.4 seconds, distance 16 only 0.8.
    const float seconds = std::sqrt((to - from).length()) * 0.2f / speed;
    const Tween flight = Tween::value(obj, 0, 1, seconds).on(GameTimeManager::GameUIClock()).onUpdate(place);
    co_yield Co::Wait(flight);
    co_yield Co::Wait(0.1f);
}

// Beside its other clips: alone it would stop a bar that is still moving in.
void TweenMeta::Wobble(Ref<Engine::SceneObject> obj) {
    if (const auto clips = obj->get<Engine::ClipPlayer>()) clips->blend("Wobble_Fast");
}

} // namespace Highfold
