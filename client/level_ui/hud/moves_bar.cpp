#include "client/level_ui/hud/moves_bar.h"

#include "client/board_view/effects/shared_particle_system_cache.h"
#include "client/board_view/grid_view.h"
#include "client/board_view/pooled_instance.h"
#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/signals/ingame_events.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"

#include <cmath>
#include <numbers>

namespace Dunmere {

namespace Ingame = GameEvents::Ingame;

void MovesBar::OnAwake() {
    Signals::Register<Ingame::LevelLoaded, &MovesBar::LevelLoaded>(this);
    Signals::Register<Ingame::MovesUpdated, &MovesBar::MovesUpdated>(this);
}

void MovesBar::LevelLoaded() { MovesUpdated(int(GameScene::Instance()->GameStateManager()->GetTurnsLeft())); }

Running MovesBar::TweenMoveToGrid(Vector3 position) {
    return RunGameUICoroutine(object(), CoTweenMoveToGrid(position));
}

Task MovesBar::CoTweenMoveToGrid(Vector3 position) {
    const auto board = GameScene::Instance()->GridView();
    const auto clock = GameTimeManager::GameUIClock();
    PooledInstance trail(m_movesToBoostersTrailFx);
    trail.StayFor(0.5f, clock);
    const auto place = trail.Object()->transform();
    AudioWrappers::Core::AudioWrapper::Post("SFX/UI/LevelCompleteTurnToBooster");
    place->setParent(board->transform());
    place->setLocalScale({1, 1, 1});
    place->setPosition(m_label->transform()->position());
    const Vector3 start = place->position();
    const auto fly = [=](float t) { // it sags on its way
        place->setPosition(mix(start, position, t) - Vector3(0, 5 * std::sin(std::numbers::pi_v<float> * t)));
    };
    const auto flight = Tween::value(place, 0, 1, 0.5f).ease(Ease::InSine).on(clock).onUpdate(fly);
    co_yield Co::Wait(flight);
    SharedParticleSystemCache::Instance()->Emit(m_movesToBoostersHitFx, position, clock);
}

} // namespace Dunmere
