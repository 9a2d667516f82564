// Wild fingers over the whole game at once, from several points of the career. Whatever they have done, the back key
// and the buttons lead to the world, Play starts a level, and the server agrees.
#include "client/career/wild_regular.h"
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
#include "support/test_folder.h"

#include <cstdlib>
#include <gtest/gtest.h>

using namespace Dunmere;

namespace {

struct Save {
    const char* name;
    int level = 0;  // that comes next; 0: the program has never run
    int action = 0; // of the story, likewise
    std::int64_t stars = 0, coins = 0, energy = 5;
};

constexpr Save Saves[] = {
    {"Intro"},
    {"EarlyLevels", 4, 104, 1, 100},
    {"MailAndDailyLogin", 8, 106, 2, 300},
    {"EventInTheMiddleOfAChapter", 12, 205, 3, 2000},
    {"EndOfAChapter", 16, 213, 3, 500},
    {"NothingLeft", 21, 302, 0, 0, 0},
    {"EndOfContent", 101, 518, 2, 5000},
};

bool playsLong() { return std::getenv("LONG_TESTS") != nullptr; }

// The seed chooses the save too. LONG_TESTS=1 plays many more.
class WildCareer : public testing::TestWithParam<int> {
protected:
    static const Save& save() { return Saves[std::size_t(GetParam()) % std::size(Saves)]; }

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

    std::string makeSave() {
        if (save().level == 0) return "";
        LevelApp app({.data = folder.path(), .server = &server});
        tellStoryUpTo(save().action);
        Player::Instance()->GetMetaGame()->Cheats().SetSagaProgress(save().level - 1);
        WorldApp::hold(ConsumableType::Stars, save().stars);
        WorldApp::hold(ConsumableType::Coins, save().coins);
        WorldApp::hold(ConsumableType::Energy, save().energy);
        if (save().level < 5) Engine::Preferences::remove("FTUEGift"); // the guide's last word
        Player::Instance()->Save();
        return folder.path();
    }

    TestServer server{true};
    const TestFolder folder;
};

} // namespace

INSTANTIATE_TEST_SUITE_P(Seed, WildCareer, testing::Range(0, playsLong() ? 350 : 7));

TEST_P(WildCareer, AlwaysLeadsBackToTheWorldAndToALevel) {
    SCOPED_TRACE(save().name);
    WildRegular player({.data = makeSave(), .server = &server, .getsMail = true}, unsigned(GetParam()));
    for (int round = 0; round < (playsLong() ? 6 : 1) && !HasFailure(); ++round) {
        player.runWild(20 + player.below(60));
        player.comeToWorld();
        if (!HasFailure()) player.expectServerAgrees();
        if (!HasFailure()) player.startLevel();
    }
}
