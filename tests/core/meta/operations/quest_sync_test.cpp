/*
 * Checks that the quest lists are brought into line with the number of levels won, both when a
 * session starts and when the sync is called directly. Quests prints the completed ids, a bar and
 * the active ones; a number after a colon is the progress of a quest and a star marks one that
 * waits to be claimed. The sync has to be repeatable: run on its own result it finds nothing to
 * do.
 */
#include "core/meta/operations/level_complete_operations.h"
#include "core/meta/operations/progress_quest_sync_operation.h"
#include "core/support/story.h"
#include "core/support/test_host.h"

#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

using Texts = std::vector<std::string>;

TEST(QuestSync, OpensWhatTheLevelsWonLeadTo) {
    const struct {
        Texts chapters;
        // In "L G3 L" the second to fourth level belong to the grind, so 1002 shows 1, then 2, and
        // is completed by its third. In "L C L" the second level won also completes the click in
        // front of it, since no level behind it could be won otherwise.
        Texts quests;        // after 0, 1, 2 ... levels
        // False where the number of levels alone does not give the same lists as a player who came
        // there step by step.
        bool needsNoHistory; // the same for a player without any quests
    } cases[] = {
        {{"L L L"}, {"| 1001", "1001 | 1002", "1001 1002 | 1003", "1001 1002 1003 |"}, true},
        {{"L C L"}, {"| 1001", "1001 | 1002", "1001 1002 1003 |"}, true},
        {{"L G3 L"},
         {"| 1001", "1001 | 1002", "1001 | 1002:1", "1001 | 1002:2", "1001 1002 | 1003", "1001 1002 1003 |"},
         true},
        {{"G2", "L L"}, {"| 1001", "| 1001:1", "1001 | 2001", "1001 2001 | 2002", "1001 2001 2002 |"}, true},
        // The click of the last chapter is still to be done when no level is left in it, but not after the next one.
        {{"L C", "L L"}, {"| 1001", "1001 | 1002", "1001 1002 2001 | 2002"}, false},
        // A group waits to be claimed; nothing behind it begins before.
        {{"L (L L) L"},
         {"| 1001", "1001 | 1003 1002 1004", "1001 1003 | 1002:1 1004", "1001 1003 1004 | 1002:1*"},
         false},
        {{"{L LL} L"},
         {"| 1002 1001 1004", "1002 1003 | 1001 1004", "1002 1003 1004 1005 | 1001 1006",
          "1002 1003 1004 1005 1006 1001 | 1007"},
         false},
    };
    for (const auto& test : cases) {
        const MasterConfiguration config = Story(test.chapters);
        // One game goes through all the counts of a row, so each sync starts from the lists that
        // the one before left.
        TestMetaGame game(config);
        game->InitPlayer();
        for (size_t levels = 0; levels < test.quests.size(); ++levels) {
            SCOPED_TRACE(test.chapters[0] + ", levels won: " + std::to_string(levels));
            game.host->SagaProgress = static_cast<int32_t>(levels);
            game->StartSession();
            EXPECT_EQ(Quests(*game.host), test.quests[levels]);

            game.host->operations.clear();
            game->StartSession();
            // A sync that still found something to change would be recorded here as a second
            // operation.
            EXPECT_EQ(game.host->operations.size(), 1); // nothing but the start itself

            if (!test.needsNoHistory) continue;
            // The same count reached in one jump, with empty lists, must end at the same quests.
            TestMetaGame anew(config);
            anew->InitPlayer();
            anew.host->SagaProgress = static_cast<int32_t>(levels);
            anew->StartSession();
            EXPECT_EQ(Quests(*anew.host), test.quests[levels]);
        }
        EXPECT_EQ(game.logger->Errors(), Texts());
    }
}

TEST(QuestSync, BringsForeignListsInLine) {
    MasterConfiguration config = Story({"L L", "L L L", "L L"});
    // Chapter 9 is an old id of chapter 2, so 9001 and 9002 are to be read as 2001 and 2002.
    config.progressionConfig.chapterVariantMapping = {{.oldId = 9, .newId = 2}};
    const struct {
        const char* what;
        int32_t levels;
        GenericList<int32_t> completed;
        GenericList<int32_t> active;
        // At six levels the player is one level into the third chapter, so the second is kept and
        // the first dropped. An unknown quest goes from the active list but may stay completed, as
        // 2099 does. Eight levels are more than the seven there are, and then the lists are left
        // as they are.
        const char* expected;
    } cases[] = {
        {"a chapter with another id", 3, {1001, 1002, 9001}, {9002}, "1001 1002 2001 | 2002"},
        {"quests that are no more", 3, {1001, 1002, 2001, 2099}, {2002, 2099, 8001}, "1001 1002 2001 2099 | 2002"},
        {"chapters left behind", 6, {1001, 1002, 2001, 2002}, {1002, 2003}, "2001 2002 2003 3001 | 3002"},
        {"the chapter before", 3, {1001}, {1002}, "1001 1002 2001 | 2002"},
        {"both active and completed", 1, {1001, 1002}, {1002}, "1001 | 1002"},
        {"too far", 0, {1001, 1002}, {2001}, "| 1001"},
        {"past the end", 8, {1001, 1002}, {2001}, "1001 1002 | 2001"},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.what);
        IMetaGameSyncedSaveData saveData;
        saveData.SagaProgress = test.levels;
        saveData.CompletedQuests = test.completed;
        for (const int32_t id : test.active) saveData.ActiveQuests.Add(std::make_shared<QuestState>(QuestState{id}));
        const std::string before = Quests(saveData);
        RecordingLogger logger;
        const auto sync = [&](bool dryRun) {
            return ProgressQuestSyncOperation::SyncQuestsToSagaProgress(9, config, saveData, logger, dryRun);
        };
        const bool changes = before != test.expected;
        // A dry run gives the same answer as a real one but must not touch the save, hence the
        // comparison with the old lists in between.
        EXPECT_EQ(sync(true), changes);
        EXPECT_EQ(Quests(saveData), before);
        EXPECT_EQ(sync(false), changes);
        EXPECT_EQ(Quests(saveData), test.expected);
        // What was just brought into line needs no second change.
        EXPECT_FALSE(sync(true));
        EXPECT_EQ(logger.Errors(), Texts());
    }
}

TEST(QuestSync, CountsAWonLevelOfAGroupOnce) {
    // The older operation advances the quests itself, and the newer one leaves that to the sync at
    // the next start. Both must end with the group 1001 at one, not two.
    for (const bool levelsDriveQuests : {false, true}) {
        SCOPED_TRACE(levelsDriveQuests);
        TestMetaGame game(Story({"(L L) L"}));
        game->InitPlayer();
        game->StartSession();
        if (levelsDriveQuests) {
            game->OperationManager().Apply<SagaLevelCompleteOperation>(1, 1002, LevelDifficultyLabel::None, nullptr);
            // The level quest 1002 is not completed yet but waits for its claim, and the sync
            // below has to leave it so.
            EXPECT_EQ(Quests(*game.host), "| 1002:1* 1001:1 1003");
        } else {
            game->OperationManager().Apply<EmberwickLevelCompleteOperation>(1, LevelDifficultyLabel::None, nullptr);
        }
        game->StartSession();
        EXPECT_EQ(Quests(*game.host), levelsDriveQuests ? "| 1002:1* 1001:1 1003" : "1002 | 1001:1 1003");
        EXPECT_EQ(game.logger->Errors(), Texts());
    }
}

TEST(QuestSync, AQuestThatIsReachedTwiceChangesNothing) {
    MasterConfiguration config = Story({"L L L"});
    // The third quest now leads back to the second, so following the next quests would not come to
    // an end.
    config.progressionConfig.chapters[0].quests[2].nextQuests = {1002}; // for ever
    TestMetaGame game(config);
    game->InitPlayer();
    game.host->SagaProgress = 2;
    EXPECT_THROW(game->StartSession(), Exception);
    // The exception must come before the first change to the save, so that the lists are still
    // empty and not half filled.
    EXPECT_EQ(Quests(*game.host), "|");
}

} // namespace
} // namespace Core::GameShared
