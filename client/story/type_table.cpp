#include "client/story/type_table.h"

#include "client/framework/graphics/blur_raw_image.h"
#include "client/story/cutscene_handler.h"

using Engine::type;

const Engine::Types storyTypes = {
    type<Dunmere::CutsceneHandler>(),
};
