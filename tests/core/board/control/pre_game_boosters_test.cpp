/*
 * Checks where boosters chosen before the game land on the board. Each Placement is one case of a
 * parameterised test: it sets the booster and the level's reserved places, spawns, lets the board
 * settle and compares the tiles.
 */
#include "core/support/test_level.h"

#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

constexpr const char* Lightning = "PreGameBoosterLightning";
constexpr const char* RocketAndBomb = "PreGameBoosterRocketBomb"; // side by side
constexpr const char* RewardPack = "PreGameBoosterStreakPack5";

// The reserved places may be left out; then the booster looks for a plain tile itself.
struct Placement {
    const char* name;
    std::vector<std::string> before;
    std::vector<std::string> after;
    PreGameBooster booster;
    GenericList<PreGameBoosterPlacement> placement = {};
};

// Googletest finds this by argument-dependent lookup and prints the name instead of raw bytes.
void PrintTo(const Placement& value, std::ostream* out) { *out << value.name; }

class PreGameBoosters : public testing::TestWithParam<Placement> {};

TEST_P(PreGameBoosters, ComeOnce) {
    const Placement& placement = GetParam();
    TestLevel level({.tiles = placement.before, .change = [&](TestLevel& setup) {
                         setup.session.preGameBoosters = {placement.booster};
                         setup.level.preGameBoosterPlacement = placement.placement;
                     }});
    // The second round must change nothing, as the booster is already used up.
    for (int32_t i = 0; i < 2; ++i) {
        level.Board().SpawnPreGameBoosters();
        level.Settle();
        EXPECT_EQ(level.Tiles(), Rows(placement.after));
    }
}

// Places are indices in rows of four from the bottom left: 5 is (1, 1). Of 0, 2 and 6 the pair
// takes 2 and 6, which touch.
INSTANTIATE_TEST_SUITE_P(
    , PreGameBoosters,
    testing::Values(
        Placement{"WhereTheLevelKeepsRoom", {"RGRG", "GRGR"}, {"R@RG", "GRGR"}, {Lightning}, {{Lightning, {5}}}},
        Placement{"SideBySide", {"RGRG", "GRGR"}, {"RG|G", "GR*R"}, {RocketAndBomb}, {{RocketAndBomb, {0, 2, 6}}}},
        Placement{"ARewardHasItsOwnPlace",
                  {"RGRG", "GRGR"},
                  {"@GRG", "GRGR"},
                  {Lightning, PreGameBooster::Source::Reward},
                  {{Lightning, {5}}, {RewardPack, {4}}}},
        Placement{"OnPlainTilesOnly", {"xxR", "xxx"}, {"xx@", "xxx"}, {Lightning}},
        Placement{"NotAtAllWithoutRoom", {"xxx", "xxx"}, {"xxx", "xxx"}, {Lightning}}),
    [](const auto& info) { return info.param.name; });

} // namespace
} // namespace Core::GameShared
