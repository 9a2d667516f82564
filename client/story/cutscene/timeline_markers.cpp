/*
 * Passes a marker's value to a component on the same object: a trigger to the animator, an angle
 * to the wheel. Markers of other types are ignored.
 */
#include "client/story/cutscene/timeline_markers.h"

#include "client/framework/widgets/wheel_control.h"
#include "engine/motion/animator.h"

namespace Highfold {

void TriggerAnimation::markerPassed(Engine::Director&, Engine::Marker& marker) {
    if (const auto* animation = Engine::as<TriggerAnimationMarker>(&marker)) {
        get<Engine::Animator>()->setTrigger(animation->trigger);
    } else if (const auto* angle = Engine::as<SetAngleMarker>(&marker)) {
        get<WheelControl>()->angle = angle->newAngle;
    }
}

} // namespace Highfold
