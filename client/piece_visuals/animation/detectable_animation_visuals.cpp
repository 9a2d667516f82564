/*
 * Runs the detected and collected shows of a piece as tasks beside those its callers wait for.
 * CoDetected starts its show and returns, and m_isPlayingDetected tells the other methods about
 * it: falls then leave the animation alone, and CoCollected holds back until the flag is cleared.
 * CoCollected in turn starts CoFinishCollected, which waits for the opening, flies the piece to
 * its objective and destroys the view.
 */
#include "client/piece_visuals/animation/detectable_animation_visuals.h"

#include "client/board_view/grid_view.h"
#include "client/board_view/views/grid_object_view.h"
#include "client/board_view/visuals/tween_visuals.h"
#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/level_ui/hud/hud_objective_list.h"

// The tasks that nobody waits for run on this look or its view, so none of them outlives the piece.

namespace Dunmere {

void DetectableAnimationVisuals::Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) {
    AnimationVisuals::Init(view, visualsRoot, isOverlay);
    // A show cut short by the end of the last life would leave this set, and CoCollected would
    // then wait without end.
    m_isPlayingDetected = false;
    m_skeletonAnimation->state().told.add(
        SkeletonListener::of<&DetectableAnimationVisuals::HandleAnimationStateEvent>(this));
}

void DetectableAnimationVisuals::Dispose(bool immediate) {
    m_skeletonAnimation->state().told.remove(
        SkeletonListener::of<&DetectableAnimationVisuals::HandleAnimationStateEvent>(this));
    AnimationVisuals::Dispose(immediate);
}

void DetectableAnimationVisuals::HandleAnimationStateEvent(Engine::TrackEntry::Ptr,
                                                           const Engine::SkeletonData::Event& event) {
    if (event.name == m_eventName && m_explosionFx) EmitFx({m_explosionFx}, m_visualsRoot->position());
}

// It goes on falling meanwhile.
Task DetectableAnimationVisuals::CoDetected() {
    RunGameGridCoroutine(object(), CoRunDetected());
    co_return;
}

Task DetectableAnimationVisuals::CoRunDetected() {
    AudioWrappers::Core::AudioWrapper::Post("sfx/gameplay/suitcase_collected");
    m_isPlayingDetected = true;
    const Running detected = RunGameGridCoroutine(object(), AnimationVisuals::CoDetected());
    co_yield Co::WaitOrContinue(detected);
    m_isPlayingDetected = false;
}

void DetectableAnimationVisuals::CascadeStarted() {
    if (!m_isPlayingDetected) AnimationVisuals::CascadeStarted();
}

Task DetectableAnimationVisuals::CoCascaded() {
    // Goes past the override of AnimationVisuals to the base, so that override cannot disturb the
    // show.
    return m_isPlayingDetected ? Visuals::CoCascaded() : AnimationVisuals::CoCascaded();
}

Task DetectableAnimationVisuals::CoCollected() {
    // CoFinishCollected destroys the view by its id, as it is still needed after this task has
    // ended.
    Engine::as<GridObjectView>(m_view)->SetDisposedManually(true);
    {
        // There is no yield between the end of this block and the start of CoFinishCollected,
        // which registers again.
        const GridView::ObjectiveFlight registered(m_view->GridView(), object());
        while (m_isPlayingDetected) co_yield nullptr;
    }
    // Comes before the root's position is read for EmitFx, as a hop may have moved it.
    CancelHop();
    const Running activated = SetAnimation(m_animations.activated, false);
    EmitFx(m_activationFx, m_visualsRoot->position());
    RunGameGridCoroutine(m_view->object(), CoFinishCollected(activated));
    // The caller goes on after 0.15 seconds, while the opening, the delay and the flight are left
    // to the other task.
    co_yield Co::Wait(0.15f);
}

Task DetectableAnimationVisuals::CoFinishCollected(Running activatedCo) {
    const Ref<GridObjectView> view = Engine::as<GridObjectView>(m_view);
    const GridView::ObjectiveFlight registered(view->GridView(), object()); // the level must not end under it
    co_yield Co::WaitOrContinue(activatedCo);
    co_yield Co::Wait(m_collectDelay);
    const Running collected = RunGameGridCoroutine(view->object(), AnimationVisuals::CoCollected());
    co_yield Co::WaitOrContinue(collected);
    // With no objective or a completed one there is no flight and no progress; the view just goes.
    if (const Ref<HudObjectiveItem> item = view->GetHudObjectiveItem(); item && !item->IsCompleted()) {
        const Running flight = RunGameGridCoroutine(view->object(), CoTweenToHud(item));
        co_yield Co::WaitOrContinue(flight);
    }
    view->GridView()->DestroyGridObjectView(view->id);
}

Task DetectableAnimationVisuals::CoTweenToHud(Ref<HudObjectiveItem> objectiveItem) {
    const Ref<Engine::SceneObject> flying = m_visualsRoot->object();
    const Running flight = RunGameUICoroutine(
        flying, TweenVisuals::CoTweenToUI(m_view->GridView(), flying, objectiveItem->TweenTarget()->object(), 1,
                                          TweenVisuals::CollectTweenType::Normal, 1));
    co_yield Co::Wait(flight);
    // The item may have gone during the flight, so it is checked again.
    if (objectiveItem) objectiveItem->AddProgress(Engine::as<GridObjectView>(m_view)->ObjectiveValue(), false);
}

} // namespace Dunmere
