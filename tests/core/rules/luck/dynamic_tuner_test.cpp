/*
 * Checks how DynamicTuner lowers the weights of colours that no objective wants. A rule and a
 * player's state decide on a number of steps, each step takes 10 off a weight, and the colours are
 * used up one after the other within the limits of the configuration. The tuning at level start is
 * called directly on a copy of the tile groups, while the tuning during play runs through events
 * on the groups of a real engine. The last test covers how the state itself is made from the time
 * of the last purchase.
 */
#include "core/board/config/core_configuration.h"
#include "core/board/control/grid_object_factory.h"
#include "core/meta/rewards/purchases.h"
#include "core/rules/goals/game_stats.h"
#include "core/rules/luck/dynamic_tuner.h"
#include "core/support/test_host.h"
#include "core/support/test_level.h"

#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

using Trigger = DynamicTunerTrigger;

// The order matters: the tuner goes through the colours from the front, and the expected weights
// are listed in this order. Red is the colour that the objective wants.
const GenericList<TileType> AllColours = {TileType::MatchableViolet, TileType::MatchablePurple,
                                          TileType::MatchableOrange, TileType::MatchableGreen,
                                          TileType::MatchableBlue,   TileType::MatchableRed};

// With these limits at least three colours keep their full weight, and a colour that is only
// partly lowered keeps at least 20. Lowering it all the way to 0 is allowed.
CoreConfiguration RulesOf(const DynamicTunerRule& rule) {
    CoreConfiguration config;
    config.dynamicTuner = {
        .decrementStep = 10, .rules = {rule}, .limits = {.minUntunedMatchables = 3, .minMatchableWeight = 20}};
    return config;
}

// A level that wants red tiles and has two equal groups of colours, each of weight 100.
void UseColours(LevelConfiguration& level, const GenericList<TileType>& colours) {
    level.objectives = {{.type = ObjectiveType::Red, .target = 9}};
    RandomTileGroup group;
    for (const TileType colour : colours)
        group.tiles.Add({.tile = CompositeGroupedTileType(colour), .probability = 100});
    // Two equal groups make it visible that only the first one is tuned.
    level.tileGroups = {group, group};
}

std::string Weights(const RandomTileGroup& group) {
    std::string text;
    for (const AllowedNewTile& tile : group.tiles) text += std::to_string(tile.probability) + " ";
    return text;
}

TEST(DynamicTuner, UnwantedColoursGiveWayOneAfterTheOther) {
    // Two failures give 5 steps and each further one gives 2 more: 3 failures make 5 + 2 = 7
    // steps, 6 failures make 5 + 4 * 2 = 13.
    const DynamicTunerRule failures{
        .trigger = Trigger::LevelFail, .threshold = 2, .primaryDecrement = 5, .secondaryDecrement = 2};
    const DynamicTunerRule purchase{.trigger = Trigger::Purchase, .primaryDecrement = 9};
    const GenericList<TileType> fourColours = {TileType::MatchableViolet, TileType::MatchablePurple,
                                               TileType::MatchableGreen, TileType::MatchableRed};
    struct Case {
        DynamicTunerRule rule;
        DynamicTunerState state;
        GenericList<TileType> colours;
        const char* weights;
        int32_t steps;
    };
    TestLevel level({.tiles = {"GPG"}});
    // 13 steps take 130: the first colour loses all of its 100 and the second goes down to 70. Of
    // six colours three must stay untouched, so 30 steps are the most, even for the largest
    // failure count, which must not overflow on the way. With four colours only one can go, which
    // is 10 steps. The 9 steps of a purchase would leave 10, so they are cut to 8.
    for (const Case& c : {
             Case{failures, {.failures = 1}, AllColours, "100 100 100 100 100 100 ", 0},
             Case{failures, {.failures = 3}, AllColours, "30 100 100 100 100 100 ", 7},
             Case{failures, {.failures = 6}, AllColours, "0 70 100 100 100 100 ", 13},
             Case{failures, {.failures = INT32_MAX}, AllColours, "0 0 0 100 100 100 ", 30},
             Case{failures, {.failures = 6}, fourColours, "0 100 100 100 ", 10}, // enough colours stay as they are
             Case{
                 purchase, {.triggers = {Trigger::Purchase}}, AllColours, "20 100 100 100 100 100 ", 8}, // not below 20
             Case{purchase, {}, AllColours, "100 100 100 100 100 100 ", 0},
         }) {
        const CoreConfiguration config = RulesOf(c.rule);
        LevelConfiguration tuned;
        UseColours(tuned, c.colours);
        // The tuner changes these groups and not those of the level, which still hold the untuned
        // weights for the comparison below.
        GenericList<RandomTileGroup> groups = RandomTileGroup::InitGroups(tuned.tileGroups);
        GameStats stats(level.Engine());
        DynamicTuner tuner(config, tuned, c.state, stats);
        // Has to be asked before the tuning is applied, because that lowers the weights it is
        // worked out from. The result is in weight, while the statistics count steps.
        EXPECT_EQ(tuner.GetTotalDecrement(groups, DynamicTuner::LEVEL_START_TRIGGERS), c.steps * 10);
        tuner.ApplyLevelStartTuning(groups);
        stats.Dispose();
        EXPECT_EQ(Weights(groups[0]), c.weights);
        EXPECT_EQ(Weights(groups[1]), Weights((*tuned.tileGroups)[1]));
        // The statistics are not created at all when nothing was tuned, which counts as 0 steps.
        EXPECT_EQ(stats.dynamicTunerStats ? stats.dynamicTunerStats->totalDecrement : 0, c.steps);
    }
}

TEST(DynamicTuner, LeavesLevelsAloneThatAlwaysBeginAlike) {
    LevelConfiguration level;
    UseColours(level, AllColours);
    EXPECT_TRUE(DynamicTuner::CanHaveEffectOnLevel(level));
    // With a fixed seed the level begins the same way each time, which rules out tuning even
    // though there are unwanted colours.
    level.fixedSeeds = {1};
    EXPECT_FALSE(DynamicTuner::CanHaveEffectOnLevel(level));
    UseColours(level, {TileType::MatchableRed}); // nothing there that is not wanted
    // Cleared so that the next result comes from the colours alone.
    level.fixedSeeds = {};
    EXPECT_FALSE(DynamicTuner::CanHaveEffectOnLevel(level));
}

TEST(DynamicTuner, BoughtMovesRemoveAColourAtTheNextMoveOnly) {
    TestLevel level({.tiles = {"GPG"}, .change = [](TestLevel& test) { UseColours(test.level, AllColours); }});
    Gamelogic& engine = level.Engine();
    const CoreConfiguration config = RulesOf({.trigger = Trigger::ExtraMoves});
    DynamicTuner tuner(config, engine.LevelConfiguration(), DynamicTunerState{}, engine.GameStats());
    tuner.ListenGameplayEvents(engine);

    // A reference to the group that the engine uses, so each later reading sees what the tuner has
    // changed in it.
    const RandomTileGroup& group = *level.Board().GridObjectFactory().GetTileGroup(0);
    // Announces a move without playing one. The engine's count of moves is therefore raised by
    // hand, after the event, as if the move had been made.
    const auto weightsAfterMove = [&] {
        engine.EventManager().Fire(GameEventType::PreGameplayMove);
        ++engine.GamePlayMovesMade;
        return Weights(group);
    };
    const auto purchase = [&](const std::string& id) {
        // Only the id is filled in, so the tuner has to tell a paid refill from one for an ad by
        // the id.
        SoftIAP product;
        product.id = id;
        engine.EventManager().FireWithParameter(GameEventType::SoftIAPPurchased, &product);
    };
    purchase("MoveRefillFromAd");
    // A refill from an ad does not trigger the rule. A paid one removes one colour at the
    // following move, and the move after that takes no further colour, so each purchase works
    // once.
    EXPECT_EQ(weightsAfterMove(), "100 100 100 100 100 100 ");
    purchase("MoveRefill");
    EXPECT_EQ(weightsAfterMove(), "0 100 100 100 100 100 ");
    EXPECT_EQ(weightsAfterMove(), "0 100 100 100 100 100 ");
    tuner.Dispose();
}

TEST(DynamicTuner, APurchaseCountsForAWhile) {
    DynamicTunerConfiguration config;
    config.rules = {{.trigger = Trigger::Purchase, .durationMinutes = 60}};
    TestHost host;
    host.now = Base::Date::of(2024, 5, 1, 12);
    const auto triggers = [&](Base::Date lastPurchase) {
        host.LastPurchaseTime = lastPurchase;
        // The same host fills both parameters of GetState.
        return config.GetState(host, host).triggers.Count();
    };
    // Exactly 60 minutes ago still counts; 61 minutes, in the next line, is too long.
    EXPECT_EQ(triggers(Base::Date::of(2024, 5, 1, 11)), 1);
    EXPECT_EQ(triggers(Base::Date::of(2024, 5, 1, 10, 59)), 0);
    EXPECT_EQ(triggers({}), 0); // never bought anything
}

} // namespace
} // namespace Core::GameShared
