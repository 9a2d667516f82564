/*
 * Gathers the classes of the cutscenes into one table of engine types: components, views, timeline
 * tracks, clips and markers. It holds no logic of its own. Each class is named as a template
 * argument, so its header has to be included above. Helpers that code creates by itself, such as
 * the mixers of the text tracks, have no entry.
 */
#include "client/type_table.h"

#include "client/framework/graphics/blur_raw_image.h"
#include "client/story/content/cutscene_chapter_resources.h"
#include "client/story/cutscene/armature_track.h"
#include "client/story/cutscene/cutscene_action_hotspot.h"
#include "client/story/cutscene/cutscene_action_hotspot_view.h"
#include "client/story/cutscene/cutscene_controller.h"
#include "client/story/cutscene/cutscene_handler.h"
#include "client/story/cutscene/cutscene_hud.h"
#include "client/story/cutscene/cutscene_player.h"
#include "client/story/cutscene/dialogue_bubble.h"
#include "client/story/cutscene/dialogue_view.h"
#include "client/story/cutscene/hotspot_size_normalizer.h"
#include "client/story/cutscene/text_tracks.h"
#include "client/story/cutscene/timeline_markers.h"
#include "client/story/cutscene/transform_anchor.h"
#include "client/world/world_tutorials/ftue_manager.h"

using Engine::type;

// Entries are sorted by their full name, namespace included, which is why HotspotSizeNormalizer
// comes last, after everything in Highfold, and the two armature classes come first. Keeping to
// that order makes a missing or doubled entry easy to spot. A nested struct such as
// TransformAnchor::Target is not listed beside its class.
const Engine::Types cutsceneTypes = {
    type<ArmatureClip>(),
    type<ArmatureTrack>(),
    type<Dunmere::CutsceneHandler>(),
    type<Dunmere::Typewriter>(),
    type<Highfold::ActionMarker>(),
    type<Highfold::CutsceneActionHotspot>(),
    type<Highfold::CutsceneActionHotspotView>(),
    type<Highfold::CutsceneController>(),
    type<Highfold::CutsceneHud>(),
    type<Highfold::CutscenePlayer>(),
    type<Highfold::CutsceneSignalTrack>(),
    type<Highfold::DialogueBubble>(),
    type<Highfold::DialogueSignalEmitter>(),
    type<Highfold::DialogueTextBoxView>(),
    type<Highfold::DialogueView>(),
    type<Highfold::HotspotIconTag>(),
    type<Highfold::JournalItemSignalEmitter>(),
    type<Highfold::SetAngleMarker>(),
    type<Highfold::SpeechBubble>(),
    type<Highfold::SpeechBubbleClip>(),
    type<Highfold::SpeechBubbleTrack>(),
    type<Highfold::Subtitle>(),
    type<Highfold::SubtitleClip>(),
    type<Highfold::SubtitleTrack>(),
    type<Highfold::TransformAnchor>(),
    type<Highfold::TriggerAnimation>(),
    type<Highfold::TriggerAnimationMarker>(),
    type<HotspotSizeNormalizer>(),
};
