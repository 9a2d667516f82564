/*
 * Drives the engine on tiny boards and checks its steps, its move counting, its state hashes and
 * its refusal of bad levels. Commands are handed over first and carried out by later steps, and
 * what happens is read back as report text or as rows of tiles. Rows are written from the top down
 * while y counts from the bottom, so (2, 0) is the last letter of the last row.
 */
#include "core/rules/dummy_handlers.h"
#include "core/rules/gamelogic.h"
#include "core/support/test_level.h"

#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

const std::vector<std::string> PlainBoard = {"GPB", //
                                             "RRG", //
                                             "PGR"};

TEST(Gamelogic, RestsUntilACommandComes) {
    TestLevel level({.tiles = PlainBoard});
    // True means that the engine rests. A step with nothing to do is not counted either.
    EXPECT_TRUE(level.Engine().Step());
    EXPECT_EQ(level.Report(), "");
    EXPECT_EQ(level.Engine().StepCount(), 0);

    level.Engine().RunCommand(std::make_shared<MoveCommand>(2, 0, 2, 1));
    // Handing over a command changes nothing yet. The move is made and counted in the next step,
    // which returns false because the board is then in motion.
    EXPECT_EQ(level.Engine().MovesMade(), 0);
    EXPECT_FALSE(level.Engine().Step());
    // The red at the bottom right goes up and completes the middle row, all within one step. One
    // of 20 moves is spent, and indented lines belong to the event above them.
    EXPECT_EQ(level.Report(), "PreGameplayMove\n"
                              "Consumed Moves 1 19\n"
                              "TilesSwapped 9 (2, 1) 6 (2, 0) true\n"
                              "CollectMatches\n"
                              "  ScoreUpdated 60\n"
                              "  MatchCollected [4 5 9] MatchLinear3 60 60\n"
                              "    TileCollected 4 0 60\n"
                              "    TileCollected 5 0 60\n"
                              "    TileCollected 9 0 60\n"
                              "  SequenceActions\n"
                              "SequenceActions\n");
    level.Settle();
    // The three reds are gone and the tiles above have dropped by one row. Nothing refills the
    // top.
    EXPECT_EQ(level.Tiles(), Rows({"...", //
                                   "GPB", //
                                   "PGG"}));
}

TEST(Gamelogic, RefusedMovesAreCountedAndCostNothing) {
    // With a single turn, a refused swap that cost a move would leave 0 and could not pass as
    // idle.
    TestLevel level({.tiles = PlainBoard, .change = [](TestLevel& setup) { setup.level.turns = 1; }});
    level.Swap({0, 0}, {0, 1});
    EXPECT_EQ(level.Engine().MovesMade(), 1);
    EXPECT_EQ(level.Engine().MovesLeft(), 1);
    EXPECT_EQ(level.Engine().State(), GamelogicState::Idle);
    EXPECT_EQ(level.Tiles(), Rows(PlainBoard));
}

// Sells moves to anyone.
struct Shop : DummyMetaGameInventory {
    std::optional<ItemBundle> PurchaseSoftIAP(const std::string& id) override {
        // Five moves for whatever id is asked, which the revived level reports as "Gained Moves 5
        // 5".
        return ItemBundle{.id = id, .source = {}, .consumables = {{{"Moves", 5}}}};
    }
};

TEST(Gamelogic, ALostLevelCanBeRevivedOnlyByBuyingMoves) {
    // The second row has a move left after the first one was played.
    const std::vector<std::string> board = {"GPBGG", //
                                            "RRGPR", //
                                            "PGRBG"};
    const auto oneTurn = [](TestLevel& setup) { setup.level.turns = 1; };
    {
        TestLevel level({.tiles = board, .change = oneTurn});
        level.Swap({2, 0}, {2, 1});
        EXPECT_TRUE(level.Engine().IsLevelFailed());
        EXPECT_TRUE(level.Report().ends_with("LevelFailed\n"));
        // No inventory sells the moves here, so the command leaves the level lost.
        level.Run(std::make_shared<MovesPurchasedCommand>()); // without a shop
        EXPECT_EQ(level.Engine().MovesLeft(), 0);
        // On the board this swap would line up three greens in the lowest row. It is refused
        // because the level is lost, not for want of a match.
        EXPECT_THROW(level.Swap({0, 0}, {0, 1}), Exception);
    }
    Shop shop;
    TestLevel level({.tiles = board, .change = [&](TestLevel& setup) {
                         oneTurn(setup);
                         setup.inventory = &shop;
                     }});
    level.Swap({2, 0}, {2, 1});
    // Reading the report also empties it, so the next comparison sees the purchase alone.
    level.Report();
    level.Run(std::make_shared<MovesPurchasedCommand>());
    EXPECT_EQ(level.Report(), "Gained Moves 5 5\n"
                              "SoftIAPPurchased MoveRefill\n");
    EXPECT_FALSE(level.Engine().IsLevelFailed());
}

TEST(Gamelogic, HashesTellStatesApart) {
    // Returns the hash of the whole state first and that of the gameplay second, each from a new
    // level.
    const auto play = [](int32_t turns, int32_t seed, bool swap) {
        TestLevel level({.tiles = PlainBoard, .change = [&](TestLevel& setup) {
                             setup.level.turns = turns;
                             setup.session.randomSeed = seed;
                         }});
        if (swap) level.Swap({2, 0}, {2, 1});
        return std::pair(level.Engine().GetCurrentStateHash(), level.Engine().GetGameplayStateHash());
    };
    const auto [state, gameplay] = play(20, 1, true);
    EXPECT_EQ(play(20, 1, true), std::pair(state, gameplay));
    EXPECT_NE(play(20, 2, true).second, gameplay);
    EXPECT_NE(play(20, 1, false).second, gameplay);
    // The number of turns belongs to the whole state only. With 21 instead of 20 the first hash
    // changes and the second must not.
    EXPECT_NE(play(21, 1, true).first, state);
    EXPECT_EQ(play(21, 1, true).second, gameplay);
}

TEST(Gamelogic, RefusesLevelsThatCannotBePlayed) {
    const auto load = [](auto change) { TestLevel({.tiles = PlainBoard, .change = change}); };
    const auto errorOf = [&](auto change) -> std::string {
        try {
            load(change);
        } catch (const Exception& error) {
            return error.what();
        }
        // Tells an accepted level from a refused one, so a missing exception shows up as a wrong
        // text.
        return "none";
    };
    EXPECT_EQ(errorOf([](TestLevel& setup) { setup.level.turns = 0; }), "Invalid turn count: 0");
    EXPECT_TRUE(errorOf([](TestLevel& setup) {
                    // Index 4 is the middle cell of the nine. Only the start of the message is
                    // checked, so its details may change.
                    setup.level.subGrids[0].grid->tiles[4] = 99;
                }).starts_with("Invalid level structure: "));
}

} // namespace
} // namespace Core::GameShared
