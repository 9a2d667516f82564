/*
 * Fires the bolts of a consumer once its count on the screen has run down, then returns it to its
 * usual layer with order 0. The base class does the striking; the overrides give it the delay, one
 * effect for all groups, and the middle of the piece as the starting point.
 */
#include "client/piece_visuals/boosters/damage_random_view.h"

#include "client/board_view/grid_view.h"
#include "client/framework/tasks/co.h"
#include "client/piece_visuals/sprites/consumer_visuals.h"
#include "core/board/config/object_config.h"
#include "core/mechanics/boosters/activation_delay.h"

namespace Dunmere {

void DamageRandomView::PostInit(MatchGroup group) {
    LightningBoosterView::PostInit(group);
    // Without such visuals the activation doesn't wait.
    m_consumerVisuals = getInChildren<IConsumerVisuals>();
}

Task DamageRandomView::CoActivated(BoosterCombinations combination, bool willActivateAgain) {
    // The rules have counted the last pieces already; on the screen they may still be on their way.
    while (m_consumerVisuals && m_consumerVisuals->HitPoints() > 0) co_yield nullptr;
    const Running strikes = OnBoard(LightningBoosterView::CoActivated(combination, willActivateAgain));
    co_yield Co::Wait(strikes);
    SetSortingLayer(Sorting().layer);
    SetSortingOrder(0);
}

int DamageRandomView::HitDelaySteps() const {
    return Setting(ComponentType::DamageRandom, Core::GameShared::HIT_DELAY_STEPS_CONFIG);
}

const DamageRandomView::LightningFX* DamageRandomView::GetLightningFx(MatchGroup) const {
    return LightningBoosterView::GetLightningFx(MatchGroup::None);
}

Vector3 DamageRandomView::LightningStartGridPosition() const {
    // Position is the upper left cell and y falls downwards: a piece of 2 by 2 at (3, 5) has its
    // other corner at (4, 4). Halfway between the two corner cells lies the middle; for a single
    // cell both are the same.
    const Vector3 lowerRight = GridView()->PointToPosition(Position().x + Width() - 1, Position().y - Height() + 1);
    return (transform()->localPosition() + lowerRight) / 2;
}

} // namespace Dunmere
