#include "client/world/types.h"

#include "client/world/tutorial_finger.h"
#include "client/world/world_scene.h"

using Engine::type;

const Engine::Types worldTypes = {
    type<Dunmere::TutorialFinger>(),
    type<Dunmere::WorldScene>(),
};
