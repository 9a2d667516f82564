/*
 * Checks which cells a butterfly chooses, how its targets are shared out, and what it brings along
 * when combined with another booster. MakeButterflyLevel turns a Flight into a level with the
 * wanted objectives and number of targets. Targets then asks the butterfly for its choice without
 * running a chain, whereas the tests of combinations swap two boosters and read the report or the
 * board. A last test uses the chain directly for a piece that damages a random share of the board.
 */
#include "core/board/model/tile_instance.h"
#include "core/mechanics/boosters/booster_butterfly_component.h"
#include "core/mechanics/boosters/booster_chain_resolver.h"
#include "core/mechanics/pieces/damage_random_component.h"
#include "core/mechanics/terrain/water.h"
#include "core/support/test_level.h"

#include <algorithm>
#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

using Board = std::vector<std::string>;

// The tiles are added in the order given, a frame before its content, and share the same number of
// hit points.
CompositeGroupedTileType Stack(const std::vector<TileType>& types, int32_t hitPoints = 1) {
    CompositeGroupedTileType stack;
    for (const TileType type : types) stack.tiles.Add(GroupedTileType(type, MatchGroup::None, hitPoints));
    return stack;
}

// Blocks: 1 2 3 5 with so many hit points, F a case file, C a camera, L a large block of two hits (the rest of it is
// l). Frames: I around an item to rescue, J around a red tile, K around a green one. S a suitcase, w and t water and
// drain.
const std::map<char, CompositeGroupedTileType> Letters = {
    {'1', Stack({TileType::BlockDig}, 1)},
    {'2', Stack({TileType::BlockDig}, 2)},
    {'3', Stack({TileType::BlockDig}, 3)},
    {'5', Stack({TileType::BlockDig}, 5)},
    {'C', Stack({TileType::Camera})},
    {'w', Stack({TileType::WaterSource})},
    {'t', Stack({TileType::WaterDrain})},
    {'D', Stack({TileType::BlockConsumer})},
    {'F', Stack({TileType::CaseFile})},
    {'I', Stack({TileType::BubbleWrap, TileType::RescueItem})},
    {'J', Stack({TileType::BubbleWrap, TileType::MatchableRed})},
    {'K', Stack({TileType::BubbleWrap, TileType::MatchableGreen})},
    {'S', Stack({TileType::DetectableSuitcase})},
    {'L', Stack({TileType::Pie}, 2)},
    {'l', Stack({TileType::Empty})},
};

// The count is the number of targets one butterfly looks for. It is 1 unless a test needs to see
// the order of several choices.
struct Flight {
    Board tiles;
    GenericList<Objective> objectives;
    Board layers = {};
    int32_t count = 1;
};

TestLevel MakeButterflyLevel(const Flight& flight) {
    return TestLevel(
        {.tiles = flight.tiles, .layers = flight.layers, .tileLetters = Letters, .change = [&](TestLevel& level) {
             level.level.objectives = flight.objectives;
             for (TileObjectConfig& tile : level.rules.tiles) {
                 if (tile.type != TileType::BoosterButterfly) continue;
                 // The count is written by position and not by key, so it has to remain the first
                 // entry of the butterfly's first component.
                 tile.components[0].config[0].value = std::to_string(flight.count);
             }
         }});
}

// Where the butterfly of the board would land, in the order of choice.
std::string Targets(TestLevel& level, bool lowerDetectablePriority = false) {
    BoosterButterflyComponent* butterfly = nullptr;
    // The first booster found is taken, so the butterfly has to come before others on the board,
    // as in "%*". A board without a booster would leave the pointer null for the lines below.
    for (TileInstance* tile : level.Board().Grid().GetBoosters(0, level.level.height - 1)) {
        if (!butterfly) butterfly = tile->GetComponent<BoosterButterflyComponent>();
    }
    butterfly->lowerDetectablePriority = lowerDetectablePriority;
    // The activation is started before the targets are asked for, in the same order as the calls
    // that follow here. The result is one "(x, y)" per target, best choice first.
    butterfly->StartActivation(&level.Engine());
    std::string targets;
    for (const Cell* cell : butterfly->GetTargetObjects(&level.Engine())) targets += cell->Position().ToString();
    return targets;
}

Objective Wanted(ObjectiveType type) { return {.type = type, .target = 10}; }

// The boards also hold lesser targets, so a case fails when the ranking changes. In the first, the
// case file at (3, 2) would serve an objective, but the item to rescue at (1, 0) wins. In the
// fourth, the same case file wins over the plain block at (1, 0).
TEST(Butterfly, GoesWhereItMattersMost) {
    struct Case {
        const char* name;
        Flight flight;
        const char* target;
        // When set, a suitcase no longer draws the butterfly ahead of other targets.
        bool lowerDetectablePriority = false;
    };
    const GenericList<Objective> rescue = {Wanted(ObjectiveType::Rescue), Wanted(ObjectiveType::DetectableSuitcase),
                                           Wanted(ObjectiveType::CaseFile)};
    const GenericList<Objective> colour = {Wanted(ObjectiveType::Red)};
    const GenericList<Objective> carpet = {Wanted(ObjectiveType::Carpet)};
    for (const auto& [name, flight, target, lowerDetectablePriority] : {
             Case{"something to rescue in a block", {{"%GPF", "GPGP", "PIPG"}, rescue}, "(1, 0)"},
             Case{"the block below a suitcase", {{"%SSF", "GPGP", "P1PG"}, rescue}, "(1, 0)"},
             Case{"what a suitcase stands on", {{"%SGF", "GPGP", "PGPG"}, rescue}, "(1, 1)"},
             Case{"an objective", {{"%PGF", "GPGP", "P1PG"}, rescue}, "(3, 2)"},
             Case{"a wanted colour in a block", {{"%PGP", "G1GK", "PJPG"}, colour}, "(1, 0)"},
             Case{
                 "where its carpet is missing", {{"%PGP", "G1GP", "PGPG"}, carpet, {"cccc", "cccc", "cc.c"}}, "(2, 0)"},
             Case{"a suitcase that has nothing to gain", {{"%SGP", "G1GP", "PPPG"}, rescue}, "(1, 1)", true},
             Case{"a block", {{"%PGP", "G1GP", "PGPG"}, carpet, {"..cc", "cccc", "cccc"}}, "(1, 1)"},
             Case{"where carpet is missing", {{"%PGP", "GPGP", "PGPG"}, carpet, {".ccc", "cccc", "cc.c"}}, "(2, 0)"},
             Case{"a booster, when there is nothing else", {{"%*"}, rescue}, "(1, 0)"},
         }) {
        TestLevel level = MakeButterflyLevel(flight);
        EXPECT_EQ(Targets(level, lowerDetectablePriority), target) << name;
    }
}

TEST(Butterfly, WeakBlocksGoFirst) {
    TestLevel level = MakeButterflyLevel(
        {.tiles = {"%PGP", "3P1P", "P1P2"}, .objectives = {Wanted(ObjectiveType::Rescue)}, .count = 4});
    const std::string targets = Targets(level);
    // The two blocks with one hit point are equal and may come in either order. The one with 2 at
    // (3, 0) and the one with 3 at (0, 1) have to follow in that order.
    EXPECT_TRUE(targets == "(2, 1)(1, 0)(3, 0)(0, 1)" || targets == "(1, 0)(2, 1)(3, 0)(0, 1)") << targets;
}

TEST(Butterfly, HitsALargeBlockNoMoreOftenThanItCanTake) {
    TestLevel level = MakeButterflyLevel(
        {.tiles = {"%PGP", "PLlP", "PllG"}, .objectives = {Wanted(ObjectiveType::Rescue)}, .count = 4});
    const std::string targets = Targets(level);
    int32_t hits = 0;
    // The block covers these four cells but can take two hits. Of four targets exactly two may lie
    // on it, and the others have to go elsewhere.
    for (const char* const cell : {"(1, 0)", "(2, 0)", "(1, 1)", "(2, 1)"})
        hits += targets.find(cell) != std::string::npos;
    EXPECT_EQ(hits, 2) << targets;
}

TEST(Butterfly, PrefersMudOnTheWayOfTheWater) {
    TestLevel level = MakeButterflyLevel({.tiles = {"wPt%", "####", "P1PG"},
                                          .objectives = {Wanted(ObjectiveType::Water)},
                                          .layers = {".m..", "....", "m..."},
                                          .count = 3});
    level.Board().WaterControl().Spread(); // finds the way
    // The mud at (1, 2) lies between source and drain and comes first. The mud at (0, 0) is off
    // the way and ranks even behind the block at (1, 0).
    EXPECT_EQ(Targets(level), "(1, 2)(1, 0)(0, 0)");
}

TEST(Butterfly, CountsDoubleOnADoubledTile) {
    TestLevel level = MakeButterflyLevel({.tiles = {"%PGP", "GPGP", "PGPG"}, .objectives = {}, .count = 3});
    level.Tile({0, 2})->SetObjectiveValue(2);
    const std::string targets = Targets(level);
    // Each target is written with one opening bracket. Three targets doubled by the objective
    // value of 2 make 6.
    EXPECT_EQ(std::count(targets.begin(), targets.end(), '('), 6);
}

TEST(Butterfly, ThoseOfOneLightningSpreadOut) {
    TestLevel level = MakeButterflyLevel(
        {.tiles = {"BB@%BB", "BRVCRV", "CVRVCR", "222222"}, .objectives = {Wanted(ObjectiveType::CaseFile)}});
    level.Swap({2, 3}, {3, 3});
    const std::string hits = level.Report({"BoosterHit"});
    int32_t blocksHit = 0;
    for (int32_t x = 0; x < 6; ++x) blocksHit += hits.find(Point(x, 0).ToString()) != std::string::npos;
    // The board has five blue tiles, and five different blocks of the six in the bottom row have
    // to be hit. Two butterflies on the same block would lower the number.
    EXPECT_EQ(blocksHit, 5) << hits;
}

TEST(Butterfly, PutsABoosterBesideATileThatWouldNotMakeWay) {
    TestLevel level = MakeButterflyLevel(
        {.tiles = {"PGPGP%", "GPGPG|", "PGPGPG", "GCGPGP", "PGPGPG"}, .objectives = {Wanted(ObjectiveType::Camera)}});
    level.Swap({5, 4}, {5, 3});
    const std::string created = level.Report({"TileCreated"});
    // The camera stands at (1, 1). The booster is created in the cell above it, from where a
    // vertical line still runs through the camera.
    EXPECT_NE(created.find("(1, 2) BoosterLineCleanerVertical"), std::string::npos) << created;
}

TEST(Butterfly, LeavesABlockThatSurvivesUnderTheBoostersItBrings) {
    TestLevel level = MakeButterflyLevel(
        {.tiles = {"PGPGP%", "GPGPG*", "PGPGPG", "GPGPGP", "5GPGPG"}, .objectives = {Wanted(ObjectiveType::CaseFile)}});
    level.Swap({5, 4}, {5, 3});
    // The block has to exist before its type and hit points can be read, so the test stops here
    // otherwise.
    ASSERT_TRUE(level.Tile({0, 0}));
    EXPECT_EQ(level.Tile({0, 0})->Type(), TileType::BlockDig);
    EXPECT_LT(level.Tile({0, 0})->HitPoints(), 5);
}

TEST(DamageRandom, HitsAShareOfTheBoardAndStays) {
    for (const int32_t percentage : {0, 10, 50}) {
        TestLevel level = MakeButterflyLevel({.tiles = {"PGPGPGP", "GPGDGPG", "PGPGPGP"}, .objectives = {}});
        auto* damage = level.Tile({3, 1})->GetComponent<DamageRandomComponent>();
        damage->SetTargetPercentage(percentage);
        BoosterChainResolver& chain = level.Board().BoosterChainResolver();
        chain.Add(damage, true);
        chain.Activate();
        const std::string hits = level.Report({"BoosterHit"});
        // The board has 21 cells and the share is rounded down: 10 percent gives 2 hits, 50
        // percent gives 10, and 0 percent none.
        EXPECT_EQ(std::count(hits.begin(), hits.end(), '('), 21 * percentage / 100);
        EXPECT_FALSE(level.Board().IsTileDisposed(level.Tile({3, 1})));
    }
}

} // namespace
} // namespace Core::GameShared
