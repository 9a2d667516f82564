#include "client/piece_visuals/boosters/booster_view.h"

#include "client/board_view/grid_view.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/piece_visuals/boosters/booster_animation_visuals.h"
#include "core/board/config/object_config.h"

namespace Dunmere {

void BoosterView::PostInit(MatchGroup group) {
    TileView::PostInit(group);
    m_isRotated = m_isActivating = false;
    m_boosterType = Config()->BoosterType();
}

void BoosterView::SetRotated(bool rotated) {
    if (std::exchange(m_isRotated, rotated) != rotated) RotateVisuals();
}

void BoosterView::RotateVisuals() {
    ForEachVisuals([](Visuals& visuals) {
        if (auto* const booster = dynamic_cast<BoosterAnimationVisuals*>(&visuals)) booster->Rotate();
    });
}

void BoosterView::AddForce(Vector2 force) {
    if (!m_isActivating) TileView::AddForce(force);
}

Task BoosterView::CoActivated(BoosterCombinations combination, bool willActivateAgain) {
    m_isActivating = true;
    ResetSpring();
    const auto activated =
        RunGameGridCoroutine(GridView()->object(), TileView::CoActivated(combination, willActivateAgain));
    co_yield Co::Wait(activated);
    m_isActivating = false;
}

Task BoosterView::CoCreated() {
    SetSortingLayer(m_createdSorting.layer);
    SetSortingOrder(m_createdSorting.order);
    const auto created = RunGameGridCoroutine(GridView()->object(), TileView::CoCreated());
    co_yield Co::Wait(created);
    SetSortingLayer(Sorting().layer);
    Dunmere::GridView::UpdateSortingOrder(*this);
}

void BoosterView::BoosterQueued() {
    ForEachVisuals([](Visuals& visuals) { visuals.BoosterQueued(); });
}

} // namespace Dunmere
