/*
 * Progress is checked in two directions here: from the game into its save, and from a server's
 * state into the game. For the first, the queue of operations in the save is replayed on an empty
 * state, which must arrive at the saved state. For the second, a server state is merged into the
 * player's and compared member by member. The last test covers the comparison itself, on which the
 * replay relies. A change to a rule of the game, to the merge or to the validation can therefore
 * show up in several of these tests.
 */
#include "base/fields.h"
#include "client/data/offline_meta_game_state.h"
#include "client/data/player.h"
#include "client/data/saves/meta_game_synced_save_data.h"
#include "client/level/flows/sequential_level_flow.h"
#include "client/online/sync/client_operation_manager.h"
#include "client/support/career_app.h"
#include "core/meta/meta_game_logger.h"
#include "core/meta/operations/meta_game_operation.h"
#include "core/rules/goals/economy.h"
#include "engine/device/preferences.h"
#include "support/test_folder.h"

#include <gtest/gtest.h>

using namespace Dunmere;
using Core::GameShared::IMetaGameSyncedSaveData;

// As the game server would do it, with what is in the file now.
static void expectSavedQueueExplainsState() {
    // The file is read rather than the player in memory, so a change has to be saved before this
    // is called.
    PlayerData saved;
    EncryptedFile(Player::Instance()->SavePath()).Read([&](Base::JsonView json) { Base::read(saved, json); });
    MetaGameSyncedSaveData replayed;
    Core::GameShared::MetaGameLogger logger;
    int id = 0;
    for (const auto& operation : saved.clientOperations.operations) {
        // Ids count up from 0 without a gap, and the index is the next free id. Three operations
        // have the ids 0, 1 and 2, and the index is 3.
        EXPECT_EQ(operation->id, id++);
        EXPECT_EQ(operation->configSignature, Player::Instance()->MasterConfig()->signature);
        EXPECT_EQ(operation->Apply({*Player::Instance()->MasterConfig(), replayed, nullptr, logger}),
                  Core::GameShared::OperationResult::Success);
    }
    EXPECT_EQ(saved.clientOperations.index, id);
    // Validate throws at the first difference, and that ends the test with the name of the member.
    replayed.Validate(*saved.metaGameState);
    replayed.Validate();
}

TEST(Progress, OutlivesTheGameAndIsExplainedByItsQueue) {
    // The folder is declared outside the blocks because each app below starts from what the one
    // before has left in it.
    const TestFolder folder;
    std::int64_t coins = 0, energy = 0;
    {
        CareerApp app(GameOptions{.data = folder.path()});
        app.untilLevel();
        // With this many extra moves the level ends by being won and not by running out of moves.
        app.engine().Economy().GainItem("Moves", 300, Core::GameShared::ConsumableGainType::Free);
        for (app.untilTurn(); !app.isOver() && !HasFailure(); app.untilTurn()) app.makeMove();
        // The loop stops in the very frame in which the progress rises. The limit of 3600 frames
        // keeps a level that is never won from hanging the test.
        for (int frame = 0; frame < 3600 && Player::Instance()->SagaProgress() == 0; ++frame) app.step();
        Player::Instance()->RestartSession(AccountAction::None); // in the frame of the win
        expectSavedQueueExplainsState();
        app.run(5);
        app.untilLevel();
        app.win();
    }
    {
        CareerApp app(GameOptions{.data = folder.path(), .secondsLater = 600});
        // Two levels were won in the first run, so the third is next.
        EXPECT_EQ(Player::Instance()->CurrentLevelNumber(), 3);
        app.untilLevel();
        const std::int64_t before = app.held("Coins");
        // The first time the moves run out, more are bought with coins. The second time the level
        // is given up, which costs a point of energy. Both have to be in the saved queue.
        app.useUpMoves();
        app.answer("Panel/Buy");
        app.run(1);
        app.useUpMoves();
        app.answer("Panel/GiveUp");
        app.run(1);
        expectSavedQueueExplainsState();
        coins = app.held("Coins");
        energy = Player::Instance()->GetMetaGame()->MaxEnergy();
        EXPECT_LT(coins, before);
    }
    // The lost point of energy is still missing in the run at 15 minutes and is back in the one at
    // 45. Coins and level must not change with time.
    for (const int minutes : {15, 45}) {
        LevelApp app({.data = folder.path(), .secondsLater = minutes * 60.});
        app.step();
        EXPECT_EQ(Player::Instance()->CurrentLevelNumber(), 3);
        EXPECT_EQ(WorldApp::held("Coins"), coins);
        EXPECT_EQ(Player::GetEnergy(), minutes == 15 ? energy - 1 : energy);
        expectSavedQueueExplainsState();
    }
}

TEST(Progress, IsSavedAgainAfterTheQueueWasReset) {
    LevelApp app;
    WorldApp::hold("Coins", 1);
    // The first change has left a save due. The second one must still reach the file within the
    // next 0.1 seconds, although the queue was emptied in between.
    ClientOperationManager::Instance()->Reset(); // with a save scheduled
    WorldApp::hold("Coins", 2);
    app.run(0.1f);
    expectSavedQueueExplainsState();
}

TEST(Progress, OfALevelGoesToThePlayerWhoIsLoadedAtItsEnd) {
    LevelApp app;
    const auto player = Player::Instance();
    // The handler is made before the player is reset. If it kept the meta game of that moment, the
    // win would go to an object that is no longer saved.
    Highfold::RadadedorMetaGameLevelFlowHandler level;
    player->Reset();
    player->LoadMasterConfiguration(player->MasterConfig());
    level.OnLevelCompleted(nullptr);
    EXPECT_EQ(player->SagaProgress(), 1);
    app.run(0.1f);
    expectSavedQueueExplainsState();
}

TEST(Merge, TakesFromTheServerMemberByMember) {
    // Each row gives one member as the game has it and as the server sends it. Most rows expect
    // the server's value, even a lower one: a SagaProgress of 4 becomes 2. SeamProgress keeps the
    // higher number, and Version, Secrets and LongTermLoginBonusState stay local. For Consumables
    // the server decides on types and order, so Stars go and Coins come, but Energy keeps its
    // local 3, and the booster keeps its local timestamp because the server sent none.
    const struct {
        const char *member, *local, *server;
        // A row with three strings expects the server's value. A fourth string is needed only
        // where the merge gives something else, such as an empty list for null.
        const char* merged = server;
    } cases[] = {
        {"SagaProgress", "4", "2"},
        {"CompletedQuests", "[1]", "[2]"},
        {"WatchedCutscenes", "[1]", "[2, 1]"},
        {"CollectedItems", "[1]", "[]"},
        {"StoryProgress", R"({"chapter": 1})", R"({"chapter": 2})"},
        {"XPLevel", "2", "1"},
        {"LastClaimedProgressionRewardBoxLevel", "1", "2"},
        {"UserData", R"({"a": "1"})", R"({"b": "2"})"},
        {"GameEventStates", R"([{"id": "a"}])", R"([{"id": "b"}])"},
        {"GameEventStates", R"([{"id": "a"}])", "null", "[]"},
        {"ClientVersion", R"("1.0.0")", R"("2.0.0")"},
        {"DailyLoginBonusState", R"({"cyclesComplete": 1})", R"({"cyclesComplete": 2})"},
        {"FTUEProgress", R"({"ftueComplete": true})", R"({"ftueComplete": false})"},
        {"CollectibleRewardIndex", "5", "3"},
        {"EntryRewardIndex", "1", "4"},
        {"Bundles", R"([{"id": "a"}])", R"([{"id": "b"}])"},
        {"SeamProgress", "3", "2", "3"},
        {"SeamProgress", "3", "4"},
        {"Version", "9", "8", "9"},
        {"Secrets", R"({"levelsPlayed": 1})", R"({"levelsPlayed": 2})", R"({"levelsPlayed": 1})"},
        {"LongTermLoginBonusState", R"({"totalDaysPlayed": 1})", R"({"totalDaysPlayed": 2})",
         R"({"totalDaysPlayed": 1})"},
        {"Consumables",
         R"([{"type": "BST_Disco", "timestamp": 1700000000}, {"type": "Energy", "amountFree": 3}, {"type": "Stars"}])",
         R"([{"type": "Energy", "amountFree": 5}, {"type": "BST_Disco", "amountPaid": 2}, {"type": "Coins", "timestamp": 7}])",
         R"([{"type": "Energy", "amountFree": 3}, {"type": "BST_Disco", "amountPaid": 2, "timestamp": 1700000000},
             {"type": "Coins", "timestamp": 7}])"},
    };
    LevelApp app({.waitsForLogin = false}); // no meta game reacts, so only the merge shows
    const auto player = Player::Instance();
    player->State().Init();
    Engine::Preferences::set("RewardLeadIndex", 5);
    for (const auto& test : cases) {
        // This copies the player's current state and replaces one member. Rows therefore build on
        // the results of earlier ones, but within a row the states differ only in the member under
        // test.
        const auto with = [&](const char* value) {
            IMetaGameSyncedSaveData state = player->State();
            Base::read(state, Base::JsonDocument(std::string("{\"") + test.member + "\": " + value + "}").root());
            return state;
        };
        const IMetaGameSyncedSaveData server = with(test.server), merged = with(test.merged);
        // The reference makes the assignment overwrite the player's own state, on which the merge
        // then works.
        IMetaGameSyncedSaveData& local = player->State();
        local = with(test.local);
        player->UpdateFromServerState(server);
        EXPECT_EQ(Base::difference(local, merged), std::nullopt) << test.member;
    }
    // The server's CollectibleRewardIndex of 3 does not lower the 5 stored here, while the entry
    // index, which was not set by the test, ends at the server's 4.
    EXPECT_EQ(Engine::Preferences::number("RewardLeadIndex"), 5);
    EXPECT_EQ(Engine::Preferences::number("RewardEntryIndex"), 4);
    EXPECT_TRUE(player->LocalData().isEndOfContentStartShown);
}

TEST(Merge, MovesTheGameOnAndSharesNothingWithTheAnswer) {
    LevelApp app;
    const auto player = Player::Instance();
    MetaGameSyncedSaveData server(player->State());
    server.SagaProgress = 2;
    server.Bundles.Add(std::make_shared<ItemBundle>());
    // Messages from the start of the app must not count as the reaction to the merge.
    app.log().clear();
    player->UpdateFromServerState(server);
    EXPECT_EQ(player->CurrentLevelNumber(), 3);
    EXPECT_TRUE(app.log().has(Engine::Log::Info, "GameEvents.ProgressIncreased"));
    // A count of 1 means that only the answer holds the object. If the merge had taken the
    // pointer, playing on would change the answer as well.
    EXPECT_EQ(server.Bundles[0].use_count(), 1);
    for (const auto& state : *server.Consumables) EXPECT_EQ(state.use_count(), 1);
    for (const auto& quest : server.ActiveQuests) EXPECT_EQ(quest.use_count(), 1);
}

TEST(Merge, IsWholeAlsoForAnAccountThatWasLoadedAfterTheLogin) {
    LevelApp app;
    const auto player = Player::Instance();
    // This state is taken from the first account and merged into another one, so every member that
    // the merge forgets would still differ.
    MetaGameSyncedSaveData server(player->State());
    server.SagaProgress = 2;
    player->Load("other");
    server.Version = player->State().Version; // which no merge takes
    player->UpdateFromServerState(server);
    server.Validate();
}

TEST(SyncedSaveData, ValidationNamesTheFirstDifference) {
    // An empty message means that the states count as equal. That holds for another SeamProgress,
    // for quests in another order or with another count, and for a consumable with no amounts that
    // is missing on one side. A list that is null on one side and empty on the other does count as
    // a difference.
    const struct {
        const char *member, *own, *live, *message;
    } cases[] = {
        {"xplevel", "1", "2", "XPLevel mismatch"},
        {"seamProgress", "1", "2", ""},
        {"userData", R"({"a": "1"})", R"({"a": "2"})", "UserData value mismatch: a"},
        {"userData", R"({"a": "1"})", R"({"b": "1"})", "UserData key mismatch: a"},
        {"activeQuests", R"([{"id": 1}, {"id": 2, "count": 1}])", R"([{"id": 2}, {"id": 1}])", ""},
        {"activeQuests", R"([{"id": 1}])", R"([{"id": 1, "isCompleted": true}])",
         "ActiveQuest isCompleted mismatch: 1"},
        {"secrets", R"({"activeQuests": [{"id": 1}]})", R"({"activeQuests": [{"id": 2}]})",
         "Actual active secrets quest missing: 1"},
        {"watchedCutscenes", "[1, 2]", "[2, 3]", "WatchedCutscenes id missing: 1"},
        {"consumables", R"([{"type": "Energy"}, {"type": "Coins"}])", R"([{"type": "Coins", "timestamp": 5}])", ""},
        {"consumables", R"([{"type": "Coins", "amountPaid": 1}])", R"([{"type": "Coins"}])",
         "Consumables amountPaid mismatch: Coins"},
        {"bundles", R"([{"id": "b"}])", R"([{"id": "b", "items": []}])", "Bundles items null mismatch: b"},
        {"bundles", R"([{"id": "b", "consumables": [{"type": "Coins", "amount": 1}]}])",
         R"([{"id": "b", "consumables": [{"type": "Coins", "amount": 2}]}])", "Bundles consumables amount mismatch: b"},
    };
    for (const auto& test : cases) {
        const auto with = [&](const char* value) {
            // Members that are not named keep their defaults on both sides, so only the one under
            // test can differ.
            return MetaGameSyncedSaveData::FromJson(std::string("{\"") + test.member + "\": " + value + "}");
        };
        std::string message;
        try {
            with(test.own).Validate(with(test.live));
        } catch (const MetaGameSyncedSaveData::Mismatch& mismatch) {
            message = mismatch.what();
        }
        EXPECT_EQ(message, test.message);
    }
}
