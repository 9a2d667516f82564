#include "client/level_ui/types.h"

#include "client/level_ui/consumable_data.h"
#include "client/level_ui/power_up_data.h"
#include "client/level_ui/pre_game_booster_data.h"

using Engine::type;

const Engine::Types levelUiTypes = {
    type<Dunmere::ConsumableData>(),
    type<Dunmere::Data::PowerUpData>(),
    type<Dunmere::Data::PreGameBoosterData>(),
};
