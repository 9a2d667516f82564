// JSON names are the members' names, so a renamed member passes every round trip and breaks every save. The texts here
// are what devices and the server already hold: they never change with the code.

#include "base/fields.h"
#include "core/meta/operations/operation_json.h"
#include "core/meta/state/synced_save_data.h"
#include "core/support/test_host.h"

#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

// The whole string is compared, so spaces and the order of the members count as much as the names.
// Its numbers, strings and flags are neither zero, empty nor false: a member that gets lost in
// reading is written back with some other value, or not at all, and the comparison shows it.
constexpr const char* StateOnTheDevice =
    R"({"Version":9,"ClientVersion":"1.2.3","SagaProgress":12,"CollectibleRewardIndex":1,"EntryRewardIndex":2,)"
    R"("SeamProgress":3,"ActiveQuests":[{"id":1002,"count":2,"isCompleted":true}],"CompletedQuests":[1001],)"
    R"("WatchedCutscenes":[4],"StoryProgress":{"episode":1,"chapter":2,"action":3},"CollectedItems":[5],)"
    R"("Secrets":{"progress":1,"levelsPlayed":2,"activeQuests":[{"id":1902,"count":2,"isCompleted":true}],)"
    R"("completedQuests":[1901],"lastClaimedRewardBoxLevel":3},"XPLevel":4,"Consumables":[{"type":"Coins",)"
    R"("amountFree":1,"amountPaid":2,"timestamp":3}],"Bundles":[{"id":"b","source":"Quest","sourceId":"s",)"
    R"("message":null,"items":[7],"consumables":[{"type":"Coins","amount":5}]}],"GameEventStates":[{"id":"e",)"
    R"("progress":1,"level":2,"type":"t","playing":true,"rewards":[{"price":9,"claimed":true,)"
    R"("items":[{"type":"Coins","amount":5}]}],"introShown":true,"lastUpdated":3}],)"
    R"("LastClaimedProgressionRewardBoxLevel":6,"UserData":{"k":"v"},)"
    R"("DailyLoginBonusState":{"lastClaimTimestamp":1,"cyclesComplete":2,"currentCycleStreak":3},)"
    R"("LongTermLoginBonusState":{"totalDaysPlayed":4,"lastIncrementTimestamp":5},)"
    R"("FTUEProgress":{"ftueComplete":true}})";
// The same values in the second spelling. Only the outermost names differ: most just start with a
// small letter, as storyProgress does, but XPLevel turns into xplevel and FTUEProgress into
// ftueprogress, which lowering the first letter alone would not give. Names inside nested objects
// are alike in both texts.
constexpr const char* StateOnTheServer =
    R"({"version":9,"clientVersion":"1.2.3","sagaProgress":12,"collectibleRewardIndex":1,"entryRewardIndex":2,)"
    R"("seamProgress":3,"activeQuests":[{"id":1002,"count":2,"isCompleted":true}],"completedQuests":[1001],)"
    R"("watchedCutscenes":[4],"storyProgress":{"episode":1,"chapter":2,"action":3},"collectedItems":[5],)"
    R"("secrets":{"progress":1,"levelsPlayed":2,"activeQuests":[{"id":1902,"count":2,"isCompleted":true}],)"
    R"("completedQuests":[1901],"lastClaimedRewardBoxLevel":3},"xplevel":4,"consumables":[{"type":"Coins",)"
    R"("amountFree":1,"amountPaid":2,"timestamp":3}],"bundles":[{"id":"b","source":"Quest","sourceId":"s",)"
    R"("message":null,"items":[7],"consumables":[{"type":"Coins","amount":5}]}],"gameEventStates":[{"id":"e",)"
    R"("progress":1,"level":2,"type":"t","playing":true,"rewards":[{"price":9,"claimed":true,)"
    R"("items":[{"type":"Coins","amount":5}]}],"introShown":true,"lastUpdated":3}],)"
    R"("lastClaimedProgressionRewardBoxLevel":6,"userData":{"k":"v"},)"
    R"("dailyLoginBonusState":{"lastClaimTimestamp":1,"cyclesComplete":2,"currentCycleStreak":3},)"
    R"("longTermLoginBonusState":{"totalDaysPlayed":4,"lastIncrementTimestamp":5},)"
    R"("ftueprogress":{"ftueComplete":true}})";

// Both texts end in the same comparison. The device text must survive reading and writing
// unchanged, and the server text, read with the second spelling, must come out as the device text.
// A name missing from either spelling leaves its member unread and breaks one of the two.
TEST(StoredForm, AStateIsReadWholeInBothSpellings) {
    const auto device = Base::fromJson<IMetaGameSyncedSaveData>(StateOnTheDevice);
    EXPECT_EQ(Base::toJson(device), StateOnTheDevice);
    // The spelling is named for reading only. Writing below uses the default one again, which is
    // why the server's state is compared with the device's text.
    const auto server = Base::fromJson<IMetaGameSyncedSaveData>(StateOnTheServer, Base::Spelling::Second);
    EXPECT_EQ(Base::toJson(server), StateOnTheDevice);
}

// Reads one stored operation and writes it again at once, so whatever the reader missed is absent
// from the result. The pointer is used unchecked: the stored text must name a type that
// ReadOperation can make.
std::string Rewritten(const std::string& stored) {
    std::string text;
    Base::JsonWriter json(text);
    // The document is a temporary that lives until the end of this statement. Reading and writing
    // in one expression keeps it alive while the operation is written.
    WriteOperation(*ReadOperation(Base::JsonDocument(stored).root()), json);
    return text;
}

// Each row is put into the envelope that operations share, then read and written back. A class
// whose stored form depends on the version needs a row for each form: SagaLevel has questId in
// version 8 and lacks it in version 9.
TEST(StoredForm, AnOperationOfEachClassIsReadWhole) {
    TestHost host; // for its clock
    const struct {
        // Goes into the text as the "type" member, from which the reader has to choose the class.
        std::string type;
        // Kept as text because it is pasted without quotes as the number metaVersion. The rows
        // with a questId are all of version 8.
        std::string version;
        // The members of the class itself, without the outer braces and in the order they are
        // written. Empty for an operation that adds none to the shared ones.
        std::string members;
    } operations[] = {
        {"GameInit", "9", R"("clientVersion":"1.2.3")"},
        {"ProgressQuestSync", "8", ""},
        {"InventoryDeposit", "9", R"("consumable":"Coins","amount":5,"gainType":"Paid")"},
        {"InventoryWithdraw", "9", R"("consumable":"Coins","amount":5)"},
        {"SagaLevel", "8",
         R"("stats":{"s":1},"levelCompleteBoosters":{"BoosterBomb":2},"sagaProgress":4,"questId":5,)"
         R"("levelDifficulty":"Hard","levelLabel":"Extreme")"},
        {"SagaLevel", "9",
         R"("stats":{"s":1},"levelCompleteBoosters":{"BoosterBomb":2},"sagaProgress":4,)"
         R"("levelDifficulty":"Hard","levelLabel":"Extreme")"},
        {"EndGameLevel", "9", R"("eventId":"e","levelCompleteBoosters":{"BoosterBomb":2},"levelDifficulty":"Hard")"},
        {"SecretsLevel", "9",
         R"("eventId":"e","tokensCollected":2,"levelCompleteBoosters":{"BoosterBomb":2},"levelLabel":"Hard")"},
        {"WinStreakProgress", "9", R"("eventId":"e","progress":2)"},
        {"GameEventLevelStart", "9", R"("eventId":"e")"},
        {"GameEventStateCleanUp", "9", R"("eventTypeStr":"t","activeEventIds":["e"])"},
        {"QuestStart", "8", R"("questId":5,"maxSecret":2)"},
        {"QuestComplete", "8", R"("questId":5)"},
        {"ClaimSubTask", "8", R"("questId":5)"},
        {"ClaimBundle", "9", R"("bundleId":"b")"},
        {"SoftIAPPurchase", "9", R"("productId":"p")"},
        {"SetUserValue", "9", R"("data":{"k":"v"})"},
        {"Version", "9", ""},
        {"JoinEvent", "9", R"("eventId":"e","eventType":"t")"},
        {"ClaimEventReward", "9", R"("bundleId":"b","eventId":"e")"},
        {"Cheat", "9",
         R"("sagaProgress":4,"items":[{"type":"Coins","amountFree":1,"amountPaid":2,"timestamp":3}],)"
         R"("bundles":[{"id":"b","source":"Quest","sourceId":"s","message":null,"items":[7],)"
         R"("consumables":[{"type":"Coins","amount":5}]}],"dailyLoginState":{"lastClaimTimestamp":1,)"
         R"("cyclesComplete":2,"currentCycleStreak":3})"},
        {"ClientVersion", "9", R"("clientVersion":"1.2.3")"},
        {"StartSession", "9", R"("maxSecret":2)"},
        {"GiftBox", "9", R"("sourceId":"s")"},
        {"ClaimSecretsQuestProgress", "8", R"("questId":5,"maxSecret":2)"},
        {"CutsceneWatched", "9",
         R"("actionId":4,"leads":[5],"info":{"collectible":1,"entry":2,"collectibleRewardIndex":3,)"
         R"("entryRewardIndex":4})"},
        {"StoryProgress", "9", R"("episode":1,"chapter":2,"action":3)"},
        {"CheatStoryProgress", "9", R"("watchedActionIds":[4],"leadIds":[5])"},
        {"SeamLevel", "9",
         R"("stats":{"s":1},"levelCompleteBoosters":{"BoosterBomb":2},"seamProgress":4,)"
         R"("levelDifficulty":"Hard","levelLabel":"Extreme")"},
        {"FtueEndReward", "9", ""},
        {"SinglePlayer", "9", R"("eventId":"e","score":2)"},
        {"SinglePlayerJoin", "9",
         R"("eventId":"e","eventType":"t","rewards":[{"price":9,"claimed":true,"items":[{"type":"Coins",)"
         R"("amount":5}]}],"lastUpdated":3)"},
        {"SinglePlayerClaim", "9", R"("eventId":"e","index":1)"},
        {"SinglePlayerEnd", "9", R"("eventId":"e")"},
        {"PlayerStateRequest", "9", ""},
    };
    for (const auto& [type, version, members] : operations) {
        // The QuestComplete row becomes
        // {"id":3,"type":"QuestComplete","configSignature":"c","metaVersion":8,"timestamp":17,"questId":5}.
        // Without members the comma after the timestamp has to go too, or the text would be no
        // valid JSON.
        const std::string stored = R"({"id":3,"type":")" + type + R"(","configSignature":"c","metaVersion":)" +
                                   version + R"(,"timestamp":17)" + (members.empty() ? "" : ",") + members + "}";
        // Exact equality also catches members that are written in another order or added without
        // being stored.
        EXPECT_EQ(Rewritten(stored), stored);
    }
}

// The texts leave out both timestamp and metaVersion, and both must stay 0 instead of being filled
// in while reading. The round trips above could not show this, since their texts bring values of
// their own.
TEST(StoredForm, ReadingStampsNoOperationThatHasNoTime) {
    TestHost host;
    for (const char* text : {R"({"type":"FtueEndReward"})", R"({"type":"ProgressQuestSync"})"}) {
        const auto operation = ReadOperation(Base::JsonDocument(text).root());
        EXPECT_EQ(operation->timestamp, 0) << text;
        EXPECT_EQ(operation->metaVersion, 0) << text;
    }
}

// A null entry must neither become an empty element nor make the read fail. ActiveQuests mixes
// null with a real quest: of [null,{"id":4}] one element remains, and it moves up to index 0.
TEST(StoredForm, NullsInTheListsOfAStateAreDropped) {
    const auto state = Base::fromJson<IMetaGameSyncedSaveData>(
        R"({"Consumables":[null],"Bundles":[null],"GameEventStates":[null],"ActiveQuests":[null,{"id":4}],)"
        R"("Secrets":{"activeQuests":[null]}})");
    // Reached through a pointer-like member, so the list itself has to exist even though nothing
    // is left in it.
    EXPECT_TRUE(state.Consumables->IsEmpty());
    EXPECT_TRUE(state.Bundles.IsEmpty());
    EXPECT_TRUE(state.GameEventStates->IsEmpty());
    EXPECT_TRUE(state.Secrets.activeQuests.IsEmpty());
    // Stops the test when the count is wrong, before the next line reaches for element 0.
    ASSERT_EQ(state.ActiveQuests.Count(), 1);
    EXPECT_EQ(state.ActiveQuests[0]->id, 4);
}

} // namespace
} // namespace Core::GameShared
