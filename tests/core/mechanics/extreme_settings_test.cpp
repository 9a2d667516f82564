// Delivered rules and levels may hold any number. The board still comes to rest, or the error names its reason.

#include "core/board/model/layer_instance.h"
#include "core/board/model/tile_instance.h"
#include "core/board/runtime/enum_text.h"
#include "core/mechanics/terrain/conveyor_belt.h"
#include "core/rules/goals/game_stats.h"
#include "core/support/test_level.h"

#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

// Looks through the components of the type for the key, wherever it stands, and fails when it is
// found nowhere. Without that check a renamed key would leave the delivered value in force and the
// tests would pass without an extreme one. The assertion leaves this function but not its caller.
void SetEverywhere(StaticConfiguration& rules, TileType type, std::string_view key, int32_t value) {
    int32_t found = 0;
    for (TileObjectConfig& tile : rules.tiles) {
        if (tile.type != type) continue;
        for (ComponentConfig& component : tile.components) {
            for (KeyValue& setting : component.config) {
                if (setting.key != key) continue;
                setting.value = std::to_string(value);
                ++found;
            }
        }
    }
    ASSERT_GT(found, 0);
}

// Returns the message, or "none" when nothing was thrown, so one comparison covers success and
// failure. Other kinds of exceptions pass through and fail the test.
std::string ErrorOf(const std::function<void()>& action) {
    try {
        action();
    } catch (const Exception& error) {
        return error.what();
    }
    return "none";
}

TEST(ExtremeSettings, APieceThatGoesOffLetsTheBoardRest) {
    const struct {
        TileType type;
        const char* key;
    } cases[] = {
        {TileType::BoosterLineCleanerHorizontal, "activationDelay"},
        {TileType::BoosterBomb, "activationDelay"},
        {TileType::BoosterBomb, "secondActivationDelay"},
        {TileType::BoosterLightning, "hitDelaySteps"},
        {TileType::BoosterButterfly, "count"},
        {TileType::BoosterButterfly, "explodeDelaySteps"},
        {TileType::BoosterButterfly, "hitDelaySteps"},
        {TileType::TNT, "radius"},
        {TileType::InflatingBalloon, "activationDelay"},
        {TileType::InflatingBalloon, "effectRange"},
        {TileType::BlockConsumer, "damageRandomPercentage"},
        {TileType::BlockConsumer, "hitDelaySteps"},
    };
    for (const auto& example : cases) {
        // Both ends of the range are tried, since adding to the largest number or negating the
        // smallest one overflows 32 bits.
        for (const int32_t value : {INT32_MAX, INT32_MIN}) {
            SCOPED_TRACE(EnumText(example.type) + " " + example.key + " " + std::to_string(value));
            GroupedTileType piece(example.type);
            // Needed by the consumer, which has to be fed before it goes off; the swap below
            // clears three red tiles right beside it.
            piece.consumes = {{ObjectiveType::Red, 3}};
            TestLevel level(
                {.tiles = {"VPVPV", //
                           "BRBPG", //
                           "RBRAP"},
                 .layers = {".....", ".....", "...2."}, // so that a booster fires twice
                 .tileLetters = {{'A', CompositeGroupedTileType(piece)}},
                 .layerLetters = {{'2', {LayerType::Doubler}}},
                 .change = [&](TestLevel& test) { SetEverywhere(test.rules, example.type, example.key, value); }});
            const bool isTapped = level.Tile({3, 0})->Tile()->CanTriggerByTap();
            // Pieces that react to a tap are tapped. For the others the swap brings red down to
            // (1, 0), which completes the red row from (0, 0) to (2, 0) next to the piece at (3,
            // 0).
            EXPECT_EQ(ErrorOf([&] { isTapped ? level.Tap({3, 0}) : level.Swap({1, 0}, {1, 1}); }), "none");
            // A board that stayed quiet would also give "none", so the report has to show that a
            // chain has run.
            EXPECT_NE(level.Report({"BoosterChain"}), "");
        }
    }
}

TEST(ExtremeSettings, AButterflyOfAnyMultiplierHitsAllThereIs) {
    TestLevel level({.tiles = {"%PVPV"}, .change = [](TestLevel& test) {
                         SetEverywhere(test.rules, TileType::BoosterButterfly, "count", INT32_MAX);
                         // The count and the multiplier are both at the maximum, so their product
                         // would not fit into 32 bits. The id has to be the same in the rules and
                         // in the session for the booster to be found.
                         test.rules.preGameBoosters.Add({.id = "Swarm", .butterflyMultiplier = INT32_MAX});
                         test.session.preGameBoosters = {{"Swarm", PreGameBooster::Source::Reward}};
                     }});
    level.Tap({0, 0});
    // There are far more hits than tiles, so the whole row ends up empty.
    EXPECT_EQ(level.Tiles(), ".....\n");
}

TEST(ExtremeSettings, ABeltThatPointsFarAwayComesFromTheOtherSide) {
    // INT32_MIN has no positive counterpart in 32 bits. Its neighbour INT32_MIN + 1 has one, which
    // puts both sides of that border under test.
    for (const int32_t outX : {INT32_MIN, INT32_MIN + 1, INT32_MAX}) {
        ConveyorBelt belt{.flowTiles = {{.x = 3, .y = 0, .outX = outX, .outY = 0}}};
        belt.BuildFlow();
        // The way in has to lie opposite the way out: with a negative outX, inX is positive, and
        // with INT32_MAX it is not.
        EXPECT_EQ(belt.flowTiles[0].inX > 0, outX < 0) << outX;
    }
}

TEST(ExtremeSettings, TheBonusOfCollectiblesIsDrawnOrRefused) {
    const struct {
        // The two numbers of a pair are equal, so the amount shows which entry was drawn. Entries
        // with a negative weight must not be drawn or spoil the sum, which leaves 5 in the first
        // case. In the last, 2147483647 twice plus 3 is 4294967297, which is 1 more than 32 bits
        // can count.
        GenericList<MetaCollectibleSpawnFallback> fallbacks;
        int64_t amount; // 0: refused
    } cases[] = {
        {{{{1, 1}, INT32_MIN}, {{2, 2}, INT32_MIN}, {{5, 5}, 1}}, 5},
        {{{{INT32_MAX, INT32_MAX}, 1}}, INT32_MAX},
        {{{{1, 1}, INT32_MAX}, {{2, 2}, INT32_MAX}, {{5, 5}, 3}}, 0}, // would wrap to a weight of 1
    };
    for (const auto& example : cases) {
        TestLevel level({.tiles = {"RRB", "GPR"}, .change = [&](TestLevel& test) {
                             test.economy.metaCollectibleSpawnConfigs = {
                                 {.type = "Token", .min = 1, .belowMinFallbacks = example.fallbacks}};
                             test.session.validMetaCollectibles = {"Token"};
                             test.level.objectives = {{ObjectiveType::Red, 3}};
                         }});
        if (example.amount == 0) {
            // The level loads without complaint; the error comes with the swap that completes the
            // three red tiles of the objective.
            EXPECT_THROW(level.Swap({2, 0}, {2, 1}), Exception);
            continue;
        }
        level.Swap({2, 0}, {2, 1});
        EXPECT_EQ(level.Engine().GameStats().metaCollectiblesCollected,
                  (GenericList<ConsumableBalance>{{"Token", example.amount}}));
    }
}

TEST(ExtremeSettings, AComponentOnTheWrongKindOfPieceIsRefused) {
    // The parameters are generic, so one helper serves both tiles and layers. The added component
    // has no configuration.
    const auto give = [](auto& pieces, auto type, ComponentType component) {
        for (auto& piece : pieces)
            if (piece.type == type) piece.components.Add({.type = component});
    };
    // The exception is expected from building the level, before any move is made.
    EXPECT_EQ(ErrorOf([&] {
                  TestLevel({.tiles = {"RGB"}, .change = [&](TestLevel& test) {
                                 give(test.rules.tiles, TileType::MatchableRed, ComponentType::Blinder);
                             }});
              }),
              "No component for tiles: Blinder");
    EXPECT_EQ(ErrorOf([&] {
                  TestLevel({.tiles = {"RGB"}, .layers = {"d.."}, .change = [&](TestLevel& test) {
                                 give(test.rules.layers, LayerType::Dust, ComponentType::BoosterBomb);
                             }});
              }),
              "No component for layers: BoosterBomb");
}

TEST(Rings, AHoseThatLeadsToItsOwnHeadDoesNotLoad) {
    const struct {
        GenericList<Point> left;
        GenericList<Point> right;
        const char* error;
    } cases[] = {
        {{{1, 0}}, {{2, 0}}, "none"},
        {{{0, 0}, {1, 0}}, {{2, 0}}, "Shrinking tile path leads back to its own head"},
        {{{3, 0}, {1, 0}}, {{0, 0}, {2, 0}}, "Shrinking tile path leads back to its own head"},
    };
    // The path belongs to the head, and the cells between the heads are hose ends. Each head can
    // thus be given a path of its own on the same board.
    const auto hose = [](const GenericList<Point>& path) {
        GroupedTileType head(TileType::FireHose);
        head.path = path;
        return CompositeGroupedTileType(head);
    };
    // The heads stand at (0, 0) and (3, 0). In the second case the left path contains its own
    // head. In the third each path passes through the head of the other, so the ring closes only
    // over both of them, and following a single path would not reveal it.
    for (const auto& example : cases) {
        const TestLevel::Setup setup{.tiles = {"AeeZ"},
                                     .tileLetters = {{'A', hose(example.left)},
                                                     {'Z', hose(example.right)},
                                                     {'e', CompositeGroupedTileType(TileType::FireHoseEnd)}}};
        EXPECT_EQ(ErrorOf([&] { TestLevel level(setup); }), example.error);
    }
}

TEST(Rings, LayersThatArePartsOfEachOtherAreAnError) {
    const TestLevel level({.tiles = {"GP"}, .layers = {"dd"}});
    LayerInstance* left = level.Board().Grid().Get(0, 0)->TopLayer();
    LayerInstance* right = level.Board().Grid().Get(1, 0)->TopLayer();
    // A single reference is fine and leads from the left layer to the right one. Once the right
    // one refers back, following the references would go round without end, so the resolver has to
    // notice the ring and report it.
    left->SetReference(right->Id());
    EXPECT_EQ(level.Board().ResolveLayer(left), right);
    right->SetReference(left->Id());
    EXPECT_EQ(ErrorOf([&] { level.Board().ResolveLayer(left); }), "Layers are parts of each other");
}

} // namespace
} // namespace Core::GameShared
