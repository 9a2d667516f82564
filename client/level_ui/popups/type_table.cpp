#include "client/level_ui/type_table.h"

#include "client/level_ui/popups/character_expression.h"
#include "client/level_ui/popups/level_completed_popup.h"
#include "client/level_ui/popups/level_exit_popup.h"
#include "client/level_ui/popups/level_start_popup.h"
#include "client/level_ui/popups/out_of_energy_popup.h"
#include "client/level_ui/popups/out_of_moves_popup.h"

const Engine::Types levelUiPopupsTypes = {
    Engine::type<CharacterExpression>(),        Engine::type<Dunmere::LevelCompletedPopup>(),
    Engine::type<Dunmere::LevelExitPopup>(),    Engine::type<Dunmere::LevelStartPopup>(),
    Engine::type<Dunmere::OutOfMovesPopup>(),   Engine::type<Dunmere::PausePopup>(),
    Engine::type<Highfold::OutOfEnergyPopup>(),
};
