// From an empty data folder to the solved case, by touches alone and without a cheat.
#include "client/career/regular.h"
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/story/content/story_manager.h"
#include "client/support/synced_app.h"
#include "client/support/test_server.h"
#include "engine/device/dialogs.h"

#include <algorithm>
#include <cstdlib>
#include <gtest/gtest.h>
#include <optional>

using namespace Dunmere;
using Highfold::StoryManager;

namespace {

struct Circumstances {
    unsigned seed;
    bool hasServer = true;
};
// GoogleTest finds this by the argument's type, so it must stay in the same namespace. Seed 0
// without a server prints as "0 offline".
void PrintTo(const Circumstances& of, std::ostream* out) { *out << of.seed << (of.hasServer ? "" : " offline"); }

std::vector<Circumstances> allCircumstances() {
    // A seed from the environment replaces the whole list, to repeat a single run. Here 0 means
    // offline, and so does text that is no number, because atoi gives 0 for it.
    if (const char* seed = std::getenv("CAREER_SEED")) return {{unsigned(std::atoi(seed)), std::atoi(seed) != 0}};
    if (!playsLong()) return {{1}};
    return {{1}, {2}, {3}, {6}, {.seed = 0, .hasServer = false}};
}

class Career : public testing::TestWithParam<Circumstances> {
protected:
    static StoryManager& story() { return Player::Instance()->StoryManager(); }
    static int level() { return Player::Instance()->CurrentLevelNumber(); }
    static bool hasServer() { return GetParam().hasServer; }

    // The program ends at about every fortieth step, but not where he would miss an advert or the question by it.
    void playUntil(const std::function<bool()>& isDone) {
        player.playUntil(isDone, [this] {
            // The number is drawn first, at each step, whether or not an advert or question is
            // due. Changing the order of these conditions would change the draws that follow, and
            // so what a seed plays.
            if (player.below(40) == 0 && !Regular::isAdvertDue() && !Regular::isQuestionDue()) restart();
        });
    }

    void restart(std::optional<double> secondsLater = {}) {
        constexpr double Breaks[] = {20, 600, 3 * 3600, 24 * 3600};
        const int levelBefore = level(), watchedBefore = Player::Instance()->State().WatchedCutscenes.Count();
        const auto ending = player.below(2) == 0 ? Newcomer::Ending::Quit : Newcomer::Ending::Killed;
        // `value_or` evaluates its argument even when a time is given, so a restart draws the same
        // count of numbers either way. The bound 4 must match the size of `Breaks`.
        player.restart(ending, secondsLater.value_or(Breaks[player.below(4)]));
        // Being killed must cost no more progress than quitting: level and watched cutscenes have
        // to survive both.
        EXPECT_EQ(level(), levelBefore);
        EXPECT_EQ(Player::Instance()->State().WatchedCutscenes.Count(), watchedBefore);
    }

    void playToLevel(int goal) {
        playUntil([&] { return level() >= goal; });
    }

    // With a start of the program in the middle.
    void playWithoutServer(int levels) {
        // An offline career has no server to lose, and after a fatal failure there is no point in
        // playing on.
        if (!hasServer() || HasFatalFailure()) return;
        const int last = level() + levels;
        server.fail("", TestServer::gone());
        // From level 30 with 6 levels to go, `last` is 36 and the restart comes at 33, so the
        // program also has to start while the server is gone.
        playToLevel(last - levels / 2);
        restart();
        playToLevel(last);
        server.heal();
    }

    void expectMet(std::initializer_list<const char*> names) {
        // EXPECT rather than ASSERT, so that one run reports all the names that are missing.
        for (const char* name : names) EXPECT_TRUE(player.met.contains(name)) << name;
    }

    void expectStoryToldUpTo(int chapters) {
        for (const auto& action : story().AllActions()) {
            // The end of the story is compared first, so its `Chapter` is not touched.
            if (action == story().EndOfStoryAction() || action->Chapter->ChapterNumber() > chapters) continue;
            EXPECT_TRUE(story().IsActionCompleted(action)) << action->Id();
        }
    }

    void expectServerAgrees() {
        playUntil([&] { return player.isAtRestInWorld(); });
        if (!hasServer()) return;
        // What the client has done but not yet sent would make the two states differ, so it is
        // flushed, and the flush awaited, before they are compared.
        const Running flush = ClientOperationManager::Instance()->Flush(nullptr, SyncedApp::RequestType::Optional);
        EXPECT_TRUE(runUntil(player.app(), [&] { return flush->IsFinished(); }));
        SyncedApp::expectInSyncWith(server);
    }

    // Must stay above `player`, which gets its address: the server is then built first and
    // destroyed last.
    TestServer server;
    Regular player{{.server = hasServer() ? &server : nullptr, .getsMail = true, .hasCheats = false}, GetParam().seed};
};

} // namespace

INSTANTIATE_TEST_SUITE_P(Seed, Career, testing::ValuesIn(allCircumstances()));

TEST_P(Career, LeadsThroughTheStory) {
    EXPECT_EQ(Engine::Dialogs::asked().size(), hasServer() ? 1u : 0u) << "The terms";
    // Level 3 or 4, so the stretch without a server ends at 5 or 6, still short of 8.
    playToLevel(3 + player.below(2));
    playWithoutServer(2);
    playToLevel(8);
    player.goesShopping = hasServer();
    // The player clears the flag himself once he is through. Offline it was never set, so there is
    // nothing to wait for.
    playUntil([&] { return !player.goesShopping; });
    playToLevel(9);
    // A fixed day, where other restarts draw their break, so that each career has a day's pause
    // here.
    restart(24 * 3600);
    player.hasBadDay = true;
    playUntil([&] { return !player.hasBadDay && story().IsChapterStarted(story().GetChapterData(1, 2)); });
    // A fatal failure inside a helper only leaves that helper, so the test has to stop itself
    // here.
    ASSERT_FALSE(HasFatalFailure());

    expectStoryToldUpTo(1);
    expectMet({"given up", "moves bought", "energy bought", "LocalNotificationPermissionPopup"});
    if (hasServer()) expectMet({"bundle bought", "DailyLoginPopup", "PlayerCommGenericPopup"});
    expectServerAgrees();
    if (!playsLong()) return;

    // Somewhere from 26 to 45; the six levels without a server then end between 32 and 51.
    playToLevel(26 + player.below(20));
    playWithoutServer(6);
    // Story and levels run out separately, so both ends have to be reached before the checks
    // below.
    playUntil([&] {
        return player.met.contains("EndOfStoryContentPopup") &&
               Player::Instance()->LocalData().endOfLevelContentProgress >= 3;
    });
    ASSERT_FALSE(HasFatalFailure());

    expectStoryToldUpTo(int(story().AllChapters().size()));
    for (const auto& item : story().AllItems()) EXPECT_TRUE(StoryManager::IsItemCollected(item->Id())) << item->name();
    expectMet({"EndOfContentStartPopUp"});
    if (hasServer()) {
        EXPECT_GT(player.met["DailyLoginPopup"], 2);
        // The names come from the configuration, so an advert range added there must be met here
        // too.
        for (const auto& [name, range] : CareerApp::config().clientConfig.ads->levelCompletedAdLevelRanges)
            expectMet({name.c_str()});
        const auto claimsTier = [](const auto& sent) { return sent.body.find("SinglePlayerClaim") != sent.body.npos; };
        // Counts requests, not claims: at least three must carry the text in their body.
        EXPECT_GT(std::ranges::count_if(server.requests(), claimsTier), 2);
    }
    expectServerAgrees();
}
