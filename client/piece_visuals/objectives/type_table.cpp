/*
 * Builds one constant table with an Engine::type entry for each of five classes; RescueItemVisuals
 * has no include of its own, as it shares a header with MetaCollectibleVisuals.
 */
#include "client/type_table.h"

#include "client/piece_visuals/objectives/gameplay_reward_view.h"
#include "client/piece_visuals/objectives/meta_collectible_visuals.h"
#include "client/piece_visuals/objectives/objective_counter_item_spawn_point.h"
#include "client/piece_visuals/objectives/objective_value_visuals.h"

const Engine::Types pieceVisualsObjectivesTypes = {
    Engine::type<Dunmere::GameplayRewardView>(),
    Engine::type<Dunmere::MetaCollectibleVisuals>(),
    Engine::type<Dunmere::ObjectiveCounterItemSpawnPoint>(),
    Engine::type<Dunmere::ObjectiveValueVisuals>(),
    Engine::type<Dunmere::RescueItemVisuals>(),
};
