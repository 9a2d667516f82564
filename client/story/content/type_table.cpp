/*
 * Lists the data classes of the story content as engine types in one constant table, from actions,
 * chapters and their resources to dialogues, emotions, hotspot icons, journal items and the story
 * data.
 */
#include "client/type_table.h"

#include "client/story/content/cutscene_chapter_data.h"
#include "client/story/content/cutscene_chapter_resources.h"
#include "client/story/content/dialogue_data.h"
#include "client/story/content/story_data.h"

const Engine::Types storyContentTypes = {
    Engine::type<Highfold::CutsceneActionData>(),       Engine::type<Highfold::CutsceneChapterData>(),
    Engine::type<Highfold::CutsceneChapterResources>(), Engine::type<Highfold::DialogueData>(),
    Engine::type<Highfold::DialogueEmotionData>(),      Engine::type<Highfold::HotspotIconMapping>(),
    Engine::type<Highfold::JournalItemData>(),          Engine::type<Highfold::StoryData>(),
};
