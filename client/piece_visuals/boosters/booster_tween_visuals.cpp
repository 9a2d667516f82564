/*
 * Plays the last activation of a booster as two tweens on the game grid clock, one after the
 * other: 0.7 seconds of punch, then 0.3 seconds of shrinking to nothing. An activation that will
 * be repeated ends at once and leaves the scale alone.
 */
#include "client/piece_visuals/boosters/booster_tween_visuals.h"

#include "client/framework/tasks/co.h"
#include "client/framework/tasks/game_time_manager.h"

namespace Dunmere {

Task BoosterTweenVisuals::CoActivated(BoosterCombinations, bool willActivateAgain) {
    if (willActivateAgain) co_return;
    const auto* const clock = GameTimeManager::GameGridClock();
    const Tween recoil = Tween::scale(m_visualsRoot, {0.5f, 0.5f, 0.5f}, 0.7f).ease(Ease::Punch).on(clock);
    co_yield Co::Wait(recoil);
    const Tween shrink = Tween::scale(m_visualsRoot, {}, 0.3f).ease(Ease::InBack).on(clock);
    co_yield Co::Wait(shrink);
}

} // namespace Dunmere
