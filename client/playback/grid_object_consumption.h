#pragma once

#include "client/board_view/views/grid_object_view.h"
#include "client/common.h"
#include "client/playback/game_action.h"

namespace Dunmere {

// What happens when a consumed object reaches its consumer. The looks of the consumed object run it then, once.
class GridObjectConsumption {
public:
    GridObjectConsumption(IGameAction& action, Ref<GridObjectView> consumer);

    const Ref<GridObjectView>& Consumer() const { return m_consumer; }
    int HitPoints() const { return m_hitPoints; } // that the consumer has afterwards
    Running Run() { return m_action->RunChildrenAndDispose(); }

private:
    IGameAction* m_action;
    Ref<GridObjectView> m_consumer;
    int m_hitPoints = 0;
};

} // namespace Dunmere
