#include "client/level_ui/type_table.h"

#include "client/level_ui/hud/hud_objective_list.h"
#include "client/level_ui/hud/ingame_left_bar.h"
#include "client/level_ui/hud/level_hud.h"
#include "client/level_ui/hud/level_number_badge.h"
#include "client/level_ui/hud/level_objectives_banner.h"
#include "client/level_ui/hud/moves_bar.h"
#include "client/level_ui/hud/pause_button.h"
#include "client/level_ui/hud/power_up_button_view.h"
#include "client/level_ui/hud/power_up_info_tooltip.h"
#include "client/level_ui/hud/praiser.h"
#include "client/level_ui/hud/score_label.h"
#include "client/level_ui/inventory/consumable_data.h"
#include "client/level_ui/inventory/inventory_system.h"
#include "client/level_ui/inventory/power_up_data.h"
#include "client/level_ui/inventory/pre_game_booster_data.h"
#include "client/level_ui/popups/level_completed_popup.h"
#include "client/level_ui/popups/level_exit_popup.h"
#include "client/level_ui/popups/level_start_popup.h"
#include "client/level_ui/popups/out_of_energy_popup.h"
#include "client/level_ui/popups/out_of_moves_popup.h"
#include "engine/interface/button.h"
#include "engine/interface/canvas.h"

using Engine::type;

const Engine::Types levelUiTypes = {
    type<Dunmere::ConsumableData>(),
    type<Dunmere::Data::PowerUpData>(),
    type<Dunmere::Data::PreGameBoosterData>(),
    type<Dunmere::HudObjectiveItem>(),
    type<Dunmere::HudObjectiveList>(),
    type<Dunmere::IngameLeftBar>(),
    type<Dunmere::InventorySystem>(),
    type<Dunmere::LevelCompletedPopup>(),
    type<Dunmere::LevelExitPopup>(),
    type<Dunmere::LevelNumberBadge>(),
    type<Dunmere::LevelObjectivesBanner>(),
    type<Dunmere::LevelStartPopup>(),
    type<Dunmere::MovesBar>(),
    type<Dunmere::ObjectiveSprites>(),
    type<Dunmere::OutOfMovesPopup>(),
    type<Dunmere::PauseButton>(),
    type<Dunmere::PausePopup>(),
    type<Dunmere::PowerUpButtonView>(),
    type<Dunmere::PowerUpInfoTooltip>(),
    type<Dunmere::Praise>(),
    type<Dunmere::Praiser>(),
    type<Dunmere::PreGameBoosterActivation>(),
    type<Dunmere::ScoreLabel>(),
    type<Highfold::LevelHUD>(),
    type<Highfold::OutOfEnergyPopup>(),
};
