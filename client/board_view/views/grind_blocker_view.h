#pragma once

#include "client/board_view/views/tile_view.h"
#include "client/common.h"
#include "client/piece_visuals/objectives/objective_counter_item_spawn_point.h"
#include "core/board/config/objective.h"

namespace Dunmere {

// A tile that is hit again and again: each hit sends counters to the objective in the interface.
class GrindBlockerView : public TileView {
public:
    void PostInit(MatchGroup group) override;
    Task CoDamaged(int hitPointsLeft, MatchGroup damageGroup) override;

private:
    struct Counters;
    static Task CoSpawnFlyingObjects(Running damaged, Counters counters);
    static Task CoSpawnFlyingObject(Counters counters);

    Ref<Engine::SceneObject> m_flyingBlueprint; // none: it counts at once
    ObjectiveType m_objectiveType{};            // what each of them counts for
    Ref<ObjectiveCounterItemSpawnPoint> m_spawnPoint;

    BOOST_DESCRIBE_CLASS(GrindBlockerView, (TileView), (), (), (m_flyingBlueprint, m_objectiveType))
};

} // namespace Dunmere
