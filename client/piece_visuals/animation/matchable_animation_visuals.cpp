#include "client/piece_visuals/animation/matchable_animation_visuals.h"

#include "client/board_view/grid_view.h"
#include "client/board_view/views/grid_object_view.h"
#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/level_ui/hud/hud_objective_list.h"
#include "client/playback/grid_object_consumption.h"

namespace Dunmere {

using AudioWrappers::Core::AudioWrapper;

void MatchableAnimationVisuals::Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) {
    TweenVisuals::Init(view, visualsRoot, isOverlay);
    m_indexInMatch = 0;
    m_createdBooster = false;
}

Tween MatchableAnimationVisuals::Scale(float scale, float seconds, Ease ease) {
    m_glow.cancel();
    m_scale.cancel();
    m_scale =
        Tween::scale(m_visualsRoot, Vector3(1, 1, 1) * scale, seconds).ease(ease).on(GameTimeManager::GameGridClock());
    return m_scale;
}

// A touched piece breathes.
Task MatchableAnimationVisuals::CoStartGlow() {
    if (m_glow.isRunning()) co_return;
    m_glow = Tween::scale(m_visualsRoot, {1.12f, 1.12f, 1}, 0.25f)
                 .ease(Ease::InOutSine)
                 .pingPong()
                 .on(GameTimeManager::GameGridClock());
}

Task MatchableAnimationVisuals::CoStopGlow() {
    if (m_glow.isRunning()) Scale(1, 0.1f, Ease::OutSine);
    co_return;
}

// Those that become a booster swell on their way to it.
Task MatchableAnimationVisuals::CoMatched(int indexInMatch) {
    StopSuggest();
    m_indexInMatch = indexInMatch;
    if (m_matchDuration <= 0) co_return;
    AudioWrapper::Post("SFX/Gameplay/TileMatch");
    const Tween swell = Scale(1.25f, m_matchDuration, Ease::OutBack);
    if (!m_createdBooster) co_yield Co::Wait(swell);
}

Task MatchableAnimationVisuals::CoSuggest(std::optional<Point> target) {
    StopSuggest();
    AudioWrapper::Post("SFX/Gameplay/TileSuggestion");
    const Point from = m_view->Position();
    const Vector3 way =
        target ? Vector3(float(target->x - from.x), float(target->y - from.y)) * 0.25f : Vector3(0, 0.13f);
    m_hop = Tween::moveLocal(m_visualsRoot, way, 0.2f)
                .ease(target ? Ease::InOutSine : Ease::InOutBounce)
                .pingPong(4)
                .on(GameTimeManager::GameGridClock());
    co_yield Co::Wait(m_hop);
}

void MatchableAnimationVisuals::StopSuggest() {
    if (!m_hop.isRunning()) return;
    m_hop.cancel();
    m_visualsRoot->setLocalPosition({});
}

Task MatchableAnimationVisuals::CoCollected() {
    StopSuggest();
    const Ref<GridObjectView> view = Engine::as<GridObjectView>(m_view);
    view->SetDisposedManually(true);
    if (!view->Consumers().empty()) return CoConsumed();
    const Ref<HudObjectiveItem> item = view->GetHudObjectiveItem();
    RunGameUICoroutine(object(), item && !item->IsCompleted() ? CoTweenToHud(item) : CoCleared());
    return Visuals::CoCollected();
}

// Several that leave a new booster go one after another.
Task MatchableAnimationVisuals::CoTweenToHud(Ref<HudObjectiveItem> item) {
    const Ref<GridObjectView> view = Engine::as<GridObjectView>(m_view);
    {
        const GridView::ObjectiveFlight registered(view->GridView(), object());
        if (m_createdBooster) co_yield Co::Wait(m_collectDelay * float(m_indexInMatch));
        Scale(1, 0.2f, Ease::InOutSine);
        const auto flying = m_visualsRoot->object();
        const auto flight =
            RunGameUICoroutine(flying, CoTweenToUI(view->GridView(), flying, item->TweenTarget()->object(), 1,
                                                   CollectTweenType::Normal, 1));
        co_yield Co::Wait(flight);
    }
    item->AddProgress(view->ObjectiveValue(), true);
    view->GridView()->DestroyGridObjectView(view->id);
}

Task MatchableAnimationVisuals::CoConsumed() {
    const Ref<GridObjectView> view = Engine::as<GridObjectView>(m_view);
    const auto consumptions = std::exchange(view->Consumers(), {});
    if (const Ref<GridObjectView> first = consumptions.front()->Consumer()) {
        m_glow.cancel();
        m_scale.cancel();
        const auto flight = RunGameUICoroutine(object(), CoTweenToConsumer(m_visualsRoot->object(), first, 1));
        co_yield Co::Wait(flight);
    }
    for (const auto& consumption : consumptions) {
        if (const auto consumer = consumption->Consumer()) {
            RunGameGridCoroutine(consumer->object(), consumer->CoConsumedObject(view->ObjectiveValue()));
        }
        consumption->Run();
    }
    const Ref<HudObjectiveItem> item = view->GetHudObjectiveItem();
    if (item && !item->IsCompleted()) item->AddProgress(view->ObjectiveValue(), false);
    RunGameUICoroutine(object(), CoCleared());
}

Task MatchableAnimationVisuals::CoCleared() {
    if (!m_createdBooster) { // otherwise it has become the booster
        const Tween shrink = Scale(0, m_clearDuration, Ease::InSine);
        co_yield Co::Wait(shrink);
    }
    m_view->GridView()->DestroyGridObjectView(Engine::as<GridObjectView>(m_view)->id);
}

} // namespace Dunmere
