/*
 * Builds storyTypes with a single entry, the cutscene handler.
 */
#include "client/story/types.h"

#include "client/framework/blur_raw_image.h"
#include "client/story/cutscene_handler.h"

using Engine::type;

const Engine::Types storyTypes = {
    type<Dunmere::CutsceneHandler>(),
};
