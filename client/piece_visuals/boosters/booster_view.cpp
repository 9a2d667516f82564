/*
 * Keeps the state that boosters share and passes their events on to their visuals. PostInit sets
 * the type and clears the flags; from then on the activating flag keeps forces away until the
 * activation has ended. Creation and activation wrap the work of TileView in coroutines that are
 * started on the board's object, and creation borrows a sorting for as long as it lasts.
 */
#include "client/piece_visuals/boosters/booster_view.h"

#include "client/board_view/grid_view.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/piece_visuals/boosters/booster_animation_visuals.h"
#include "core/board/config/booster_types.h"
#include "core/board/config/object_config.h"
#include "core/board/runtime/portable_compatibility.h"

namespace Dunmere {

void BoosterView::PostInit(MatchGroup group) {
    TileView::PostInit(group);
    m_isRotated = m_isActivating = false;
    m_boosterType = Config()->BoosterType();
    // The configuration gives these two no kind, and they would merge with the picture of another booster.
    if (Config()->HasComponent(ComponentType::BoosterCross)) m_boosterType = ::BoosterType::Cross;
    // Checked last, so Lollipop wins if a configuration has both components.
    if (Config()->HasComponent(ComponentType::BoosterLollipop)) m_boosterType = ::BoosterType::Lollipop;
}

// The first match in the order of the configuration counts. A missing component or key gives 0,
// which a caller can't tell from a setting of 0.
int BoosterView::Setting(ComponentType component, std::string_view key) const {
    for (const auto& config : Config()->components) {
        if (config.type != component) continue;
        for (const auto& setting : config.config) {
            if (setting.key == key) return Core::GameShared::PortableCompatibility::ParseInt(setting.value);
        }
    }
    return 0;
}

void BoosterView::SetRotated(bool rotated) {
    // The exchange stores the new value and hands back the old one, so a repeated call with the
    // same value doesn't turn the looks again.
    if (std::exchange(m_isRotated, rotated) != rotated) RotateVisuals();
}

// Backwards, because a look that turns adds its successor at the end of the list, which must not turn back.
void BoosterView::RotateVisuals() {
    for (std::size_t i = AllVisuals().size(); i-- > 0;) {
        if (const auto booster = Engine::as<BoosterAnimationVisuals>(AllVisuals()[i])) booster->Rotate();
    }
}

void BoosterView::AddForce(Vector2 force) {
    if (!m_isActivating) TileView::AddForce(force);
}

Task BoosterView::CoActivated(BoosterCombinations combination, bool willActivateAgain) {
    // Set before the first wait, so that AddForce already refuses pushes while the activation
    // runs.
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
    // The borrowed sorting ends here: the layer is the usual one again, and the board works out
    // the order anew.
    SetSortingLayer(Sorting().layer);
    Dunmere::GridView::UpdateSortingOrder(*this);
}

void BoosterView::BoosterQueued() {
    ForEachVisuals([](Visuals& visuals) { visuals.BoosterQueued(); });
}

} // namespace Dunmere
