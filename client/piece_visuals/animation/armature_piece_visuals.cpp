/*
 * Ties the moments in a piece's life to the clips that its template names: the base class asks by
 * enum value, and the lookup gives it a record or null.
 */
#include "client/piece_visuals/animation/armature_piece_visuals.h"

#include "client/common.h"
#include "client/framework/tasks/co.h"

namespace Dunmere {

const ArmatureVisualsAnimation* ArmaturePieceVisuals::Animations::GetAnimation(PieceAnimations type) const {
    // The value of the enum is the index, so the order must be that of PieceAnimations: Cleared is
    // 4 and gives &cleared.
    const ArmatureVisualsAnimation* const all[] = {nullptr,  &idle,     &damaged,   &collected,
                                                   &cleared, &replaced, &cascading, &cascaded};
    const ArmatureVisualsAnimation* animation = all[int(type)];
    return animation && !animation->clip.empty() ? animation : nullptr;
}

void ArmaturePieceVisuals::InitAnimations() {
    SetAnimations(&m_animations);
    SetIdleAnimation(PieceAnimations::Idle);
}

void ArmaturePieceVisuals::SetHitPoints(int hitPointsLeft) {
    ArmatureVisuals::SetHitPoints(hitPointsLeft);
    SetSkin(std::to_string(HitPointsLeft()));
}

// It rests again after it has landed.
Task ArmaturePieceVisuals::CoCascaded() {
    // Without either clip the idle is left alone and not started anew.
    if (!HasAnimation(PieceAnimations::Cascading) && !HasAnimation(PieceAnimations::Cascaded)) co_return;
    const Running landing = SetAnimation(PieceAnimations::Cascaded, false);
    // With no landing to wait for, the idle begins now instead of being queued.
    landing ? QueueAnimation(PieceAnimations::Idle) : SetAnimation(PieceAnimations::Idle, false);
    co_yield Co::Wait(landing);
}

} // namespace Dunmere
