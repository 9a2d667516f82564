/*
 * Signals that a booster blocker changed; activation is dropped while the view is disabled,
 * deactivation goes through.
 */
#include "client/piece_visuals/booster_blocker_view.h"

#include "client/framework/ingame_events.h"

namespace Dunmere {

void BoosterBlockerView::SetActive(bool active) {
    if (active && !enabled()) return;
    Kesmar::Signals::Fire<GameEvents::Ingame::BoosterBlockerViewUpdated>(this, active);
}

} // namespace Dunmere
