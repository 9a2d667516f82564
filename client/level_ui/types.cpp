/*
 * Gathers the engine types of the level UI's own classes, data and views alike, in one table. A
 * class is added by including its header and giving it an entry; the entries run by qualified
 * name, Dunmere before Highfold.
 */
#include "client/level_ui/types.h"

#include "client/level_ui/consumable_data.h"
#include "client/level_ui/hud_objective_list.h"
#include "client/level_ui/level_hud.h"
#include "client/level_ui/level_number_badge.h"
#include "client/level_ui/level_objectives_banner.h"
#include "client/level_ui/moves_bar.h"
#include "client/level_ui/power_up_button_view.h"
#include "client/level_ui/power_up_data.h"
#include "client/level_ui/power_up_info_tooltip.h"
#include "client/level_ui/pre_game_booster_data.h"
#include "client/level_ui/score_label.h"

using Engine::type;

// The extern declaration in the header gives this const table external linkage; without it other
// files could not link to it.
const Engine::Types levelUiTypes = {
    type<Dunmere::ConsumableData>(),
    type<Dunmere::Data::PowerUpData>(),
    type<Dunmere::Data::PreGameBoosterData>(),
    type<Dunmere::HudObjectiveItem>(),
    type<Dunmere::HudObjectiveList>(),
    type<Dunmere::LevelNumberBadge>(),
    type<Dunmere::LevelObjectivesBanner>(),
    type<Dunmere::MovesBar>(),
    type<Dunmere::ObjectiveSprites>(),
    type<Dunmere::PowerUpButtonView>(),
    type<Dunmere::PowerUpInfoTooltip>(),
    type<Dunmere::ScoreLabel>(),
    type<Highfold::LevelHUD>(),
};
