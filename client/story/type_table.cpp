#include "client/story/type_table.h"

#include "client/framework/graphics/blur_raw_image.h"
#include "client/story/chapter_completed_popup.h"
#include "client/story/cutscene/cutscene_action_hotspot.h"
#include "client/story/cutscene/cutscene_action_hotspot_view.h"
#include "client/story/cutscene/hotspot_size_normalizer.h"
#include "client/story/cutscene_handler.h"
#include "client/story/journal/chapter_progress_view.h"
#include "client/story/journal/end_of_story_popups.h"
#include "client/story/journal/journal_button.h"
#include "client/story/journal/journal_item_popup.h"
#include "client/story/journal/journal_popup.h"
#include "client/story/speech_bubble.h"
#include "client/story/typewriter.h"
#include "client/world/rewards/reward_item_view.h"
#include "engine/drawing/scene/camera.h"

using Engine::type;

const Engine::Types storyTypes = {
    type<Dunmere::CutsceneHandler>(),        type<Dunmere::EndOfStoryContentNewContentPopup>(),
    type<Highfold::ChapterProgressView>(),   type<HotspotSizeNormalizer>(),
    type<Highfold::CutsceneActionHotspot>(), type<Highfold::CutsceneActionHotspotView>(),
    type<Highfold::HotspotIconTag>(),        type<Highfold::JournalButton>(),
    type<Highfold::JournalItemPopup>(),      type<Highfold::JournalPopup>(),
    type<Highfold::ChapterCompletedPopup>(), type<Dunmere::Typewriter>(),
    type<Highfold::SpeechBubble>(),
};
