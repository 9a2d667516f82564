/*
 * Checks random numbers, noise and curves by their ranges, their repeatability and a few exact
 * values.
 */
#include "engine/math/curve.h"
#include "engine/math/random.h"

#include <cmath>
#include <gtest/gtest.h>
#include <set>

using namespace Engine;

TEST(Chance, StaysInItsRangesAndRepeatsWithItsSeed) {
    Random::seed(7);
    std::set<int> seen;
    for (int i = 0; i < 200; ++i) {
        seen.insert(Random::range(-2, 3));
        const float value = Random::range(1.f, 2.f);
        EXPECT_TRUE(value >= 1 && value <= 2);
    }
    // The upper bound of whole numbers is left out, so 3 is missing; two equal bounds still give
    // their number.
    EXPECT_EQ(seen, (std::set<int>{-2, -1, 0, 1, 2}));
    EXPECT_EQ(Random::range(5, 5), 5);
    Random::seed(3);
    const float first = Random::value();
    Random::seed(3);
    EXPECT_EQ(Random::value(), first);
}

TEST(Chance, NoiseIsSmooth) {
    float last = noise(-5, 0.5f), least = 1, most = 0;
    for (float x = -5; x < 50; x += 0.01f) {
        const float value = noise(x, 0.5f);
        EXPECT_LT(std::abs(value - last), 0.03f);
        last = value;
        least = std::min(least, value);
        most = std::max(most, value);
    }
    EXPECT_TRUE(least >= 0 && least < 0.2f && most <= 1 && most > 0.8f);
}

TEST(Curves, PassTheirKeysAndStayBetweenThem) {
    // Keys may come in any order. Of the two at 3 the later one counts from there on, while 2.5
    // still lies half way from 1 to -1, at 0.
    const Curve curve{{2, 1}, {0, 0}, {1, 1}, {3, -1}, {3, 5}};
    EXPECT_EQ(curve.at(-1), 0);
    EXPECT_EQ(curve.at(1), 1);
    EXPECT_EQ(curve.at(1.5f), 1);
    EXPECT_EQ(curve.at(2.5f), 0);
    EXPECT_EQ(curve.at(3), 5);
    EXPECT_EQ(curve.at(9), 5);
    EXPECT_EQ(Curve().at(1), 0);
}
