/*
 * Both methods pass the cells their booster reaches to DamageCell, along with the caller's
 * collection of affected objects.
 */
#include "core/mechanics/boosters/simple_boosters.h"

#include "core/board/control/grid_control.h"
#include "core/board/model/grid.h"
#include "core/board/model/tile_instance.h"
#include "core/rules/gamelogic.h"

namespace Core::GameShared {

void BoosterCrossComponent::GetAffectedObjects(Gamelogic* gamelogic, AffectedObjects& affected) {
    const Grid& grid = gamelogic->GridControl().Grid();
    for (int32_t x = 0; x < grid.Width(); ++x) {
        for (int32_t y = 0; y < grid.Height(); ++y) {
            // The cell where row and column cross is passed on only once: a 9 by 9 grid gives 17
            // calls, not 18.
            if (x == m_parent->X() || y == m_parent->Y()) DamageCell(gamelogic, grid.Get(x, y), affected, false);
        }
    }
}

void BoosterHammerComponent::GetAffectedObjects(Gamelogic* gamelogic, AffectedObjects& affected) {
    DamageCell(gamelogic, m_parent->Cell(), affected, false);
}

} // namespace Core::GameShared
