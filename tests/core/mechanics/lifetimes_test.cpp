/*
 * Takes tiles and whole engines out of play at awkward moments and checks that the rest carries
 * on. The tests share one small setup, in which swapping (4, 0) with (4, 1) lines up three reds in
 * the bottom row. The first test removes the piece and then plays that move, the second removes it
 * between its trigger and the end of the cascade, and the third destroys the level midway through
 * the move.
 */
#include "core/board/model/layer_instance.h"
#include "core/board/model/tile_instance.h"
#include "core/board/runtime/enum_text.h"
#include "core/mechanics/terrain/detector.h"
#include "core/support/game_rules.h"
#include "core/support/test_level.h"

#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

const GenericList<Objective> Reds = {{ObjectiveType::Red, 3}};

// One piece of the type in a corner, with what it may need, beside a board with a move and a refill.
TestLevel::Setup SetupWith(TileType type) {
    GroupedTileType piece(type, MatchGroup::None, 1);
    piece.consumes = Reds;
    piece.path = {{1, 0}};
    piece.itemGroups = {MatchGroup::Red};
    piece.child = std::make_shared<GroupedTileType>(TileType::DetectableSuitcase);
    // Rows are written from the top while y counts from the bottom, so T stands at (0, 0).
    return {.tiles = {"GPGPB", //
                      "PGPGR", "TGRRB"},
            .layers = {".....", "2....", "T...."},
            .refill = "GPBVGPBVGPBV",
            .tileLetters = {{'T', CompositeGroupedTileType(piece)}},
            .layerLetters = {{'2', {LayerType::Doubler}},
                             {'T', {LayerType::Detector, LayerType::Doubler, LayerType::ElevatorSpawner}}}};
}

// The board plays on as if the piece had never been there.
TEST(Lifetimes, WhateverGoesLeavesNothingBehind) {
    const struct {
        const char* what;
        void (*end)(GridControl&, TileInstance*);
    } routes[] = {
        {"replaced", [](GridControl& board, TileInstance* tile) { board.ReplaceTile(tile); }},
        {"collected", [](GridControl& board, TileInstance* tile) { board.DestroyTile(tile, true); }},
        {"collected twice",
         [](GridControl& board, TileInstance* tile) {
             // The pointer is used again after the first call, so DisposeObjects has to come last.
             board.DestroyTile(tile, true);
             board.DestroyTile(tile, true);
             board.DisposeObjects();
         }},
    };
    for (const TileObjectConfig& tile : GameRules().tiles) {
        if (tile.components.IsEmpty()) continue;
        for (const auto& route : routes) {
            SCOPED_TRACE(EnumText(tile.type) + " " + route.what);
            TestLevel level(SetupWith(tile.type));
            if (TileInstance* piece = level.Tile({0, 0})) route.end(level.Board(), piece); // some have gone by then
            level.Swap({4, 0}, {4, 1});
            // Whatever stands in the corner by now must be tied to no other tile, which is a
            // Reference of -1.
            EXPECT_EQ(level.Tile({0, 0})->Reference(), -1);
        }
    }
}

// A detected suitcase and a consumer that has had enough act when the cascade ends, unless they have gone before.
TEST(Lifetimes, WhatWaitsForTheEndOfACascadeMayGoBefore) {
    for (const bool isReplaced : {false, true}) {
        for (const TileType type : {TileType::DetectableSuitcase, TileType::BlockConsumer}) {
            TestLevel level(SetupWith(type));
            TileInstance* piece = level.Tile({0, 0});
            if (auto* suitcase = piece->GetComponent<DetectableComponent>()) suitcase->Detected(&level.Engine());
            // These are the three reds of the starting board, just as many as the consumer asks
            // for.
            for (const Point& red : {Point(2, 0), Point(3, 0), Point(4, 1)}) {
                level.Board().DestroyTile(level.Tile(red), false);
            }
            if (isReplaced) level.Board().ReplaceTile(piece);
            level.Engine().ChangeState(Gamelogic::GameState::Cascading);
            level.Settle();
            // A piece left in place must report a BoosterChain, a replaced one must not.
            EXPECT_EQ(level.Report({"BoosterChain"}).empty(), isReplaced) << EnumText(type);
        }
    }
}

TEST(Lifetimes, TheEngineMayGoAtAnyStep) {
    for (const TileType type : {TileType::BlockConsumer, TileType::ElevatingBalloon, TileType::DetectableSuitcase}) {
        bool isResting = false;
        // Each round starts afresh and goes one step further than the last, until Step reports a
        // resting board. The level is destroyed at the end of the round, so its destructor runs
        // after one step, then after two, and so on. There is nothing to compare: a failure shows
        // as a crash or an exception.
        for (int32_t steps = 1; !isResting; ++steps) {
            const TestLevel level(SetupWith(type));
            level.Engine().RunCommand(std::make_shared<MoveCommand>(4, 0, 4, 1));
            for (int32_t i = 0; i < steps; ++i) isResting = level.Engine().Step();
        }
    }
}

} // namespace
} // namespace Core::GameShared
