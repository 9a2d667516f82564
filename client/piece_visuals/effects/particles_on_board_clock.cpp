/*
 * Moves the particle system beside it on by hand, each frame by the time step of the board clock.
 */
#include "client/piece_visuals/effects/particles_on_board_clock.h"

#include "client/framework/tasks/game_time_manager.h"
#include "engine/drawing/particles/particle_system.h"

namespace Dunmere {

void ParticlesOnBoardClock::update() {
    get<Engine::ParticleSystem>()->simulate(GameTimeManager::GameGridClock()->Dt(), false, false);
}

} // namespace Dunmere
