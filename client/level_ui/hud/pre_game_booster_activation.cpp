/*
 * Plays the booster's clip and then sends a trail to the spawn points, all at the same time. Init
 * must come before Animate, because the flights take their parent and targets from m_gridView. The
 * Running that Animate returns covers both the clip and the flights.
 */
#include "client/level_ui/hud/pre_game_booster_activation.h"

#include "client/board_view/grid_view.h"
#include "client/board_view/pooled_instance.h"
#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/level_ui/inventory/pre_game_booster_data.h"

#include <cmath>
#include <numbers>

namespace Dunmere {

void PreGameBoosterActivation::Init(Ref<GridView> gridView, const std::string& id) {
    m_gridView = gridView;
    SetTagContent("icon", Data::PreGameBoosterData::Find(id)->Icon());
}

Running PreGameBoosterActivation::Animate() {
    AudioWrappers::Core::AudioWrapper::Post("SFX/UI/PreGameBoosterPopup");
    return RunGameGridCoroutine(object(), CoAnimate());
}

Task PreGameBoosterActivation::CoAnimate() {
    m_animator->play();
    co_yield Co::Wait(m_animator);
    Kesmar::CoroutineList flights;
    for (const Point point : m_spawnPoints) flights.push_back(RunGameGridCoroutine(object(), CoFly(point)));
    co_yield Co::Wait(flights);
}

// In an arc that is highest halfway.
Task PreGameBoosterActivation::CoFly(Point point) {
    PooledInstance trail(m_trailFx);
    trail.StayFor(1, GameTimeManager::GameGridClock());
    const auto place = trail.Object()->transform();
    place->setParent(m_gridView->transform());
    place->setPosition(transform()->position());
    place->setLocalScale({1, 1, 1});
    // Placed in the world first and read back as a local position, so that start and target are
    // both in the grid's space.
    const Vector3 start = place->localPosition(), target = m_gridView->PointToPosition(point) + Vector3(0, 0, 5);
    // A target 8 units higher or lower gives 8 * 0.5 + 3 = 7; a level flight still rises by 3.
    const float height = std::abs(target.y - start.y) * 0.5f + 3;
    const auto fly = [=](float t) {
        place->setLocalPosition(Engine::mix(start, target, t));
        // The lift is added to the straight path that was just set anew, so it does not pile up
        // from frame to frame.
        place->setPosition(place->position() + Vector3(0, height * std::sin(std::numbers::pi_v<float> * t)));
    };
    const Tween flight = Tween::value(place, 0, 1, 0.5f).on(GameTimeManager::GameGridClock()).onUpdate(fly);
    co_yield Co::Wait(flight);
}

} // namespace Dunmere
