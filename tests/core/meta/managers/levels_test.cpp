/*
 * Follows a level from entering to its end, and checks the session, the failure counts and the
 * calls made to the flow handler. EnterLevel finds the level by the handler's id, picks a seed and
 * the boosters, and leaves a session in the host; LevelCompleted needs that session and removes it
 * after a win. Random numbers are scripted through the host, so seeds and pools come out the same
 * on each run. The level pools and the id of the next saga level are checked here too.
 */
#include "core/meta/flows/level_flow_handlers.h"
#include "core/meta/managers/meta_game_level_manager.h"
#include "core/support/test_host.h"
#include "core/support/test_level.h"

#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

// Notes what it is told, and costs nothing.
class RecordingHandler : public CheatMetaGameLevelFlowHandler {
public:
    explicit RecordingHandler(int32_t levelId) : CheatMetaGameLevelFlowHandler(levelId, {}) {}
    // The names are added in the order of the calls, so the text shows order and repeats as well
    // as which hooks ran.
    void OnEnterLevel() override { calls += "enter "; }
    void OnLevelCompleted(const Gamelogic*) override { calls += "completed "; }
    void OnLevelFailed(const Gamelogic&) override { calls += "failed "; }

    std::string calls;
};

class LevelsTest : public ::testing::Test {
protected:
    LevelsTest() {
        level->name = "levels/1";
        // Filed under the id the handler carries; without this entry entering the level throws.
        game.host->levels[1000001] = level;
        game.host->Init();
    }

    TestMetaGame game;
    std::shared_ptr<LevelConfiguration> level = std::make_shared<LevelConfiguration>();
    RecordingHandler handler{1000001};
};

TEST_F(LevelsTest, TheEndOfALevelCountsFailuresAndClearsTheSession) {
    TestLevel won({.tiles = {"RGB", "GBR"}});
    won.Engine().CheatWin();
    TestLevel lost({.tiles = {"RGB", "GBR"}});
    lost.Engine().CheatLose();
    TestLevel left({.tiles = {"RGB", "GBR"}});
    // Moves left are what tells a player who walked away from one who ran out, and the expected
    // failures depend on it.
    ASSERT_GT(left.Engine().MovesLeft(), 0);

    const struct {
        const char* what;
        const Gamelogic* engine;
        bool isCheatSession;
        // A cheat session still enters the level and changes the failure counts, but the handler
        // is not told how it ended.
        const char* calls;
        int32_t failures; // there were two
        bool canEndAgain;
    } cases[] = {
        {"won", &won.Engine(), false, "enter completed ", 0, false},
        {"won without a play", nullptr, false, "enter completed ", 0, false},
        {"won by a cheat", &won.Engine(), true, "enter ", 0, false},
        {"out of moves", &lost.Engine(), false, "enter failed ", 3, true},
        {"left", &left.Engine(), false, "enter failed ", 2, true},
        {"a cheat out of moves", &lost.Engine(), true, "enter ", 3, true},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.what);
        handler.calls.clear();
        // Put back to 2 for each row, because a win sets both counters to 0 and running out of
        // moves raises them to 3.
        game.host->CurrentLevelFailures = game.host->NewDayCurrentLevelFailures = 2;
        game->LevelManager().EnterLevel(handler, {}, test.isCheatSession);
        const auto results = game->LevelCompleted(handler, test.engine);
        EXPECT_EQ(results.isCompleted, !test.canEndAgain);
        EXPECT_EQ(handler.calls, test.calls);
        EXPECT_EQ(game.host->CurrentLevelFailures, test.failures);
        EXPECT_EQ(game.host->NewDayCurrentLevelFailures, test.failures);
        EXPECT_EQ(game.host->LevelSession.has_value(), test.canEndAgain);
        // Without a win the session stays, so the level can be ended again. After a win it is gone
        // and a second end throws.
        if (test.canEndAgain) {
            game->LevelCompleted(handler, test.engine);
        } else {
            EXPECT_THROW(game->LevelCompleted(handler, test.engine), Exception);
        }
    }
}

TEST_F(LevelsTest, ASessionHasASeedAndTheBoostersThatCanBePaid) {
    MasterConfiguration& config = *game.host->config;
    config.staticConfig.preGameBoosters = {
        {.id = "Cheap", .price = {{"BST_Disco", 1}}}, {.id = "Dear", .price = {{"BST_Disco", 2}}}, {.id = "Gift"}};
    config.clientConfig.core.dynamicTuner.emplace();
    game.host->Consumables->Add(std::make_shared<ConsumableState>(ConsumableBalance("BST_Disco", 1)));
    level->fixedSeeds = {7, 9};
    // The first number is an index into the fixed seeds, so 1 picks 9. The second is taken when
    // there are none, and becomes the seed itself.
    game.host->randomNumbers = {1, 1234};

    // One BST_Disco is held: enough for Cheap, one short for Dear. Gift has no price, but of its
    // two entries one remains, and the unknown id is dropped.
    const GenericList<PreGameBooster> chosen = {
        {"Cheap"}, {"Dear"}, {"Gift"}, {"Gift", PreGameBooster::Source::Reward}, {"Unknown"}};
    const auto session = game->EnterLevel(handler, chosen);
    EXPECT_EQ(session.levelConfig, level);
    EXPECT_EQ(session.sessionConfig.randomSeed, 9);
    EXPECT_TRUE(session.sessionConfig.dynamicTunerState);
    ASSERT_EQ(session.sessionConfig.preGameBoosters.Count(), 2);
    EXPECT_EQ(session.sessionConfig.preGameBoosters[0].id, "Cheap");
    EXPECT_EQ(session.sessionConfig.preGameBoosters[1].id, "Gift");
    EXPECT_EQ(game.host->LevelSession->startTime, game.host->now);

    // A level with a tutorial is never tuned.
    level->fixedSeeds = {};
    // The trigger is matched by path, here the name given to the level in the fixture.
    config.clientConfig.ftueTriggers = {
        {.placement = ClientConfiguration::FTUETrigger::Placement::Level, .levelPath = "levels/1"}};
    const auto tutorial = game->EnterLevel(handler, {});
    EXPECT_EQ(tutorial.sessionConfig.randomSeed, 1234);
    EXPECT_FALSE(tutorial.sessionConfig.dynamicTunerState);
}

TEST_F(LevelsTest, AMissingLevelLeavesNoSession) {
    RecordingHandler missing(1000002);
    EXPECT_THROW(game->EnterLevel(missing, {}), Exception);
    EXPECT_FALSE(game.host->LevelSession);
}

TEST_F(LevelsTest, PoolsKeepTheirOrder) {
    game.host->config->progressionConfig.levelPools["pool"] = {};
    game.host->randomNumbers = {2};
    EXPECT_EQ(game->GetLevelPoolState("pool").shuffleState.prime, 105269);
    // Written through the returned reference. The next call must hand back the same state rather
    // than a new one, or the 4 would be lost.
    game->GetLevelPoolState("pool").levelsPlayed = 4;
    EXPECT_EQ(game->GetLevelPoolState("pool").levelsPlayed, 4);
    // An unknown pool must not leave an entry behind; the size below stays at 1.
    EXPECT_THROW(game->GetLevelPoolState("other"), Exception);
    EXPECT_EQ(game.host->LevelPools.size(), 1);
}

TEST_F(LevelsTest, TheSagaGoesOnFromTheProgress) {
    // Progress counts finished levels, so after 41 the next is the 42nd.
    game.host->SagaProgress = 41;
    EXPECT_EQ(SagaMetaGameLevelFlowHandler(game.game, nullptr).LevelId(), 1000042);
}

} // namespace
} // namespace Core::GameShared
