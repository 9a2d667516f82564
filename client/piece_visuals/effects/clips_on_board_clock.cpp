/*
 * Writes the speed anew at every update, so values set elsewhere do not last.
 */
#include "client/piece_visuals/effects/clips_on_board_clock.h"

#include "client/framework/tasks/game_time_manager.h"
#include "engine/motion/animator.h"
#include "engine/motion/clip_player.h"

namespace Dunmere {

void ClipsOnBoardClock::update() {
    bool isPaused = false;
    // A speed of 2 on a board at half pace gives 1.
    const float pace = speed * GameTimeManager::GameGridClock()->GetCumulativeTimeScale(isPaused);
    if (const auto animator = get<Engine::Animator>()) animator->speed = pace;
    if (const auto player = get<Engine::ClipPlayer>(); player && player->isPlaying()) {
        for (const auto& state : player->states()) state->speed = pace;
    }
}

} // namespace Dunmere
