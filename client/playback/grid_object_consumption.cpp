/*
 * Ties an action to its consumer and reads the hit points left from the action's damage child;
 * without such a child they stay 0.
 */
#include "client/playback/grid_object_consumption.h"

#include "client/playback/actions/match_actions.h"

namespace Dunmere {

GridObjectConsumption::GridObjectConsumption(IGameAction& action, Ref<GridObjectView> consumer)
    : m_action(&action), m_consumer(consumer) {
    if (const auto* damage = action.FindChild<GameActionHandler::TileDamagedAction>()) {
        m_hitPoints = damage->hitPointsLeft;
    }
}

} // namespace Dunmere
