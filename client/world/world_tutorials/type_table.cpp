/*
 * Gathers the types of the world tutorials in one constant list, one entry for each class. The
 * shared bases LevelStartStep, HotspotPressStep and StarPurchaseStep are not in it, only the steps
 * derived from them are.
 */
#include "client/type_table.h"

#include "client/story/cutscene/speech_bubble.h"
#include "client/story/journal/chapter_progress_view.h"
#include "client/story/journal/journal_button.h"
#include "client/world/world_tutorials/ftue_manager.h"
#include "client/world/world_tutorials/level_steps.h"
#include "client/world/world_tutorials/play_button_steps.h"
#include "client/world/world_tutorials/reward_steps.h"
#include "client/world/world_tutorials/story_steps.h"

using Engine::type;

// A const at namespace scope stays private to its source unless it was declared extern before, so
// other sources can use this list only through such a declaration.
const Engine::Types worldTutorialTypes = {
    type<Highfold::FTUE::FTUE_HotspotTooltip>(),
    type<Highfold::FTUE::FTUE_LevelManager>(),
    type<Highfold::FTUE::FTUE_MetaManager>(),
    type<Highfold::FTUE::FTUE_NextButtonLevel>(),
    type<Highfold::FTUE::FTUE_PlayButtonTooltip>(),
    type<Highfold::FTUE::FTUE_StepExtension1_1>(),
    type<Highfold::FTUE::FTUE_StepExtension1_2>(),
    type<Highfold::FTUE::FTUE_StepExtension1_3>(),
    type<Highfold::FTUE::FTUE_StepExtension2_1>(),
    type<Highfold::FTUE::FTUE_StepExtension2_2>(),
    type<Highfold::FTUE::FTUE_StepExtension2_3>(),
    type<Highfold::FTUE::FTUE_StepExtension4_1>(),
    type<Highfold::FTUE::FTUE_StepExtension5_1>(),
    type<Highfold::FTUE::FTUE_StepExtension5_2>(),
    type<Highfold::FTUE::FTUEBubble>(),
    type<Highfold::FTUE::FTUETutorial>(),
    type<Highfold::FTUE::GhostFaceController>(),
};
