#include "client/online/type_table.h"

#include "client/online/session/velcor_wrapper.h"
#include "client/online/splash_scene.h"
#include "client/online/startup/player_login_system.h"

using Engine::type;

const Engine::Types onlineTypes = {
    type<Dunmere::PlayerLoginSystem>(),
    type<Dunmere::SplashScene>(),
    type<Dunmere::VelcorWrapper>(),
};
