/*
 * Checks experience levels, locations and timers through a TestMetaGame. The tests write level,
 * progress and clock straight into the host and then ask the game again, so the answers have to be
 * worked out from the current state on each call.
 */
#include "core/meta/meta_game_location_manager.h"
#include "core/meta/meta_game_timer_manager.h"
#include "core/meta/test_host.h"

#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

// What the call throws, or an empty text.
template<class Call> std::string ErrorOf(const Call& call) {
    // Exceptions of other types are not caught here and fail the calling test.
    try {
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
    // Level n measures progress against entry n of the list and takes its energy from entry n - 1,
    // held within the list. With 50 XP, level 0 gives 50 / 100 = 0.5 and level 1 gives 50 / 250 =
    // 0.2. Outside the list the progress is 1.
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
    // Too low a level gets the first entry, but too high a one gets none, so callers must expect
    // nullptr.
    EXPECT_EQ(game->GetXPLevelConfig(3), nullptr);

    game.host->XPLevel = 1;
    EXPECT_FALSE(game->CanLevelUp());
    // 50 + 200 reaches the required 250 exactly, which is enough.
    game->GainConsumables("XP", 200, ConsumableGainType::Free);
    EXPECT_TRUE(game->CanLevelUp());
}

TEST(Locations, OpenByThemselvesOneLevelAfterTheyCanBeOpened) {
    MasterConfiguration config;
    // The pier can be opened by hand from progress 9 and is open without that from 10.
    config.progressionConfig.locations = {{"pier", {.unlockLevel = 10}}, {"home", {}}};
    TestMetaGame game(config);
    const auto unlock = [&](const std::string& id) { return ErrorOf([&] { game->UnlockLocation(id); }); };
    game.host->SagaProgress = 8;
    EXPECT_EQ(unlock("pier"), "Level progress too low to unlock location: pier");
    EXPECT_EQ(unlock("moon"), "Missing location: moon");
    EXPECT_EQ(unlock("home"), "");
    EXPECT_TRUE(game->IsLocationUnlocked("home"));
    EXPECT_FALSE(game->IsLocationUnlocked("moon"));

    game.host->SagaProgress = 10;
    EXPECT_TRUE(game->IsLocationUnlocked("pier"));
    // Being open through progress is not stored: one level back, the pier is closed again until it
    // is unlocked by hand.
    game.host->SagaProgress = 9;
    EXPECT_FALSE(game->IsLocationUnlocked("pier"));
    EXPECT_EQ(unlock("pier"), "");
    EXPECT_TRUE(game->IsLocationUnlocked("pier"));
    EXPECT_EQ(unlock("pier"), "Location already unlocked: pier");
    EXPECT_EQ(game.host->calls, std::vector<std::string>{"LocationsUpdated"});
}

TEST(Timers, StartAgainInTheirPlace) {
    TestMetaGame game;
    MetaGameTimerManager& timers = game->TimerManager();
    // "a" is started at hour 0 and again at hour 2, and the clock ends at hour 3. Its start is
    // therefore one hour ago, and no second entry is added.
    for (const char* id : {"a", "b", "a"}) {
        timers.StartTimer(id);
        game.host->now = game.host->now + Base::Hour;
    }
    EXPECT_EQ(game.host->Timers.Count(), 2);
    EXPECT_EQ(timers.GetTimerStartTime("a"), game.host->now - Base::Hour);
    EXPECT_EQ(timers.GetTimerStartTime("c"), Base::Epoch);
    timers.StopTimer("a");
    // Stopping a timer that is gone does nothing.
    timers.StopTimer("a");
    EXPECT_FALSE(timers.IsTimerRunning("a"));
    EXPECT_TRUE(timers.IsTimerRunning("b"));
}

} // namespace
} // namespace Core::GameShared
