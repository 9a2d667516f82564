/*
 * Gathers the classes of the journal, its popups, pages, tabs and smaller views, in one table that
 * clientTypes refers to by address. A derived class has an entry of its own beside its base, as
 * EpisodeTab has beside JournalTab.
 */
#include "client/type_table.h"

#include "client/story/cutscene/cutscene_action_hotspot_view.h"
#include "client/story/journal/chapter_completed_popup.h"
#include "client/story/journal/chapter_progress_view.h"
#include "client/story/journal/end_of_story_popups.h"
#include "client/story/journal/episode_view.h"
#include "client/story/journal/journal_button.h"
#include "client/story/journal/journal_item_popup.h"
#include "client/story/journal/journal_popup.h"
#include "client/story/journal/level_background_creator.h"
#include "client/story/journal/memories_view.h"
#include "client/story/journal/people_view.h"
#include "client/world/rewards/reward_item_view.h"

using Engine::type;

// A const object at namespace scope is private to its file unless an extern declaration came
// before. The include of client/type_table.h supplies that, so it has to stay.
const Engine::Types storyJournalTypes = {
    type<Clue>(),
    type<Dunmere::EndOfStoryContentNewContentPopup>(),
    type<Dunmere::EndOfStoryContentPopup>(),
    type<Highfold::ChapterCompletedPopup>(),
    type<Highfold::ChapterProgressView>(),
    type<Highfold::ChapterTab>(),
    type<Highfold::EpisodeTab>(),
    type<Highfold::EpisodeView>(),
    type<Highfold::JournalButton>(),
    type<Highfold::JournalItemPopup>(),
    type<Highfold::JournalPopup>(),
    type<Highfold::JournalTab>(),
    type<Highfold::LeadProgressImage>(),
    type<Highfold::MemoriesChapterItem>(),
    type<Highfold::MemoriesChapterView>(),
    type<Highfold::MemoriesView>(),
    type<Highfold::PeopleView>(),
    type<LevelBackgroundCreator>(),
};
