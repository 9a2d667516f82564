/*
 * Makes data folders that hold a career already under way, so that a program can start from there.
 * A seed picks a row of the table; writing it starts an app on the folder, moves the story, the
 * level and the holdings to that row, and saves. The app has to be running for all of this, since
 * the changes go through the current player.
 */
#include "client/career/career_save.h"

#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/story/content/story_manager.h"
#include "client/support/story_reader.h"
#include "client/support/world_app.h"
#include "core/board/config/consumable_type.h"
#include "core/meta/managers/meta_game_cheats.h"
#include "core/meta/meta_game_host.h"
#include "core/meta/operations/cheat_operations.h"
#include "engine/device/preferences.h"

namespace Dunmere {

constexpr CareerSave Saves[] = {
    {"Intro"},
    {"EarlyLevels", 4, 104, 1, 100},
    {"MailAndDailyLogin", 8, 106, 2, 300},
    {"EventInTheMiddleOfAChapter", 12, 205, 3, 2000},
    {"EndOfAChapter", 16, 213, 3, 500},
    {"NothingLeft", 21, 302, 0, 0, 0},
    {"EndOfContent", 101, 518, 2, 5000},
};

// Any seed finds a row: with seven rows, 8 gives index 1, "EarlyLevels". The cast to unsigned
// keeps the index from being negative.
const CareerSave& CareerSave::of(int seed) { return Saves[std::size_t(seed) % std::size(Saves)]; }

// Skips the story first, then gathers the leads of the actions now completed, plus the notebook
// entry of a chapter whose last action is among them. Gathering before the skip would miss what it
// completes.
static void tellStoryUpTo(int nextAction) {
    const auto player = Player::Instance();
    StoryReader::skipTo(nextAction);
    GenericList<std::int32_t> leads;
    for (const auto& action : player->StoryManager().AllActions()) {
        if (!player->StoryManager().IsActionCompleted(action)) continue;
        if (action->Lead()) leads.Add(action->Lead()->Id());
        const auto entry = action->Chapter->NotebookEntry();
        if (entry && action->IsEndOfChapter()) leads.Add(entry->Id());
    }
    const auto watched = player->State().WatchedCutscenes;
    player->GetMetaGame()->OperationManager().Apply<Core::GameShared::CheatStoryProgressOperation>(watched, leads);
}

std::string CareerSave::writeTo(const std::string& folder, TestServer& server) const {
    // A program that has never run has no data, so no app is started and no folder is named.
    if (level == 0) return "";
    LevelApp app({.data = folder, .server = &server});
    tellStoryUpTo(action);
    // The row names the level that comes next, so the progress is one less: 7 for level 8.
    Player::Instance()->GetMetaGame()->Cheats().SetSagaProgress(level - 1);
    WorldApp::hold(ConsumableType::Stars, stars);
    WorldApp::hold(ConsumableType::Coins, coins);
    WorldApp::hold(ConsumableType::Energy, energy);
    // Of the rows that get this far, only "EarlyLevels" with its level 4 is below 5.
    if (level < 5) Engine::Preferences::remove("FTUEGift"); // the guide's last word
    // Has to come after all the changes and before the app ends with this function.
    Player::Instance()->Save();
    return folder;
}

} // namespace Dunmere
