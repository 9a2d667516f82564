/*
 * Turns events on the board into skeleton animations. An event asks Show for a Moment, the
 * subclass names the animation for it, and the inherited queue calls Play once the delay is over,
 * which hands it to m_player. Init has to come before PostInit, which already sets a skin and
 * starts the resting animation. A collected piece either flies to its objective or is removed
 * where it stands.
 */
#include "client/board_view/visuals/armature_visuals.h"

#include "client/board_view/grid_view.h"
#include "client/board_view/views/grid_object_view.h"
#include "client/board_view/visuals/tween_visuals.h"
#include "client/framework/graphics/sorting.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/level_ui/hud/hud_objective_list.h"

namespace Dunmere {

void ArmatureVisualsBase::Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) {
    // One set by the template is kept, and so is one found by an earlier Init.
    if (!m_animator) m_animator = getInChildren<DunmereSkeletonAnimation>();
    Visuals::Init(view, visualsRoot, isOverlay);
    m_player.Init(object(), m_animator, m_disableAnimatorWhenNotAnimating);
    m_isSuggesting = false;
    InitAnimations();
    // Sets the time scale at once, which writes to m_animator, so the animator must have been
    // found.
    FollowBoardClock();
    CreateIdleFx();
}

void ArmatureVisualsBase::PostInit(MatchGroup) {
    SetSkin(m_defaultSkinName);
    SetHitPoints(Engine::as<GridObjectView>(m_view)->HitPoints());
    Show(Moment::Rest, true);
}

void ArmatureVisualsBase::Dispose(bool immediate) {
    m_player.Dispose();
    // Also forgets the current request, so a CoDamaged still waiting on its own does not return to
    // rest.
    QueuedVisuals::Dispose(immediate);
}

void ArmatureVisualsBase::SetVisible(bool visible) {
    if (m_animator) m_animator->setEnabled(visible);
}

void ArmatureVisualsBase::SetSortingLayer(const std::string& layer) {
    if (IsLiftedByTutorial()) return;
    for (const auto& renderer : m_animator->Renderers()) renderer->setSortingLayer(layer);
}

void ArmatureVisualsBase::SetSortingOrder(int order) {
    for (const auto& renderer : m_animator->Renderers()) {
        // The parts keep their order among themselves: order 100 with an offset of 2 gives 102.
        renderer->setSortingOrder(order + Kesmar::SortingOrderOffset::Of(*renderer));
    }
}

void ArmatureVisualsBase::SetSkin(const std::string& skinName) {
    m_skinName = skinName;
    m_player.SetSkin(m_skins, skinName);
}

void ArmatureVisualsBase::SetSetupPose() { m_animator->clearState(); }

bool ArmatureVisualsBase::HasAnimation(const Engine::ClipPlayer& player, const Ref<Engine::Clip>& clip) {
    return clip && player.has(clip->name());
}

// Replaces the whole queue. If the moment has no animation the queue is left alone and the result
// is null.
Running ArmatureVisualsBase::Show(Moment moment, bool clearTracks) {
    const ArmatureVisualsAnimation* animation = AnimationOf(moment);
    return animation ? SetAnimation(*animation, clearTracks) : nullptr;
}

PlayedAnimation ArmatureVisualsBase::Play(const QueuedAnimation& request) {
    OnPrePlayAnimation(request);
    return m_player.Play(request.animation, request.clearTracks, request.delay);
}

Task ArmatureVisualsBase::CoDamaged(int hitPointsLeft, MatchGroup) {
    ShowHit(hitPointsLeft);
    const Running damaged = Show(Moment::Damaged, true);
    // Noted after Show, so it is the damage animation's own request if there is one. A later
    // SetAnimation puts another in its place, and the comparison below fails.
    const Request begun = CurrentAnimation();
    co_yield Co::Wait(damaged);
    if (CurrentAnimation() == begun) Show(Moment::Rest, false); // it may have been collected meanwhile
}

Task ArmatureVisualsBase::CoCollected() {
    const Ref<GridObjectView> view = Engine::as<GridObjectView>(m_view);
    // From here on the visuals must remove the view: below, or in CountAndRemove after a flight.
    view->SetDisposedManually(true);
    const Ref<HudObjectiveItem> item = view->GetHudObjectiveItem();
    const bool flies = item && !item->IsCompleted();
    const Running going = Show(flies ? Moment::Collected : Moment::Cleared, true);
    if (flies) {
        // Not waited for, so a flying piece shows its effects as it sets out. One that stays shows
        // them after its animation.
        Kesmar::RunCoroutine(object(), CoTweenToHud(item));
    } else {
        co_yield Co::Wait(going);
    }
    ShowCollected();
    if (!flies) view->GridView()->DestroyGridObjectView(view->id);
}

Task ArmatureVisualsBase::CoTweenToHud(Ref<HudObjectiveItem> item) {
    const Ref<GridObjectView> view = Engine::as<GridObjectView>(m_view);
    const GridView::ObjectiveFlight registered(view->GridView(), view->object()); // until it has counted
    const Running flight = TweenVisuals::FlyToObjective(*view, m_visualsRoot->object(), *item);
    co_yield Co::Wait(flight);
    TweenVisuals::CountAndRemove(*view, item);
}

Task ArmatureVisualsBase::CoReplaced() {
    const Running replaced = Show(Moment::Replaced, true);
    co_yield Co::Wait(replaced);
}

void ArmatureVisualsBase::CascadeStarted() { Show(Moment::Cascading, false); }

Task ArmatureVisualsBase::CoCascaded() {
    const Running cascaded = Show(Moment::Cascaded, false);
    co_yield Co::Wait(cascaded);
}

void ArmatureVisualsBase::StopSuggest() {
    // Reads and clears the flag in one step: a second call, or one without a suggestion, disturbs
    // no other animation.
    if (!std::exchange(m_isSuggesting, false)) return;
    m_visualsRoot->setLocalPosition({});
    // Idle is the animation set's own choice; Rest would be the one from SetIdleAnimation, which
    // can differ.
    Show(Moment::Idle, true);
}

} // namespace Dunmere
