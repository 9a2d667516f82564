/*
 * Plays the story from level 1 to level 100 with the rules from GameConfiguration. In each round
 * the test supplies a level, builds a StoryLevel from the current progress, enters and completes
 * it, lets ten minutes pass and starts a session. It then checks progress, chapter, quest and
 * error log, so the state after a new session is covered too.
 */
#include "core/meta/flows/level_flow_handlers.h"
#include "core/meta/operations/level_complete_operations.h"
#include "core/support/game_rules.h"
#include "core/support/test_host.h"

#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

// Wins the level that comes next.
class StoryLevel : public CheatMetaGameLevelFlowHandler {
public:
    // The id is fixed here from the current progress, so a handler serves for one level and has to
    // be made after the one before is won.
    explicit StoryLevel(MetaGame& metaGame)
        : CheatMetaGameLevelFlowHandler(GameShared::LevelId::Make(LevelPackOrderId::Saga, metaGame.SagaProgress()), {}),
          m_metaGame(metaGame) {}

    void OnLevelCompleted(const Gamelogic*) override {
        m_metaGame.OperationManager().Apply<EmberwickLevelCompleteOperation>(m_metaGame.SagaProgress() + 1,
                                                                             LevelDifficultyLabel::None, nullptr);
    }

private:
    MetaGame& m_metaGame;
};

TEST(Career, LeadsThroughAllChapters) {
    TestMetaGame game(GameConfiguration());
    game->InitPlayer();
    game->StartSession();

    std::vector<int32_t> chapterChanges;
    for (int32_t level = 1; level <= 100; ++level) {
        SCOPED_TRACE(level);
        const int32_t chapter = game->ChapterProgress();
        // Has to be there before the level is entered. Progress 0 leads to id 1000001, which is
        // level 1.
        game.host->levels[1000000 + level] = std::make_shared<LevelConfiguration>();
        StoryLevel handler(*game.game);
        game->EnterLevel(handler, {});
        EXPECT_TRUE(game->LevelCompleted(handler, nullptr).isCompleted);
        game.host->now = game.host->now + 10 * Base::Minute;
        game->StartSession();

        ASSERT_EQ(game->SagaProgress(), level);
        ASSERT_TRUE(game->CurrentChapter());
        ASSERT_EQ(game.logger->Errors(), std::vector<std::string>());
        if (game->ChapterProgress() != chapter) chapterChanges.push_back(level);
        if (level < 100) {
            ASSERT_TRUE(game->FirstActiveQuest());
        }
    }
    // With the end at 100 the five chapters hold 10, 15, 20, 25 and 30 levels.
    EXPECT_EQ(chapterChanges, (std::vector<int32_t>{10, 25, 45, 70}));
    EXPECT_EQ(game->GetConsumables("Stars"), 100);
    EXPECT_EQ(game->GetConsumables("Coins"), 500 + 100 * 10);
    EXPECT_EQ(game->GameState(), GameState::EndGame);

    // The server can be ahead of this build.
    game.host->SagaProgress = 101;
    game->StateSynced();
    EXPECT_EQ(game->ChapterProgress(), 5);
    EXPECT_EQ(game.logger->Errors(), std::vector<std::string>());
}

} // namespace
} // namespace Core::GameShared
