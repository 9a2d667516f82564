// What a server, a save or a delivered configuration can bring, and what the server is told in turn.

#include "base/json.h"
#include "core/board/config/consumable_type.h"
#include "core/board/runtime/game_random.h"
#include "core/meta/events/daily_login.h"
#include "core/meta/flows/level_flow_handlers.h"
#include "core/meta/managers/meta_game_inventory.h"
#include "core/meta/managers/meta_game_level_manager.h"
#include "core/meta/operations/operation_json.h"
#include "core/meta/operations/progress_quest_sync_operation.h"
#include "core/meta/operations/quest_operations.h"
#include "core/meta/rewards/gameplay_reward.h"
#include "core/support/game_rules.h"
#include "core/support/story.h"
#include "core/support/test_host.h"

#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

// Applies operations as the game server does, and notes what it is told.
struct ApplyingServer : IMetaGameOperationCallbacks {
    // Both parts are optional and start out absent. No host runs Init on this bare state, so they
    // are made here.
    ApplyingServer() {
        state.Consumables.emplace();
        state.GameEventStates.emplace();
    }
    // The parsed document is a temporary that lives until the whole statement ends, so the
    // operation may still look into it while it is applied. Passing this as the callbacks is what
    // fills told.
    OperationResult Apply(const std::string& text) {
        return ReadOperation(Base::JsonDocument(text).root())->Apply({config, state, this, logger});
    }
    // Joins the text and its numbers with blanks: "progress e" with 0 and 1 becomes "progress e 0
    // 1".
    void Note(const std::string& what, std::initializer_list<int64_t> numbers) {
        told.push_back(what);
        for (const int64_t number : numbers) told.back() += " " + std::to_string(number);
    }
    void ReportEventProgress(const std::string& id, int32_t amount, int64_t time) override {
        Note("progress " + id, {amount, time});
    }
    void ReportEventRewarding(const std::string& id, int64_t score, int32_t index, int64_t time) override {
        Note("reward " + id, {score, index, time});
    }
    void ReportEventEnd(const std::string& id, int64_t time) override { Note("end " + id, {time}); }
    void ReportBundleClaimed(const std::string& id, int64_t time) override { Note("claimed " + id, {time}); }

    MasterConfiguration config;
    IMetaGameSyncedSaveData state;
    RecordingLogger logger;
    std::vector<std::string> told;
};

TEST(OutsideData, TheServerIsToldOfEventsAndClaims) {
    ApplyingServer server;
    // The claim at the end of the list needs a waiting bundle with this id.
    server.state.Bundles.Add(std::make_shared<ItemBundle>(ItemBundle{.id = "b"}));
    // The order matters, as the texts share one state: the event is joined, scored, claimed and
    // ended in turn. Each carries its own time from 1 to 5, so a report with the wrong time would
    // stand out.
    for (const char* text : {
             R"({"type":"SinglePlayerJoin","lastUpdated":1,"eventId":"e","eventType":"t","rewards":[{"price":5}]})",
             R"({"type":"SinglePlayer","timestamp":2,"eventId":"e","score":7})",
             R"({"type":"SinglePlayerClaim","timestamp":3,"eventId":"e","index":0})",
             R"({"type":"SinglePlayerEnd","timestamp":4,"eventId":"e"})",
             R"({"type":"ClaimBundle","timestamp":5,"bundleId":"b"})",
         })
        EXPECT_EQ(server.Apply(text), OperationResult::Success) << text;
    // The claim's text holds no score. The 7 in "reward e 7 0 3" comes from the state that the
    // operation before it left behind, followed by index 0 and time 3.
    EXPECT_EQ(server.told, (std::vector<std::string>{"progress e 0 1", "progress e 7 2", "reward e 7 0 3", "end e 4",
                                                     "claimed b 5"}));
}

TEST(OutsideData, AVersionThatCannotBeReadIsNotStored) {
    ApplyingServer server;
    // The same unreadable version is judged in two ways: the start of a player goes through
    // without it, while the operation that has nothing else to store fails. Neither may leave "x"
    // in the state.
    EXPECT_EQ(server.Apply(R"({"type":"GameInit","metaVersion":9,"clientVersion":"x"})"), OperationResult::Success);
    EXPECT_EQ(server.Apply(R"({"type":"ClientVersion","clientVersion":"x"})"), OperationResult::Failure);
    EXPECT_EQ(server.state.ClientVersion, "");
}

TEST(OutsideData, AStoredVersionThatCannotBeReadIsReplaced) {
    TestMetaGame game(GameConfiguration());
    game->InitPlayer();
    // Written after InitPlayer, which stores a readable version of its own, so that StartSession
    // is what meets the "x".
    game.host->ClientVersion = "x";
    game->StartSession();
    EXPECT_EQ(game.host->ClientVersion, "1.0.0");
}

TEST(OutsideData, EnergyWithoutARegenerationTimeIsFullAtOnce) {
    MasterConfiguration config;
    XPLevelConfig first;
    first.maxEnergy = 5;
    config.progressionConfig.xpLevels.Add(first);
    config.economyConfig.energyRegenSeconds = 0;
    config.economyConfig.energyRegenAmount = 1;
    TestMetaGame game(config);
    game.host->Init();
    // The gap from INT64_MIN up to the maximum of 5 does not fit into int64_t, and a regeneration
    // time of 0 cannot be divided by. Reading the amount has to get past both and give 5.
    game->Inventory().GetConsumableState(ConsumableType::Energy, true)->amountFree = INT64_MIN;
    game.host->IsEnergyTimerRunning = true;
    EXPECT_EQ(game->GetConsumables(ConsumableType::Energy), 5);
}

TEST(OutsideData, ExtremeNumbersStopAtTheEndsOfTheirTypes) {
    GameplayReward reward;
    // Nothing can be added to this upper bound without passing the end of the type. A sum that
    // wrapped round would show as a negative amount, which is what the 20 seeds look for.
    reward.maxAmount = INT64_MAX;
    for (int32_t seed = 1; seed <= 20; ++seed) {
        GameRandom random(seed);
        EXPECT_GE(reward.RandomizeAmount(random), 0);
    }
}

TEST(OutsideData, AnExtremeSaveIsPlayedOn) {
    using Game = TestMetaGame&;
    // The session is started with the extreme progress already in place, so the start has to cope
    // with it as well as the won level. One level more takes INT32_MIN up by one, while INT32_MAX
    // stays where it is.
    const auto winLevel = [](Game game, int32_t progress) -> int64_t {
        game.host->SagaProgress = progress;
        game->StartSession();
        SagaMetaGameLevelFlowHandler(game.game, nullptr).OnLevelCompleted(nullptr);
        return game.host->SagaProgress;
    };
    const auto nextLogin = [](int32_t streak) -> int64_t {
        DailyLoginBonusConfig config;
        config.enabled = true;
        // The last claim lies one millisecond into the first day and the login exactly one day
        // after the epoch, so the login falls on the following day and the streak is due to go on.
        DailyLoginBonusState state{.lastClaimTimestamp = 1, .currentCycleStreak = streak};
        DailyLogin::UpdateDailyLoginIncrement(state, config, Base::Day.whole(Base::Millisecond));
        return state.currentCycleStreak;
    };
    // The energy timer starts at this very moment, so no time has passed that could add energy. It
    // is RefillEnergy that has to lift the amount to the maximum, over a gap too wide for int64_t.
    const auto refill = [](Game game, int64_t held) {
        game->Inventory().GetConsumableState(ConsumableType::Energy, true)->amountFree = held;
        game.host->IsEnergyTimerRunning = true;
        game.host->LastEnergySpent = game.host->now;
        game->Inventory().RefillEnergy(ConsumableGainType::Free);
        return game->GetConsumables(ConsumableType::Energy);
    };
    // The functions take the game as a parameter, because the loop below makes a new one for each
    // case and no extreme value reaches the next. For the streak, INT32_MAX % 7 is 1; a count that
    // had gone one further, to 2147483648, would leave 2.
    const struct {
        const char* what;
        std::function<int64_t(Game)> play;
        int64_t result;
    } cases[] = {
        {"the highest progress", [&](Game game) { return winLevel(game, INT32_MAX); }, INT32_MAX},
        {"the lowest progress", [&](Game game) { return winLevel(game, INT32_MIN); }, INT32_MIN + 1},
        {"failures",
         [](Game game) {
             game.host->CurrentLevelFailures = game.host->NewDayCurrentLevelFailures = INT32_MAX;
             game->LevelManager().IncreaseLevelFailures();
             // Both counters start at the end of their type. The smaller one is returned, so a
             // wrap to a negative number in either of them is seen.
             return std::min(game.host->CurrentLevelFailures, game.host->NewDayCurrentLevelFailures);
         },
         INT32_MAX},
        {"the lowest level of experience", [](Game game) { return game->GetXPLevelConfig(INT32_MIN) ? 1 : 0; }, 1},
        {"the lowest energy", [&](Game game) { return refill(game, INT64_MIN); }, 5},
        {"the longest streak", [&](Game) { return nextLogin(INT32_MAX); }, INT32_MAX % 7},
    };
    MasterConfiguration config = Story({"L G3 (L L)"});
    config.economyConfig = GameEconomy();
    config.progressionConfig.xpLevels = {XPLevelConfig()};
    // This is the 5 that the case of the lowest energy expects.
    config.progressionConfig.xpLevels[0].maxEnergy = 5;
    for (const auto& example : cases) {
        TestMetaGame game(config);
        game->InitPlayer();
        EXPECT_EQ(example.play(game), example.result) << example.what;
    }
}

TEST(OutsideData, QuestsAreSynchronisedWhateverTheNumbers) {
    // The expected texts give the completed quests before the bar and the active ones with their
    // count after it. With a progress of 2, the first level completes 1001 and the second counts 1
    // towards 1002, whose goal of INT32_MAX stays far away.
    const struct {
        int32_t progress;
        int32_t grind;
        int32_t newChapterId;
        const char* quests;
    } cases[] = {
        {INT32_MIN, 3, 1, "|"},
        {2, INT32_MAX, 1, "1001 | 1002:1"},
        {0, 3, INT32_MAX, "| 1001"},
    };
    for (const auto& example : cases) {
        ApplyingServer server;
        server.config = Story({"L G3 (L L) L"});
        // GetQuest hands out a const reference, but the configuration itself is not const, so
        // writing through the cast is allowed.
        Quest& grind = const_cast<Quest&>(server.config.progressionConfig.GetQuest(1002));
        grind.grindAmount = example.grind;
        grind.grindItem.reset();
        // Chapter 7 is mapped to another id while 7003 is stored as completed. With INT32_MAX as
        // the new chapter, an id built by multiplying it would not fit into int32_t. 7003 appears
        // in none of the expected texts.
        server.config.progressionConfig.chapterVariantMapping = {{7, example.newChapterId}};
        server.state.SagaProgress = example.progress;
        server.state.CompletedQuests = {7003};
        ProgressQuestSyncOperation::SyncQuestsToSagaProgress(8, server.config, server.state, server.logger, false);
        EXPECT_EQ(Quests(server.state), example.quests) << example.progress;
    }
}

TEST(OutsideData, AChoiceChainMayLeadInARing) {
    ApplyingServer server;
    server.config = Story({"C C L"});
    // Quest 1002 now points back to 1001, which closes the ring.
    const_cast<Quest&>(server.config.progressionConfig.GetQuest(1002)).nextQuests = {1001};
    // Both quests of the ring count as completed, so no open quest stops the walk. It has to
    // notice by itself that it has come round, or the test would hang instead of failing.
    server.state.CompletedQuests = {1001, 1002};
    EXPECT_TRUE(QuestCompleteOperation::IsChoiceQuestChainCompleted(server.config, server.state, 1001));
}

} // namespace
} // namespace Core::GameShared
