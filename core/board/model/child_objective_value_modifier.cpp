/*
 * Reports a tile's new child objective value to the game logic's action handler and then ends that
 * action. Layers, and tiles that are not yet created, are passed over without a report.
 */
#include "core/board/model/child_objective_value_modifier.h"

#include "core/board/model/tile_instance.h"
#include "core/rules/gamelogic.h"
#include "core/rules/grid_action_handler.h"

namespace Core::GameShared {

void ChildObjectiveValueModifier::NotifyValueChanged(Gamelogic* gamelogic, GridObjectInstance* instance) {
    const auto* tile = dynamic_cast<const TileInstance*>(instance);
    if (!tile || !tile->IsCreated()) return;
    IGridActionHandler& report = gamelogic->GridActionHandler();
    report.GridObjectChildObjectiveValueChanged(tile->Id(), tile->ChildObjectiveValue());
    report.EndAction();
}

} // namespace Core::GameShared
