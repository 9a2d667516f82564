/*
 * Dresses the sphere and its outline by match group, and scales the visuals root while the booster
 * is charged. One tween handle holds the pulse, so that a new charge, the activation and the
 * disposal can each end it before they go on.
 */
#include "client/piece_visuals/boosters/lightning_booster_animation_visuals.h"

#include "client/framework/tasks/game_time_manager.h"

#include <algorithm>

namespace Dunmere {

void LightningBoosterAnimationVisuals::PostInit(MatchGroup group) {
    BoosterAnimationVisuals::PostInit(group);
    const auto config = std::ranges::find(m_groupConfigs, group, &GroupConfig::group);
    // A group without an entry leaves both renderers as they are.
    if (config == m_groupConfigs.end()) return;
    m_sphereRenderer->setSharedMaterial(config->material);
    m_outlineRenderer->colour = config->outline;
}

void LightningBoosterAnimationVisuals::Dispose(bool immediate) {
    m_chargedTween.cancel();
    BoosterAnimationVisuals::Dispose(immediate);
}

Task LightningBoosterAnimationVisuals::CoCharged() {
    // Without this, an earlier pulse would go on scaling the same root.
    m_chargedTween.cancel();
    m_visualsRoot->setLocalScale(Vector3(1, 1, 1) * 1.1f);
    m_chargedTween = Tween::scale(m_visualsRoot, Vector3(1, 1, 1) * 0.8f, 0.2f)
                         .ease(Ease::InOutSine)
                         .pingPong()
                         .on(GameTimeManager::GameGridClock());
    co_return;
}

// Not a coroutine itself: the pulse ends at the call, and the base supplies the task.
Task LightningBoosterAnimationVisuals::CoActivated(BoosterCombinations combination, bool willActivateAgain) {
    m_chargedTween.cancel();
    Tween::scale(m_visualsRoot, {1, 1, 1}, 0.2f).on(GameTimeManager::GameGridClock());
    return BoosterAnimationVisuals::CoActivated(combination, willActivateAgain);
}

} // namespace Dunmere
