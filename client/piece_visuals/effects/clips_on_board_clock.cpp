#include "client/piece_visuals/effects/clips_on_board_clock.h"

#include "client/framework/tasks/game_time_manager.h"
#include "engine/motion/clip_player.h"

namespace Dunmere {

void ClipsOnBoardClock::update() {
    const auto player = get<Engine::ClipPlayer>();
    if (!player || !player->isPlaying()) return;
    bool isPaused = false;
    const float pace = GameTimeManager::GameGridClock()->GetCumulativeTimeScale(isPaused);
    for (const auto& state : player->states()) state->speed = speed * pace;
}

} // namespace Dunmere
