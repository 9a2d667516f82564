/*
 * Applies a line's hits cell by cell, with each arm keeping its carpet and its blocked state from
 * one call to the next.
 */
#include "core/mechanics/boosters/line_arm.h"

#include "core/board/control/grid_control.h"
#include "core/board/model/grid.h"
#include "core/mechanics/boosters/booster_component.h"
#include "core/mechanics/terrain/carpet.h"
#include "core/rules/gamelogic.h"

namespace Core::GameShared {

void BoosterHits::Clear() {
    cells.Clear();
    tiles.Clear();
    layers.Clear();
}

BoosterHitOptions BoosterHits::Options(BoosterActivationDirection direction) {
    // The options point at these three lists, so this object has to outlive them.
    return {.direction = direction, .damagedCells = &cells, .damagedTiles = &tiles, .damagedLayers = &layers};
}

void LineArm::Hit(BoosterComponent& booster, BoosterChainResolver& chainResolver, const Point& point,
                  BoosterActivationDirection direction, BoosterHits& hits) {
    if (isBlocked) return;
    Gamelogic& gamelogic = *chainResolver.Gamelogic();
    Cell* cell = gamelogic.GridControl().Grid().Get(point);
    // The booster gets the carpet type the arm arrived with, before the next line replaces it.
    booster.SetSpreadsCarpet(carpetType, true);
    carpetType = Carpet::SetSpreadsCarpet(gamelogic, carpetType, cell, hits.cells, carpetOrigin);
    isBlocked = chainResolver.DamageCell(&booster, cell, hits.Options(direction));
}

} // namespace Core::GameShared
