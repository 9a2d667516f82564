/*
 * Checks that points are adjacent only if they differ by one in a single coordinate, and that both
 * distances ignore the sign of the difference.
 */
#include "core/board/runtime/point.h"

#include <gtest/gtest.h>

using Core::GameShared::Point;

TEST(Point, OnlyOrthogonalNeighboursAreAdjacent) {
    EXPECT_TRUE(Point::AreAdjacent({2, 3}, {2, 4}));
    EXPECT_TRUE(Point::AreAdjacent({2, 3}, {1, 3}));
    EXPECT_FALSE(Point::AreAdjacent({2, 3}, {3, 4}));
    EXPECT_FALSE(Point::AreAdjacent({2, 3}, {2, 3}));
    EXPECT_FALSE(Point::AreAdjacent({2, 3}, {2, 5}));
}

TEST(Point, Distances) {
    EXPECT_EQ(Point::ManhattanDistance({0, 0}, {2, -3}), 5);
    // 2 * 2 + 3 * 3 = 13; no root is taken.
    EXPECT_EQ(Point::SquareDistance({0, 0}, {2, -3}), 13);
}
