/*
 * Checks free helper functions, first those for numbers, rectangles and lists, then those that
 * move, find and destroy objects in a hierarchy. The second test needs a running app, because
 * destroyed children are checked after a step.
 */
#include "client/framework/support/list_extensions.h"
#include "client/framework/support/math_extensions.h"
#include "client/framework/support/transform_extensions.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using namespace Kesmar;

TEST(Extensions, OfNumbersAndLists) {
    EXPECT_EQ(Distance({0, 0, 0, 1}, {0, 0, 0, 0}), 1);
    // A quarter turn takes the x axis to the y axis; the tolerance absorbs float rounding.
    EXPECT_NEAR((Rotate({1, 0}, 90) - Engine::Vector2(0, 1)).length(), 0, 1e-6f);
    EXPECT_EQ(WithXZ({1, 2, 3}, 7, 9), Engine::Vector3(7, 2, 9));

    Engine::Rect overlap{{5, 5}, {5, 5}};
    // The rectangles are given as position and size, so these two share just the edge at x = 1.
    // That is no intersection, and the old content of overlap is cleared.
    EXPECT_FALSE(Intersection({{0, 0}, {1, 1}}, {{1, 0}, {1, 1}}, overlap));
    EXPECT_EQ(overlap, Engine::Rect());
    EXPECT_TRUE(Intersection({{0, 0}, {2, 2}}, {{1, 1}, {2, 2}}, overlap));
    EXPECT_EQ(overlap, Engine::Rect({{1, 1}, {1, 1}}));

    using List = std::vector<int>;
    // Equal lengths and the same values are enough; how often a value occurs does not count.
    EXPECT_TRUE(Highfold::ListsMatch(List{1, 1, 2}, List{1, 2, 2}));
    EXPECT_FALSE(Highfold::ListsMatch(List{1, 3}, List{1, 2}) || Highfold::ListsMatch(List{1}, List{1, 2}));
    EXPECT_EQ(SubArray(List{1, 2, 3, 4}, 1, 2), (List{2, 3}));
    EXPECT_THROW(SubArray(List{1, 2}, 1, 0), std::invalid_argument);
    EXPECT_THROW(SubArray(List{1, 2}, 1, 2), std::out_of_range);
}

TEST(Extensions, OfPlacesInTheHierarchy) {
    Engine::TestApp app;
    const auto root = Engine::make<Engine::UiRect>("A")->get<Engine::UiRect>();
    const auto b = Engine::make<Engine::UiRect>("B")->get<Engine::UiRect>();
    const auto c = Engine::make("C", b);
    b->setLocalScale({3, 3, 3});
    b->setLocalPosition({40, 50, 60});
    // With true, the child takes its parent's size and loses its own offset and scale.
    SetUIParent(b, root, true);
    EXPECT_EQ(b->size(), root->size());
    EXPECT_EQ(b->localPosition(), Engine::Vector3());
    EXPECT_EQ(b->localScale(), Engine::Vector3(1, 1, 1));

    // The path leaves out the root itself, so the root's own path is empty, while an object that
    // is not below the root has none.
    EXPECT_EQ(FindPathToChild(root, c->transform()), "B/C");
    EXPECT_EQ(FindPathToChild(root, root), "");
    EXPECT_EQ(FindPathToChild(c->transform(), root), std::nullopt);
    DestroyChildren(root);
    DestroyChildren(nullptr);
    app.step();
    EXPECT_FALSE(b || c);
}
