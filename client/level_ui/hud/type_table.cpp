/*
 * Gathers the component and data classes of the level HUD into one constant table, with one
 * Engine::type entry for each class. The headers above supply the class definitions, and some of
 * them bring several entries.
 */
#include "client/type_table.h"

#include "client/level_ui/hud/combo_visuals.h"
#include "client/level_ui/hud/hud_objective_list.h"
#include "client/level_ui/hud/in_game_feedback.h"
#include "client/level_ui/hud/ingame_left_bar.h"
#include "client/level_ui/hud/level_hud.h"
#include "client/level_ui/hud/level_number_badge.h"
#include "client/level_ui/hud/level_objectives_banner.h"
#include "client/level_ui/hud/moves_bar.h"
#include "client/level_ui/hud/pause_button.h"
#include "client/level_ui/hud/power_up_button_view.h"
#include "client/level_ui/hud/power_up_info_tooltip.h"
#include "client/level_ui/hud/praiser.h"
#include "client/level_ui/hud/pre_game_booster_activation.h"
#include "client/level_ui/hud/score_label.h"
#include "client/level_ui/hud/setting_controller.h"

// Entries are sorted by name within their namespace: the global ones first, then Dunmere, then
// Highfold. A new class needs its entry here and its header above, and a removed one should lose
// both. A const at namespace scope is local to its source file unless an extern declaration comes
// before it, so a rename has to be made in such a declaration too.
const Engine::Types levelUiHudTypes = {
    Engine::type<ComboVisuals>(),
    Engine::type<InGameFeedback>(),
    Engine::type<IngameRightBar>(),
    Engine::type<MatchableComboVisual>(),
    Engine::type<SettingController>(),
    Engine::type<Dunmere::HudObjectiveItem>(),
    Engine::type<Dunmere::HudObjectiveList>(),
    Engine::type<Dunmere::IngameLeftBar>(),
    Engine::type<Dunmere::LevelNumberBadge>(),
    Engine::type<Dunmere::LevelNumberLabel>(),
    Engine::type<Dunmere::LevelObjectivesBanner>(),
    Engine::type<Dunmere::MovesBar>(),
    Engine::type<Dunmere::ObjectiveItemBlueprints>(),
    Engine::type<Dunmere::ObjectiveSprites>(),
    Engine::type<Dunmere::PauseButton>(),
    Engine::type<Dunmere::PowerUpButtonView>(),
    Engine::type<Dunmere::PowerUpInfoTooltip>(),
    Engine::type<Dunmere::Praise>(),
    Engine::type<Dunmere::Praiser>(),
    Engine::type<Dunmere::PreGameBoosterActivation>(),
    Engine::type<Dunmere::ScoreLabel>(),
    Engine::type<Dunmere::ScreenTopLevelNumberBadge>(),
    Engine::type<Highfold::ComboVisualData>(),
    Engine::type<Highfold::LevelHUD>(),
};
