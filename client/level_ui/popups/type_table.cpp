/*
 * Lists the popup and view classes of this folder in one table of engine types, which the level
 * UI's table takes in by address. A further class needs both its header included here and an entry
 * in the table.
 */
#include "client/type_table.h"

#include "client/level_ui/popups/character_expression.h"
#include "client/level_ui/popups/difficulty_frame.h"
#include "client/level_ui/popups/events_level_fail_overlay.h"
#include "client/level_ui/popups/level_completed_popup.h"
#include "client/level_ui/popups/level_exit_popup.h"
#include "client/level_ui/popups/level_start_popup.h"
#include "client/level_ui/popups/out_of_energy_popup.h"
#include "client/level_ui/popups/out_of_moves_popup.h"
#include "client/level_ui/popups/pause_popup.h"
#include "client/level_ui/popups/win_streak_reward.h"

// A const at namespace scope is local to its file unless an extern declaration came before it, so
// a header that declares the table has to stay included. Entries run by qualified name within each
// namespace.
const Engine::Types levelUiPopupsTypes = {
    Engine::type<CharacterExpression>(),
    Engine::type<LevelWinRewardView>(),
    Engine::type<Dunmere::DifficultyFrame>(),
    Engine::type<Dunmere::EventsLevelFailOverlay>(),
    Engine::type<Dunmere::LevelCompletedPopup>(),
    Engine::type<Dunmere::LevelExitEventPopup>(),
    Engine::type<Dunmere::LevelExitEventRewardPopup>(),
    Engine::type<Dunmere::LevelExitPopup>(),
    Engine::type<Dunmere::LevelStartPopup>(),
    Engine::type<Dunmere::LossAversionPopup>(),
    Engine::type<Dunmere::LossAversionRewardPopup>(),
    Engine::type<Dunmere::OutOfMovesPopup>(),
    Engine::type<Dunmere::PausePopup>(),
    Engine::type<Dunmere::WinStreakReward>(),
    Engine::type<Highfold::LevelEnd::OutOfMovesButtons>(),
    Engine::type<Highfold::OutOfEnergyPopup>(),
};
