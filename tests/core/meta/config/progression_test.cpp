/*
 * Checks how a MasterConfiguration is put together from delivered chapters and how content is
 * looked up in it. Configured builds the shared example: ApplyChapterConfigurations works out the
 * levels of items, boxes and locations, and the tests read them. In running numbers chapter 3 has
 * levels 1 to 5, chapter 7 none and chapter 5 levels 6 to 12. The tests on level ids, pools,
 * rewards and luck need none of this and build their own small data.
 */
#include "core/meta/config/master_configuration.h"

#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

Quest MakeQuest(int32_t id, QuestType type, int32_t grindAmount = 0, GenericList<int32_t> items = {}) {
    Quest quest;
    quest.id = id;
    quest.type = type;
    quest.grindAmount = grindAmount;
    if (!items.IsEmpty()) quest.rewards = MetaGameRewards{{}, items, {}};
    return quest;
}

// A collection given a phaseIndex of -1 opens no reward box.
Collection MakeCollection(int32_t id, GenericList<int32_t> items, int32_t phaseIndex = 0) {
    Collection collection;
    collection.id = id;
    collection.phaseIndex = phaseIndex;
    for (const int32_t item : items) collection.items.Add({.id = item});
    return collection;
}

// Chapters 3, 7 and 5 in this order; nobody delivers 7. Chapter 5 has a secret report.
MasterConfiguration Configured() {
    MasterConfiguration master;
    master.progressionConfig.chapterOrder = {3, 7, 5};
    master.progressionConfig.locations = {
        {"docks", {}}, {"pier", {.unlockLevel = 99, .parent = "docks"}}, {"attic", {}}};
    master.economyConfig.progressionRewardBoxes = {{.questId = 1}, {.questId = 2}};
    master.economyConfig.secrets = SecretsRewards{.progressionRewardBoxes = {{.questId = 3}}};

    ChapterConfiguration third;
    third.chapter.id = 3;
    third.chapter.collections = {{MakeCollection(3001, {3001, 3002}), MakeCollection(3002, {3003}, -1)}};
    // These make 1 + 4 = 5 levels: one for the Level quest, four for the grind and none for the
    // click.
    third.chapter.quests = {MakeQuest(3001, QuestType::Level, 0, {3001}), MakeQuest(3002, QuestType::Click),
                            MakeQuest(3003, QuestType::Grind, 4, {3002, 3003})};
    third.chapter.quests[2].subTasks = {3001, 3002};
    third.ftueTriggers = {{"third"}};

    ChapterConfiguration fifth;
    fifth.chapter.id = 5;
    // Here the collection stands in the single field, while the third chapter uses the list;
    // lookups have to find both.
    fifth.chapter.collection = MakeCollection(5001, {5001});
    // Six levels of grind and one more make 7. The second quest gives item 5001 twice, and 5999 is
    // in no collection.
    fifth.chapter.quests = {MakeQuest(5001, QuestType::Grind, 6),
                            MakeQuest(5002, QuestType::Level, 0, {5001, 5001, 5999})};
    fifth.chapter.quests[0].locationId = "pier";
    fifth.secretReport.emplace().id = 5;
    fifth.secretReport->collections = {{MakeCollection(5901, {5901})}};
    fifth.secretReport->quests = {MakeQuest(5901, QuestType::SecretsDig, 2, {5901})};
    master.clientConfig.ftueTriggers = {{"always"}};
    // The order of delivery does not count: chapterOrder still puts 3 before 5.
    master.ApplyChapterConfigurations({fifth, third});
    return master;
}

TEST(ChapterConfigurations, GiveEveryItemAndBoxItsLevel) {
    const MasterConfiguration master = Configured();
    const ProgressionConfiguration& progression = master.progressionConfig;
    const auto level = [&](int32_t item) { return progression.FindCollectionItem(item)->level; };
    EXPECT_EQ(level(3001), 1);
    EXPECT_EQ(level(3002), 7); // 1 + 4 levels and two sub-tasks
    EXPECT_EQ(level(3003), 7);
    EXPECT_EQ(level(5001), 12);
    EXPECT_EQ(level(5901), 2); // secrets count on their own
    const auto& boxes = master.economyConfig.progressionRewardBoxes;
    // A box stands one above the last item of its collection: 7 gives 8, 12 gives 13 and, for the
    // secrets, 2 gives 3.
    EXPECT_EQ(boxes[0].calculatedLevelNumber, 8);  // the collection without a phase opens none
    EXPECT_EQ(boxes[1].calculatedLevelNumber, 13); // one for the item that comes twice
    EXPECT_EQ(master.economyConfig.secrets->progressionRewardBoxes[0].calculatedLevelNumber, 3);

    // The client's own trigger comes before the one from the chapter.
    ASSERT_EQ(master.clientConfig.combinedFTUETriggers.Count(), 2);
    EXPECT_EQ(master.clientConfig.combinedFTUETriggers[0].id, "always");
}

TEST(ChapterConfigurations, OpenLocationsWithTheFirstQuestInside) {
    // Binding to a member of the returned object keeps the whole configuration alive. Through a
    // function that returns a reference it would be gone after this line.
    const auto& locations = Configured().progressionConfig.locations;
    // Five levels come before chapter 5, so its first quest starts at 6; docks gets that number
    // through its child pier.
    EXPECT_EQ(locations.at("docks").unlockLevel, 6); // the first level of the grind on its pier
    EXPECT_EQ(locations.at("pier").unlockLevel, 99); // as delivered
    EXPECT_EQ(locations.at("attic").unlockLevel, 0);
    EXPECT_EQ(locations.at("attic").id, "attic");
}

TEST(Progression, RunningLevelsLeadToTheirChapterAndBack) {
    const MasterConfiguration master = Configured();
    const ProgressionConfiguration& progression = master.progressionConfig;
    EXPECT_EQ(progression.GetTotalLevelCount(), 12);
    // There is one entry for each place in chapterOrder. Chapter 7 keeps its place with a 0, so
    // the chapter after it is still number 3.
    EXPECT_EQ(progression.chapterEndProgress, (GenericList<int32_t>{5, 0, 7}));
    // -1 marks a place without a secret report.
    EXPECT_EQ(progression.secretReportEndProgress, (GenericList<int32_t>{-1, -1, 2}));

    // The parts are the place in chapterOrder counted from 1, the level inside the chapter and the
    // running level. With 5 levels done the first chapter is over and the empty second is passed
    // over, which gives place 3, level 0.
    const std::pair<int32_t, std::optional<ChapterLevel>> cases[] = {
        {0, {{1, 0, 0}}}, {4, {{1, 4, 4}}}, {5, {{3, 0, 5}}}, {12, {{3, 7, 12}}}, {13, {}}};
    for (const auto& [running, expected] : cases) {
        EXPECT_EQ(progression.GetChapterLevel(running), expected) << running;
        if (expected) {
            EXPECT_EQ(progression.GetRunningLevelNumber(expected->chapterNumber, expected->levelNumber), running);
        }
    }
    EXPECT_EQ(progression.GetSecretsLevel(1), (ChapterLevel{3, 1, 1}));
    EXPECT_EQ(progression.GetSecretsLevel(2), (ChapterLevel{3, 2, 2}));
    EXPECT_EQ(progression.GetSecretsLevel(3), std::nullopt);
}

TEST(Progression, MoreChaptersThanTheOrderNamesAddNoLevels) {
    MasterConfiguration master = Configured();
    master.progressionConfig.chapterOrder = {5};
    GenericList<ChapterConfiguration> delivered;
    // Chapter 5 is place 1 now and ends with its seventh level, while chapter 3 is delivered again
    // but has no place.
    for (const Chapter& chapter : master.progressionConfig.chapters) delivered.Add({.chapter = chapter});
    master.ApplyChapterConfigurations(delivered);
    EXPECT_EQ(master.progressionConfig.GetChapterLevel(7), (ChapterLevel{1, 7, 7}));
    EXPECT_EQ(master.progressionConfig.GetTotalLevelCount(), 7);
}

TEST(Progression, ContentIsFoundByItsId) {
    const MasterConfiguration master = Configured();
    const ProgressionConfiguration& progression = master.progressionConfig;
    EXPECT_EQ(progression.FindQuest(3002)->type, QuestType::Click);
    EXPECT_EQ(progression.FindQuest(5901)->type, QuestType::SecretsDig);
    EXPECT_EQ(progression.FindQuest(0), nullptr);
    // Chapter 7 was not delivered, so its quest gives null. 3099 would belong to chapter 3, which
    // is there, and throws instead.
    EXPECT_EQ(progression.FindQuest(7001), nullptr);
    try {
        progression.FindQuest(3099);
        ADD_FAILURE();
    } catch (const Exception& problem) {
        EXPECT_STREQ(problem.what(), "Invalid quest id: 3099");
    }
    EXPECT_EQ(progression.FindCollection(5001)->items.Count(), 1);
    EXPECT_EQ(progression.FindCollectionForItem(3003)->id, 3002);
    EXPECT_EQ(progression.FindCollectionItem(3004), nullptr);
}

TEST(LevelId, NamesPacksOfTwenty) {
    // Make counts from 0 and the id from 1: 20 becomes 1000021, the first level of the second
    // pack.
    const int32_t level = LevelId::Make(LevelPackOrderId::Saga, 20);
    EXPECT_EQ(level, 1000021);
    EXPECT_EQ(LevelId::GetLevelPackName(level), "SagaPack2");
    EXPECT_EQ(LevelId::GetIndexInLevelPack(level), 0);
    EXPECT_EQ(LevelId::GetLevelPackName(LevelId::Make(LevelPackOrderId::Saga, 19)), "SagaPack1");
    EXPECT_EQ(LevelId::GetNameForLevelPack(LevelPackOrderId::Master, 3), "Master3");
    EXPECT_THROW(LevelId::GetNameForLevelPack(3, 1), Exception);
}

TEST(LevelPool, RepeatsWhatFollowsTheFirstLevels) {
    const LevelPool pool{{1000001, 1000002}, {1000010, 2000005, 1000020}};
    LevelPoolState state;
    const int32_t expected[] = {1000001, 1000002, 1000010, 2000005, 1000020, 1000010, 2000005, 1000020};
    // After the first two levels the other three repeat: with 6 played, (6 - 2) % 3 = 1 gives
    // 2000005.
    for (state.levelsPlayed = 0; state.levelsPlayed < 8; ++state.levelsPlayed)
        EXPECT_EQ(state.GetNextLevelId(pool), expected[state.levelsPlayed]);
    // Eight levels are played by now and nothing follows the first one, so there is no next level.
    EXPECT_EQ(state.GetNextLevelId({{1000001}, {}}), -1);

    for (int32_t number = 1; number <= pool.LevelCount(); ++number)
        EXPECT_EQ(pool.GetLevelNumber(pool.GetLevelId(number)), number);
    // Numbers run from 1 to 2 + 3 = 5, and either side of that gives -1.
    EXPECT_EQ(pool.GetLevelId(0), -1);
    EXPECT_EQ(pool.GetLevelId(6), -1);

    ProgressionConfiguration progression;
    progression.levelPools["after"] = pool;
    // The id is the key under which the pool is found in levelPools.
    state.id = "after";
    const auto valid = state.GetValidLevels(21, progression);
    EXPECT_EQ(valid.levels, (GenericList<int32_t>{1000010, 1000020}));
    EXPECT_EQ(valid.shuffleLimitIndex, 2); // the second level belongs to no saga
}

TEST(RewardConfig, TheClosestEarlierChapterDecides) {
    RewardConfig config;
    // An entry holds episode, chapter, one flag for each collectible and the flag for the entry
    // reward.
    config.schedule = {{1, 1, {true}, false}, {1, 3, {false, true}, true}, {2, 1, {}, false}};
    config.leadRewards = {{"a", {}}, {"b", {}}};
    const auto schedule = [&](int32_t episode, int32_t chapter) {
        const Schedule* found = config.GetSchedule(episode, chapter);
        return found ? found->hash() : -1;
    };
    EXPECT_EQ(schedule(1, 3), 13);
    EXPECT_EQ(schedule(1, 4), 13);
    EXPECT_EQ(schedule(1, 2), 11);
    EXPECT_EQ(schedule(0, 9), -1);
    // The episode counts before the chapter: (5, 0) comes after (2, 1), although its chapter is
    // lower.
    EXPECT_EQ(schedule(5, 0), 21);

    using enum RewardConfig::RewardType;
    EXPECT_TRUE(config.HasReward(Entry, 1, 4, 0));
    // Collectibles count from 1, so 2 reads the second flag of the entry for chapter 3.
    EXPECT_TRUE(config.HasReward(Collectible, 1, 4, 2));
    EXPECT_FALSE(config.HasReward(Collectible, 1, 4, 3)); // beyond the entry's list
    EXPECT_FALSE(config.HasReward(Collectible, 1, 4, 6));
    // The addresses are compared, so the result has to be the config's own object and not a copy.
    EXPECT_EQ(config.GetRewards(Collectible, 7, 1, 4, 2), &config.leadRewards[1].rewards);
    EXPECT_EQ(config.GetReward(Collectible, -1).id, "a");
}

TEST(MasterConfiguration, LuckFallsBackToTheDefaultOfTheLevelType) {
    using enum MasterConfiguration::LevelType;
    MasterConfiguration master;
    for (const char* id : {"sagaDefault", "tournamentDefault", "special"})
        master.staticConfig.luckConfigs.Add({.id = id});
    const auto luck = [&](MasterConfiguration::LevelType type, const char* id) {
        const LuckConfiguration* found = master.GetLuckConfiguration(type, id);
        return found ? found->id : "none";
    };
    // Upper and lower case make no difference in an id.
    EXPECT_EQ(luck(None, "SAGADEFAULT"), "sagaDefault");
    EXPECT_EQ(luck(None, "unknown"), "none");
    // The level type picks the default for an unknown id; None has no default and gave null above.
    EXPECT_EQ(luck(Tournament, "unknown"), "tournamentDefault");
    EXPECT_EQ(luck(Saga, ""), "sagaDefault");
    EXPECT_EQ(luck(Saga, "special"), "special");
}

} // namespace
} // namespace Core::GameShared
