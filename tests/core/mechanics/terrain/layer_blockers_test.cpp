/*
 * Hits layers that block or cover cells and compares the board that is left, where '.' is a cell
 * without a layer. Blinds, wall edges and reveals are damaged directly through the board, while
 * boosters, matches and carpet lines start from a tap or a swap. HitLayer turns repeated hits into
 * one line of text, so a table row can state the outcome of each step. The hose test works on
 * tiles instead and keeps charging apart from shrinking.
 */
#include "core/board/config/match_config.h"
#include "core/board/model/layer_instance.h"
#include "core/board/model/tile_instance.h"
#include "core/mechanics/paths/shrinking_tile_path.h"
#include "core/mechanics/pieces/blinders.h"
#include "core/mechanics/terrain/carpet.h"
#include "core/support/test_level.h"

#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

const std::map<char, GenericList<LayerType>> Blinds = {
    {'h', {LayerType::BlindersHz}}, {'H', {LayerType::BlindersHzRoot}}, {'i', {LayerType::BlindersHzInv}},
    {'v', {LayerType::BlindersVt}}, {'V', {LayerType::BlindersVtRoot}}, {'u', {LayerType::BlindersVtInv}},
};

// Hits the layer of one cell again and again; the board of each time in one line.
std::string HitLayer(TestLevel& level, Point cell, int32_t times) {
    std::string boards;
    for (int32_t i = 0; i < times; ++i) {
        // A cell may have run out of layers; the hit is skipped then, but the board is still
        // written down.
        if (LayerInstance* layer = level.Board().Grid().Get(cell)->TopLayer()) level.Board().DamageLayer(layer, false);
        std::string board = level.Layers();
        // Drops the last line break, so a row of four takes five characters with its space.
        board.pop_back();
        boards += board + " ";
    }
    return boards;
}

TEST(Blinders, AnyHitTakesTheFreeEndAndTheRootGoesLast) {
    struct Case {
        const char* blind;
        Point hit;
        const char* boards;
    };
    // A gap or a second root ends a blind: in H.hh the pair on the right stays, and in HhHh the
    // hits at x = 0 leave the second Hh alone. In iiH. the root is on the right, so the free end
    // is x = 0.
    for (const auto& [blind, hit, boards] : {
             Case{"Hhhh", {1, 0}, "Hhh. Hh.. H... "},
             Case{"Hhhh", {0, 0}, "Hhh. Hh.. H... .... "},
             Case{"iiH.", {1, 0}, ".iH. ..H. "},
             Case{"iHh.", {0, 0}, ".Hh. "}, // the older neighbour decides which way it hangs
             Case{"H.hh", {0, 0}, "..hh "},
             Case{"HhHh", {0, 0}, "H.Hh ..Hh "},
         }) {
        TestLevel level({.tiles = {"GPGP"}, .layers = {blind}, .layerLetters = Blinds});
        // Five characters for each board give the number of hits: the 15 of the first case make
        // three.
        EXPECT_EQ(HitLayer(level, hit, static_cast<int32_t>(std::string(boards).size()) / 5), boards) << blind;
    }
}

TEST(Walls, OnlyHitsAcrossTheirEdgeDamageThem) {
    using Direction = MatchConfig::Direction;
    struct Case {
        Direction direction;
        std::vector<std::string> left;
    };
    // The cell in the middle has a wall on each side, and there is one more that no hit on it crosses.
    for (const auto& [direction, left] : {
             Case{Direction::Horizontal, {".b.", ".b.", "L.."}},
             Case{Direction::Vertical, {"...", ".LL", "L.."}},
             Case{Direction::AnyDirection, {"...", "...", "L.."}},
         }) {
        TestLevel level({.tiles = {"GPG", "PGP", "GPG"},
                         .layers = {".b.", ".XL", "L.."},
                         .layerLetters = {{'L', {LayerType::ThreadWallVtLeft}},
                                          {'b', {LayerType::ThreadWallHzBottom}},
                                          {'X', {LayerType::ThreadWallHzBottom, LayerType::ThreadWallVtLeft}}}});
        level.Board().DamageWallsAroundCell(level.Board().Grid().Get(1, 1), nullptr, direction);
        EXPECT_EQ(level.Layers(), Rows(left));
    }
}

TEST(Walls, BoostersDamageOnlyThoseTheyBreakThrough) {
    struct Case {
        char booster;
        std::vector<std::string> left;
    };
    // '-' takes the two L in its row and '|' the b in the middle. The L at (1, 0) and (1, 2) run
    // along the way of '|', so it does not cross them.
    for (const auto& [booster, left] : {
             Case{'-', {"bLb", ".b.", "bLb"}},
             Case{'|', {"bLb", "L.L", "bLb"}},
             Case{'@', {"bLb", "LbL", "bLb"}},
         }) {
        TestLevel level(
            {.tiles = {"GPG", std::string("P") + booster + "P", "GPG"},
             .layers = {"bLb", "LbL", "bLb"},
             .layerLetters = {{'L', {LayerType::ThreadWallVtLeft}}, {'b', {LayerType::ThreadWallHzBottom}}}});
        level.Tap({1, 1});
        EXPECT_EQ(level.Layers(), Rows(left)) << booster;
    }
}

TEST(Layers, ALargeOneBreaksOnceUnderAMatchOnAllItsCells) {
    // The layer is drawn at (0, 0) alone; its width of 3 spreads it over the row in which the swap
    // lines up three R.
    TestLevel level({.tiles = {"GPR", "RRG"}, .layers = {"...", "d.."}, .change = [](TestLevel& test) {
                         for (LayerObjectConfig& layer : test.rules.layers)
                             if (layer.type == LayerType::Dust) layer.width = 3;
                     }});
    level.Swap({2, 1}, {2, 0});
    EXPECT_EQ(level.Layers(), Rows({"...", "..."}));
}

TEST(Carpets, ALineCarriesOnTheStrongestItHasMet) {
    TestLevel level({.tiles = {"-GPGPG"}, .layers = {"e..c.."}, .layerLetters = {{'e', {LayerType::DoubleCarpet1}}}});
    // The line picks up e at x = 0 and lays it as far as x = 2; from x = 3 on the stronger c takes
    // over.
    level.Tap({0, 0});
    EXPECT_EQ(level.Layers(), "eeeccc\n");
}

TEST(Carpets, TheStrongerOneWins) {
    const auto stronger = [](LayerType a, LayerType b) { return Carpet::GetCarpetSpreadPrecedence(a, b); };
    // From weak to strong the order is DoubleCarpet1, DoubleCarpet2, Carpet. Dust does not win
    // even against None.
    EXPECT_EQ(stronger(LayerType::DoubleCarpet1, LayerType::DoubleCarpet2), LayerType::DoubleCarpet2);
    EXPECT_EQ(stronger(LayerType::Carpet, LayerType::DoubleCarpet2), LayerType::Carpet);
    EXPECT_EQ(stronger(LayerType::DoubleCarpet1, LayerType::Dust), LayerType::DoubleCarpet1);
    EXPECT_EQ(stronger(LayerType::None, LayerType::Dust), LayerType::None);
}

TEST(Carpets, ArriveFromTheNeighbourTowardsTheirOrigin) {
    // The results fit a straight line back to the origin: from (3, 1) it passes x = 2 at height
    // 2/3, which rounds to 1, and from (3, 2) at 4/3, also 1. The origin has no cell before it and
    // gives (-1, -1).
    for (const auto& [sample, from] : {
             std::pair{Point(3, 0), Point(2, 0)},
             std::pair{Point(3, 1), Point(2, 1)},
             std::pair{Point(3, 2), Point(2, 1)},
             std::pair{Point(1, 1), Point(0, 0)},
             std::pair{Point(-2, 1), Point(-1, 0)},
             std::pair{Point(0, 0), Point(-1, -1)},
         }) {
        EXPECT_EQ(Carpet::ResolveFrom(Point(0, 0), sample), from) << sample.ToString();
    }
}

TEST(Reveals, AreCollectedWithTheLastLayerThatHidesThem) {
    TestLevel level(
        {.tiles = {"GPG"}, .layers = {"rmd"}, .layerLetters = {{'r', {LayerType::Reveal2x1, LayerType::Dust}}}});
    EXPECT_EQ(HitLayer(level, {2, 0}, 1), "dm. ");
    // The dust is gone, but the reveal is two cells wide and m still hides its other half. Bare,
    // it has no letter in the map and is drawn as '?'.
    EXPECT_EQ(HitLayer(level, {0, 0}, 1), "?m. ");
    level.Report();
    EXPECT_EQ(HitLayer(level, {1, 0}, 1), "... ");
}

TEST(ShrinkingPaths, EveryChargePullsTheEndOneCellNearer) {
    CompositeGroupedTileType hose(TileType::FireHose);
    hose.tiles[0].path = {{1, 0}, {2, 0}, {3, 0}};
    TestLevel level({.tiles = {"FffeG"},
                     .tileLetters = {{'F', hose},
                                     {'f', CompositeGroupedTileType(TileType::FireHosePath)},
                                     {'e', CompositeGroupedTileType(TileType::FireHoseEnd)}}});
    const auto shrink = [&] {
        const bool hasShrunk = level.Board().ShrinkingControl().UpdateShrinkingTiles();
        return (hasShrunk ? "" : "still ") + level.Tiles();
    };
    // Nothing is charged yet, so UpdateShrinkingTiles returns false and the board stays.
    EXPECT_EQ(shrink(), "still FffeG\n");
    // A hit on the path counts for its head.
    level.Board().DamageTile(level.Tile({2, 0}), {.giveScore = false});
    level.Board().DamageTile(level.Tile({0, 0}), {.giveScore = false});
    // Two charges were waiting and one update spends both: the end moves from x = 3 to x = 1. The
    // next charge pulls it into the head, and both are gone.
    EXPECT_EQ(shrink(), "Fe..G\n");
    level.Board().DamageTile(level.Tile({0, 0}), {.giveScore = false});
    EXPECT_EQ(shrink(), "....G\n");
}

} // namespace
} // namespace Core::GameShared
