/*
 * Checks the bot from two sides. Small boards with hand-counted results show what each weight adds
 * to the score of a single move, and that scoring leaves the engine's state alone. Whole games on
 * one saga level then show that a seed fixes the game, and that the first bot in the configuration
 * needs fewer inputs than the second.
 */
#include "content.h"
#include "core/meta/config/master_configuration.h"
#include "core/rules/bot/level_play.h"
#include "core/rules/bot/move_scorer.h"
#include "core/rules/gamelogic.h"
#include "core/support/game_rules.h"
#include "core/support/test_level.h"

#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

// The first move of each board lines up reds in its lowest row, unless there is a booster to tap.
TEST(MoveScorer, CountsWhatTheWeightsAreFor) {
    // A case sets only the weights it is about, so the score is their share alone. In "tiles
    // beyond three" the upper red drops into RRBRR and makes a line of five: two extra tiles at 5
    // each give 10.
    struct Case {
        const char* name;
        TessikConfiguration weights;
        int64_t score;
        std::vector<std::string> tiles;
        std::vector<std::string> layers = {};
        ObjectiveType objective = ObjectiveType::CaseFile;
    };
    const std::vector<std::string> plain = {"GRG", "RBR"};
    const std::vector<std::string> dust = {"...", "ddd"};
    // A brick with a bomb inside, placed on the boards by the letter F.
    CompositeGroupedTileType framedBomb(TileType::Brick);
    framedBomb.tiles.Add(GroupedTileType(TileType::BoosterBomb));
    const std::vector<Case> cases = {
        {"a move", {.moveScore = 7}, 7, plain},
        {"tiles beyond three", {.moveScorePerExtraTile = 5}, 10, {"BGRGB", "RRBRR"}},
        {"goals, harder where cells are missing",
         {.moveScorePerGoalTile = 1},
         3 + 2 + 3,
         plain,
         {},
         ObjectiveType::Red},
        {"any layer", {.layerDamageScore = 1}, 3, plain, dust},
        {"a layer that is a goal", {.goalLayerDamageScore = 1}, 3 + 2 + 3, plain, dust, ObjectiveType::Dust},
        {"a block beside the match", {.goalBlockDamageScore = 1}, 3, {"GRGG", "RBRN"}, {}, ObjectiveType::Walnut},
        {"the way to the nearest goal",
         {.objectiveDistanceScore = 1},
         -2,
         {"GRGBG", "RBRGN"},
         {},
         ObjectiveType::Walnut},
        {"no goal in sight", {.objectiveDistanceScore = 1}, -99999, plain},
        {"an item to rescue above", {.nearRescueScore = 1, .farRescueScore = 10}, 10, {"!BG", "GRG", "RBR"}},
        {"a booster and what it hits", {.boosterScore = 100, .boosterScorePerAffectedTile = 1}, 207, {"R*G"}},
        {"a booster in a frame beside the match", {.framedBoosterScore = 5}, 5, {"GRGG", "RBRF"}},
        {"a lightning combined", {.lightningBoosterComboScore = 9}, 9, {"@*"}},
    };
    for (const Case& test : cases) {
        TestLevel level({.tiles = test.tiles,
                         .layers = test.layers,
                         .tileLetters = {{'N', CompositeGroupedTileType(TileType::Walnut)}, {'F', framedBomb}},
                         .change = [&](TestLevel& changed) { changed.level.objectives[0].type = test.objective; }});
        // Taken before the scorer exists and compared after scoring, so that trying out a move
        // cannot leave a trace in the game.
        const int32_t stateHash = level.Engine().GetCurrentStateHash();
        MoveScorer scorer(level.Engine(), test.weights);
        // Covers all rows, from the lowest to the highest, and has to come before a score is asked
        // for.
        scorer.Update(0, level.level.height - 1);
        EXPECT_EQ(scorer.GetMoveScore(*level.Board().AvailableMoves()[0]), test.score) << test.name;
        EXPECT_EQ(level.Engine().GetCurrentStateHash(), stateHash) << test.name;
    }
}

TEST(Tessik, PlaysTheSameGameForASeedAndBetterWithWeights) {
    auto rules = std::make_shared<MasterConfiguration>();
    rules->staticConfig = GameRules();
    rules->economyConfig = GameEconomy();
    const auto level =
        std::make_shared<const LevelConfiguration>(Content::Read<LevelConfiguration>("levels/saga/05.json"));
    const auto bots = Content::Read<GenericList<Tessik::BehaviourConfig>>("configuration/bots.json");
    // Starts a new game on each call and returns the log by value, so the log outlives the play it
    // came from.
    const auto play = [&](const Tessik::BehaviourConfig& bot, int32_t seed) {
        LevelPlay played({.sessionConfig = {.randomSeed = seed}, .levelConfig = level, .masterConfig = rules});
        played.RunBot(bot);
        return played.Log();
    };
    // Inputs summed over ten seeds for each bot, since a single lucky or unlucky board could turn
    // the comparison round.
    int32_t moves[2] = {};
    for (int32_t bot = 0; bot < 2; ++bot) {
        // Two separate games with the same seed must give the same log to the letter.
        EXPECT_EQ(play(bots[bot], 1).ToJson(), play(bots[bot], 1).ToJson());
        for (int32_t seed = 0; seed < 10; ++seed) moves[bot] += play(bots[bot], seed).inputs.Count();
    }
    EXPECT_EQ(bots[0].name, "greedy"); // the game plays the first
    EXPECT_LT(moves[0], moves[1]);
}

} // namespace
} // namespace Core::GameShared
