/*
 * Tweens the visuals root of a piece for touch, hint and collection. The tweens kept as fields
 * tell whether a glow or a hop is running, so that each can be stopped on its own. Collection
 * takes one of two ways: the ordinary one of TweenVisuals or, when consumers are registered, a
 * flight to the first of them.
 */
#include "client/piece_visuals/matchable_animation_visuals.h"

#include "client/board_view/views/grid_object_view.h"
#include "client/framework/audio_wrapper.h"
#include "client/framework/co.h"
#include "client/framework/coroutine_extensions.h"
#include "client/framework/game_time_manager.h"
#include "client/level_ui/hud_objective_list.h"
#include "client/playback/grid_object_consumption.h"

namespace Dunmere {

using AudioWrappers::Core::AudioWrapper;
using Engine::Ease;
using Engine::Tween;
using Engine::Vector3;
using Kesmar::Co;
using Task = Kesmar::Task;

// A touched piece breathes.
Task MatchableAnimationVisuals::CoStartGlow() {
    if (m_glow.isRunning()) co_return;
    m_glow = Tween::scale(m_visualsRoot, {1.12f, 1.12f, 1}, 0.25f)
                 .ease(Ease::InOutSine)
                 .pingPong()
                 .on(GameTimeManager::GameGridClock());
}

Task MatchableAnimationVisuals::CoStopGlow() {
    if (!m_glow.isRunning()) co_return;
    m_glow.cancel();
    // Cancelling leaves the scale where it was, so a short tween brings it back to 1.
    const Tween rest = Tween::scale(m_visualsRoot, {1, 1, 1}, 0.1f).on(GameTimeManager::GameGridClock());
    co_yield Co::Wait(rest);
}

Task MatchableAnimationVisuals::CoMatched(int indexInMatch) {
    if (indexInMatch == 0) AudioWrapper::Post("SFX/Gameplay/TileMatch"); // once for them all
    return TweenVisuals::CoMatched(indexInMatch);
}

Task MatchableAnimationVisuals::CoSuggest(std::optional<Point> target) {
    StopSuggest();
    if (target) AudioWrapper::Post("SFX/Gameplay/TileSuggestion");
    // Without a target it hops upwards. The goal is 0.14 of the way: from (2,3) to (3,3) that is
    // 0.14 along x.
    const Point from = m_view->Position(), to = target.value_or(Point(from.x, from.y + 1));
    const Vector3 way(float(to.x - from.x), float(to.y - from.y));
    m_hop = Tween::moveLocal(m_visualsRoot, way * 0.14f, 0.22f)
                .ease(Ease::InOutSine)
                .pingPong(4)
                .on(GameTimeManager::GameGridClock());
    co_yield Co::Wait(m_hop);
}

void MatchableAnimationVisuals::StopSuggest() {
    if (!m_hop.isRunning()) return;
    m_hop.cancel();
    // A hop cut short would leave the piece off its place.
    m_visualsRoot->setLocalPosition({});
}

Task MatchableAnimationVisuals::CoCollected() {
    StopSuggest();
    return Engine::as<GridObjectView>(m_view)->Consumers().empty() ? TweenVisuals::CoCollected() : CoConsumed();
}

Task MatchableAnimationVisuals::CoConsumed() {
    Reset();
    const Engine::Ref<GridObjectView> view = Engine::as<GridObjectView>(m_view);
    view->SetDisposedManually(true);
    // Taken out of the view, so that none is run twice. CoCollected has checked that the list is
    // not empty, which front() needs.
    const auto consumptions = std::exchange(view->Consumers(), {});
    if (const Engine::Ref<GridObjectView> first = consumptions.front()->Consumer()) {
        const auto flight = RunGameUICoroutine(object(), CoTweenToConsumer(m_visualsRoot->object(), first, 1));
        co_yield Co::Wait(flight);
    }
    for (const auto& consumption : consumptions) {
        if (const auto consumer = consumption->Consumer()) {
            RunGameGridCoroutine(consumer->object(), consumer->CoConsumedObject(view->ObjectiveValue()));
        }
        // Runs even when the consumer is gone.
        consumption->Run();
    }
    const Engine::Ref<HudObjectiveItem> item = view->GetHudObjectiveItem();
    // Once for the piece, however many consumers it had.
    if (item && !item->IsCompleted()) item->AddProgress(view->ObjectiveValue(), false);
    Collected();
}

} // namespace Dunmere
