/*
 * Ties a piece's effects, sounds and animation speed to the board. FollowBoardClock subscribes to
 * the board's clock and Dispose ends the subscription, so each piece needs both. The skin name and
 * the hit points kept here choose the effects for a collection and for a hit.
 */
#include "client/board_view/visuals/animated_visuals.h"

#include "client/board_view/views/element_view.h"
#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/world/level_tutorials/ftue_highlighter.h"

#include <algorithm>

namespace Dunmere {

using AudioWrappers::Core::AudioWrapper;

using ScaleListener = Engine::Event<float, bool>::Listener;

void AnimatedVisuals::FollowBoardClock() {
    auto* const clock = GameTimeManager::GameGridClock();
    bool isPaused = false;
    // The listener hears later changes only, so the present scale is passed on at once.
    // UpdateTimeScale must therefore be ready to work by now.
    UpdateTimeScale(clock->GetCumulativeTimeScale(isPaused));
    clock->OnTimeScaleChanged.add(ScaleListener::of<&AnimatedVisuals::TimeScaleChanged>(this));
}

void AnimatedVisuals::Dispose(bool immediate) {
    ++m_life;
    m_skinName.clear();
    GameTimeManager::GameGridClock()->OnTimeScaleChanged.remove(
        ScaleListener::of<&AnimatedVisuals::TimeScaleChanged>(this));
    Visuals::Dispose(immediate);
}

// A last hit that leaves 0 is kept as 1.
void AnimatedVisuals::SetHitPoints(int hitPointsLeft) { m_hitPointsLeft = std::max(hitPointsLeft, 1); }

bool AnimatedVisuals::IsLiftedByTutorial() const {
    const auto highlighter = m_view ? m_view->get<FTUEHighlighter>() : nullptr;
    return highlighter && highlighter->IsHighlighted();
}

void AnimatedVisuals::ShowHit(int hitPointsLeft) {
    AudioWrapper::Post(m_damagedAudioEvent, m_view->object());
    // Comes before the new number: a hit from 3 to 2 chooses its effects by 3.
    CreateHitFx();
    SetHitPoints(hitPointsLeft);
}

void AnimatedVisuals::ShowCollected() {
    CreateCollectFx();
    AudioWrapper::Post(m_collectedAudioEvent, m_view->object());
}

void AnimatedVisuals::CreateIdleFx() { RenewIdleFx(m_createdIdleFx, m_idleFx, transform()); }

void AnimatedVisuals::CreateHitFx() {
    EmitFx(ChooseHitFx(m_hpHitFx, m_hitFx, m_hitPointsLeft), m_visualsRoot->position());
}

void AnimatedVisuals::CreateCollectFx() {
    // The first entry for the current skin counts; a skin without one shows nothing.
    const auto found = std::find_if(m_collectFx.begin(), m_collectFx.end(),
                                    [this](const ArmatureVisualsCollectFX& fx) { return fx.skin == m_skinName; });
    if (found != m_collectFx.end()) EmitFx(found->blueprints, m_visualsRoot->position());
}

} // namespace Dunmere
