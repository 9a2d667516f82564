/*
 * Covers objectives from the setup of a level to its end: how targets are counted from the level
 * data, how collected tiles add up, and how the last move decides between winning and losing. The
 * change callback edits the level before the engine is built from it, so objectives and turns have
 * to be set there. Modifiers are attached to a tile afterwards and change how much that tile is
 * worth when it is collected.
 */
#include "core/board/model/tile_instance.h"
#include "core/board/runtime/level_heap.h"
#include "core/rules/goals/end_condition.h"
#include "core/rules/goals/objective_value_modifier.h"
#include "core/support/test_level.h"

#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

TEST(Objectives, TheLastMoveCanStillWin) {
    // The single move collects three R, so a target of 3 is just met and a target of 4 is missed
    // by one.
    for (const auto& [target, isWon] : {std::pair{3, true}, std::pair{4, false}}) {
        // The init capture is needed because C++17 does not let a lambda capture a structured
        // binding by its plain name in a portable way.
        TestLevel level({.tiles = {"BRB#GPG", "RBR#PGP"}, .change = [target = target](TestLevel& test) {
                             test.level.turns = 1;
                             test.level.objectives = {{.type = ObjectiveType::Red, .target = target}};
                         }});
        level.Swap({1, 0}, {1, 1});
        EXPECT_EQ(level.Engine().IsLevelCompleted(), isWon);
        // The moves are used up in both cases, so this is true even for the won level. The report
        // tells the two apart, as it holds only one of the two events.
        EXPECT_EQ(level.Engine().IsLevelFailed(), true);
        const std::string report = level.Report();
        EXPECT_EQ(report.find("LevelCompleted") != std::string::npos, isWon);
        EXPECT_EQ(report.find("LevelFailed") != std::string::npos, !isWon);
    }
}

TEST(Objectives, ALevelThatWantsWhatNothingCountsCannotBePlayed) {
    // No part of the engine counts this type here, and the error comes while the level is being
    // constructed, before any move.
    const auto wantWalls = [](TestLevel& test) { test.level.objectives = {{.type = ObjectiveType::ThreadWall}}; };
    EXPECT_THROW(TestLevel({.tiles = {"GPG"}, .change = wantWalls}), Exception);
}

TEST(Objectives, TargetsAreCountedFromTheLevelFile) {
    CompositeGroupedTileType chained(TileType::Chain);
    chained.tiles.Add(GroupedTileType(TileType::MatchableRed));
    TestLevel test({.tiles = {"RCK#", //
                              "RxGG"},
                    .layers = {"dD..", //
                               "c..."},
                    .tileLetters = {{'C', chained},
                                    {'K', CompositeGroupedTileType(TileType::CascadingBox, MatchGroup::None, 1)},
                                    {'x', CompositeGroupedTileType(TileType::Camera)}}});
    // The 99 shows whether the target was replaced: a type that cannot be counted from the level
    // keeps it, as Score does below.
    const auto count = [&](ObjectiveType type) {
        Objective objective{.type = type, .target = 99, .autoCount = true};
        EndConditionGroup::AutoCountObjectives(objective, test.level, test.rules);
        return objective.target;
    };
    EXPECT_EQ(count(ObjectiveType::Red), 3); // also inside the chain
    EXPECT_EQ(count(ObjectiveType::Chain), 1);
    EXPECT_EQ(count(ObjectiveType::Dust), 2);
    // The text has eight places, one of them a hole. Of the seven cells, one holds the camera and
    // one has carpet already, which leaves five. The box, the chained tile and the plain tiles do
    // not stand in the way.
    EXPECT_EQ(count(ObjectiveType::Carpet), 5); // neither below the camera, which stays, nor where it lies already
    EXPECT_EQ(count(ObjectiveType::Score), 99);

    // A tile group that must bring at least three more reds at the start adds them to the three on
    // the board.
    AllowedNewTile more{.tile = CompositeGroupedTileType(TileType::MatchableRed), .initialMin = 3};
    (*test.level.tileGroups)[0].tiles = {more};
    EXPECT_EQ(count(ObjectiveType::Red), 6);
    (*test.level.tileGroups)[0].tiles[0].totalLimit = 12;
    // A total limit is the final number: 12, not the 3 on the board plus 12.
    EXPECT_EQ(count(ObjectiveType::Red), 12);
}

TEST(Objectives, ModifiersMultiplyWhatAnItemCounts) {
    TestLevel level({.tiles = {"BRB", "RBR"}, .change = [](TestLevel& test) {
                         test.level.objectives = {{.type = ObjectiveType::Red, .target = 10}};
                     }});
    // Two modifiers of 2 on the same tile give 2 * 2 = 4. The other two reds of the match count 1
    // each, which makes 6.
    for (const int32_t effect : {2, 2}) {
        auto* modifier = level.Engine().Heap().Make<ObjectiveValueModifier>(effect, 0, 0, false);
        level.Tile({0, 0})->AddModifier(&level.Engine(), modifier);
    }
    level.Swap({1, 0}, {1, 1});
    EXPECT_EQ(level.Engine().GetObjectiveStatus(ObjectiveType::Red)->current, 4 + 1 + 1);
}

TEST(Objectives, AModifierWearsOff) {
    TestLevel level({.tiles = {"GPG"}});
    TileInstance* tile = level.Tile({0, 0});
    // Attaches a modifier with effect 3 and notes the tile's value after each of four updates, one
    // digit per update.
    const auto valuesAfterUpdates = [&](int32_t decayRate, int32_t duration) {
        auto* modifier = level.Engine().Heap().Make<ObjectiveValueModifier>(3, decayRate, duration, false);
        tile->AddModifier(&level.Engine(), modifier);
        std::string values;
        for (int32_t i = 0; i < 4; ++i) {
            level.Engine().EventManager().Fire(GameEventType::Update);
            values += std::to_string(tile->ObjectiveValue());
        }
        // All three calls share one tile, so a modifier left on it would multiply into the values
        // of the next call.
        modifier->Remove();
        return values;
    };
    // A decay of 1 takes the effect from 3 to 2 to 1, where it stays, as 1 is the value of a plain
    // tile.
    EXPECT_EQ(valuesAfterUpdates(1, 0), "3211"); // the first update does not count
    // A duration keeps the full effect and then drops it at once. With neither decay nor duration,
    // as in the next line, the effect stays.
    EXPECT_EQ(valuesAfterUpdates(0, 2), "3311");
    EXPECT_EQ(valuesAfterUpdates(0, 0), "3333");
}

} // namespace
} // namespace Core::GameShared
