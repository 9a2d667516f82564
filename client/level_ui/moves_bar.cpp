/*
 * Keeps the label of remaining moves current through two signals: a loaded level makes it read the
 * first count from the game state, and each later update brings its own.
 */
#include "client/level_ui/moves_bar.h"

#include "client/framework/co.h"
#include "client/framework/coroutine_extensions.h"
#include "client/framework/ingame_events.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"

namespace Dunmere {

using Kesmar::Signals;
namespace Ingame = GameEvents::Ingame;

void MovesBar::OnAwake() {
    Signals::Register<Ingame::LevelLoaded>(Ingame::LevelLoaded::Listener::of<&MovesBar::LevelLoaded>(this));
    Signals::Register<Ingame::MovesUpdated>(Ingame::MovesUpdated::Listener::of<&MovesBar::MovesUpdated>(this));
}

void MovesBar::LevelLoaded() { MovesUpdated(int(GameScene::Instance()->GameStateManager()->GetTurnsLeft())); }

// The flight is a plain wait of 0.2 seconds, and the target position is not used.
static Kesmar::Task CoFly() { co_yield Kesmar::Co::Wait(0.2f); }

std::shared_ptr<Kesmar::Coroutine> MovesBar::TweenMoveToGrid(Engine::Vector3) {
    return RunGameUICoroutine(object(), CoFly());
}

} // namespace Dunmere
