/*
 * Checks how luck shapes the tiles that fill a board, both at the start and in refills. The
 * results are judged with the game's own match and move finders: the size of the best move shows
 * what was planted, and the number of ready matches shows whether refills were left to chance.
 * Each check runs over twenty fixed seeds, so it covers different boards and still gives the same
 * result on each run.
 */
#include "core/board/model/cell.h"
#include "core/board/model/tile_instance.h"
#include "core/rules/matching/match_finder.h"
#include "core/rules/matching/move_finder.h"
#include "core/support/game_rules.h"
#include "core/support/test_level.h"

#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

int32_t CountMatches(Grid& grid) {
    GenericList<std::shared_ptr<const MatchFinder::Match>> matches;
    MatchFinder(&grid).FindMatches(matches);
    return matches.Count();
}

// Rates a move by the number of tiles in its match and returns 0 if the board has no move. One
// match finder is shared with the move finder and has to live as long as it.
int32_t FindLargestMove(Grid& grid) {
    MatchFinder matchFinder(&grid);
    GenericList<std::shared_ptr<const MoveFinder::Move>> moves;
    MoveFinder(&grid, &matchFinder).FindAvailableMoves(moves);
    int32_t largest = 0;
    for (const auto& move : moves) largest = std::max(largest, move->match->Tiles().Count());
    return largest;
}

// All other tiles of the fill avoid matches that are a swap away, so the best move is the planted one.
TEST(LuckControl, PlantsMatchesOfTheDrawnSize) {
    for (int32_t size = 3; size <= 5; ++size) {
        LuckConfiguration luck;
        luck.preventExtraMoveOpportunities = true;
        // All the weight lies on one outcome in each table: one match that serves no goal, of the
        // given size. Only the tiles around it are left to the seed.
        luck.matchOpportunities = {.goalMatches = {0}, .nonGoalMatches = {1}, .noMatches = {0}};
        luck.matchOpportunitySizeProbabilities = {{.matchSize = size, .probability = 1}};
        luck.matchOpportunityCountProbabilities = {{.count = 1, .probability = 1}};
        for (int32_t seed = 0; seed < 20; ++seed) {
            // A board of 7 by 7 places that are all to be filled at random.
            TestLevel level({.tiles = std::vector<std::string>(7, "???????"),
                             .tileLetters = {{'?', CompositeGroupedTileType(TileType::MatchableRandom, 0)}}});
            // The engine inside the test level was not built with this luck. A second one is
            // created from the same rules, session and level, and the seed has to be set before
            // that.
            level.session.randomSeed = seed;
            const auto engine =
                Gamelogic::Create(level.rules, GameEconomy(), luck, nullptr, level.session, level.level);
            EXPECT_EQ(FindLargestMove(engine->GridControl().Grid()), size) << seed;
        }
    }
}

// How many matches the refills of some boards bring by themselves.
int32_t CountMatchesOfRefills(const std::function<void(TestLevel&)>& before) {
    // The count is a sum over all twenty boards. A single board may well have no match by chance,
    // so only the sum says something.
    int32_t count = 0;
    for (int32_t seed = 0; seed < 20; ++seed) {
        TestLevel level({.tiles = {"......", "......", "......", "......", "xxxxxx"},
                         .refill = "B",
                         .change = [seed](TestLevel& setup) {
                             setup.session.randomSeed = seed;
                             setup.level.subGrids[0].cascade.Clear();
                             // With so many colours there is always one that fits.
                             for (const TileType type : {TileType::MatchableCyan, TileType::MatchableWhite})
                                 (*setup.level.tileGroups)[0].tiles.Add(
                                     {.tile = CompositeGroupedTileType(type), .probability = 1});
                         }});
        // The callback puts the engine into the state to be tested. It must run before the
        // cascader, as the refills drawn there depend on it.
        before(level);
        level.Board().RunCascader();
        // The matches are only counted where the tiles have landed; the grid is searched right
        // after the refill.
        count += CountMatches(level.Board().Grid());
    }
    return count;
}

TEST(LuckControl, RefillsAreRandomUntilAMoveHasCollectedEnough) {
    const auto startMove = [](TestLevel& level) { level.Engine().EventManager().Fire(GameEventType::MoveStarted); };
    // Pretends that a match was collected by repeating one tile as often as needed. Only the
    // number of tiles matters, and the board itself stays unchanged.
    const auto collect = [](TestLevel& level, int32_t tileCount) {
        const MatchFinder::Match match(GenericList<TileInstance*>::Filled(tileCount, level.Tile({0, 0})),
                                       MatchGroup::Red);
        level.Engine().EventManager().FireWithParameter(GameEventType::MatchCollected, &match);
    };
    // Without a started move no refill completes a match. After the start matches turn up by
    // chance, more than five in all twenty boards, and once the move has collected 30 tiles in two
    // matches they are held back again.
    EXPECT_EQ(CountMatchesOfRefills([](TestLevel&) {}), 0);
    EXPECT_GT(CountMatchesOfRefills(startMove), 5);
    EXPECT_EQ(CountMatchesOfRefills([&](TestLevel& level) {
                  startMove(level);
                  collect(level, 20);
                  collect(level, 10);
              }),
              0);
}

} // namespace
} // namespace Core::GameShared
