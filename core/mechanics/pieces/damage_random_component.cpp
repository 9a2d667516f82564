/*
 * Turns a percentage of the existing cells on screen into a number of targets and damages the
 * chosen cells in a single step. Once the delay is over, Step counts the cells, stores the number
 * for GetTargetCount, and only then asks for targets.
 */
#include "core/mechanics/pieces/damage_random_component.h"

#include "core/board/control/grid_control.h"
#include "core/board/model/grid.h"
#include "core/board/runtime/primitive_hashtable.h"
#include "core/mechanics/boosters/activation_delay.h"
#include "core/mechanics/boosters/booster_chain_resolver.h"
#include "core/rules/gamelogic.h"

namespace Core::GameShared {

void DamageRandomComponent::SetInstanceConfig(const CoreConfiguration&, const PrimitiveHashtable& config) {
    if (config.Has(HIT_DELAY_STEPS_CONFIG)) m_delay = ActivationDelay(config.GetSteps(HIT_DELAY_STEPS_CONFIG));
}

void DamageRandomComponent::StartActivation(Gamelogic* gamelogic) {
    BoosterButterflyComponent::StartActivation(gamelogic);
    // Each activation waits out the whole delay again.
    m_delay.Start();
}

bool DamageRandomComponent::Step(BoosterChainResolver* chainResolver) {
    if (m_delay.Wait()) return false;
    const GridControl& gridControl = chainResolver->Gamelogic()->GridControl();
    const Grid& grid = gridControl.Grid();
    int32_t visibleCells = 0;
    for (int32_t y = gridControl.VisibleGridMinY(); y <= gridControl.VisibleGridMaxY(); ++y) {
        for (int32_t x = 0; x < grid.Width(); ++x) visibleCells += grid.Exists(x, y);
    }
    // Division rounds down: 63 cells at 20 percent give 12, and 9 cells at 10 percent give 0.
    m_targetCount = visibleCells * m_targetPercentage / 100;
    for (Cell* cell : GetTargetObjects(chainResolver->Gamelogic())) {
        // A chosen cell off screen is dropped without a replacement.
        if (!gridControl.IsOffScreen(cell->Position())) chainResolver->DamageCell(this, cell);
    }
    return true;
}

} // namespace Core::GameShared
