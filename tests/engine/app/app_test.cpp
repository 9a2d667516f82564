/*
 * Checks that starting an app reseeds the shared random generator, and that a narrow window gets a
 * lower screen.
 */
#include "engine/app/app.h"
#include "engine/app/window.h"
#include "engine/math/random.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(App, EachStartHasChanceOfItsOwn) {
    const auto firstDraws = [] {
        Random::seed(0); // as in a new process
        const App app(AppOptions{.data = testing::TempDir()});
        return std::pair(Random::value(), Random::value());
    };
    EXPECT_NE(firstDraws(), firstDraws());
}

TEST(Window, NarrowerThanFourToThreeHasBars) {
    EXPECT_EQ(Window::screenIn({1334, 750}), Vector2(1334, 750));
    EXPECT_EQ(Window::screenIn({1024, 768}), Vector2(1024, 768));
    // A width of 800 allows a height of 800 * 3 / 4 = 600.
    EXPECT_EQ(Window::screenIn({800, 1300}), Vector2(800, 600));
}
