/*
 * Builds onlineTypes, a constant table with one Engine::type entry for each listed class of the
 * online client, from login systems and session handling to requests and popups. The includes
 * above the table bring in the definitions that its entries name, so a new entry needs its header
 * here as well.
 */
#include "client/type_table.h"

#include "client/online/delivery/asset_update_system.h"
#include "client/online/session/session_manager.h"
#include "client/online/session/velcor_wrapper.h"
#include "client/online/startup/game_server_login_system.h"
#include "client/online/startup/os_manager.h"
#include "client/online/startup/player_login_system.h"
#include "client/online/startup/splash_scene.h"
#include "client/online/startup/velcor_login_system.h"
#include "client/online/sync/game_server_request_policy.h"
#include "client/online/sync/network_error_popup.h"
#include "client/online/sync/network_status.h"
#include "client/online/sync/server_request_manager.h"
#include "client/scenes/scene_load_spinner_popup.h"

using Engine::type;

// The entries stand in alphabetical order. SceneLoadSpinnerPopup is the one that comes from the
// scenes folder.
const Engine::Types onlineTypes = {
    type<Dunmere::AssetUpdateSystem>(),
    type<Dunmere::GameServerLoginSystem>(),
    type<Dunmere::GameServerRequestPolicy>(),
    type<Dunmere::NetworkErrorPopup>(),
    type<Dunmere::NetworkStatus>(),
    type<Dunmere::OSManager>(),
    type<Dunmere::PlayerLoginSystem>(),
    type<Dunmere::SceneLoadSpinnerPopup>(),
    type<Dunmere::ServerRequestManager>(),
    type<Dunmere::SessionManager>(),
    type<Dunmere::SplashScene>(),
    type<Dunmere::VelcorLoginSystem>(),
    type<Dunmere::VelcorWrapper>(),
};
