/*
 * Builds storyTypes from the cutscene handler and the classes for hotspots, speech bubbles and
 * typed text. The entries are written with their namespaces, since they come from Dunmere,
 * Highfold and the global one.
 */
#include "client/story/type_table.h"

#include "client/framework/graphics/blur_raw_image.h"
#include "client/story/cutscene/cutscene_action_hotspot.h"
#include "client/story/cutscene/cutscene_action_hotspot_view.h"
#include "client/story/cutscene/hotspot_size_normalizer.h"
#include "client/story/cutscene_handler.h"
#include "client/story/speech_bubble.h"
#include "client/story/typewriter.h"
#include "engine/drawing/scene/camera.h"

using Engine::type;

const Engine::Types storyTypes = {
    type<Dunmere::CutsceneHandler>(),        type<HotspotSizeNormalizer>(),
    type<Highfold::CutsceneActionHotspot>(), type<Highfold::CutsceneActionHotspotView>(),
    type<Highfold::HotspotIconTag>(),        type<Dunmere::Typewriter>(),
    type<Highfold::SpeechBubble>(),
};
