/*
 * Checks where a player stands in the story and in the secret reports, worked out from a number of
 * levels won and lists of quests. Story turns short texts into a configuration, and the expected
 * numbers show that L stands for one level and G2 or D2 for two. Progress goes into the host of a
 * TestMetaGame, an Init call picks the chapter or report from it, and the queries that follow must
 * agree with that choice. Quest ids are the chapter times 1000 plus a position, with 900 more for
 * secrets.
 */
#include "core/support/story.h"
#include "core/support/test_host.h"

#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

TEST(StoryProgress, FollowsLevelsAndQuests) {
    // The chapters hold 1, 3 and 2 levels, six in all, since a click takes none. The limit of 5 in
    // the next line lies one below that, so EndGame and the end of the content begin at different
    // rows.
    MasterConfiguration config = Story({"L C", "L G2", "L L"});
    config.clientConfig.endOfContentLevelLimit = 5;
    config.clientConfig.secretsEnabled = false;
    // An open quest holds the player in its chapter whatever the level count says. With five
    // levels and 2002 still open, 5 - 1 = 4 levels fall to the second chapter, which are cut to
    // its length of 3.
    const struct {
        const char* what;
        int32_t levels;
        GenericList<int32_t> completed;
        // levelQuests leaves grinds out: three levels won in "L G2" still give 1.
        int32_t chapter, level, levelQuests;
        GameState state;
        bool isEnd;
    } cases[] = {
        {"a new player", 0, {}, 1, 0, 0, GameState::Normal, false},
        {"held back by a click", 2, {1001}, 1, 1, 1, GameState::Normal, false},
        {"in the second chapter", 2, {1001, 1002}, 2, 1, 1, GameState::Normal, false},
        {"in its grind", 3, {1001, 1002, 2001}, 2, 2, 1, GameState::Normal, false},
        {"held back by the grind", 5, {2001}, 2, 3, 1, GameState::EndGame, false},
        {"in the last chapter", 5, {2001, 2002}, 3, 1, 1, GameState::EndGame, false},
        {"all levels won", 6, {2001, 2002, 3001, 3002}, 3, 2, 2, GameState::EndGame, true},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.what);
        TestMetaGame game(config);
        game.host->SagaProgress = test.levels;
        game.host->CompletedQuests = test.completed;
        game->InitCurrentChapter();
        EXPECT_EQ(game->ChapterProgress(), test.chapter);
        ASSERT_TRUE(game->CurrentChapter());
        EXPECT_EQ(game->CurrentChapter()->id, test.chapter);
        EXPECT_EQ(game->LevelProgress(), test.level);
        EXPECT_EQ(game->SagaLevelProgress(), test.levelQuests);
        EXPECT_EQ(game->GameState(), test.state);
        EXPECT_EQ(game->IsEndOfContent(), test.isEnd);

        game.host->SagaProgress = 99; // past the end nothing moves
        game->InitCurrentChapter();
        EXPECT_EQ(game->ChapterProgress(), test.chapter);
        // Unlike a player held back by a quest, whose level is cut to the chapter's length, a
        // count beyond all six levels gives 0.
        EXPECT_EQ(game->LevelProgress(), 0);
    }
}

TEST(StoryProgress, SecretReportsEndAtTheFirstChapterWithoutOne) {
    const struct {
        const char* what;
        int32_t levels;
        GenericList<int32_t> completed;
        // Behind the gap, two reports of two levels use up four of the five, yet the level is 0
        // because the third chapter has no report to count in.
        int32_t report, level; // a report is there if it has levels
    } cases[] = {
        {"in the first", 1, {}, 1, 1},
        {"held back in it", 3, {}, 1, 2},
        {"in the second", 3, {1901}, 2, 1},
        {"behind the gap", 5, {1901, 2901}, 3, 0},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.what);
        TestMetaGame game(Story({"L", "L", "L", "L"}, {"D2", "D2", "", "D2"}));
        game.host->Secrets.progress = test.levels;
        game.host->Secrets.completedQuests = test.completed;
        game->InitCurrentSecretReport();
        EXPECT_EQ(game->SecretReportProgress(), test.report);
        EXPECT_EQ(game->SecretsLevelProgress(), test.level);
        EXPECT_EQ(game->CurrentSecretReport() ? game->CurrentSecretReport()->id : 0, test.level > 0 ? test.report : 0);
        // The fourth chapter has a report again, but the search stops at the gap.
        EXPECT_EQ(game->MaxSecretReport(), 3);
    }
    EXPECT_EQ(TestMetaGame()->MaxSecretReport(), -1);
}

TEST(StoryProgress, ActiveSecretsQuestsTellWhatIsLeft) {
    // The group gets 1901, its dig 1902, the key quest 1903 and the last dig 1904.
    const MasterConfiguration config = Story({"L"}, {"(D1) K D1"});
    const struct {
        const char* what;
        GenericList<int32_t> active;
        // The answers are independent of each other: 1904 alone means the end although clues are
        // missing, and the key quest has all clues without being the end.
        bool isBlocked, hasAllClues, isEnd;
    } cases[] = {
        {"none", {}, false, true, true},
        {"a dig", {1901, 1902}, false, false, false},
        {"a dig alone", {1904}, false, false, true},
        {"the key quest", {1903}, true, true, false},
        {"an unknown one", {1999}, false, false, true},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.what);
        TestMetaGame game(config);
        game->InitCurrentSecretReport();
        // Set after the report was chosen, and the same for all rows, so the answers can differ by
        // the active quests alone.
        game.host->Secrets.completedQuests = {1901, 1902, 1903, 1904};
        for (const int32_t id : test.active)
            game.host->Secrets.activeQuests.Add(std::make_shared<QuestState>(QuestState{id}));
        EXPECT_EQ(game->IsSecretsBlockedByKeyQuest(), test.isBlocked);
        EXPECT_EQ(game->HasCollectedAllSecretReportClues(), test.hasAllClues);
        EXPECT_EQ(game->IsSecretsEndOfContent(), test.isEnd);
    }
}

} // namespace
} // namespace Core::GameShared
