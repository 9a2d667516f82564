/*
 * Plays every level of the level order with bots and with random players, looking for exceptions
 * and for reports that do not match the board. A ShadowBoard builds its own picture from what the
 * play reports, and at rest that picture must equal the engine's grid. Two of the tests then
 * replay the log into a second ShadowBoard, asking the engine questions on the way, and both
 * boards must have gathered the same. Every choice hangs on the seed, so a failure can be repeated
 * from the seed in its trace.
 */
#include "content.h"
#include "core/board/config/level_configuration.h"
#include "core/board/config/power_up_config.h"
#include "core/board/control/grid_control.h"
#include "core/board/model/grid.h"
#include "core/meta/config/master_configuration.h"
#include "core/rules/bot/level_play.h"
#include "core/rules/gamelogic.h"
#include "core/support/game_rules.h"
#include "core/support/shadow_board.h"

#include <cstdlib>
#include <filesystem>
#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

// How often each bot plays each level. The environment can ask for more: PLAYS=100 ./check RandomPlay
int32_t Plays() {
    const char* plays = std::getenv("PLAYS");
    // Text that is no number gives 0, and then the loops below play nothing and pass.
    return plays ? std::atoi(plays) : 2;
}

// Builds a new configuration on each call, with the tuner set here instead of taken from the
// game's files. The player with everything starts with 9 failures, well beyond the threshold of 2.
std::shared_ptr<const MasterConfiguration> Rules() {
    auto rules = std::make_shared<MasterConfiguration>();
    rules->staticConfig = GameRules();
    rules->economyConfig = GameEconomy();
    rules->clientConfig.core.dynamicTuner = {.decrementStep = 10,
                                             .rules = {{.trigger = DynamicTunerTrigger::LevelFail,
                                                        .threshold = 2,
                                                        .primaryDecrement = 5,
                                                        .secondaryDecrement = 2}},
                                             .limits = {.minUntunedMatchables = 3, .minMatchableWeight = 20}};
    return rules;
}

// All that a view asks between two steps. None of it may change the play.
void AskEverything(Gamelogic& engine) {
    // Called at each rest of the replay but not in the first play. A question that changes the
    // board or uses up a random number therefore makes the two reports differ.
    const Grid& grid = engine.GridControl().Grid();
    engine.GetSuggestedMove(true);
    engine.GetGridCopy();
    engine.CountObjectives();
    for (int32_t i = 0; i < grid.Width() * grid.Height(); ++i) {
        const Point from = grid.ToPoint(i);
        engine.GetBoosterAffectedCells(engine.GetTileId(from.x, from.y), from.x, from.y);
        // Right and upward neighbours are enough to ask about each adjacent pair once. From the
        // last column and row the second cell lies off the grid, and the engine has to bear that
        // question too.
        for (const Point to : {from + Point(1, 0), from + Point(0, 1)}) {
            engine.IsValidMove(from.x, from.y, to.x, to.y);
            engine.GetPotentialSwapMatches(from, to);
            engine.GetPotentialSwapRotatedBooster(from, to);
            // Asks about the tile as if it had already moved to the neighbouring cell.
            engine.GetBoosterAffectedCells(engine.GetTileId(from.x, from.y), to.x, to.y);
        }
    }
}

std::shared_ptr<const CommandInput> RandomMove(Gamelogic& engine, GameRandom& random) {
    // Needs at least one available move, as there is nothing to draw from an empty list. Callers
    // that play on a moving board check this first.
    const auto& moves = engine.GridControl().AvailableMoves();
    const MoveFinder::Move& move = *moves[random.Range(0, moves.Count())];
    // A move whose source is its own target is a tap on one tile, not a swap.
    if (move.source == move.target) return std::make_shared<TriggerTileCommand>(move.source->X(), move.source->Y());
    return std::make_shared<MoveCommand>(move.source->X(), move.source->Y(), move.target->X(), move.target->Y());
}

// None when the draw fits no cell.
std::shared_ptr<const CommandInput> RandomPowerUp(Gamelogic& engine, GameRandom& random) {
    const Grid& grid = engine.GridControl().Grid();
    const Point cell = grid.ToPoint(random.Range(0, grid.Width() * grid.Height()));
    // The upper bound is left out, so this draws 1, 2 or 3.
    const auto type = static_cast<PowerUpType>(random.Range(1, 4));
    // The glove works on two cells, here always the drawn one and its right neighbour. The others
    // need one cell.
    if (type == PowerUpType::Glove) {
        if (!engine.CanActivatePowerUp(type, cell.x, cell.y, cell.x + 1, cell.y)) return nullptr;
        return std::make_shared<ActivatePowerUpCommand>(type, cell.x, cell.y, cell.x + 1, cell.y);
    }
    if (!engine.CanActivatePowerUp(type, cell.x, cell.y)) return nullptr;
    return std::make_shared<ActivatePowerUpCommand>(type, cell.x, cell.y);
}

// The parameter is the path of a level file, so each test below runs once for each level.
class RandomPlay : public testing::TestWithParam<std::string> {
protected:
    // A play that is watched from the first board on.
    struct Watched {
        Watched(const std::string& file, const SessionConfiguration& session)
            : play({.sessionConfig = session,
                    .levelConfig = std::make_shared<const LevelConfiguration>(Content::Read<LevelConfiguration>(file)),
                    .masterConfig = Rules()},
                   &report, &report) {
            // Runs whenever the play comes to rest. The lambda holds this, so a Watched must stay
            // where it was constructed.
            play.onRest = [this] { EXPECT_EQ(report.Text(), ShadowBoard::TextOf(play.Engine().GridControl().Grid())); };
        }

        // Sends the log through JSON and back before replaying it, so a command that is stored
        // incompletely shows up as a different play.
        void ExpectSameReplay() {
            ShadowBoard sameReport;
            LevelPlay replay(InputLog::FromJson(play.Log().ToJson()), &sameReport, &sameReport);
            replay.onRest = [&] { AskEverything(replay.Engine()); };
            ASSERT_NO_THROW(replay.Replay());
            EXPECT_EQ(report.Take(), sameReport.Take());
        }

        // Declared before play because members are constructed in this order, and play receives
        // pointers to the report in its constructor.
        ShadowBoard report;
        LevelPlay play;
    };
};

TEST_P(RandomPlay, BotsFindNoFault) {
    const auto bots = Content::Read<GenericList<Tessik::BehaviourConfig>>("configuration/bots.json");
    // Seeds go round the bots: with 2 plays and 3 bots they run from 0 to 5, and the second bot
    // gets 1 and 4. The first failure ends the loop.
    for (int32_t seed = 0; seed < Plays() * bots.Count() && !HasFailure(); ++seed) {
        const Tessik::BehaviourConfig& bot = bots[seed % bots.Count()];
        SCOPED_TRACE(bot.name + ", seed " + std::to_string(seed));
        Watched watched(GetParam(), {.randomSeed = seed});
        ASSERT_NO_THROW(watched.play.RunBot(bot));
        watched.ExpectSameReplay();
    }
}

// Boosters from the start, power-ups, things to collect, an easier level and bought moves.
TEST_P(RandomPlay, NeitherDoesAPlayerWithEverything) {
    for (int32_t seed = 0; seed < Plays() && !HasFailure(); ++seed) {
        SCOPED_TRACE("seed " + std::to_string(seed));
        GameRandom random(seed);
        const auto& boosters = GameRules().preGameBoosters;
        SessionConfiguration session{.randomSeed = seed,
                                     .validMetaCollectibles = {"SecretToken"},
                                     .dynamicTunerState = DynamicTunerState{.failures = 9}};
        session.preGameBoosters.Add({.id = boosters[random.Range(0, boosters.Count())].id});
        Watched watched(GetParam(), session);
        LevelPlay& play = watched.play;
        Gamelogic& engine = play.Engine();
        const auto run = [&] {
            play.RunCommand(std::make_shared<ActivatePreGameBoostersCommand>());
            // Since a lost level is revived by buying moves, losing does not end this loop. The
            // limit of 60 moves does.
            while (!engine.IsLevelCompleted() && engine.MovesMade() < 60) {
                std::shared_ptr<const CommandInput> command;
                if (engine.IsLevelFailed())
                    command = std::make_shared<MovesPurchasedCommand>();
                else if (random.Range(0, 3) == 0)
                    command = RandomPowerUp(engine, random);
                // One turn in three tries a power-up. When the drawn one does not fit, the turn
                // falls back to a random move.
                play.RunCommand(command ? command : RandomMove(engine, random));
            }
        };
        ASSERT_NO_THROW(run());
        watched.ExpectSameReplay();
    }
}

// Swaps and taps while the board still settles.
TEST_P(RandomPlay, NeitherDoesAPlayerWhoWaitsForNothing) {
    for (int32_t seed = 0; seed < Plays() && !HasFailure(); ++seed) {
        SCOPED_TRACE("seed " + std::to_string(seed));
        GameRandom random(seed);
        Watched watched(GetParam(), {.randomSeed = seed});
        Gamelogic& engine = watched.play.Engine();
        const auto run = [&] {
            while (!engine.IsLevelCompleted() && !engine.IsLevelFailed()) {
                // Commands go straight to the engine, one step apart, without waiting for rest. A
                // board in motion may have no move to offer, so the list is checked before
                // RandomMove draws from it.
                if (random.Range(0, 3) > 0 && !engine.GridControl().AvailableMoves().IsEmpty())
                    engine.RunCommand(RandomMove(engine, random));
                engine.Step();
            }
            // Step returns true once the engine rests. Only then can the reported board be
            // compared with the grid.
            while (!engine.Step()) {
            }
        };
        ASSERT_NO_THROW(run());
        EXPECT_EQ(watched.report.Text(), ShadowBoard::TextOf(engine.GridControl().Grid()));
    }
}

// The stem of the path names the test, so "levels/saga/05.json" is listed as 05. GoogleTest
// demands names that are unique and made of letters, digits and underscores, which binds the names
// of the level files.
INSTANTIATE_TEST_SUITE_P(Levels, RandomPlay, testing::ValuesIn(Content::LevelOrder()), [](const auto& level) {
    std::string name = std::filesystem::path(level.param).stem();
    return name;
});

} // namespace
} // namespace Core::GameShared
