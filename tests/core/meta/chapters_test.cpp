/*
 * Plays the story to its end, with the number of levels taken from the configuration. Each round
 * builds a handler from the current progress, enters and completes the level, then starts a new
 * session ten minutes later and checks the state. Longer chapters leave the expectations right, as
 * stars and coins are reckoned from the count. The number of chapters is fixed, though: four
 * changes and a fifth chapter at the end.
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
    // Reads the progress once. A handler made before the previous level was won would carry that
    // level's id again.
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

TEST(Chapters, LeadToTheLastLevel) {
    TestMetaGame game(GameConfiguration());
    game->InitPlayer();
    game->StartSession();

    const ProgressionConfiguration& progression = game.host->config->progressionConfig;
    const int32_t levels = progression.GetTotalLevelCount();
    int32_t chapterChanges = 0;
    for (int32_t level = 1; level <= levels; ++level) {
        SCOPED_TRACE(level);
        const int32_t chapter = game->ChapterProgress();
        game.host->levels[1000000 + level] = std::make_shared<LevelConfiguration>();
        StoryLevel handler(*game.game);
        game->EnterLevel(handler, {});
        EXPECT_TRUE(game->LevelCompleted(handler, nullptr).isCompleted);
        game.host->now = game.host->now + 10 * Base::Minute;
        game->StartSession();

        // ASSERT ends the test at the first level that goes wrong, as the rounds after it build on
        // its progress.
        ASSERT_EQ(game->SagaProgress(), level);
        ASSERT_TRUE(game->CurrentChapter());
        ASSERT_EQ(game.logger->Errors(), std::vector<std::string>());
        chapterChanges += game->ChapterProgress() != chapter;
        if (level < levels) {
            ASSERT_TRUE(game->FirstActiveQuest());
        }
    }
    EXPECT_EQ(chapterChanges, 4);
    EXPECT_EQ(game->GetConsumables("Stars"), levels);
    EXPECT_EQ(game->GetConsumables("Coins"), 500 + levels * 10);
    EXPECT_EQ(game->GameState(), GameState::EndGame);

    // The server can be ahead of this build.
    game.host->SagaProgress = levels + 1;
    game->StateSynced();
    // One level past the end still counts as the fifth chapter and logs no error.
    EXPECT_EQ(game->ChapterProgress(), 5);
    EXPECT_EQ(game.logger->Errors(), std::vector<std::string>());
}

} // namespace
} // namespace Core::GameShared
