/*
 * Collects the types of the world scene and what surrounds it in one constant table: HUD bars and
 * buttons, popups, the daily login, tutorials, rewards and the flows that lead to a level and
 * back. It holds data only, and each entry is made by Engine::type from the class named in it.
 */
#include "client/type_table.h"

#include "client/level/flows/end_of_content_popups.h"
#include "client/level/flows/radadedor_game_flow.h"
#include "client/level/flows/radadedor_game_launcher.h"
#include "client/story/cutscene/cutscene_action_hotspot_view.h"
#include "client/story/cutscene/cutscene_player.h"
#include "client/world/action_hotspot_hud.h"
#include "client/world/daily_login/daily_login_controller.h"
#include "client/world/daily_login/daily_login_popup.h"
#include "client/world/force_update.h"
#include "client/world/hud/consumable_bars.h"
#include "client/world/hud/credits_popup.h"
#include "client/world/hud/main_hud.h"
#include "client/world/hud/meta_hud.h"
#include "client/world/hud/play_button.h"
#include "client/world/hud/small_widgets.h"
#include "client/world/hud_controller.h"
#include "client/world/landing_loop_connection.h"
#include "client/world/level_tutorials/ftue.h"
#include "client/world/level_tutorials/ftue_action_target.h"
#include "client/world/level_tutorials/tutorial_finger.h"
#include "client/world/quests/quest_list_view.h"
#include "client/world/rewards/reward_popup.h"
#include "client/world/world_scene.h"
#include "engine/interface/button.h"
#include "engine/interface/canvas.h"

using Engine::type;

// A new entry needs its header above and its namespace spelled out; names without one, such as
// CoinBar, are looked up from the global scope. Classes that refer to each other have entries of
// their own, as RewardPopup and the RewardItemView it uses as a blueprint. The language does not
// fix the order in which globals of different source files are initialized, so making an entry
// must not depend on such a global elsewhere.
const Engine::Types worldTypes = {
    type<Dunmere::EndOfContentEndPopUp>(),
    type<Dunmere::EndOfContentStartPopUp>(),
    type<CoinBar>(),
    type<CommPopup>(),
    type<CreditsPopup>(),
    type<EnergyBar>(),
    type<ForceUpdateController>(),
    type<LandingLoopConnection>(),
    type<PlayButton>(),
    type<RadadedorGameLauncher>(),
    type<Dunmere::ForceUpdatePopup>(),
    type<Dunmere::FTUE>(),
    type<Dunmere::FTUEActionTarget>(),
    type<Dunmere::FTUEData>(),
    type<Dunmere::FTUEHighlighter>(),
    type<Dunmere::FTUEIndicationTarget>(),
    type<Dunmere::FTUETutorial>(),
    type<Dunmere::Tutorial>(),
    type<Dunmere::ConsumableAmountLabel>(),
    type<Dunmere::HUDController>(),
    type<Dunmere::TutorialFinger>(),
    type<Dunmere::WorldScene>(),
    type<Highfold::ActionHotspotHUD>(),
    type<Highfold::MainHud>(),
    type<Highfold::MetaHUD>(),
    type<Highfold::ColorToggle>(),
    type<Highfold::GenericMessagePopup>(),
    type<Highfold::RewardPopup>(),
    type<Highfold::DailyLogin::DailyLoginButton>(),
    type<Highfold::DailyLogin::DailyLoginController>(),
    type<Highfold::DailyLogin::DailyLoginPopup>(),
    type<Kesmar::Example::InfoPopup>(),
    type<Highfold::RadadedorGameFlow>(),
    type<Highfold::RewardItemView>(),
    type<Highfold::StarsBar>(),
};
