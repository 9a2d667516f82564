/*
 * Checks experience, locations, collections and timers, each on a game of its own. Much of what is
 * read here is derived on request from the level, the progress or the quest lists, so the tests
 * change those fields in the host and ask again. Locations and timers also keep a state of their
 * own, which the calls to unlock, start and stop change. Refusals are compared by their text,
 * which names the id at fault.
 */
#include "core/meta/managers/meta_game_location_manager.h"
#include "core/meta/managers/meta_game_timer_manager.h"
#include "core/support/story.h"
#include "core/support/test_host.h"

#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

// What the call throws, or an empty text.
template<class Call> std::string ErrorOf(const Call& call) {
    try {
        // Other kinds of exception are not caught and fail the test.
        call();
    } catch (const Exception& error) {
        return error.what();
    }
    return "";
}

TEST(Experience, IsCountedTowardsTheNextLevel) {
    MasterConfiguration config;
    config.progressionConfig.xpLevels = {{.xpRequired = 100, .maxEnergy = 5}, {.xpRequired = 250, .maxEnergy = 6}};
    config.economyConfig.consumables = {{"XP"}};
    TestMetaGame game(config);
    game.host->Init();
    game->GainConsumables("XP", 50, ConsumableGainType::Free);
    const struct {
        int32_t level;
        float progress;
        int64_t maxEnergy;
    } cases[] = {{-1, 1, 5}, {0, 0.5f, 5}, {1, 0.2f, 5}, {2, 1, 6}, {9, 1, 6}};
    for (const auto& test : cases) {
        game.host->XPLevel = test.level;
        EXPECT_EQ(game->XPLevelProgress(), test.progress) << test.level;
        EXPECT_EQ(game->MaxEnergy(), test.maxEnergy) << test.level;
    }
    EXPECT_EQ(game->GetXPLevelConfig(0), game->GetXPLevelConfig(1));
    EXPECT_EQ(game->GetXPLevelConfig(3), nullptr);

    game.host->XPLevel = 1;
    EXPECT_FALSE(game->CanLevelUp());
    // Makes exactly 250: reaching the requirement is enough.
    game->GainConsumables("XP", 200, ConsumableGainType::Free);
    EXPECT_TRUE(game->CanLevelUp());
}

TEST(Locations, OpenByThemselvesOneLevelAfterTheyCanBeOpened) {
    MasterConfiguration config;
    config.progressionConfig.locations = {{"pier", {.unlockLevel = 10}}, {"home", {}}};
    TestMetaGame game(config);
    const auto unlock = [&](const std::string& id) { return ErrorOf([&] { game->UnlockLocation(id); }); };
    game.host->SagaProgress = 8;
    EXPECT_EQ(unlock("pier"), "Level progress too low to unlock location: pier");
    EXPECT_EQ(unlock("moon"), "Missing location: moon");
    EXPECT_EQ(unlock("home"), "");
    EXPECT_TRUE(game->IsLocationUnlocked("home"));
    EXPECT_FALSE(game->IsLocationUnlocked("moon"));

    // At 10 the pier is open without a call, and nothing is stored for it: back at 9 it is closed
    // again. From 9 on it can be unlocked by hand, and that lasts.
    game.host->SagaProgress = 10;
    EXPECT_TRUE(game->IsLocationUnlocked("pier"));
    game.host->SagaProgress = 9;
    EXPECT_FALSE(game->IsLocationUnlocked("pier"));
    EXPECT_EQ(unlock("pier"), "");
    EXPECT_TRUE(game->IsLocationUnlocked("pier"));
    EXPECT_EQ(unlock("pier"), "Location already unlocked: pier");
    EXPECT_EQ(game.host->calls, std::vector<std::string>{"LocationsUpdated"});
}

TEST(Collections, ShowWhatQuestsHaveBrought) {
    MasterConfiguration config = Story({"C C C", "C"});
    Chapter& chapter = config.progressionConfig.chapters[0];
    // Each pair holds an item and the quest it belongs to. The items are not in the order of their
    // ids, which tells the two numberings below apart.
    chapter.collection = Collection{.id = 1001, .items = {{1005, 1001}, {1003, 1002}, {1004, 1003}}};
    chapter.quests[0].rewards = MetaGameRewards{.items = {{1005}}};
    chapter.quests[1].rewards = MetaGameRewards{.items = {{1003}}};
    TestMetaGame game(config);
    game->SetCurrentChapter(1);
    const auto found = [&] {
        std::string items;
        for (const int32_t id : {1003, 1004, 1005})
            if (game->IsCollectionItemFound(id)) items += std::to_string(id) + " ";
        return items;
    };
    const auto numbers = [&] {
        std::string text;
        for (const int32_t id : {1003, 1004, 1005}) text += std::to_string(game->GetCollectionItemNumber(id));
        return text;
    };
    EXPECT_EQ(found(), "");
    // With nothing collected the numbers follow the ids.
    EXPECT_EQ(numbers(), "123");
    const auto state = std::make_shared<QuestState>(QuestState{.id = 1001});
    game.host->ActiveQuests = {state};
    EXPECT_EQ(found(), "");
    // Completing the quest is enough for its item to show; it need not be claimed.
    state->isCompleted = true;
    EXPECT_EQ(found(), "1005 ");
    game.host->CompletedQuests = {1003, 1001};
    EXPECT_EQ(found(), "1005 "); // the third quest does not give its item
    // Collected items are numbered first, in the order their quests were finished: 1003 brings
    // 1004 as number 1, 1001 brings 1005 as number 2, and 1003 comes last. The pairs of the
    // collection decide this, not the rewards, so 1004 counts here although it is not found.
    EXPECT_EQ(numbers(), "312");
    EXPECT_EQ(game->GetCollectionItemsCollected(1001), 2);

    EXPECT_EQ(ErrorOf([&] { game->IsCollectionItemFound(1009); }), "Missing collection item: 1009");
    EXPECT_EQ(ErrorOf([&] { game->GetCollectionItemNumber(1009); }), "Missing collection for item: 1009");
    EXPECT_EQ(ErrorOf([&] { game->GetCollectionItemsCollected(2001); }), "Missing collection: 2001");
    EXPECT_TRUE(game->IsCollectionItemFound(9009)); // of no chapter
    game->SetCurrentChapter(2);
    // Once the player is in a later chapter, the items of the earlier one count as found whatever
    // its quests say.
    EXPECT_EQ(found(), "1003 1004 1005 ");
}

TEST(Timers, StartAgainInTheirPlace) {
    TestMetaGame game;
    MetaGameTimerManager& timers = game->TimerManager();
    // The second start of "a" comes two hours after the first. It has to replace the old time, not
    // add a third timer, and the clock then moves on one more hour.
    for (const char* id : {"a", "b", "a"}) {
        timers.StartTimer(id);
        game.host->now = game.host->now + Base::Hour;
    }
    EXPECT_EQ(game.host->Timers.Count(), 2);
    EXPECT_EQ(timers.GetTimerStartTime("a"), game.host->now - Base::Hour);
    // A timer that was never started reads as the epoch instead of throwing.
    EXPECT_EQ(timers.GetTimerStartTime("c"), Base::Epoch);
    timers.StopTimer("a");
    // Stopping a timer that is already stopped does nothing.
    timers.StopTimer("a");
    EXPECT_FALSE(timers.IsTimerRunning("a"));
    EXPECT_TRUE(timers.IsTimerRunning("b"));
}

} // namespace
} // namespace Core::GameShared
