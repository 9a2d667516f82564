/*
 * Checks operations as the records that carry changes of the save data: how they are written as
 * JSON, which class they are read back into, and that a copy read back does the same as its
 * original. The largest test applies a list of operations to a prepared state, once directly and
 * once after writing and reading, and compares the two results. Configuration, StateBefore and
 * AllOperations belong together: ids, event names and prices in one must fit the others, or an
 * operation finds nothing to do.
 */
#include "core/meta/operations/bundle_operations.h"
#include "core/meta/operations/cheat_operations.h"
#include "core/meta/operations/claim_secrets_quest_progress_operation.h"
#include "core/meta/operations/event_level_operations.h"
#include "core/meta/operations/event_operations.h"
#include "core/meta/operations/inventory_operations.h"
#include "core/meta/operations/level_complete_operations.h"
#include "core/meta/operations/operation_json.h"
#include "core/meta/operations/progress_quest_sync_operation.h"
#include "core/meta/operations/quest_operations.h"
#include "core/meta/operations/session_operations.h"
#include "core/meta/operations/single_player_operations.h"
#include "core/meta/operations/story_operations.h"
#include "core/support/game_rules.h"
#include "core/support/test_host.h"

#include <gtest/gtest.h>
#include <set>
#include <typeindex>

namespace Core::GameShared {
namespace {

std::string Write(const MetaGameOperation& operation) {
    std::string text;
    // The writer fills the string it is given, so the string has to be declared first and outlive
    // it.
    Base::JsonWriter json(text);
    WriteOperation(operation, json);
    return text;
}

std::shared_ptr<MetaGameOperation> Read(const std::string& text) {
    // The document is a temporary that is gone once the call returns, so the operation must not
    // keep anything that points into it.
    return ReadOperation(Base::JsonDocument(text).root());
}

// Through a reference to a polymorphic class, typeid gives the class of the object itself, not
// that of the reference. The type information lives as long as the program, so it may be returned
// by reference even for a temporary operation.
static const std::type_info& ClassOf(const MetaGameOperation& operation) { return typeid(operation); }

TEST(Operations, AreWrittenWithAllTheirMembers) {
    TestHost host;
    // The time is set before the operation is built and comes out as the number of milliseconds
    // since the epoch.
    host.now = Base::Epoch + 1700000000000 * Base::Millisecond;
    EmberwickLevelCompleteOperation level(42, LevelDifficultyLabel::Hard, nullptr);
    level.id = 8;
    level.levelCompleteBoosters["BoosterBomb"] = 2;
    // The whole text is compared, so the order of the members counts as well. The label and the
    // difficulty are separate: setting the label to Hard leaves the difficulty at Average.
    EXPECT_EQ(
        Write(level),
        R"({"id":8,"type":"SagaLevel","configSignature":null,"metaVersion":9,"timestamp":1700000000000,"stats":{},)"
        R"("levelCompleteBoosters":{"BoosterBomb":2},"sagaProgress":42,"levelDifficulty":"Average",)"
        R"("levelLabel":"Hard"})");
}

TEST(Operations, AreReadIntoTheClassOfTheirVersion) {
    TestHost host;
    const auto isA = [](const std::type_info& type, const char* text) { return ClassOf(*Read(text)) == type; };
    EXPECT_TRUE(isA(typeid(QuestStartOperation), R"({"type": "QuestStart", "metaVersion": 8, "questId": 5})"));
    EXPECT_TRUE(isA(typeid(SagaLevelCompleteOperation), R"({"type": "SagaLevel", "metaVersion": 8})"));
    EXPECT_TRUE(isA(typeid(EmberwickLevelCompleteOperation), R"({"type": "SagaLevel", "metaVersion": 9})"));
    // Without a version in the text, 9 is assumed.
    EXPECT_EQ(Read(R"({"type": "Version"})")->metaVersion, 9);

    const std::string unmapped = "Class type mapping missing for meta game operation type: ";
    const std::string unparsed = "Could not parse client operation type: ";
    // Two errors are told apart. A known name without a class for its version lacks a mapping,
    // while a name that is not in the enumeration cannot be parsed. Names are case sensitive, and
    // a number is not taken as an enumeration value, either as text or as a JSON number.
    const struct {
        const char* text;
        std::string error;
    } cases[] = {
        {R"({"type": "QuestStart", "metaVersion": 9})", unmapped + "QuestStart"},
        {R"({"type": "ActivateConsumables", "metaVersion": 3})", unmapped + "ActivateConsumables"},
        {R"({"type": "None", "metaVersion": 9})", unmapped + "None"},
        {R"({"type": "queststart"})", unparsed + "queststart"},
        {R"({"type": "11"})", unparsed + "11"},
        {R"({"type": 11})", unparsed},
        {R"({})", unparsed},
        {R"([])", unparsed},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.text);
        try {
            Read(test.text);
            // Reached when Read did not throw, which would otherwise let the row pass unnoticed.
            ADD_FAILURE();
        } catch (const Exception& error) {
            EXPECT_EQ(error.what(), test.error);
        }
    }
}

TEST(Operations, OnlySuccessesReachTheListener) {
    TestMetaGame game;
    game.host->Init();
    // The default constructor leaves the type empty. The manager has to log that and drop the
    // operation, not pass it on.
    game->OperationManager().Apply(std::make_shared<InventoryDepositOperation>()); // has no type
    EXPECT_EQ(game.logger->Errors(), std::vector<std::string>{"Invalid operation type: "});
    game->OperationManager().Apply<ClaimItemBundleOperation>("Missing");
    // Covers both calls above: the one without a type and the claim of a bundle that the player
    // does not have.
    EXPECT_TRUE(game.host->operations.empty());
    game->OperationManager().Apply<InventoryDepositOperation>("Coins", 5, ConsumableGainType::Free);
    EXPECT_EQ(game.host->operations.size(), 1);
}

// A chapter of two levels with a group and a click, and a secret report that tokens drive.
MasterConfiguration Configuration() {
    MasterConfiguration config = GameConfiguration();
    Chapter chapter;
    chapter.id = 1;
    chapter.startingQuest = 1001;
    // 1001 leads to the group 1002, whose sub-tasks are the click 1003 and the level 1004.
    // StateBefore has 1003 active, so that there is a sub-task to claim.
    chapter.quests = {{.id = 1001, .nextQuests = {1002}},
                      {.id = 1002, .type = QuestType::Group, .requiredQuests = {1001}, .subTasks = {1003, 1004}},
                      {.id = 1003, .type = QuestType::Click, .requiredQuests = {1001}, .parentGroup = 1002},
                      {.id = 1004, .requiredQuests = {1001}, .parentGroup = 1002}};
    chapter.quests[0].rewards = {.consumables = {{{"Coins", 5}}}};
    SecretReport report;
    report.id = 1;
    report.startingQuest = 1901;
    report.collections = {{{.id = 1901, .items = {{.id = 1901, .questId = 1901}}}}};
    report.quests = {{.id = 1901, .type = QuestType::SecretsTrail, .rewards = {{.items = {{1901}}}}, .grindAmount = 3}};
    config.progressionConfig.chapterOrder = {1};
    // A step of the secrets quest costs two tokens and names a gift box. The ten tokens in
    // StateBefore can pay for it.
    config.economyConfig.secrets = {.grindRewards = {{{{.requiredTokens = 2, .giftBox = "Box"}}}},
                                    .levelRewards = {{"Coins", 7}, {"SecretToken", 2}}};
    config.ApplyChapterConfigurations({{chapter, report, {}}});
    return config;
}

// Every class of operation, each with something to do.
std::vector<std::shared_ptr<MetaGameOperation>> AllOperations(const IMetaGameSyncedSaveData& state) {
    const GenericList<GameEventState::EventReward> rewards = {{10, false, {{"Coins", 3}, {"UL_UnlimitedLives", 4}}}};
    auto cheat = std::make_shared<CheatOperation>(state);
    // The cheat starts from the values of the state it is given, so one of them has to differ or
    // applying it would change nothing.
    cheat->sagaProgress = 1;
    auto oldSagaLevel = std::make_shared<SagaLevelCompleteOperation>(1, 1001, LevelDifficultyLabel::Hard, nullptr);
    oldSagaLevel->metaVersion = 8; // a new one is read into the class of version 9
    auto sagaLevel = std::make_shared<EmberwickLevelCompleteOperation>(1, LevelDifficultyLabel::None, nullptr);
    // Filled so that the map is written and read with something in it.
    sagaLevel->levelCompleteBoosters["BoosterBomb"] = 2;
    // A new operation type needs an entry here, with arguments that change StateBefore under
    // Configuration. The test below fails for a class that is missing and for an operation without
    // effect.
    return {
        std::make_shared<GameInitOperation>("1.2.3"),
        std::make_shared<ProgressQuestSyncOperation>(),
        std::make_shared<InventoryDepositOperation>("Coins", 5, ConsumableGainType::Paid),
        std::make_shared<InventoryWithdrawOperation>("Coins", 5),
        oldSagaLevel,
        sagaLevel,
        std::make_shared<EndGameLevelCompleteOperation>("Event", LevelDifficulty::Hard, nullptr),
        std::make_shared<SecretsLevelCompleteOperation>("Event", 3, LevelDifficultyLabel::None, nullptr),
        std::make_shared<WinStreakProgressOperation>("Event", 77),
        std::make_shared<GameEventLevelStartOperation>("Event"),
        std::make_shared<GameEventStateCleanUpOperation>("Type", GenericList<std::string>{"Other"}),
        std::make_shared<QuestStartOperation>(1001, 1),
        std::make_shared<QuestCompleteOperation>(1001),
        std::make_shared<ClaimSubTaskOperation>(1003),
        std::make_shared<ClaimItemBundleOperation>("Bundle"),
        std::make_shared<SoftIAPPurchaseOperation>("Pack_BST_Disco"),
        std::make_shared<SetUserValueOperation>("key", "value"),
        std::make_shared<UpdateVersionOperation>(),
        std::make_shared<JoinEventOperation>("New", "Type"),
        std::make_shared<ClaimEventRewardOperation>("Event", "Bundle"),
        cheat,
        std::make_shared<UpdateClientVersionOperation>("1.2.3"),
        std::make_shared<StartSessionOperation>(3),
        std::make_shared<GiftBoxOperation>("video"),
        std::make_shared<ClaimSecretsQuestProgressOperation>(1901, 1),
        std::make_shared<CutsceneWatchedOperation>(
            12, GenericList<int32_t>{3, 4},
            CutsceneWatchedOperation::RewardInfo{
                .collectible = 2, .entry = 0, .collectibleRewardIndex = 3, .entryRewardIndex = 1}),
        std::make_shared<StoryProgressOperation>(1, 2, 3),
        std::make_shared<CheatStoryProgressOperation>(GenericList<int32_t>{1, 2}, GenericList<int32_t>{3}),
        std::make_shared<SeamLevelCompleteOperation>(1, LevelDifficultyLabel::Extreme, nullptr),
        std::make_shared<FtueEndOperation>(),
        std::make_shared<SinglePlayerEventOperation>(15, "Event"),
        std::make_shared<SinglePlayerJoinEventOperation>("Live", "Type", rewards, 1700000000000),
        std::make_shared<SinglePlayerClaimOperation>("Event", 0),
        std::make_shared<SinglePlayerEndOperation>("Event"),
        std::make_shared<PlayerStateRequestOperation>(),
    };
}

IMetaGameSyncedSaveData StateBefore() {
    TestHost host;
    host.Init();
    // These entries are the targets of operations above: 1003 and 1901 for the claims, coins for
    // the withdrawal, "Bundle" and "Event" by their names.
    host.ActiveQuests = {std::make_shared<QuestState>(QuestState{.id = 1003})};
    host.Secrets.activeQuests = {std::make_shared<QuestState>(QuestState{.id = 1901})};
    host.Consumables = {{std::make_shared<ConsumableState>(ConsumableBalance("Coins", 1000)),
                         std::make_shared<ConsumableState>(ConsumableBalance("SecretToken", 10))}};
    host.Bundles = {std::make_shared<ItemBundle>(
        ItemBundle{.id = "Bundle", .consumables = {{{"UL_UnlimitedDisco", 10}, {"Stars", 2}}}})};
    host.GameEventStates = {{std::make_shared<GameEventState>(GameEventState{
        .id = "Event", .type = "Type", .rewards = {{10, false, {{"Coins", 3}, {"UL_UnlimitedLives", 4}}}}})}};
    // The return type keeps just the save data and leaves behind whatever else the host holds.
    return host;
}

TEST(Operations, DoTheSameOnceTheyWereWrittenAndRead) {
    TestHost host; // for the time
    RecordingLogger logger;
    const MasterConfiguration config = Configuration();
    const IMetaGameSyncedSaveData before = StateBefore();
    // Collects the classes met in the loop, for the check of completeness at the end.
    std::set<std::type_index> classes;
    for (const auto& operation : AllOperations(before)) {
        SCOPED_TRACE(operation->type);
        classes.insert(ClassOf(*operation));
        const std::string text = Write(*operation);
        const auto again = Read(text);
        EXPECT_EQ(ClassOf(*again), ClassOf(*operation));
        // Writing the copy again must give the same text, which would reveal a member that is
        // written but not read, as long as its value is not the default.
        EXPECT_EQ(Write(*again), text);

        // Both runs start from the same state, so a difference between them can come only from
        // what was lost in the text.
        IMetaGameSyncedSaveData here = before, there = before;
        EXPECT_EQ(operation->Apply({config, here, nullptr, logger}), OperationResult::Success);
        EXPECT_EQ(again->Apply({config, there, nullptr, logger}), OperationResult::Success);
        EXPECT_EQ(Base::difference(here, there), std::nullopt);
        const bool changesNothing = operation->type == "PlayerStateRequest" || operation->type == "StartSession";
        // Guards the comparison above, which would also hold if neither operation did anything.
        // The two exceptions are expected to leave the state as it was.
        EXPECT_EQ(Base::difference(before, here).has_value(), !changesNothing);

        // The queue keeps it: what happens to the state later must not change it.
        Base::walk(here, [](const Base::Type& type, void* value) {
            if (type.kind == Base::Kind::Text) static_cast<std::string*>(value)->clear();
        });
        // By now the texts in the changed state are empty. The same output as before shows that
        // the operation shares none of its own strings with that state.
        EXPECT_EQ(Write(*operation), text);
    }
    EXPECT_EQ(logger.Errors(), std::vector<std::string>());

    // Goes through the enumeration itself rather than a list kept by hand, so a type added there
    // without an operation above is noticed.
    for (const Base::Enumeration::Entry& type : Base::enumerationOf<OperationType>().entries()) {
        for (const int32_t version : {8, 9}) {
            if (type.name == "None" || type.name == "ActivateConsumables") continue;
            // These five have a class for version 8 but none for 9, just as reading QuestStart
            // with version 9 is refused in the test further up. The other types must resolve for
            // both versions.
            const bool isOld = std::set<std::string_view>{"ProgressQuestSync", "QuestStart", "QuestComplete",
                                                          "ClaimSubTask", "ClaimSecretsQuestProgress"}
                                   .contains(type.name);
            if (isOld && version == 9) continue;
            EXPECT_TRUE(
                classes.contains(*MetaGameOperation::GetOperationClassType(OperationType(type.value), version).Id))
                << type.name;
        }
    }
}

} // namespace
} // namespace Core::GameShared
