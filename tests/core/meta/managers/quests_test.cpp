/*
 * Takes quests from their start to their claim and checks which are closed and which are open
 * after each step. Some tests play through a whole game, others call the quest operations on bare
 * save data. Starting a session brings the quests in line with the level progress, so it must
 * leave a correct state nearly as it is and repair one whose content has changed. In the expected
 * texts the finished quests stand before the bar and the active ones after it, with a count after
 * a colon and a star on those that are completed.
 */
#include "core/meta/operations/level_complete_operations.h"
#include "core/meta/operations/progress_quest_sync_operation.h"
#include "core/meta/operations/quest_operations.h"
#include "core/support/story.h"
#include "core/support/test_host.h"

#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

using Strings = std::vector<std::string>;

Quest& QuestOf(MasterConfiguration& config, int32_t id) {
    // The lookup hands out a const quest. Writing through the cast is allowed because the caller
    // must pass a configuration that is not const.
    return const_cast<Quest&>(config.progressionConfig.GetQuest(id));
}

TEST(Quests, AClaimGivesItsRewardAndOpensTheNext) {
    MasterConfiguration config = Story({"C (C C) {C CC} L", "L"});
    config.economyConfig.consumables = {{.type = "Coins"}, {.type = "Stars"}};
    config.economyConfig.questRewards.normal = GenericList<ConsumableBalance>{{"Stars", 1}};
    QuestOf(config, 1011).rewards = MetaGameRewards{.consumables = {{{"Coins", 5}}}};
    TestMetaGame game(config);
    game->InitPlayer();
    game->StartSession();
    EXPECT_EQ(Quests(*game.host), "| 1001");

    const struct {
        int32_t id;
        const char* quests;
        const char* afterStart; // of a session: the same, but that it counts in groups what has no levels
    } claims[] = {
        {1001, "1001 | 1002 1003 1004", ""},
        {1004, "1001 1004 | 1002 1003", "1001 1004 | 1002:1 1003"},
        {1003, "1001 1004 1003 | 1002:2*", ""},
        {1002, "1001 1004 1003 1002 | 1005 1006 1008", ""},
        {1008, "1001 1004 1003 1002 1008 | 1005 1006 1009", ""},
        {1009, "1001 1004 1003 1002 1008 1009 | 1005 1006 1010", ""},
        {1010, "1001 1004 1003 1002 1008 1009 1010 | 1005 1006", ""},
        {1006, "1001 1004 1003 1002 1008 1009 1010 1006 | 1005 1007", ""},
        {1007, "1001 1004 1003 1002 1008 1009 1010 1006 1007 1005 | 1011", ""}, // the last choice ends the group
    };
    for (const auto& claim : claims) {
        EXPECT_TRUE(game->ClaimCompletedQuest(claim.id).IsEmpty());
        EXPECT_EQ(Quests(*game.host), claim.quests);
        // Starting a session again after each claim shows that bringing quests in line with
        // progress neither reopens nor skips one.
        game->StartSession();
        EXPECT_EQ(Quests(*game.host), *claim.afterStart ? claim.afterStart : claim.quests);
    }

    // A level quest is completed by winning rather than by a claim, so it is pending first.
    game->OperationManager().Apply<SagaLevelCompleteOperation>(1, 1011, LevelDifficultyLabel::None, nullptr);
    ASSERT_EQ(game->GetPendingCompletedQuests().Count(), 1);
    game.host->calls.clear();
    const auto bundles = game->ClaimCompletedQuest(1011);
    ASSERT_EQ(bundles.Count(), 1);
    // The common reward for quests comes before the quest's own.
    EXPECT_EQ(bundles[0]->consumables, (GenericList<ConsumableBalance>{{"Stars", 1}, {"Coins", 5}}));
    EXPECT_EQ(game->GetConsumables("Coins"), 5);
    // The order matters: the finished quest is closed and its bundle claimed before the next quest
    // starts, with an update after both halves.
    EXPECT_EQ(game.host->calls, (Strings{"QuestComplete", "ClaimBundle", "QuestCompleted 1011", "QuestsUpdated",
                                         "QuestStart", "QuestsUpdated"}));
    EXPECT_EQ(game->ChapterProgress(), 2);
    EXPECT_EQ(game->FirstActiveQuest()->id, 2001);
}

TEST(Quests, WhatCannotBeClaimedIsRefused) {
    TestMetaGame game(Story({"(L L) L"}));
    game->InitPlayer();
    game->StartSession();
    const auto error = [](const auto& claim) -> std::string {
        try {
            claim();
            return "";
        } catch (const Exception& problem) {
            return problem.what();
        }
    };
    const auto claim = [&](int32_t id) { return error([&] { game->ClaimCompletedQuest(id); }); };
    const auto claimSubTask = [&](int32_t id) { return error([&] { game->ClaimSubTask(id); }); };
    EXPECT_EQ(claim(7001), "Missing quest: 7001");
    EXPECT_EQ(claim(1002), "Quest not completed: 1002");
    // A quest that exists but has not been opened yet is no error. The claim returns normally and
    // leaves a warning.
    EXPECT_EQ(claim(1004), "");
    EXPECT_EQ(game.logger->lines.back(), "Warning: Quest not active: 1004");
    EXPECT_EQ(claimSubTask(1004), "Quest is not a sub task: 1004");
    // The group's count is still 0, so there is no win to hand to a sub-task.
    EXPECT_EQ(claimSubTask(1002), "Quest group has no claimable sub tasks: 1001");

    // The group counts a win that no sub-task has been given for.
    game->GetQuestState(1001)->count = 1;
    EXPECT_EQ(claimSubTask(1002), "");
    EXPECT_EQ(Quests(*game.host), "| 1002* 1001:1 1003");
    // Two wins with one already given to 1002 leave one for 1003, which can therefore be claimed
    // directly.
    game->GetQuestState(1001)->count = 2;
    EXPECT_EQ(claim(1003), "");
    EXPECT_EQ(Quests(*game.host), "1003 | 1002* 1001:3*");
    EXPECT_EQ(claimSubTask(1003), "Quest group has no claimable sub tasks: 1001");
}

TEST(Quests, AGrindEndsWithItsLastStep) {
    const MasterConfiguration config = Story({"(G3 L) L"}, {"D0"});
    IMetaGameSyncedSaveData saveData;
    RecordingLogger logger;
    QuestStartOperation::StartQuest(8, config, saveData, logger, 1001);
    // Flagging a grind as completed adds one step. The third of three completes it, and this moves
    // the count of the group 1001 from nothing to 1.
    for (const char* quests : {"| 1001 1002:1 1003", "| 1001 1002:2 1003", "| 1001:1 1002:3* 1003"}) {
        QuestCompleteOperation::FlagQuestAsCompleted(8, config, saveData, 1002);
        EXPECT_EQ(Quests(saveData), quests);
    }
    // Without steps it is over at once, but for those that tokens drive.
    const MasterConfiguration empty = Story({"G0 L"}, {"D0"});
    saveData = {};
    QuestStartOperation::StartQuest(8, empty, saveData, logger, 1001);
    QuestStartOperation::StartQuest(8, empty, saveData, logger, 1901);
    EXPECT_EQ(Quests(saveData), "| 1001:1*");
    EXPECT_EQ(SecretsQuests(saveData), "| 1901");
}

TEST(Quests, ProgressDecidesWhichChaptersCount) {
    const MasterConfiguration config = Story({"L L", "L L", "L L"});
    const struct {
        const char* what;
        int32_t levels;
        GenericList<int32_t> completed;
        const char* completedChapters;
        int32_t chapterToAddTo;
    } cases[] = {
        {"in the second chapter", 3, {}, "", 2},
        {"two chapters on", 4, {}, "1", 2},
        {"two chapters on, with all quests done", 4, {2001, 2002}, "12", 3},
        {"past the end", 7, {}, "1", 3},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.what);
        IMetaGameSyncedSaveData saveData;
        saveData.SagaProgress = test.levels;
        saveData.CompletedQuests = test.completed;
        std::string completed;
        for (const Chapter& chapter : config.progressionConfig.chapters)
            if (ProgressQuestSyncOperation::IsEndOfStoryQuestContent(config, saveData, chapter))
                completed += std::to_string(chapter.id);
        EXPECT_EQ(completed, test.completedChapters);
        EXPECT_EQ(ProgressQuestSyncOperation::GetCurrentChapterIdForAddQuest(config, saveData, 1001),
                  test.chapterToAddTo);
    }
    // Without content only the list counts.
    IMetaGameSyncedSaveData saveData;
    saveData.CompletedQuests = {1001};
    EXPECT_TRUE(QuestCompleteOperation::HasCompletedQuest({}, saveData, 1001));
    EXPECT_FALSE(QuestCompleteOperation::HasCompletedQuest({}, saveData, 1002));
    // There is no chapter to choose from, which gives -1.
    EXPECT_EQ(ProgressQuestSyncOperation::GetCurrentChapterIdForAddQuest({}, saveData, 1001), -1);
}

TEST(Quests, MissingContentHoldsNobodyBack) {
    MasterConfiguration config = Story({"L L", "L L"});
    // The save is ahead of its content: chapter 1 is gone while its quests are in the finished
    // list, and 2098 and 2099 belong to no chapter.
    config.progressionConfig.chapters.RemoveAt(0);
    TestMetaGame game(config);
    game->InitPlayer();
    game.host->SagaProgress = 2;
    game.host->CompletedQuests = {1001, 1002, 2099};
    game.host->ActiveQuests = {std::make_shared<QuestState>(QuestState{2098})};
    game->StartSession();
    EXPECT_EQ(game->ChapterProgress(), 2);
    // The unknown active quest is dropped, as it could never be finished, while the unknown
    // finished one is kept.
    EXPECT_EQ(Quests(*game.host), "1001 1002 2099 | 2001");
    // The third level overall is the first of chapter 2, so 2001 closes and 2002 opens, even
    // though the chapter before is missing.
    game.host->SagaProgress = 3;
    game->StartSession();
    EXPECT_EQ(Quests(*game.host), "1001 1002 2099 2001 | 2002");
    EXPECT_EQ(game.logger->Errors(), Strings());
    EXPECT_THROW(game->IsChapterCompleted(1), Exception);
}

} // namespace
} // namespace Core::GameShared
