/*
 * Plays short scenes on tiny boards to pin down how special tiles and layers behave: consumers,
 * detectors, frames, blocks of several cells, doublers and a few that act by themselves. A scene
 * sets up a TestLevel from rows of letters, then either swaps two tiles and lets the board settle
 * or hits single tiles directly on the board. The outcome is compared as printed tiles or as a
 * report of chosen events in their order. Rows are written from the top while y counts from the
 * bottom, so the last row is y 0.
 */
#include "core/board/control/grid_object_factory.h"
#include "core/board/model/layer_instance.h"
#include "core/board/model/tile_instance.h"
#include "core/mechanics/pieces/consumer.h"
#include "core/rules/goals/end_condition.h"
#include "core/support/test_level.h"

#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

using Composite = CompositeGroupedTileType;

// The list runs from the outside in: the frame comes first and the content is added behind it.
Composite Framed(TileType frame, TileType content) {
    Composite tile(frame);
    tile.tiles.Add(GroupedTileType(content));
    return tile;
}

Composite Consumer(const GenericList<Objective>& targets) {
    GroupedTileType consumer(TileType::BlockConsumer);
    consumer.consumes = targets;
    return Composite(consumer);
}

// Tests with exact results bring their own settings.
template<class Records, class Type> void SetComponent(Records& records, Type type, const ComponentConfig& component) {
    for (auto& record : records) {
        if (record.type != type) continue;
        for (ComponentConfig& other : record.components) {
            if (other.type == component.type) other = component;
        }
    }
}

// A move beside the tile in question, after which everything above the bottom row falls by one.
std::string TilesAfterAMatchBelow(TestLevel& level) {
    // With RRGR at the bottom the swap makes RRRG, so the first three columns lose their lowest
    // tile while the fourth keeps its height.
    level.Swap({2, 0}, {3, 0});
    return level.Tiles();
}

// Each pair of digits shows what the left and the right consumer still want after one more red has
// gone. With 1 and 2 the left one eats first (02), then the right one twice (01, 00), and the
// fourth red finds no taker. With 2 and 2 the first red at x 0 goes to the nearer left one (12),
// which then needs less and eats again (02).
TEST(Consumers, TheOneThatNeedsLeastEatsThenTheNearest) {
    const struct {
        const char* what;
        int32_t left; // what the consumer in the left corner wants
        int32_t right;
        int32_t visibleRows;
        std::string after; // each collected red tile, from the left
    } cases[] = {
        {"needs less", 1, 2, 0, "02 01 00 00"},
        {"nearer", 2, 2, 0, "12 02 01 00"},
        {"out of sight", 1, 2, 1, "12 12 12 12"},
    };
    for (const auto& example : cases) {
        TestLevel level({.tiles = {"RRRR", //
                                   "A##Z"},
                         .tileLetters = {{'A', Consumer({{ObjectiveType::Red, example.left}})},
                                         {'Z', Consumer({{ObjectiveType::Red, example.right}})}},
                         .change = [&](TestLevel& test) {
                             // One visible row leaves the consumers below it out of sight, so
                             // their counters stay at 1 and 2.
                             test.level.visibleHeight = example.visibleRows;
                             test.level.slideSteps = 2;
                         }});
        std::string after;
        for (int32_t x = 0; x < 4; ++x) {
            // The reds go one at a time, directly on the board and without a match, so each change
            // of a counter belongs to one tile.
            level.Board().DestroyTile(level.Tile({x, 1}), false);
            after += x == 0 ? "" : " ";
            for (const int32_t consumer : {0, 3}) {
                after += std::to_string(level.Tile({consumer, 0})->GetComponent<ConsumerComponent>()->Counter());
            }
        }
        EXPECT_EQ(after, example.after) << example.what;
    }
}

TEST(Consumers, OpenAfterTheCascadeAndTakeTheirNextTarget) {
    // The swap completes two lines at once, red in the bottom row and blue above it. The blues do
    // not count, because red is still the target when they go: the consumer asks for all 3 blue
    // afterwards.
    TestLevel level({.tiles = {"VPVPVP", //
                               "PVPVPV", "BRBPVP", "RBRBPA"},
                     .tileLetters = {{'A', Consumer({{ObjectiveType::Red, 3}, {ObjectiveType::Blue, 3}})}},
                     .change = [](TestLevel& test) {
                         // 15 percent of 24 cells are 3.6, which is cut down to 3 hits.
                         SetComponent(test.rules.tiles, TileType::BlockConsumer,
                                      {ComponentType::Consumer, {{"damageRandomPercentage", "15"}}});
                     }});
    level.Swap({1, 0}, {1, 1});
    // 15 percent of the board are three cells.
    EXPECT_EQ(level.Report({"TileConsumed", "CascadeStarted", "BoosterHit", "ConsumerTargetChanged"}),
              "TileConsumed 19 24\n"
              "TileConsumed 14 24\n"
              "TileConsumed 21 24\n"
              "CascadeStarted\n"
              "BoosterHit 24 DamageRandom (2, 1)\n"
              "BoosterHit 24 DamageRandom (1, 0)\n"
              "BoosterHit 24 DamageRandom (5, 3)\n"
              "ConsumerTargetChanged 24 Blue 3\n"
              "CascadeStarted\n"
              "CascadeStarted\n");
}

TEST(Detectors, AGateHasEdgesOnItsInside) {
    const TestLevel level({.tiles = {"...", //
                                     "...", "..."},
                           .layers = {"TTT", //
                                      "T.T", "T.T"},
                           .layerLetters = {{'T', {LayerType::Detector}}}});
    // An edge faces the open middle or the lower end of a leg, and the outer sides and the top get
    // none. The cell (0, 1) has the empty (1, 1) to its right, hence right, and a detector
    // diagonally above that, hence topRightCorner.
    const struct {
        Point cell;
        GridObjectEdges edges;
    } cases[] = {
        {{0, 2}, {}},
        {{1, 2}, {.bottom = true}},
        {{0, 1}, {.right = true, .topRightCorner = true}},
        {{2, 1}, {.left = true, .topLeftCorner = true}},
        {{0, 0}, {.right = true, .bottom = true, .bottomLeftCorner = true, .bottomRightCorner = true}},
        {{2, 0}, {.left = true, .bottom = true, .bottomLeftCorner = true, .bottomRightCorner = true}},
    };
    for (const auto& example : cases) {
        EXPECT_EQ(level.Board().Grid().Get(example.cell)->Layers()[0]->Edges(), example.edges)
            << example.cell.ToString();
    }
}

TEST(Detectors, CatchSuitcasesAndOpenWhatHoldsThem) {
    // The last word of a crossing is true for a suitcase, even one inside a box, and false for a
    // plain colour. In the first case the board loses a P along with the suitcase, and the V of
    // the left column slides over into the gap.
    const struct {
        const char* what;
        Composite tile;
        std::string after;
        std::string report;
    } cases[] = {
        {"suitcase, which sends out a projectile and goes", Composite(TileType::DetectableSuitcase),
         Rows({"...P", "..VP", "BVBG", "PVPG"}),
         "TileCrossedDetector 7 6 true\nTileCreated 18 (1, 1) SuitcaseProjectile\nTileCrossedDetector 1 6 false\n"},
        {"box with a suitcase", Framed(TileType::CascadingBox, TileType::DetectableSuitcase),
         Rows({"...P", "VPVP", "BDBG", "PVPG"}),
         "TileCrossedDetector 7 6 true\nTileCreated 18 (1, 1) DetectableSuitcase\n"},
        {"colour", Composite(TileType::MatchableGreen), Rows({"...P", "VPVP", "BGBG", "PVPG"}),
         "TileCrossedDetector 7 6 false\n"},
    };
    for (const auto& example : cases) {
        // D is not on the starting board. It gives the suitcase that leaves the box a letter in
        // the printed result.
        TestLevel level({.tiles = {"VPVP", //
                                   "BSBP", "PVPG", "RRGR"},
                         .layers = {"....", //
                                    ".T..", "....", "...."},
                         .tileLetters = {{'S', example.tile}, {'D', Composite(TileType::DetectableSuitcase)}},
                         .layerLetters = {{'T', {LayerType::Detector}}}});
        EXPECT_EQ(TilesAfterAMatchBelow(level), example.after) << example.what;
        EXPECT_EQ(level.Report({"TileCrossedDetector", "TileCreated"}), example.report) << example.what;
    }
}

TEST(Frames, LetTheirContentSurviveTheHit) {
    // The line of reds lies right below the frame and hits it once, which takes the frame and
    // spares the content. A green then falls like any tile. The block stays at (1, 1), so V slides
    // in beneath it from the left and P takes the place of V. The bulb leaves as well, so P falls
    // two cells.
    const struct {
        const char* what;
        TileType content;
        std::string after;
    } cases[] = {
        {"colour", TileType::MatchableGreen, Rows({"...P", "VPVP", "BGBG"})},
        {"block", TileType::BlockDig, Rows({"...P", "PxVP", "BVBG"})},
        {"light bulb, which is collected at once", TileType::LightBulb, Rows({"...P", "V.VP", "BPBG"})},
    };
    for (const auto& example : cases) {
        TestLevel level({.tiles = {"VPVP", //
                                   "BFBP", "RRGR"},
                         .tileLetters = {{'F', Framed(TileType::BubbleWrap, example.content)}}});
        EXPECT_EQ(TilesAfterAMatchBelow(level), example.after) << example.what;
    }
}

// Red would complete a line with the two tiles on the left and green with those on the right, so
// three colours remain. Thirty seeds have to bring up each of them.
TEST(Frames, ARandomTileInsideCompletesNoLine) {
    std::set<TileType> types;
    for (int32_t seed = 1; seed <= 30; ++seed) {
        const TestLevel level({.tiles = {"RRFGG"},
                               .tileLetters = {{'F', Framed(TileType::Chain, TileType::MatchableRandom)}},
                               .change = [&](TestLevel& test) { test.session.randomSeed = seed; }});
        const TileInstance* frame = level.Tile({2, 0});
        types.insert(frame->Child()->type);
        // The frame takes part in matches with the colour of its content.
        EXPECT_EQ(frame->Group(), GridObjectFactory::GroupFromTileType(frame->Child()->type));
    }
    EXPECT_EQ(types, (std::set{TileType::MatchableBlue, TileType::MatchablePurple, TileType::MatchableViolet}));
}

TEST(Frames, StayEmptyWhenEveryTileIsUsedUp) {
    for (const TileType content : {TileType::MatchableRandom, TileType::MatchableRandomNonMatching}) {
        const TestLevel level(
            {.tiles = {"RFG"}, .tileLetters = {{'F', Framed(TileType::Chain, content)}}, .change = [](TestLevel& test) {
                 // A total limit of 0 leaves no tile to choose from, so the frame is built around
                 // nothing.
                 for (RandomTileGroup& group : *test.level.tileGroups)
                     for (AllowedNewTile& allowed : group.tiles) allowed.totalLimit = 0;
             }});
        // The hit takes the chain away, and an empty cell shows that there was no content to set
        // free.
        level.Board().DamageTile(level.Tile({1, 0}));
        level.Board().DisposeObjects();
        EXPECT_EQ(level.Tiles(), "R.G\n");
    }
}

TEST(TilePathBlocks, ThatArePartsOfEachOtherAreAnError) {
    const TestLevel level({.tiles = {"xx"}});
    // Each tile names the other as the one it belongs to, so following the references would go
    // round forever. ResolveTile has to notice this and throw.
    level.Tile({0, 0})->SetReference(level.Tile({1, 0})->Id());
    level.Tile({1, 0})->SetReference(level.Tile({0, 0})->Id());
    EXPECT_THROW(level.Board().ResolveTile(level.Tile({0, 0})), Exception);
}

TEST(TilePathBlocks, GoWhenEveryPieceHasHadItsHit) {
    GroupedTileType block(TileType::CustomShapeBlocker, MatchGroup::None, 2);
    // The block at (0, 0) and the two cells of its path make three pieces.
    block.path = {{1, 0}, {1, 1}};
    const GroupedTileType piece(TileType::CustomShapeBlockerPath, MatchGroup::None, 2);
    TestLevel level({.tiles = {"RPR", //
                               "HPG"},
                     .tileLetters = {{'H', Composite(block)}, {'P', Composite(piece)}}});
    const auto hit = [&](Point cell) {
        // The engine takes no step here, so nothing falls and the text shows the bare effect of
        // the hit.
        level.Board().DamageTile(level.Tile(cell), {.giveScore = false});
        return level.Tiles();
    };
    const std::string before = level.Tiles();
    EXPECT_EQ(hit({1, 0}), before);
    EXPECT_FALSE(level.Tile({1, 0})->IsValidDamageTarget());
    // A second hit on the same piece does not count. After the next one there have been three hits
    // but just two pieces are done, so the block still stands.
    EXPECT_EQ(hit({1, 0}), before);
    EXPECT_EQ(hit({0, 0}), before);
    // The last piece takes its hit, and the three cells empty together.
    EXPECT_EQ(hit({1, 1}), Rows({"R.R", //
                                 "..G"}));
}

TEST(Doublers, WorkOnWhatStandsInTheirCell) {
    TestLevel level({.tiles = {"RCx"},
                     .layers = {"2.."},
                     .tileLetters = {{'C', Framed(TileType::Chain, TileType::MatchableGreen)}},
                     .layerLetters = {{'2', {LayerType::Doubler}}}});
    LayerInstance* doubler = level.Board().Grid().Get(0, 0)->Layers()[0];
    std::string values;
    for (int32_t x = 0; x < 3; ++x) {
        // The doubler visits the colour, the chain and the block in turn. Each time all three
        // tiles are read, so a value left behind in the previous cell would show.
        doubler->MoveTo(level.Board().Grid().Get(x, 0));
        for (int32_t i = 0; i < 3; ++i) {
            const TileInstance* tile = level.Tile({i, 0});
            // The first digit is the value of the tile itself, the second that of its content. In
            // the middle round 12 stands for the chain and the green inside it, and in the last
            // round the block stays at 11.
            values += " " + std::to_string(tile->ObjectiveValue()) + std::to_string(tile->ChildObjectiveValue());
        }
        values += ";";
    }
    EXPECT_EQ(values, " 21 11 11; 11 12 11; 11 11 11;"); // the chain counts once, what it holds twice
}

TEST(TileBehaviours, CountRewardAndRemoveByThemselves) {
    TestLevel level({.tiles = {"VPVP", //
                               "LCBP", //
                               "GGRG"},
                     .layers = {"....", //
                                "....", //
                                "...F"},
                     .tileLetters = {{'L', Composite(TileType::Locket)}, {'C', Composite(TileType::Camera)}},
                     .layerLetters = {{'F', {LayerType::Flipboard}}},
                     .change = [](TestLevel& test) {
                         // Removal works with this spelling, so the letter case need not follow
                         // MatchableRed.
                         SetComponent(test.rules.layers, LayerType::Flipboard,
                                      {ComponentType::AutoRemover, {{"color", "matchableRED"}}});
                         // Equal bounds and a probability of 1 make the reward exactly 7 coins.
                         test.economy.gameplayRewardConfigs = {
                             {GameplayRewardSource::TreasureBox,
                              {{.type = "Coins", .probability = 1, .minAmount = 7, .maxAmount = 7}}}};
                         // One picture out of three leaves the level unfinished, so the board can
                         // settle.
                         test.level.objectives = {{.type = ObjectiveType::Camera, .target = 3}};
                     }});
    // The red tile goes from the corner as soon as it has come there.
    EXPECT_EQ(TilesAfterAMatchBelow(level), Rows({"....", //
                                                  "PCP.", //
                                                  "VVBP"}));
    EXPECT_EQ(level.Report({"TreasureCollected", "ObjectiveUpdated"}),
              "TreasureCollected Coins 7\nObjectiveUpdated Camera 1 3\n");
}

// The reward fills the board, but the match that has opened the locket still counts.
TEST(TileBehaviours, ARewardLeavesTheMatchAlone) {
    TestLevel level({.tiles = {"VPVPB", //
                               "LBPVP", //
                               "RRGRG"},
                     .tileLetters = {{'L', Composite(TileType::Locket)}},
                     .change = [](TestLevel& test) {
                         test.LetLocketsFillTheBoard();
                         // A target of 9 stays out of reach for this match, so the level does not
                         // end before the count is read.
                         test.level.objectives = {{.type = ObjectiveType::Red, .target = 9}};
                     }});
    // The swap lines up three reds at the bottom, and the leftmost lies right under the locket.
    level.Swap({2, 0}, {3, 0});
    EXPECT_EQ(level.Engine().GetObjectiveStatus(ObjectiveType::Red)->current, 3);
}

} // namespace
} // namespace Core::GameShared
