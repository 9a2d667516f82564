#include "core/rules/gamelogic.h"
#include "core/test_level.h"

#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

TEST(Gamelogic, PlaysAPlainMove) {
    TestLevel level({.tiles = {"GPB", //
                               "RRG", //
                               "PGR"}});
    level.Swap({2, 0}, {2, 1});
    EXPECT_EQ(level.Tiles(), Rows({"...", //
                                   "GPB", //
                                   "PGG"}));
}

} // namespace
} // namespace Core::GameShared
