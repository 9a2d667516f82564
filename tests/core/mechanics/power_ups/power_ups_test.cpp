/*
 * Uses power-ups on small boards and checks what they hit, what they cost and when they are
 * allowed. Tap and Swipe build the commands that a level runs, while the tests of payment and
 * scripts also ask the engine directly whether a use would be accepted. Payment goes through an
 * Inventory that the test owns, so the balance can be read after each use. Forced moves of a
 * script narrow the choice to one power-up and its cells, and pay for it.
 */
#include "core/board/model/tile_instance.h"
#include "core/rules/dummy_handlers.h"
#include "core/support/test_level.h"

#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

std::shared_ptr<const CommandInput> Tap(PowerUpType type, Point cell) {
    return std::make_shared<ActivatePowerUpCommand>(type, cell.x, cell.y);
}

std::shared_ptr<const CommandInput> Swipe(PowerUpType type, Point from, Point to) {
    return std::make_shared<ActivatePowerUpCommand>(type, from.x, from.y, to.x, to.y);
}

TEST(PowerUps, HitOrSwapWhatTheyAreUsedOn) {
    // In the first cross the net at (0, 1) takes the hit for its G. The right R falls one cell,
    // and the left one, blocked by that G, slides through the middle down to (1, 0).
    const struct {
        const char* what;
        std::shared_ptr<const CommandInput> use;
        std::vector<std::string> tiles;
        std::vector<std::string> layers;
        std::vector<std::string> tilesAfter;
        std::vector<std::string> layersAfter;
    } cases[] = {
        {"a tile, then the way is open to what lies below",
         Tap(PowerUpType::Hammer, {1, 0}),
         {"RGB"},
         {"ddd"},
         {"R.B"},
         {"d.d"}},
        {"a net before its tile", Tap(PowerUpType::Hammer, {1, 0}), {"RGB"}, {".n."}, {"RGB"}, {"..."}},
        {"a cross",
         Tap(PowerUpType::Sledgehammer, {1, 1}),
         {"RPR", "GBG", "xPx"},
         {"...", "n..", "..."},
         {"...", "G.R", "xRx"},
         {"...", "...", "..."}},
        {"a cross that carries carpet from where it starts",
         Tap(PowerUpType::Sledgehammer, {1, 0}),
         {"RGBPR"},
         {".c.n."},
         {"...P."},
         {"ccc.c"}},
        {"a cross that meets carpet",
         Tap(PowerUpType::Sledgehammer, {0, 0}),
         {"RGBPR"},
         {".c..."},
         {"....."},
         {".cccc"}},
        {"boosters stay calm", Swipe(PowerUpType::Glove, {1, 0}, {2, 0}), {"R-*G"}, {}, {"R*-G"}, {"...."}},
    };
    for (const auto& example : cases) {
        TestLevel level({.tiles = example.tiles, .layers = example.layers});
        level.Run(example.use);
        EXPECT_EQ(level.Tiles(), Rows(example.tilesAfter)) << example.what;
        EXPECT_EQ(level.Layers(), Rows(example.layersAfter)) << example.what;
        // A power-up costs no move, so the full 20 are left.
        EXPECT_EQ(level.Engine().MovesLeft(), 20) << example.what;
    }
}

// The slide takes the frame away at the end of the turn.
TEST(PowerUps, HitWhatAFrameHeldWhenTheBoardSlid) {
    CompositeGroupedTileType frame(TileType::BubbleWrap);
    frame.tiles.Add(GroupedTileType(TileType::MatchableViolet));
    // The walls around F keep the match and falling tiles away from it, so the slide alone can
    // free the violet.
    TestLevel level({.tiles = {"BRB#GPG##", //
                               "RBR#PGP#F", //
                               "GPGPGPGPG", //
                               "PGPGPGPGP"},
                     .tileLetters = {{'F', frame}},
                     .change = [](TestLevel& test) {
                         test.level.visibleHeight = 3;
                         test.level.slideSteps = 2;
                         test.level.objectives = {{.type = ObjectiveType::Red, .target = 9}};
                     }});
    level.Swap({1, 2}, {1, 3});
    // These two have to hold first: the slide has reached the bottom row and the content stands
    // free, otherwise the hammer would test something else.
    ASSERT_EQ(level.Board().VisibleGridMinY(), 0);
    ASSERT_EQ(level.Tile({8, 2})->Type(), TileType::MatchableViolet);
    level.Run(Tap(PowerUpType::Hammer, {8, 2}));
    EXPECT_FALSE(level.Tile({8, 2}));
}

// Holds a few of everything.
struct Inventory final : DummyMetaGameInventory {
    int64_t GetConsumables(const std::string&) override { return left; }
    bool CanPay(const ConsumableBalance& price) override { return price.amount <= left; }
    void LoseConsumables(const std::string&, int64_t amount) override { left -= amount; }
    int64_t left = 1;
};

TEST(PowerUps, ArePaidOncePerUse) {
    // The level holds a pointer to the inventory, so this is declared first and outlives it.
    Inventory inventory;
    TestLevel level({.tiles = {"RG.B"}, .change = [&](TestLevel& test) { test.inventory = &inventory; }});
    Gamelogic& engine = level.Engine();
    EXPECT_FALSE(engine.CanActivatePowerUp(PowerUpType::Hammer, 2, 0));
    // A command that cannot be carried out is dropped without an error and without payment.
    level.Run(Tap(PowerUpType::Hammer, {2, 0})); // nothing to hit
    EXPECT_EQ(inventory.left, 1);

    EXPECT_TRUE(engine.CanActivatePowerUp(PowerUpType::Hammer, 0, 0));
    level.Run(Tap(PowerUpType::Hammer, {0, 0}));
    EXPECT_EQ(inventory.left, 0);
    EXPECT_FALSE(engine.CanActivatePowerUp(PowerUpType::Hammer, 1, 0));
    // Called directly, the engine throws instead: for a hammer that cannot be paid, a glove
    // without a second cell and a hammer with one.
    EXPECT_THROW(engine.ActivatePowerUp(PowerUpType::Hammer, 1, 0), Exception);
    EXPECT_THROW(engine.ActivatePowerUp(PowerUpType::Glove, 1, 0), Exception);
    EXPECT_THROW(engine.ActivatePowerUp(PowerUpType::Hammer, 1, 0, 2, 0), Exception);
    EXPECT_EQ(level.Tiles(), ".G.B\n");
}

TEST(PowerUps, AScriptGivesThemForFreeWhereItWantsThem) {
    Inventory inventory;
    // With nothing to pay with, whatever is accepted below has to be free.
    inventory.left = 0;
    TestLevel level({.tiles = {"RGBP"}, .change = [&](TestLevel& test) {
                         test.inventory = &inventory;
                         const ForcedMove glove{.powerUp = PowerUpType::Glove, .fromX = 0, .toX = 1};
                         // A hammer has a single cell, which the script gives as its destination.
                         const ForcedMove hammer{.powerUp = PowerUpType::Hammer, .toX = 3};
                         test.level.subGrids[0].forcedMoves = {{.moves = {glove}}, {.moves = {hammer}}};
                     }});
    Gamelogic& engine = level.Engine();
    EXPECT_FALSE(engine.CanActivatePowerUp(PowerUpType::Hammer, 3, 0)); // not yet
    EXPECT_FALSE(engine.CanActivatePowerUp(PowerUpType::Glove, 1, 0, 2, 0));
    // The script says from 0 to 1, but the same pair may be swiped the other way round.
    EXPECT_TRUE(engine.CanActivatePowerUp(PowerUpType::Glove, 1, 0, 0, 0));
    level.Run(Swipe(PowerUpType::Glove, {1, 0}, {0, 0}));
    EXPECT_EQ(level.Tiles(), "GRBP\n");

    EXPECT_FALSE(engine.CanActivatePowerUp(PowerUpType::Hammer, 2, 0));
    EXPECT_FALSE(engine.CanActivatePowerUp(PowerUpType::Sledgehammer, 3, 0));
    EXPECT_TRUE(engine.CanActivatePowerUp(PowerUpType::Hammer, 3, 0));
    // This was the last forced move, so the script ends here and GetForcedMove has nothing more to
    // give.
    level.Run(Tap(PowerUpType::Hammer, {3, 0}));
    EXPECT_EQ(level.Tiles(), "GRB.\n");
    EXPECT_EQ(engine.GetForcedMove(), std::nullopt);
    EXPECT_TRUE(engine.CanActivatePowerUp(PowerUpType::Hammer, 0, 0)); // what the script uses stays free
    EXPECT_FALSE(engine.CanActivatePowerUp(PowerUpType::Sledgehammer, 0, 0));
}

TEST(PowerUps, AScriptThatOnlyLightsUpCellsBindsNone) {
    TestLevel level({.tiles = {"RGBP"}, .change = [](TestLevel& test) {
                         // Coordinates of -1 name no cell and no power-up is set, so this step
                         // asks for nothing that could be refused.
                         const ForcedMove light{.fromX = -1, .fromY = -1, .toX = -1, .toY = -1};
                         test.level.subGrids[0].forcedMoves = {{.moves = {light}}};
                     }});
    for (const auto type : {PowerUpType::Hammer, PowerUpType::Sledgehammer})
        EXPECT_TRUE(level.Engine().CanActivatePowerUp(type, 1, 0));
    EXPECT_TRUE(level.Engine().CanActivatePowerUp(PowerUpType::Glove, 1, 0, 2, 0));
    level.Run(Swipe(PowerUpType::Glove, {1, 0}, {2, 0}));
    EXPECT_EQ(level.Tiles(), "RBGP\n");
}

} // namespace
} // namespace Core::GameShared
