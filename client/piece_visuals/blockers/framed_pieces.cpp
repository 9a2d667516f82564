/*
 * Plays skeleton animations on framed pieces, on the clock of the game grid. The cover chooses in
 * PostInit whether it needs tween visuals, and CoCollected asks the objective again before it
 * leaves the rest to them or opens the cover in place. The jelly loops an idle, which a hit
 * replaces with a wobble until that ends. In both, Init has to come before PostInit, because it
 * clears the animation state.
 */
#include "client/piece_visuals/blockers/framed_pieces.h"

#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/level_ui/hud/hud_objective_list.h"
#include "client/piece_visuals/animation/armature_player.h"

namespace Dunmere {

void CateringCoverVisuals::Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) {
    FrameSpriteVisuals::Init(view, visualsRoot, isOverlay);
    m_tweenToHudInstance = nullptr;
    m_animator->SetClock(GameTimeManager::GameGridClock());
    m_animator->clearState(); // the last one may have opened
}

void CateringCoverVisuals::PostInit(MatchGroup group) {
    if (IsObjectiveItem()) m_tweenToHudInstance = m_view->AddVisuals(tweenToHud);
    FrameSpriteVisuals::PostInit(group);
}

bool CateringCoverVisuals::IsObjectiveItem() const {
    // A view without a HUD item counts as not wanted, just like one whose objective is completed.
    const Ref<HudObjectiveItem> item = m_view->GetHudObjectiveItem();
    return item && !item->IsCompleted();
}

Task CateringCoverVisuals::CoCollected() {
    PostCollectedSound();
    if (IsObjectiveItem()) co_return; // the tween visuals come next, and carry it there
    // The objective may have been completed since PostInit added the tween visuals; they have to
    // go, or they would still be there for a cover that opens in place.
    if (const auto tween = std::exchange(m_tweenToHudInstance, nullptr)) m_view->DisposeVisuals(tween, true);

    m_animator->SetSkin(collectedSkin);
    m_animator->skeleton().setToSetupPose();
    m_animator->setEnabled(true); // sprite overrides leave it off
    const auto entry = m_animator->state().setAnimation(0, collectedClip, false);
    const Running opening = RunGameGridCoroutine(object(), ArmaturePlayer::CoWaitAnimation(m_animator, entry));
    co_yield Co::WaitOrContinue(opening);
}

void JellyAnimationVisuals::Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) {
    FrameSpriteVisuals::Init(view, visualsRoot, isOverlay);
    animator->SetClock(GameTimeManager::GameGridClock());
    animator->clearState();
}

void JellyAnimationVisuals::PostInit(MatchGroup group) {
    FrameSpriteVisuals::PostInit(group);
    animator->state().setAnimation(0, idle, true);
    animator->setEnabled(true);
}

Task JellyAnimationVisuals::CoDamaged(int hitPointsLeft, MatchGroup damageGroup) {
    // The wobble runs beside the base class's damage task, so whoever awaits the returned task
    // does not wait for the wobble.
    RunGameCoroutine(object(), CoWaitAnimation(animator->state().setAnimation(0, damaged, false)));
    return SpriteVisuals::CoDamaged(hitPointsLeft, damageGroup);
}

// When a later hit has taken the track, the idle is that hit's to bring back.
Task JellyAnimationVisuals::CoWaitAnimation(Engine::TrackEntry::Ptr trackEntry) {
    const Running wobbling = RunGameCoroutine(object(), ArmaturePlayer::CoWaitAnimation(animator, trackEntry));
    co_yield Co::WaitOrContinue(wobbling);
    if (animator->state().current(0) == trackEntry) animator->state().setAnimation(0, idle, true);
}

} // namespace Dunmere
