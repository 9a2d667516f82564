/*
 * Takes and gives back places of random size 4000 times, checking each new one against all those
 * still held, and finally that the pages stay few.
 */
#include "engine/drawing/gpu/atlas.h"
#include "engine/math/random.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(Atlas, PicturesNeverShareAPlace) {
    // A fixed seed repeats the same sequence, so a failure comes back at the same step.
    Random::seed(7);
    Atlas atlas;
    std::vector<Atlas::Slot> taken;
    int pages = 0;
    for (int i = 0; i < 4000; ++i) {
        if (!taken.empty() && Random::value() < 0.4f) {
            const auto leaving = taken.begin() + Random::range(0, int(taken.size()));
            atlas.giveBack(*leaving);
            taken.erase(leaving);
            continue;
        }
        const Atlas::Slot slot = atlas.take(Random::range(1, 200), Random::range(1, 200));
        ASSERT_TRUE(slot.x >= 0 && slot.y >= 0 && slot.x + slot.width <= Atlas::Side);
        ASSERT_TRUE(slot.y + slot.height <= Atlas::Side);
        for (const Atlas::Slot& other : taken) {
            // Places may touch: one can begin exactly where another ends.
            const bool isApart = slot.page != other.page || slot.x + slot.width <= other.x ||
                                 other.x + other.width <= slot.x || slot.y + slot.height <= other.y ||
                                 other.y + other.height <= slot.y;
            ASSERT_TRUE(isApart) << i;
        }
        taken.push_back(slot);
        pages = std::max(pages, slot.page + 1);
    }
    // About 2400 places are taken and 1600 given back, so some 800 remain; reusing freed space
    // keeps the pages down.
    EXPECT_LE(pages, 4) << taken.size() << " pictures of 100 x 100 pixels on average";
}
