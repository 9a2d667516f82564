/*
 * Hits tiles and layers directly, without a turn, and compares the report of events and the board
 * that is left. Events that one event causes are indented below it, so the expected text also
 * fixes what happens inside what. Hits only mark and collect objects; DisposeObjects then closes
 * the phase and removes them, which is why it comes before the report is read. The last test
 * spreads carpet instead and looks only at the layers.
 */
#include "core/board/model/layer_instance.h"
#include "core/mechanics/terrain/carpet.h"
#include "core/support/test_level.h"

#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

struct Hit {
    Point cell;
    int32_t damage = 1;
    MatchGroup group = MatchGroup::None;
    // What DamageTile must return for this hit.
    bool counts = true;
};

// One tile, the hits it takes one after the other, and everything that must have happened once
// they are disposed of.
struct Case {
    const char* name;
    CompositeGroupedTileType tile; // stands at (0, 1)
    std::vector<Hit> hits;
    std::vector<std::string> tiles; // after the hits and the disposal that follows
    std::string report;
    // Changes the rule for the type of the tile; if empty, the rules stay as they are.
    std::function<void(TileObjectConfig&)> rule = {};
};

// The frame has to be the first entry of the list and what it holds the second.
CompositeGroupedTileType Framed(TileType frame, TileType inside) {
    CompositeGroupedTileType tile(frame);
    tile.tiles.Add(GroupedTileType(inside));
    return tile;
}

// The tile takes as many hits as there are colours, one for each.
CompositeGroupedTileType WithItemGroups(TileType type, const GenericList<MatchGroup>& groups) {
    CompositeGroupedTileType tile(type, MatchGroup::None, groups.Count());
    tile.tiles[0].itemGroups = groups;
    return tile;
}

TEST(Damage, OfTiles) {
    const Hit hit{{0, 1}};
    // For a hit that must be turned away.
    const Hit refused{.cell = {0, 1}, .counts = false};
    // TileDamaged gives the id, the hits left, the colour, the points and the total. The block
    // with 3 hits goes to 2 and then, by a hit of 2, to 0, and each hit scores 50 whatever its
    // size. For the tile with two colours, the green hit returns true but reports nothing, and the
    // blue one leaves 1. In the bubble case the second hit comes before the disposal and is
    // refused, so the new tile 7 is still there.
    const std::vector<Case> cases = {
        {"single",
         {TileType::BlockDig, MatchGroup::None, 3},
         {hit, {{0, 1}, 2}},
         {".PG", "PGB"},
         "ScoreUpdated 50\n"
         "TileDamaged 1 2 None 50 50\n"
         "ScoreUpdated 100\n"
         "TileDamaged 1 0 None 50 100\n"
         "  TileCollected 1 0 100\n"
         "GroupActions\n"
         "  GridObjectDisposed 1\n"},
        {"2x2, hit through a part",
         CompositeGroupedTileType(TileType::Pie),
         {{{1, 0}}},
         {"..G", "..B"},
         "ScoreUpdated 50\n"
         "TileDamaged 1 0 None 50 50\n"
         "  TileCollected 1 0 50\n"
         "    GridObjectDisposed 3\n"
         "    GridObjectDisposed 2\n"
         "    GridObjectDisposed 4\n"
         "GroupActions\n"
         "  GridObjectDisposed 1\n"},
        {"the hit that breaks a frame spares what is inside",
         Framed(TileType::BubbleWrap, TileType::MatchableRed),
         {hit, refused},
         {"RPG", "PGB"},
         "ScoreUpdated 50\n"
         "TileDamaged 1 0 None 50 50\n"
         "  TileCollected 1 0 50\n"
         "    TileCreated 7 (0, 1) MatchableRed Red\n"
         "GroupActions\n"
         "  GridObjectDisposed 1\n"},
        {"collected at the end of the phase",
         CompositeGroupedTileType(TileType::BlockDig),
         {hit},
         {".PG", "PGB"},
         "ScoreUpdated 50\n"
         "TileDamaged 1 0 None 50 50\n"
         "TileCollected 1 0 50\n"
         "GroupActions\n"
         "  GridObjectDisposed 1\n",
         [](TileObjectConfig& rule) { rule.delayedCollect = true; }},
        {"only the colours it asks for",
         WithItemGroups(TileType::ColorCountBomb, {MatchGroup::Red, MatchGroup::Blue}),
         {{{0, 1}, 1, MatchGroup::Green}, {{0, 1}, 1, MatchGroup::Blue}},
         {"tPG", "PGB"},
         "ScoreUpdated 80\n"
         "TileDamaged 1 1 Blue 80 80\n"
         "GroupActions\n"},
        {"a booster stays until it has fired",
         CompositeGroupedTileType(TileType::BoosterBomb),
         {hit, refused},
         {"*PG", "PGB"},
         "ScoreUpdated 150\n"
         "TileDamaged 1 0 None 150 150\n"
         "  BoosterQueued 1\n"
         "GroupActions\n"},
        {"cannot be damaged",
         CompositeGroupedTileType(TileType::RescueItem),
         {refused},
         {"!PG", "PGB"},
         "GroupActions\n"},
    };
    for (const Case& test : cases) {
        SCOPED_TRACE(test.name);
        // This type covers four cells. The other three hold references, and a hit on (1, 0) must
        // reach the tile at (0, 1).
        const bool isLarge = test.tile.tiles[0].type == TileType::Pie;
        TestLevel level({.tiles = {isLarge ? "toG" : "tPG", isLarge ? "ooB" : "PGB"},
                         .tileLetters = {{'t', test.tile}, {'o', CompositeGroupedTileType(TileType::Reference)}},
                         .change = [&](TestLevel& setup) {
                             // The rule is changed before the level is played, and only for the
                             // type under test.
                             for (TileObjectConfig& rule : setup.rules.tiles)
                                 if (test.rule && rule.type == test.tile.tiles[0].type) test.rule(rule);
                         }});
        for (const Hit& hit : test.hits) {
            // The tile is looked up again for each hit, since the one before may have put another
            // in its place.
            EXPECT_EQ(level.Board().DamageTile(level.Tile(hit.cell), {.damage = hit.damage, .damageGroup = hit.group}),
                      hit.counts);
        }
        // Tiles that were collected are disposed of here. A booster that is only queued stays on
        // the board.
        level.Board().DisposeObjects();
        EXPECT_EQ(level.Report(), test.report);
        EXPECT_EQ(level.Tiles(), Rows(test.tiles));
    }
}

TEST(Damage, OfLayers) {
    const auto hitTwice = [](bool delayedCollect) {
        TestLevel level({.tiles = {"GP", "PG"}, .layers = {"D.", ".."}, .change = [&](TestLevel& setup) {
                             // A target of 5 keeps the objective open after this one layer.
                             setup.level.objectives = {{.type = ObjectiveType::Dust, .target = 5}};
                             for (LayerObjectConfig& rule : setup.rules.layers) rule.delayedCollect = delayedCollect;
                         }});
        // The same pointer serves all three hits, as the layer is disposed of only by
        // DisposeObjects below.
        LayerInstance* layer = level.Board().Grid().Get(0, 1)->TopLayer();
        level.Board().DamageLayer(layer, true);
        level.Board().DamageLayer(layer, true);
        level.Board().DamageLayer(layer, true); // it is gone
        level.Board().DisposeObjects();
        return level.Report();
    };
    // The third hit leaves no trace. The objective is indented here because the second hit itself
    // counts it.
    EXPECT_EQ(hitTwice(false), "ScoreUpdated 50\n"
                               "LayerDamaged 1 1 None 50 50\n"
                               "ScoreUpdated 100\n"
                               "LayerDamaged 1 0 None 50 100\n"
                               "  LayerCollected 1 0 100\n"
                               "  ObjectiveUpdated Dust 1 5\n"
                               "GroupActions\n"
                               "  GridObjectDisposed 1\n");
    // The player sees it go at once, the objective counts it at the end of the phase.
    EXPECT_EQ(hitTwice(true), "ScoreUpdated 50\n"
                              "LayerDamaged 1 1 None 50 50\n"
                              "ScoreUpdated 100\n"
                              "LayerDamaged 1 0 None 50 100\n"
                              "  LayerCollected 1 0 100\n"
                              "ObjectiveUpdated Dust 1 5\n"
                              "GroupActions\n"
                              "  GridObjectDisposed 1\n");
}

TEST(Damage, CarpetSpreadsOverWeakerCarpet) {
    const std::map<char, GenericList<LayerType>> letters = {{'1', {LayerType::DoubleCarpet1}},
                                                            {'2', {LayerType::DoubleCarpet2}}};
    // Uses a new level for each pair, so that no spread builds on another, and returns the letter
    // that cell (0, 0) has afterwards.
    const auto spread = [&](char present, LayerType carpet) {
        // The braces make a row of two letters; parentheses would take the first as a count.
        TestLevel level({.tiles = {"GP"}, .layers = {std::string{present, '.'}}, .layerLetters = letters});
        level.Board().SpreadCarpet(CarpetSpread{Point(1, 0), level.Board().Grid().Get(0, 0), carpet});
        return level.Layers()[0];
    };
    // One letter for each thing that can lie there, beginning with nothing. The results below keep
    // this order.
    const std::string cells = ".c12d";
    const auto spreadOverAll = [&](LayerType carpet) {
        std::string result;
        for (const char present : cells) result += spread(present, carpet);
        return result;
    };
    // Plain carpet covers the empty cell and replaces 1, but not 2 or dust.
    EXPECT_EQ(spreadOverAll(LayerType::Carpet), "ccc2d");
    EXPECT_EQ(spreadOverAll(LayerType::DoubleCarpet1), "1c12d");
    // The stronger double carpet still starts as 1 on an empty cell. It turns 1 into 2 and leaves
    // plain carpet alone.
    EXPECT_EQ(spreadOverAll(LayerType::DoubleCarpet2), "1c22d");
    // A layer type that is no carpet changes nothing.
    EXPECT_EQ(spreadOverAll(LayerType::Dust), cells);
}

} // namespace
} // namespace Core::GameShared
