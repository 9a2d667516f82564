/*
 * Plays a coloured piece through glow, match and collection. CoMatched notes the place in the
 * match and shows the hit; CoCollected then picks one of three ends: CoConsume, CoTweenToHud or
 * CoCleared. The three flags for the glow let the glow routines, which overlap in time, see each
 * other and give way once the piece is matched or collected. CreatedBooster has to come before
 * CoMatched and CoCollected to have its effect on the layers and on the fan.
 */
#include "client/piece_visuals/animation/matchable_animation_visuals.h"

#include "base/fields.h"
#include "base/text.h"
#include "client/board_view/grid_view.h"
#include "client/board_view/views/tile_view.h"
#include "client/board_view/visuals/tween_visuals.h"
#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/level_ui/hud/hud_objective_list.h"
#include "client/playback/grid_object_consumption.h"
#include "core/board/config/piece_types.h"
#include "engine/drawing/scene/camera.h"

#include <cmath>
#include <numbers>

namespace Dunmere {

using AudioWrappers::Core::AudioWrapper;

void MatchableAnimationVisuals::Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) {
    AnimationVisuals::Init(view, visualsRoot, isOverlay);
    // Init begins a new life of the visuals, so nothing of an earlier match or glow may remain.
    m_indexInMatch = -1;
    m_canAnimateGlow = true;
    m_createdBooster = m_isGlowing = m_isStoppingGlow = false;
}

void MatchableAnimationVisuals::PostInit(MatchGroup group) {
    if (m_autoSkin) SetSkin(Base::lower(Base::enumName(group)));
    AnimationVisuals::PostInit(group);
}

Task MatchableAnimationVisuals::CoStartGlow() {
    if (!m_canAnimateGlow || m_isGlowing) co_return;
    m_isGlowing = true;
    const Running starting = SetAnimation(m_animations.startGlow, true);
    co_yield Co::WaitOrContinue(starting);
    // The wait may have let in a match, a collection or CoStopGlow, so the flags are read again;
    // otherwise the glowing animation would replace theirs.
    if (m_canAnimateGlow && m_isGlowing && !m_isStoppingGlow) SetAnimation(m_animations.glowing, false);
}

Task MatchableAnimationVisuals::CoStopGlow() {
    if (!m_canAnimateGlow || !m_isGlowing || m_isStoppingGlow) co_return;
    // m_isGlowing stays true until the interlude is over, so a CoStartGlow in the meantime returns
    // without effect and has to be asked for again afterwards.
    m_isStoppingGlow = true;
    const Running stopping = RunGameGridCoroutine(object(), CoInterlude(m_animations.stopGlow, true));
    co_yield Co::WaitOrContinue(stopping);
    m_isGlowing = m_isStoppingGlow = false;
}

Task MatchableAnimationVisuals::CoMatched(int indexInMatch) {
    CancelHop();
    m_canAnimateGlow = false;
    m_indexInMatch = indexInMatch;
    if (!m_createdBooster) SetSortingLayer("MatchCollect");
    SetSortingOrder(indexInMatch + 1);
    CreateHitFx();
    AudioWrapper::Post("SFX/Gameplay/TileMatch");
    const Running matched = SetAnimation(m_animations.matched, true);
    co_yield Co::WaitOrContinue(matched);
    if (Engine::as<TileView>(m_view)->WillBeCollected()) {
        SetSortingLayer("GridUIOverlay"); // where it flies, and its shards stay behind
    }
    CreateCollectFx();
}

Task MatchableAnimationVisuals::CoSuggest(std::optional<Point> target) {
    AudioWrapper::Post("SFX/Gameplay/TileSuggestion");
    return AnimationVisuals::CoSuggest(target);
}

// No coroutine itself: its body runs at the call, and the task it returns is that of the chosen
// end.
Task MatchableAnimationVisuals::CoCollected() {
    CancelHop();
    m_canAnimateGlow = false;
    const Ref<GridObjectView> view = Engine::as<GridObjectView>(m_view);
    view->SetDisposedManually(true);
    // Below zero means that CoMatched has not run, so the effects it would have shown are made up
    // for here.
    if (m_indexInMatch < 0) {
        CreateHitFx();
        CreateCollectFx();
    }
    if (!view->Consumers().empty()) return CoConsume();
    const Ref<HudObjectiveItem> item = view->GetHudObjectiveItem();
    if (!item || item->IsCompleted()) {
        if (m_indexInMatch >= 0 && !m_createdBooster) SetSortingLayer("MatchCollect"); // its shards stay before it
        return CoCleared();
    }
    RunGameGridCoroutine(view->object(), CoTweenToHud(item));
    return Visuals::CoCollected(); // the board does not wait for the flight
}

// The first goes straight up, the others to its right and left in turn.
Task MatchableAnimationVisuals::CoTweenToFan() {
    const FanAnimationConfig& fan = m_fanAnimation;
    const int index = m_indexInMatch;
    if (index > 0) co_yield Co::Wait(fan.delay * float(index));
    // Indexes 0, 1, 2, 3, 4 become steps 0, -1, 1, -2, 2. With a spacing of 30, index 1 gives -30
    // degrees, and so an offset of 0.5 to the right and 0.87 up for a distance of 1.
    const int step = index % 2 == 0 ? index / 2 : -(index + 1) / 2;
    const float angle = fan.spacing * float(step) * std::numbers::pi_v<float> / 180;
    const float height = Engine::Camera::main()->worldToViewport(m_view->transform()->position()).y;
    const float distance = height >= fan.screenTopThreshold ? fan.screenTopDistance : fan.distance;
    const Vector3 to = m_visualsRoot->localPosition() + Vector3(-std::sin(angle), std::cos(angle)) * distance;
    const Tween move =
        Tween::moveLocal(m_visualsRoot, to, fan.duration).ease(Ease::OutBack).on(GameTimeManager::GameGridClock());
    co_yield Co::Wait(move);
}

Task MatchableAnimationVisuals::CoTweenToHud(Ref<HudObjectiveItem> item) {
    const Ref<GridObjectView> view = Engine::as<GridObjectView>(m_view);
    const GridView::ObjectiveFlight registered(view->GridView(), object()); // until it has counted
    SetAnimation(m_animations.collected, true);
    if (m_createdBooster && m_indexInMatch >= 0) {
        const Running fan = RunGameGridCoroutine(view->object(), CoTweenToFan());
        co_yield Co::Wait(fan);
    }
    const Running flight = TweenVisuals::FlyToObjective(*view, m_visualsRoot->object(), *item);
    co_yield Co::Wait(flight);
    TweenVisuals::CountAndRemove(*view, item);
}

// It flies to the first consumer only, but all of them count it.
Task MatchableAnimationVisuals::CoConsume() {
    const Ref<GridObjectView> view = Engine::as<GridObjectView>(m_view);
    const auto consumptions = view->Consumers(); // they stay: the second of a doubled piece needs them too
    SetAnimation(m_animations.collected, true);
    if (m_createdBooster && m_indexInMatch >= 0) {
        const Running fan = RunGameGridCoroutine(view->object(), CoTweenToFan());
        co_yield Co::Wait(fan);
    }
    // CoCollected comes here only with at least one consumption, so there is a front; its consumer
    // may be gone, and then the flight is left out.
    if (const Ref<GridObjectView> first = consumptions.front()->Consumer()) {
        const Ref<Engine::SceneObject> flying = m_visualsRoot->object();
        const Running flight = RunGameUICoroutine(flying, TweenVisuals::CoTweenToConsumer(flying, first, 1));
        co_yield Co::Wait(flight);
    }
    for (const auto& consumption : consumptions) {
        if (const auto consumer = consumption->Consumer()) {
            RunGameGridCoroutine(consumer->object(), consumer->CoConsumedObject(view->ObjectiveValue()));
        }
        // An overlay leaves this to the visuals that are not one, so that a consumption is run
        // once even when two visuals show the piece.
        if (!m_isOverlay) consumption->Run();
    }
    const Ref<HudObjectiveItem> item = view->GetHudObjectiveItem();
    if (item && !item->IsCompleted()) item->AddProgress(view->ObjectiveValue(), false);
    // CoCleared removes the view, so it starts only when the consumers and the objective have had
    // their values from it.
    Kesmar::RunCoroutine(object(), CoCleared());
}

Task MatchableAnimationVisuals::CoCleared() {
    const Running cleared = SetAnimation(m_animations.cleared, true);
    co_yield Co::WaitOrContinue(cleared);
    // Last of all, as it takes away the view to which these visuals belong.
    m_view->GridView()->DestroyGridObjectView(Engine::as<GridObjectView>(m_view)->id);
}

} // namespace Dunmere
