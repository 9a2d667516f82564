/*
 * Moves the visuals root along a double loop with one tween on the board clock, and lets the
 * caller wait for it.
 */
#include "client/piece_visuals/boosters/fever_tween_visuals.h"

#include "client/board_view/views/element_view.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/game_time_manager.h"

#include <cmath>
#include <numbers>

namespace Dunmere {

Task FeverTweenVisuals::CoStoppedSpinning() {
    // The origin is read once, before the tween. Radius is 0 at both ends and 0.25 at t = 0.5, so
    // the piece returns to its place.
    const auto place = [root = m_visualsRoot, origin = m_visualsRoot->localPosition()](float t) {
        const float phase = t * std::numbers::pi_v<float>;
        const float radius = 0.25f * std::sin(phase), angle = 4 * phase; // two turns
        root->setLocalPosition(origin + Vector3(std::cos(angle), std::sin(angle), 0) * radius);
    };
    const Tween spiral =
        Tween::value(m_view, 0, 1, 1).delay(m_spinStopDelay).on(GameTimeManager::GameGridClock()).onUpdate(place);
    co_yield Co::Wait(spiral);
}

} // namespace Dunmere
