/*
 * Checks the quests of the secret reports, whose steps are bought with tokens. A claim looks up
 * the price of a step from the item that the quest uncovers and the steps already done, takes the
 * tokens, and advances the quest and the group around it. The later tests cover claims that cannot
 * go through and the key quest, which stands between one report and the next. Secrets gives the
 * configuration that most of them share, and its prices are the numbers they expect.
 */
#include "core/board/config/consumable_type.h"
#include "core/meta/managers/meta_game_quest_manager.h"
#include "core/meta/operations/claim_secrets_quest_progress_operation.h"
#include "core/meta/operations/event_level_operations.h"
#include "core/meta/operations/quest_operations.h"
#include "core/support/story.h"
#include "core/support/test_host.h"

#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

using Claim = ClaimSecretsQuestProgressOperation;

// Two digs in a group, behind which a key quest bars the way to the next report.
MasterConfiguration Secrets() {
    // The group is 1901, its digs 1902 and 1903, and the key quest 1904; the second report has the
    // dig 2901.
    MasterConfiguration config = Story({"L", "L"}, {"(D2 D1) K", "D1"});
    SecretReport& report = config.progressionConfig.secretReports[0];
    // Item and quest ids are shifted against each other: quest 1902 uncovers item 1901, and quest
    // 1903 item 1902.
    report.quests[1].rewards = MetaGameRewards{.items = {{1901}}};
    report.quests[2].rewards = MetaGameRewards{.items = {{1902}}};
    report.collections.emplace().Add({});
    (*report.collections)[0].items = {{.id = 1901, .questId = 1902}, {.id = 1902, .questId = 1903}};

    config.economyConfig.consumables = {{.type = ConsumableType::SecretToken}};
    SecretsRewards& secrets = config.economyConfig.secrets.emplace();
    // The outer list goes by items already completed, the inner one by steps of the quest. The
    // first item costs 5 and then 3 tokens, with a gift box at the second step, and the next item
    // 7.
    secrets.grindRewards = {{{{.requiredTokens = 5}, {.requiredTokens = 3, .giftBox = "Any"}}},
                            {{{.requiredTokens = 7}}}};
    // With a single entry the random draw has one possible result.
    config.economyConfig.giftBoxRewards = GiftBoxRewards{{{.weight = 1, .rewards = {{"Coins", 9}}}}};
    return config;
}

TEST(SecretsQuests, TokensBuyStepsAndGifts) {
    TestMetaGame game(Secrets());
    game->InitPlayer();
    game->StartSession();
    game->QuestManager().StartSecretReport(1);
    // The group and both its digs open together, while the key quest stays closed until the group
    // is done.
    EXPECT_EQ(SecretsQuests(*game.host), "| 1901 1902 1903");

    const auto tokens = [&] { return game->GetConsumables(ConsumableType::SecretToken); };
    game->GainConsumables(ConsumableType::SecretToken, 4, ConsumableGainType::Free);
    // Four tokens are one short of the first price. The next five make 9, which pays for both
    // steps: 9 - 5 = 4, then 4 - 3 = 1.
    EXPECT_FALSE(game->CanClaimSecretsQuestProgress(1902));
    game->GainConsumables(ConsumableType::SecretToken, 5, ConsumableGainType::Free);
    EXPECT_TRUE(game->CanClaimSecretsQuestProgress(1902));
    game->ClaimSecretsQuestProgress(1902);
    EXPECT_EQ(tokens(), 4);
    EXPECT_EQ(SecretsQuests(*game.host), "| 1901 1902:1 1903");
    game->ClaimSecretsQuestProgress(1902);
    EXPECT_EQ(tokens(), 1);
    // The second step finishes the dig, which now waits for its claim and already counts as one in
    // the group.
    EXPECT_EQ(SecretsQuests(*game.host), "| 1901:1 1902:2* 1903");
    EXPECT_EQ(game->GetBundle(ItemBundle::SourceType::SecretsTokenTrack)->id, "SecretsTokenTrack-1901-2");
    // Each step bought counts as a level of the report.
    EXPECT_EQ(game->SecretsLevelProgress(), 2);
    EXPECT_FALSE(game->CanClaimSecretsQuestProgress(1902)); // waits to be claimed itself
}

TEST(SecretsQuests, TheLastQuestBeforeAChapterWithoutReportCanBeClaimed) {
    TestMetaGame game(Story({"L", "L", "L"}, {"D1", "", "D1"}));
    game->InitPlayer();
    game.host->Secrets.progress = 1;
    // One step done and waiting to be claimed.
    game.host->Secrets.activeQuests.Add(std::make_shared<QuestState>(QuestState{1901, 1, true}));
    game->StartSession();
    // The second chapter has no report, so the player is between reports. The claim below still
    // has to find quest 1901, which it cannot do by way of the current one.
    EXPECT_EQ(game->CurrentSecretReport(), nullptr);
    game->ClaimCompletedQuest(1901);
    EXPECT_EQ(SecretsQuests(*game.host), "1901 |");
}

TEST(SecretsQuests, AStepHasThePriceOfItsPlace) {
    const MasterConfiguration config = Secrets();
    const struct {
        // Beyond the end of a list the last price holds: step 9 of the first item costs 3 like its
        // second, and five completed items use the second list, with its 7. The key quest 1904
        // takes no tokens, which shows as -1.
        int32_t quest, count, completedItems;
        int64_t tokens;
    } cases[] = {{1902, 0, 0, 5}, {1902, 1, 0, 3}, {1902, 9, 0, 3}, {1903, 0, 1, 7}, {1903, 1, 5, 7}, {1904, 0, 0, -1}};
    for (const auto& test : cases)
        EXPECT_EQ(Claim::GetRequiredSecretTokenCount(config, {test.quest, test.count}, test.completedItems),
                  test.tokens);
}

TEST(SecretsQuests, ClaimsThatCannotBePaid) {
    const TestHost clock;
    const MasterConfiguration config = Secrets();
    const struct {
        const char* what;
        int32_t quest;
        // Too few tokens and an inactive quest are logged but answered with Success; a quest
        // without a price is a Failure. The progress counter goes up in the first row even though
        // the quest itself gets no step.
        OperationResult result;
        int32_t progress;
        const char* error;
    } cases[] = {
        {"too few tokens", 1902, OperationResult::Success, 1, "Not enough secret tokens to claim quest progress: 1902"},
        {"not active", 1903, OperationResult::Success, 0,
         "Trying to claim secrets quest progress for inactive quest: 1903"},
        {"no price", 1904, OperationResult::Failure, 0, "No secret tokens drive the quest: 1904"},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.what);
        IMetaGameSyncedSaveData saveData;
        // 1903 is left out for the row about the inactive quest. The save has no tokens either, so
        // the price of 5 for 1902 cannot be paid.
        for (const int32_t id : {1902, 1904})
            saveData.Secrets.activeQuests.Add(std::make_shared<QuestState>(QuestState{id}));
        RecordingLogger logger;
        EXPECT_EQ(Claim(test.quest, 2).Apply({config, saveData, nullptr, logger}), test.result);
        EXPECT_EQ(saveData.Secrets.progress, test.progress);
        EXPECT_EQ(SecretsQuests(saveData), "| 1902 1904");
        EXPECT_EQ(logger.Errors(), std::vector<std::string>{test.error});
    }
}

TEST(SecretsQuests, TheKeyQuestBarsTheWayWhileThereIsNoFurtherReport) {
    const MasterConfiguration config = Secrets();
    const struct {
        const char* what;
        int32_t progress;
        GenericList<int32_t> completed;
        // How far the event has opened the reports. The configuration has two, so a 9 here adds
        // nothing, and with 1 the first report is already the last.
        int32_t maxSecret;
        // With all three levels of the first report won, the open key quest still keeps the player
        // there, so the second one lies ahead. Once 1904 is completed, the player is in the second
        // report and at the last.
        bool isAtLast;
    } cases[] = {
        {"the event opens the next one", 1, {}, 2, false},
        {"the event opens no more", 1, {}, 1, true},
        {"all levels won, the key quest open", 3, {1901, 1902, 1903}, 2, false},
        {"in the last one", 3, {1901, 1902, 1903, 1904}, 9, true},
        {"past the end", 99, {1901, 1902, 1903, 1904}, 9, true},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.what);
        IMetaGameSyncedSaveData saveData;
        saveData.Secrets.progress = test.progress;
        saveData.Secrets.completedQuests = test.completed;
        EXPECT_EQ(SecretsLevelCompleteOperation::IsAtLastSecretReport(config, saveData, test.maxSecret), test.isAtLast);
    }

    const TestHost clock;
    for (const int32_t maxSecret : {1, 2}) {
        IMetaGameSyncedSaveData saveData;
        saveData.Secrets.completedQuests = {1901};
        MetaGameLogger logger;
        QuestStartOperation(1904, maxSecret).Apply({config, saveData, nullptr, logger});
        // Starting the key quest when a further report is open makes it ready to be claimed at
        // once. With no further report it stays active without the star and bars the way.
        EXPECT_EQ(SecretsQuests(saveData), maxSecret == 1 ? "1901 | 1904" : "1901 | 1904*");
    }
}

} // namespace
} // namespace Core::GameShared
