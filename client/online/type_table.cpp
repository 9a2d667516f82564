#include "client/online/type_table.h"

#include "client/online/session/velcor_wrapper.h"
#include "client/online/splash_scene.h"

using Engine::type;

const Engine::Types onlineTypes = {
    type<Dunmere::SplashScene>(),
    type<Dunmere::VelcorWrapper>(),
};
