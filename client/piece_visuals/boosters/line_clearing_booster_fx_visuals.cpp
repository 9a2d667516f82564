/*
 * Sends effects from the piece in opposite directions at once and waits until they have arrived.
 * Each flight takes a pooled instance, places it under the board and moves it on the board clock.
 * The flights run as coroutines on the object of the visuals root.
 */
#include "client/piece_visuals/boosters/line_clearing_booster_fx_visuals.h"

#include "client/board_view/grid_view.h"
#include "client/board_view/pooled_instance.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/piece_visuals/boosters/booster_view.h"

namespace Dunmere {

Task LineClearingBoosterFXVisuals::CoActivated(BoosterCombinations, bool) {
    // From column 4 the ends lie at 19 and -11. The distance is the same on either side, so the
    // effects fly equally fast.
    constexpr int Reach = 15; // in cells: beyond the edge of any board
    const bool isRotated = Engine::as<BoosterView>(m_view)->IsRotated();
    const Point row{Reach, 0}, column{0, Reach};
    Kesmar::CoroutineList flights;
    const auto sweep = [&](SceneObject blueprint, Point way) {
        // An effect that is not set is left out; with neither set, the activation ends at once.
        if (!blueprint) return;
        for (const Point end : {m_view->Position() + way, m_view->Position() - way}) {
            flights.push_back(RunGameGridCoroutine(m_visualsRoot->object(), CoFireObject(blueprint, end.x, end.y)));
        }
    };
    // A turned piece swaps the axes: its horizontal effect then runs along the column.
    sweep(m_horizontalClearFx, isRotated ? column : row);
    sweep(m_verticalClearFx, isRotated ? row : column);
    if (!flights.empty()) co_yield Co::Wait(flights);
}

Task LineClearingBoosterFXVisuals::CoFireObject(SceneObject blueprint, int x, int y) {
    PooledInstance effect(blueprint);
    effect.StayFor(2, GameTimeManager::DefaultClock());
    const Vector3 start = m_view->transform()->localPosition();
    const auto place = effect.Object()->transform();
    place->setParent(m_view->GridView()->transform());
    place->setLocalPosition(start);
    Vector3 target = m_view->GridView()->PointToPosition(x, y);
    // Keeps the flight at the depth of the piece.
    target.z = start.z;
    const Tween flight = Tween::moveLocal(place, target, m_moveDuration).on(GameTimeManager::GameGridClock());
    co_yield Co::Wait(flight);
}

} // namespace Dunmere
