/*
 * Announces by a signal that a piece starts or stops blocking boosters; switching on is ignored
 * while the component is disabled.
 */
#include "client/piece_visuals/boosters/booster_blocker_view.h"

#include "client/common.h"
#include "client/framework/signals/ingame_events.h"

namespace Dunmere {

void BoosterBlockerView::SetActive(bool active) {
    if (active && !enabled()) return;
    Signals::Fire<GameEvents::Ingame::BoosterBlockerViewUpdated>(this, active);
}

} // namespace Dunmere
