/*
 * Covers how a player's session begins: InitPlayer sets up a new save once, then StartSession
 * brings versions up to date, syncs quests, resets daily counters and claims waiting gifts. The
 * test host records its calls and the operations that succeeded, so both the order and the effect
 * of the steps can be checked. Since operations may be replayed on another copy of the state, the
 * last test demands that applying one twice changes nothing more.
 */
#include "core/meta/config/game_version.h"
#include "core/meta/operations/session_operations.h"
#include "core/support/game_rules.h"
#include "core/support/test_host.h"

#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

TEST(GameVersion, IsReadAndComparedByNumber) {
    const struct {
        const char* text;
        const char* read; // empty: fails
    } cases[] = {{"1.12.7", "1.12.7"}, {"1.12.7b", "1.12.7"}, {"01.2.3.4", "1.2.3"}, {"2.0", ""},
                 {"1.2.b", ""},        {"1.2.", ""},          {"a.2.3", ""},         {"", ""}};
    for (const auto& test : cases) {
        SCOPED_TRACE(test.text);
        if (*test.read) {
            EXPECT_EQ(GameVersion(test.text).ToString(), test.read);
        } else {
            EXPECT_THROW(GameVersion(test.text), Exception);
        }
    }
    // Compared as text, "1.4.0" would come after "1.10.0", because '4' is greater than '1'.
    EXPECT_LT(GameVersion("1.4.0"), GameVersion("1.10.0"));
    EXPECT_LT(GameVersion("1.10.9"), GameVersion("2.0.0"));
}

using Calls = std::vector<std::string>;

TEST(Session, ANewPlayerBeginsWithTheInitialInventory) {
    TestMetaGame game(GameConfiguration());
    EXPECT_FALSE(game->IsPlayerInitialized());
    game->InitPlayer();
    EXPECT_EQ(game.host->calls, (Calls{"Init", "GameInit"}));
    EXPECT_TRUE(game->IsPlayerInitialized());
    EXPECT_EQ(game->GetConsumables("Coins"), 500);
    EXPECT_EQ(game.host->Version, 9);
    EXPECT_EQ(game.host->XPLevel, 1);
    EXPECT_EQ(game.host->ClientVersion, "1.0.0");

    game->InitPlayer();
    // The second InitPlayer must not pay the initial inventory again.
    EXPECT_EQ(game->GetConsumables("Coins"), 500);

    // The calls of InitPlayer are dropped, so the list below belongs to StartSession alone.
    game.host->calls.clear();
    game->StartSession();
    EXPECT_EQ(game.host->calls, (Calls{"Init", "ProgressQuestSync", "QuestsUpdated", "StartSession"}));
    EXPECT_EQ(game->GetConsumables("Energy"), 5);
    EXPECT_EQ(game.host->LocalSaveVersion, 9);
    EXPECT_EQ(game.logger->Errors(), Calls());

    // Later on the same day
    game.host->calls.clear();
    game.host->now = game.host->now + Base::Hour;
    game->StartSession();
    // The quests are not synced a second time, and the coins stay as they were.
    EXPECT_EQ(game.host->calls, (Calls{"Init", "QuestsUpdated", "StartSession"}));
    EXPECT_EQ(game->GetConsumables("Coins"), 500);
}

TEST(Session, VersionsAreBroughtUpToDate) {
    MasterConfiguration config = GameConfiguration();
    config.economyConfig.clientUpdateNotice = {.rewards = {{"Coins", 10}}};
    TestMetaGame game(config);
    game->InitPlayer();
    // The save is older than the configuration's version 9, and its client version is older only
    // when compared by number.
    game.host->Version = 7;
    game.host->ClientVersion = "1.4.0";
    game.host->clientVersion = "1.10.0";
    game.host->operations.clear();
    game->StartSession();
    // Stops the test before the two accesses by index if the list is too short.
    ASSERT_GE(game.host->operations.size(), 2);
    EXPECT_EQ(game.host->operations[0]->type, "Version");
    EXPECT_EQ(game.host->operations[1]->type, "ClientVersion");
    EXPECT_EQ(game.host->Version, 9);
    ASSERT_EQ(game.host->Bundles.Count(), 1);
    // The id of the bundle contains the new client version, so the notices of two updates do not
    // share an id.
    EXPECT_EQ(game.host->Bundles[0]->id, "ClientUpdate-1.10.0");

    // This save is newer than the configuration, which knows version 9. The start has to be
    // refused before any operation is applied.
    game.host->Version = 10;
    game.host->operations.clear();
    try {
        game->StartSession();
        FAIL();
    } catch (const MetaGameException& error) {
        EXPECT_EQ(error.ServerErrorCode(), 403);
    }
    EXPECT_TRUE(game.host->operations.empty());
}

TEST(Session, ADayBeginsSomeHoursAfterMidnight) {
    MasterConfiguration config = GameConfiguration();
    config.clientConfig.dayCheckHourOffset = 4;
    // With an offset of 4 hours the day changes at 04:00. Seven hours after 20:00 it is 03:00 and
    // still the old day; nine hours after, it is 05:00 and a new one.
    const auto evening = Base::Date::of(2024, 5, 1, 20).asUtc();
    const struct {
        Base::Date before, now;
        bool isNewDay;
    } cases[] = {
        {evening, evening + 7 * Base::Hour, false},
        {evening, evening + 9 * Base::Hour, true},
        {{}, evening, true}, // the first session
    };
    for (const auto& test : cases) {
        TestMetaGame game(config);
        game->InitPlayer();
        game.host->SessionStartTime = test.before;
        game.host->now = test.now;
        // Both counters start at 3, but a new day clears just the one made for it;
        // CurrentLevelFailures goes on counting across days.
        game.host->CurrentLevelFailures = game.host->NewDayCurrentLevelFailures = 3;
        game->StartSession();
        EXPECT_EQ(game.host->NewDayCurrentLevelFailures, test.isNewDay ? 0 : 3);
        EXPECT_EQ(game.host->IsNewDayStartAfterLevelFail, test.isNewDay);
        EXPECT_EQ(game.host->CurrentLevelFailures, 3);
        EXPECT_EQ(game.host->SessionStartTime, test.now);
    }
}

TEST(Session, GiftsAreClaimedAndAnUnknownOneKeepsNobodyOut) {
    TestMetaGame game(GameConfiguration());
    game->InitPlayer();
    const auto add = [&](const std::string& id, const ConsumableBalance& consumable) {
        game.host->Bundles.Add(std::make_shared<ItemBundle>(ItemBundle{.id = id, .consumables = {{consumable}}}));
    };
    add("Good", {"Coins", 10});
    add("Unknown", {"Nonsense", 1});
    // Gifts are claimed in their order and the claiming stops at the one that fails. This one
    // therefore stays behind "Unknown", which leaves 2 bundles and 510 coins.
    add("Behind", {"Coins", 10});
    game->StartSession();
    EXPECT_EQ(game->GetConsumables("Coins"), 510);
    EXPECT_EQ(game.host->Bundles.Count(), 2);
    EXPECT_EQ(game.logger->Errors(), Calls{"Missing consumable: Nonsense"});
    EXPECT_EQ(game->GetConsumables("Energy"), 5); // the start went on to its end
}

// The queue applies what the server has not seen once more, on top of the server's answer.
TEST(Session, AStartCanBeAppliedAgain) {
    MasterConfiguration config = GameConfiguration();
    config.economyConfig.clientUpdateNotice = {.rewards = {{"Coins", 10}}};
    TestMetaGame game(config);
    game->InitPlayer();
    // An old version, a newer client, some progress and a waiting gift give the start plenty to
    // do, so that many kinds of operation are replayed below.
    game.host->Version = 7;
    game.host->clientVersion = "1.1.0";
    game.host->SagaProgress = 7;
    game.host->Bundles.Add(std::make_shared<ItemBundle>(ItemBundle{.id = "Gift", .consumables = {{{"Coins", 10}}}}));
    // Taken before the start, this copy plays the server's state, which has not seen the
    // operations yet.
    IMetaGameSyncedSaveData state = *game.host;
    game.host->operations.clear();
    game->StartSession();

    EXPECT_GE(game.host->operations.size(), 5);
    for (const auto& operation : game.host->operations) {
        SCOPED_TRACE(operation->type);
        operation->Apply({config, state, nullptr, *game.logger});
        // The second application may well fail, so its result is not looked at. What counts is
        // that the state does not differ from this copy, which shares nothing with the original.
        const IMetaGameSyncedSaveData once = state;
        operation->Apply({config, state, nullptr, *game.logger});
        EXPECT_EQ(Base::difference(once, state), std::nullopt);
    }
}

} // namespace
} // namespace Core::GameShared
