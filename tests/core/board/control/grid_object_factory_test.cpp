/*
 * Checks which tiles the factory offers for a cell and how many random numbers each of its
 * operations uses. Most tests build a small TestLevel, change its tile or spawner groups through
 * the change callback, and then ask the board's factory directly; the last one plays a tap to see
 * a cell's own settings at work. Offered colours are compared as strings of letters, in the order
 * in which the factory lists them. The number of draws matters because one draw more or less
 * shifts every later random result of the same seed.
 */
#include "core/board/control/grid_object_factory.h"
#include "core/board/model/cell.h"
#include "core/board/model/tile_instance.h"
#include "core/support/test_level.h"

#include <functional>
#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

// Fills in just the fields these tests vary; limits and minimums keep their defaults.
AllowedNewTile NewTile(TileType type, int32_t probability, SpawnType spawnType = SpawnType::Both) {
    return {.tile = CompositeGroupedTileType(type), .probability = probability, .spawnType = spawnType};
}

// The colours of the list as letters.
std::string Letters(const GridObjectFactory::AllowedNewTiles& tiles) {
    std::string text;
    // The number of the tile type is the position in the string: red is 1, green 2, and so on. It
    // therefore works only for types numbered 0 to 8; a new colour needs its letter at the
    // matching place.
    for (const AllowedNewTile* tile : tiles) text += " RGBPVCOW"[int32_t(tile->runtimeGroupedTile->type)];
    return text;
}

// How often the operation draws.
int32_t Draws(const TestLevel& level, const std::function<void(GridObjectFactory&)>& operation) {
    // A copy of the generator from before the operation is stepped forward until its seed equals
    // the real one, and the steps are the draws. After two draws the seeds differ, differ once
    // more after one Next, and agree after the second, which gives 2.
    GameRandom before = level.Engine().Random();
    operation(level.Board().GridObjectFactory());
    int32_t count = 0;
    // The bound ends the search when the seeds do not meet, so a failure shows as a wrong count
    // instead of an endless loop.
    while (before.GetSeed() != level.Engine().Random().GetSeed() && count < 100) {
        before.Next();
        ++count;
    }
    return count;
}

TEST(GridObjectFactory, EveryOperationDrawsAsOftenAsItSays) {
    const TestLevel level({.tiles = {"RGB"}, .refill = "R", .change = [](TestLevel& test) {
                               // Adds spawners 1 and 2 behind the level's own spawner 0. Spawner 1
                               // points to tile group 1, which is added below without tiles;
                               // spawner 2 holds a single red of weight 0. Both must yield
                               // nothing, for different reasons.
                               GenericList<TileSpawnerGroup>& spawners = *test.level.spawnerGroups;
                               spawners.Add({.tileGroups = {{.group = 1, .weight = 5}}, .tiles = {}});
                               spawners.Add({.tileGroups = {}, .tiles = {NewTile(TileType::MatchableRed, 0)}});
                               test.level.tileGroups->Add({.tiles = {}});
                           }});
    Cell& cell = *level.Board().Grid().Get(0, 0);
    // A refill that yields a tile draws twice, but one that yields nothing still draws once, so
    // giving up early would change the sequence. Without a usable spawner (-1 for none, 7 for an
    // index that does not exist) nothing is drawn. The results differ too: a first fill from an
    // empty group returns a tile type None, a refill with nothing to give returns nullptr.
    const struct {
        const char* what;
        int32_t spawnerGroup;
        int32_t draws;
        std::function<void(GridObjectFactory&)> run;
    } cases[] = {
        {"first fill", 0, 1, [](auto& factory) { factory.GetRandomNewTileType(SpawnType::Init); }},
        {"first fill, empty group", 0, 0,
         [&](auto& factory) {
             // Set back to -1 below, because all cases share this one cell and a leftover group
             // would affect the ones that follow.
             cell.SetInitTileGroup(1);
             EXPECT_EQ(factory.GetRandomNewTileType(SpawnType::Init, &cell)->type, TileType::None);
             cell.SetInitTileGroup(-1);
         }},
        {"refill", 0, 2, [&](auto& factory) { factory.GetRandomNewTileType(SpawnType::Cascade, &cell); }},
        {"refill, nothing to give", 1, 1,
         [&](auto& factory) { EXPECT_EQ(factory.GetRandomNewTileType(SpawnType::Cascade, &cell), nullptr); }},
        {"refill, all weights 0", 2, 1,
         [&](auto& factory) { EXPECT_EQ(factory.GetRandomNewTileType(SpawnType::Cascade, &cell), nullptr); }},
        {"spawns?", 0, 1, [&](auto& factory) { EXPECT_TRUE(factory.CanCascadeFromCell(cell)); }},
        {"spawns? nothing to give", 1, 1, [&](auto& factory) { EXPECT_FALSE(factory.CanCascadeFromCell(cell)); }},
        {"spawns? no spawner", -1, 0, [&](auto& factory) { EXPECT_FALSE(factory.CanCascadeFromCell(cell)); }},
        {"spawns? unknown spawner", 7, 0, [&](auto& factory) { EXPECT_FALSE(factory.CanCascadeFromCell(cell)); }},
        {"colour", 0, 1, [](auto& factory) { factory.GetRandomAllowedMatchGroup(); }},
        {"colour of an empty group", 0, 0, [](auto& factory) { factory.GetRandomAllowedMatchGroup(1); }},
        {"no match", 0, 1, [&](auto& factory) { factory.GetNonMatchingTileType(cell, {}, SpawnType::Cascade, &cell); }},
        {"a given tile", 0, 0, [](auto& factory) { factory.CreateTile(TileType::MatchableRed); }},
        {"a random tile", 0, 1, [](auto& factory) { factory.CreateTile(TileType::MatchableRandom); }},
    };
    for (const auto& example : cases) {
        // Set before Draws, since the operations read the spawner from the cell itself.
        cell.SetSpawnerGroup(example.spawnerGroup);
        EXPECT_EQ(Draws(level, example.run), example.draws) << example.what;
    }
}

TEST(GridObjectFactory, NewTilesCompleteNothing) {
    // Every case asks about the empty cell (2, 2) twice: first excluding colours that would
    // complete a match, then also those that would leave a match one swap away. In "one swap away"
    // red goes because (1, 3) could drop beside (0, 2), and green because (3, 0) could move under
    // (2, 1).
    const struct {
        const char* what;
        std::vector<std::string> rows; // around the middle
        const char* allowed;
        const char* allowedWithoutOpportunities;
    } cases[] = {
        {"lines", {"..B..", "..B..", "RR.GG", ".....", "....."}, "PV", "PV"},
        {"in the middle", {".....", "..B..", ".R.R.", "..B..", "....."}, "GPV", "GPV"},
        {"square", {".....", ".RR..", ".R...", ".....", "....."}, "GBPV", "GBPV"},
        {"no square", {".....", ".RR..", ".G...", ".....", "....."}, "RGBPV", "RGBPV"},
        {"one swap away", {".....", ".R...", "R....", "..G..", "...G."}, "RGBPV", "BPV"},
        {"everything is one swap away", {".....", ".R.G.", "R...G", "BBVPP", "...V."}, "RGBPV", "RGBPV"},
        {"every colour matches white", {".....", ".....", "WR...", ".....", "....."}, "", ""},
        {"blocks match nothing", {".....", ".....", "xx...", ".....", "....."}, "RGBPV", "RGBPV"},
    };
    for (const auto& example : cases) {
        // Makes white a tile of many colours in every case; it matters where a W is on the board.
        const TestLevel level({.tiles = example.rows, .change = [](TestLevel& test) {
                                   for (TileObjectConfig& tile : test.rules.tiles)
                                       if (tile.type == TileType::MatchableWhite)
                                           tile.matchGroup = MatchGroup::MultiColor;
                               }});
        const GridObjectFactory& factory = level.Board().GridObjectFactory();
        const Cell& middle = *level.Board().Grid().Get(2, 2);
        const auto allowed = [&](bool avoidOpportunities) {
            return Letters(factory.GetNonMatchingTileTypes(middle, {.avoidMatchOpportunities = avoidOpportunities},
                                                           SpawnType::Init));
        };
        // Being one swap away is a wish, completing a match is a ban. When all five colours are
        // one swap away, the second list falls back to the full RGBPV, but beside white both lists
        // stay empty.
        EXPECT_EQ(allowed(false), example.allowed) << example.what;
        EXPECT_EQ(allowed(true), example.allowedWithoutOpportunities) << example.what;
    }
}

TEST(GridObjectFactory, WhatIsInsideAFrameCanMatchLater) {
    // The child has to be set after the frame is constructed, so a lambda called on the spot
    // builds the value inside the initializer.
    const TestLevel level({.tiles = {"CC."}, .tileLetters = {{'C', CompositeGroupedTileType([] {
                                                                  GroupedTileType frame(TileType::BubbleWrap);
                                                                  frame.child = std::make_shared<GroupedTileType>(
                                                                      TileType::MatchableRed);
                                                                  return frame;
                                                              }())}}});
    const GridObjectFactory& factory = level.Board().GridObjectFactory();
    const Cell& cell = *level.Board().Grid().Get(2, 0);
    // With frames looked into, the two reds inside them count as a pair, and a third red at (2, 0)
    // is excluded.
    EXPECT_EQ(Letters(factory.GetNonMatchingTileTypes(cell, {.checkInsideFrames = true}, SpawnType::Init)), "GBPV");
    // Handing in cell (0, 0) as the last argument brings red back: one framed red alone makes no
    // line of three.
    EXPECT_EQ(Letters(factory.GetNonMatchingInitialTileTypes(cell, false, true, {level.Board().Grid().Get(0, 0)})),
              "RGBPV");
}

TEST(GridObjectFactory, TileGroupsHaveConditions) {
    using Condition = TileSpawnCondition;
    const auto moves = [](Condition::ComparisonOperation operation, int32_t value) {
        return Condition{.type = Condition::Type::MoveCount, .operation = operation, .value = value};
    };
    // The level starts with 20 moves, so "equal to 20" holds while "lower than 20" and "higher
    // than 20" fail.
    const Condition holds = moves(Condition::ComparisonOperation::EqualTo, 20);
    const Condition fails = moves(Condition::ComparisonOperation::LowerThan, 20);
    // The deciding condition comes last in the mixed lists, so looking at the first one alone
    // would give the wrong result. An empty And list holds. The last case fails on moves and
    // succeeds on its two Dust layers.
    const struct {
        TileSpawnConditions::BooleanOperation operation;
        GenericList<Condition> conditions;
        bool result;
    } cases[] = {
        {TileSpawnConditions::BooleanOperation::And, {}, true},
        {TileSpawnConditions::BooleanOperation::And, {holds, holds, fails}, false},
        {TileSpawnConditions::BooleanOperation::And, {holds, holds}, true},
        {TileSpawnConditions::BooleanOperation::Or, {fails, fails, holds}, true},
        {TileSpawnConditions::BooleanOperation::Or, {fails, fails}, false},
        {TileSpawnConditions::BooleanOperation::Or,
         {moves(Condition::ComparisonOperation::HigherThan, 20),
          {.type = Condition::Type::LayerCount,
           .layerType = LayerType::Dust,
           .operation = Condition::ComparisonOperation::EqualTo,
           .value = 2}},
         true},
    };
    for (const auto& example : cases) {
        const TestLevel level({.tiles = {"RGB"}, .layers = {"d.d"}, .change = [&](TestLevel& test) {
                                   (*test.level.tileGroups)[0].conditions = {example.operation, example.conditions};
                               }});
        const GridObjectFactory& factory = level.Board().GridObjectFactory();
        EXPECT_EQ(factory.EvaluateTileGroupConditions(0, SpawnType::Both), example.result);
        // The level has just group 0; an index beyond the list counts as not allowed instead of
        // failing.
        EXPECT_FALSE(factory.EvaluateTileGroupConditions(1, SpawnType::Both));
    }
}

TEST(GridObjectFactory, AWonLevelAllowsAllBasicColours) {
    const TestLevel level({.tiles = {"RGB"}, .change = [](TestLevel& test) {
                               // Both groups contain the same red, yet the joint list below names
                               // it once.
                               test.level.tileGroups = {{RandomTileGroup{{NewTile(TileType::MatchableRed, 7)}, {}},
                                                         RandomTileGroup{{NewTile(TileType::MatchableRed, 7)}, {}}}};
                           }});
    GridObjectFactory& factory = level.Board().GridObjectFactory();
    EXPECT_EQ(Letters(factory.AllAllowedNewTiles()), "R");
    // True stands for the won level: the factory drops the level's own groups and gives each group
    // the same six colours, with weight 100 in place of 7.
    factory.InitTileAndSpawnerGroups(true);
    EXPECT_EQ(Letters(factory.AllAllowedNewTiles()), "RGBOVP");
    EXPECT_EQ(Letters(factory.GetAllowedNewTilesForGroup(1)), "RGBOVP");
    // Position 1 is green, which the level itself did not allow, so the weight cannot stem from
    // its settings.
    EXPECT_EQ(factory.AllAllowedNewTiles()[1]->probability, 100);
}

TEST(GridObjectFactory, ALevelChangesSettingsInOneCell) {
    TestLevel level({.tiles = {"R.B", //
                               "-G.", "P.V"},
                     .change = [](TestLevel& test) {
                         // Entries apply in order and the last one for a field wins, so "false"
                         // replaces "true". An entry for a component the tile lacks and one for an
                         // unknown field sit between them and must not stop the rest.
                         test.level.subGrids[0].grid->componentOverrides = {
                             {.x = 0,
                              .y = 1,
                              .fields = {{ComponentType::BoosterLineCleaner, "horizontal", "true"},
                                         {ComponentType::BoosterBomb, "horizontal", "true"},
                                         {ComponentType::BoosterLineCleaner, "unknown", "1"},
                                         {ComponentType::BoosterLineCleaner, "horizontal", "false"}}}};
                     }});
    // The cleaner now works along its column and takes R and P with it. G survives in its row and
    // falls to (1, 0), and B falls to (2, 1).
    level.Tap({0, 1});
    EXPECT_EQ(level.Tiles(), Rows({"...", //
                                   "..B", ".GV"}));
}

} // namespace
} // namespace Core::GameShared
