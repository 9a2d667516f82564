/*
 * Checks tiles as objects with a life of their own: taking damage, finding components, moving
 * between cells, carrying modifiers and being disposed of. Each test takes tile pointers from a
 * tiny TestLevel and calls them directly. Where it matters, the level's report shows whether the
 * board was told.
 */
#include "core/board/control/grid_object_factory.h"
#include "core/board/model/child_objective_value_modifier.h"
#include "core/board/model/layer_instance.h"
#include "core/board/model/tile_instance.h"
#include "core/board/model/trial_swap.h"
#include "core/board/runtime/level_heap.h"
#include "core/mechanics/boosters/booster_lightning_component.h"
#include "core/support/test_level.h"

#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

TEST(TileInstance, WaitsForItsColoursOneHitAPiece) {
    GroupedTileType bomb(TileType::ColorCountBomb, MatchGroup::None, 3);
    bomb.itemGroups = {MatchGroup::Red, MatchGroup::Blue}; // so it starts with red, blue, red
    TestLevel level({.tiles = {"I"}, .tileLetters = {{'I', CompositeGroupedTileType(bomb)}}});
    TileInstance* tile = level.Tile({0, 0});
    // Returns whether the hit counted. Blue uses up the one blue, leaving red and red, so a second
    // blue is refused; a hit without colour then takes one of the reds.
    const auto hit = [&](MatchGroup group) { return tile->Damage(&level.Engine(), 1, group); };
    EXPECT_FALSE(hit(MatchGroup::Green));
    EXPECT_TRUE(hit(MatchGroup::Blue));
    EXPECT_FALSE(hit(MatchGroup::Blue));
    EXPECT_TRUE(hit(MatchGroup::None)); // takes any
    EXPECT_EQ(tile->HitPoints(), 1);
    // Refuses even the colour it waits for and keeps the last hit point.
    tile->temporarilyIndestructible = true;
    EXPECT_FALSE(hit(MatchGroup::Red));
    tile->temporarilyIndestructible = false;
    EXPECT_TRUE(hit(MatchGroup::Red));
    EXPECT_TRUE(tile->IsDestroyed());
}

TEST(TileInstance, ComponentsAreFoundByClassAndByWhatTheyReport) {
    const TestLevel level({.tiles = {"&"}});
    const TileInstance* lollipop = level.Tile({0, 0});
    // The lollipop's component reports itself as lightning, so a lookup by type has to ask for
    // that; its own class is found through the template.
    EXPECT_EQ(lollipop->GetComponent(ComponentType::BoosterLollipop), nullptr);
    EXPECT_NE(lollipop->GetComponent(ComponentType::BoosterLightning), nullptr);
    EXPECT_NE(lollipop->GetComponent<BoosterLollipopComponent>(), nullptr);
}

TEST(TileInstance, ASwapTellsTheBoardAndATrialDoesNot) {
    TestLevel level({.tiles = {"R.G"}, .layers = {".2."}, .layerLetters = {{'2', {LayerType::Doubler}}}});
    Grid& grid = level.Board().Grid();
    TileInstance* red = level.Tile({0, 0});
    {
        // Moves the red until the end of the block, then puts it back. The doubler at (1, 0) does
        // not act on it meanwhile, and nothing is reported.
        const TrialSwap trial(*grid.Get(0, 0), *grid.Get(1, 0));
        EXPECT_EQ(level.Tile({1, 0}), red);
        EXPECT_EQ(red->Cell(), grid.Get(1, 0));
        EXPECT_EQ(red->ObjectiveValue(), 1);
    }
    EXPECT_EQ(red->Cell(), grid.Get(0, 0));
    EXPECT_EQ(level.Tile({1, 0}), nullptr);
    EXPECT_EQ(level.Report(), "");

    // A real swap lets the doubler act, and the flag makes the tile keep the move as its movement.
    red->Swap(grid.Get(1, 0), true);
    EXPECT_EQ(level.Tile({0, 0}), nullptr);
    EXPECT_EQ(red->Movement()->type, TileMovementInfo::MovementType::Swap);
    EXPECT_EQ(red->ObjectiveValue(), 2);

    // Both tiles change places, so the doubler lets go of red and takes hold of green.
    red->Swap(grid.Get(2, 0), false);
    EXPECT_EQ(level.Tiles(), ".GR\n");
    EXPECT_EQ(red->Movement(), std::nullopt);
    EXPECT_EQ(red->ObjectiveValue(), 1);
    EXPECT_EQ(level.Tile({1, 0})->ObjectiveValue(), 2);
}

// Adding does not commute with doubling, so the result reveals the order.
struct Plus final : GridObjectModifier {
    explicit Plus(bool affectsCombos) : GridObjectModifier(affectsCombos) {}
    int32_t ModifyObjectiveValue(int32_t value) const override { return value + 3; }
};

TEST(GridObjectInstance, ModifiersActInTheirOrder) {
    TestLevel level({.tiles = {"RG"}});
    LevelHeap& heap = level.Engine().Heap();
    TileInstance* tile = level.Tile({0, 0});
    TileInstance* other = level.Tile({1, 0});
    // Doubling first gives 1 * 2 + 3 = 5. Combos leave out Plus, which does not affect them, and
    // see 2.
    tile->AddModifier(&level.Engine(), heap.Make<ObjectiveValueModifier>(2, 0, 0, true));
    tile->AddModifier(&level.Engine(), heap.Make<Plus>(false));
    EXPECT_EQ(tile->ObjectiveValue(), 5);
    EXPECT_EQ(tile->ComboAffectingObjectiveValue(), 2);

    // The reversed order gives (1 + 3) * 2 = 8, and the giver is back at its plain value.
    other->TransferModifiers(tile); // the last one first
    EXPECT_EQ(tile->ObjectiveValue(), 1);
    EXPECT_EQ(other->ObjectiveValue(), 8);
    tile->AddModifier(&level.Engine(), heap.Make<ChildObjectiveValueModifier>(2, 0, 0, true));
    EXPECT_EQ(tile->ObjectiveValue(), 1);
    EXPECT_EQ(tile->ChildObjectiveValue(), 2);
}

TEST(GridObjectInstance, EndsOnceAndStaysGone) {
    TestLevel level({.tiles = {"RG"}});
    GridObjectFactory& factory = level.Board().GridObjectFactory();
    TileInstance* tile = level.Tile({0, 0});
    factory.DisposeTile(tile);
    EXPECT_EQ(tile->Id(), -1);
    EXPECT_EQ(level.Tile({0, 0}), nullptr);
    EXPECT_THROW(factory.DisposeTile(tile), Exception);
#ifdef CHECKED
    EXPECT_THROW(tile->HitPoints(), Exception);
#endif
    // The address is not handed out again, so an old pointer cannot pass for the new tile.
    EXPECT_NE(factory.CreateTile(TileType::MatchableRed), tile);
}

} // namespace
} // namespace Core::GameShared
