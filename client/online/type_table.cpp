#include "client/online/type_table.h"

#include "client/online/session/session_manager.h"
#include "client/online/session/velcor_wrapper.h"
#include "client/online/splash_scene.h"
#include "client/online/startup/os_manager.h"
#include "client/online/startup/player_login_system.h"
#include "client/online/startup/scene_load_spinner_popup.h"
#include "client/online/startup/velcor_login_system.h"
#include "client/online/sync/network_error_popup.h"
#include "client/online/sync/network_status.h"

using Engine::type;

const Engine::Types onlineTypes = {
    type<Dunmere::NetworkErrorPopup>(), type<Dunmere::NetworkStatus>(),         type<Dunmere::OSManager>(),
    type<Dunmere::PlayerLoginSystem>(), type<Dunmere::SceneLoadSpinnerPopup>(), type<Dunmere::SessionManager>(),
    type<Dunmere::SplashScene>(),       type<Dunmere::VelcorLoginSystem>(),     type<Dunmere::VelcorWrapper>(),
};
