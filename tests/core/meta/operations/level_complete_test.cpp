/*
 * Checks what winning a level does to the save data and which mystery boxes follow from progress.
 * The level operations are applied straight to a fresh save, without a game around them, and have
 * to move the right counter, pay the right rewards and answer Success even when there is nothing
 * to pay. The box functions read the same save, and write the last claimed box level back into it,
 * so a later call depends on the earlier ones.
 */
#include "core/meta/operations/level_complete_operations.h"
#include "core/meta/rewards/progression_reward_boxes.h"
#include "core/support/story.h"
#include "core/support/test_host.h"

#include <gtest/gtest.h>
#include <limits>

namespace Core::GameShared {
namespace {

MasterConfiguration WithRewards() {
    MasterConfiguration config;
    EconomyConfiguration& economy = config.economyConfig;
    economy.levelRewards = {{"Stars", 1}, {"Coins", 25}};
    // Hard levels have a list of their own here and Extreme ones have none, which is why an
    // Extreme level falls back to the plain rewards.
    economy.levelRewardsHard = {{{"Stars", 2}, {"Coins", 50}}};
    // The type is listed twice on purpose of the lookup: the first entry counts, so two bombs left
    // over bring 2 x 10 coins and the 99 is not used.
    economy.levelCompleteBoosters = {{.type = TileType::BoosterBomb, .coins = 10},
                                     {.type = TileType::BoosterBomb, .coins = 99}};
    return config;
}

TEST(LevelComplete, AWonLevelMovesOnAndPays) {
    using Saga = SagaLevelCompleteOperation;
    using Emberwick = EmberwickLevelCompleteOperation;
    using Seam = SeamLevelCompleteOperation;
    using enum LevelDifficultyLabel;
    // Operations carry a timestamp that comes from a TestHost, so one has to exist before the
    // first of them is built, although nothing here reads the variable.
    const TestHost clock;
    const auto withBoosters = std::make_shared<Emberwick>(6, None, nullptr);
    // Two bombs add 20 to the 25 coins of the level, which makes 45. The other two names have no
    // entry in the configuration and must add nothing rather than fail.
    withBoosters->levelCompleteBoosters = {{"BoosterBomb", 2}, {"BoosterLightning", 3}, {"Unheard", 1}};
    const auto byDifficulty = std::make_shared<Emberwick>(6, None, nullptr);
    byDifficulty->levelDifficulty = LevelDifficulty::Hard;

    const struct {
        const char* what;
        std::shared_ptr<LevelCompleteOperation> operation;
        // Winning level 5 again pays but moves nothing, while level 4 neither pays nor moves. The
        // Seam operation counts in its own field and leaves the saga alone; it also pays no stars,
        // though they still show up as x0.
        int32_t saga, seam; // both were 5
        const char* gained;
    } cases[] = {
        {"next level", std::make_shared<Emberwick>(6, None, nullptr), 6, 5, "Stars x1 Coins x25 "},
        {"the same level again", std::make_shared<Emberwick>(5, None, nullptr), 5, 5, "Stars x1 Coins x25 "},
        {"an earlier level", std::make_shared<Emberwick>(4, None, nullptr), 5, 5, ""},
        {"hard by its label", std::make_shared<Emberwick>(6, Hard, nullptr), 6, 5, "Stars x2 Coins x50 "},
        {"hard by its difficulty", byDifficulty, 6, 5, "Stars x2 Coins x50 "},
        {"none of its own", std::make_shared<Emberwick>(6, Extreme, nullptr), 6, 5, "Stars x1 Coins x25 "},
        {"with boosters left", withBoosters, 6, 5, "Stars x1 Coins x45 "},
        {"older rules", std::make_shared<Saga>(6, 0, Hard, nullptr), 6, 5, "Stars x2 Coins x50 "},
        {"older rules, an earlier level", std::make_shared<Saga>(4, 0, Hard, nullptr), 5, 5, ""},
        {"after the end of the content", std::make_shared<Seam>(6, Hard, nullptr), 5, 6, "Stars x0 Coins x50 "},
        {"an earlier one there", std::make_shared<Seam>(4, Hard, nullptr), 5, 5, ""},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.what);
        IMetaGameSyncedSaveData saveData;
        saveData.SagaProgress = saveData.SeamProgress = 5;
        MetaGameLogger logger;
        EXPECT_EQ(test.operation->Apply({WithRewards(), saveData, nullptr, logger}), OperationResult::Success);
        EXPECT_EQ(saveData.SagaProgress, test.saga);
        EXPECT_EQ(saveData.SeamProgress, test.seam);
        std::string gained;
        // The list is optional in the save data, and both a missing and an empty one count as
        // nothing gained.
        if (saveData.Consumables)
            for (const auto& state : *saveData.Consumables) gained += state->ToString() + " ";
        EXPECT_EQ(gained, test.gained);
    }
}

TEST(LevelComplete, ForgetsChaptersLeftBehind) {
    // Three levels won put the player into the fourth chapter. The third is kept as the one just
    // before, and the first two are dropped from both lists.
    const MasterConfiguration config = Story({"L", "L", "L", "L L"});
    IMetaGameSyncedSaveData saveData;
    saveData.SagaProgress = 3;
    // 7001 belongs to no chapter of this story. It goes from the completed quests but stays among
    // the active ones.
    saveData.CompletedQuests = {1001, 2001, 3001, 7001};
    for (const int32_t id : {1001, 2001, 3001, 4001, 7001})
        saveData.ActiveQuests.Add(std::make_shared<QuestState>(QuestState{id}));
    EXPECT_TRUE(SagaLevelCompleteOperation::CleanUpQuests(config, saveData));
    EXPECT_EQ(Quests(saveData), "3001 | 3001 4001 7001");
    // A second run finds nothing more to remove, so the result tells whether the save was changed.
    EXPECT_FALSE(SagaLevelCompleteOperation::CleanUpQuests(config, saveData));
}

TEST(RewardBoxes, EachEndOfAPhaseOpensTheNext) {
    MasterConfiguration config = Story({"C C C C"}, {"C"});
    // The first box has just a calculated level, and its rewards are set but empty. It must still
    // be given, with 11 as the source id.
    config.economyConfig.progressionRewardBoxes = {{.calculatedLevelNumber = 11, .rewards = MetaGameRewards{}},
                                                   {.levelNumber = 22, .calculatedLevelNumber = 22}};
    config.economyConfig.secrets =
        SecretsRewards{.progressionRewardBoxes = {{.levelNumber = 33, .calculatedLevelNumber = 33}}};
    const auto collection = [](int32_t lastQuest, int32_t phase) {
        Collection collection;
        // Quest 1 is not completed in this test, so a box that opens shows that the quest of the
        // last item decides.
        collection.items = {{.id = 1, .questId = 1}, {.id = 2, .questId = lastQuest}};
        collection.phaseIndex = phase;
        return collection;
    };
    // The phase is an index into the boxes: 0 and 1 find one, -1 means no box and logs nothing,
    // and 2 lies behind the two boxes and is logged as an error.
    config.progressionConfig.chapters[0].collections = {
        {collection(1001, 0), collection(1002, -1), collection(1003, 1), collection(1004, 2)}};
    config.progressionConfig.secretReports[0].collections = {{collection(1901, 0)}};

    IMetaGameSyncedSaveData saveData;
    RecordingLogger logger;
    const std::pair<int32_t, const char*> quests[] = {{1001, "MysteryBox-1001 11"},
                                                      {1002, ""},
                                                      {1003, "MysteryBox-1003 22"},
                                                      {1004, ""},
                                                      {1901, "SecretsMysteryBox-1901 33"}};
    // The save is kept across the quests, so the claimed levels checked at the end are those of
    // the last box given on each side, 22 for the story and 33 for the secrets.
    for (const auto& [id, box] : quests) {
        (Chapter::IsSecrets(id) ? saveData.Secrets.completedQuests : saveData.CompletedQuests).Add(id);
        const auto bundle = GiveMysteryBox(config, id, saveData, logger);
        EXPECT_EQ(bundle ? bundle->id + " " + bundle->sourceId : "", box);
    }
    EXPECT_EQ(logger.Errors(), std::vector<std::string>{"Reward box index out of bounds: 2"});
    EXPECT_EQ(saveData.LastClaimedProgressionRewardBoxLevel, 22);
    EXPECT_EQ(saveData.Secrets.lastClaimedRewardBoxLevel, 33);
}

TEST(RewardBoxes, OnceOpenedAtLevels) {
    MasterConfiguration config = Story({"L L L L"});
    config.economyConfig.progressionRewardBoxes = {
        {.levelNumber = 2}, {.levelNumber = 3, .questId = 1001}, {.levelNumber = 5}};
    IMetaGameSyncedSaveData saveData;
    MetaGameLogger logger;
    // Hands out one box at most per call and remembers it in the shared save, so the order of the
    // calls below matters.
    const auto give = [&](int32_t levelsWon) {
        saveData.SagaProgress = levelsWon;
        const auto bundle = GiveMysteryBoxVersion5(config, saveData, logger);
        return bundle ? bundle->id : "";
    };
    EXPECT_EQ(give(0), "");
    EXPECT_EQ(give(2), "MysteryBox-2");
    EXPECT_EQ(give(2), ""); // its quest is open
    saveData.CompletedQuests = {1001};
    // Box 3 opens with two levels won, because the number means the level the player has reached:
    // 2 + 1 = 3. For the same reason box 5 is still shut at three.
    EXPECT_EQ(give(2), "MysteryBox-3");
    EXPECT_EQ(give(3), "");
    // Adding one to this count would overflow, so the comparison has to cope without it.
    EXPECT_EQ(give(std::numeric_limits<int32_t>::max()), "MysteryBox-5"); // operations can claim any number
}

} // namespace
} // namespace Core::GameShared
