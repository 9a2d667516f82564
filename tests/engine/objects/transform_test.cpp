/*
 * Checks how local numbers and the place in the world follow from each other through a chain of
 * parents, and how children keep their order. Results of a calculation are compared with
 * expectNear(), while numbers that must come back untouched are compared exactly.
 */
#include "support/test_app.h"

#include <gtest/gtest.h>

using namespace Engine;

static void expectNear(Vector3 a, Vector3 b, float tolerance = 1e-4f) {
    EXPECT_NEAR(a.x, b.x, tolerance);
    EXPECT_NEAR(a.y, b.y, tolerance);
    EXPECT_NEAR(a.z, b.z, tolerance);
}

TEST(Transforms, PoseFollowsTheParents) {
    TestApp app;
    const auto a = make("a")->transform(), b = make("b", a)->transform(), c = make("c", b)->transform();
    a->setLocalPosition({10, 0});
    b->setLocalAngles({0, 0, 90});
    b->setLocalScale({2, 2, 2});
    c->setLocalPosition({1, 0});
    // The (1, 0) of c is doubled, turned by 90 degrees to (0, 2) and moved by the 10 of a.
    expectNear(c->position(), {10, 2});
    // The version has to change even when only a grandparent moves.
    const unsigned before = c->version();
    a->setLocalPosition({20, 0});
    EXPECT_NE(c->version(), before);
    expectNear(c->position(), {20, 2});
    expectNear(c->angles(), {0, 0, 90});
    expectNear(c->scale(), {2, 2, 2});
    expectNear(c->toWorld().inverse().point({20, 2}), {});
    // Seen from b at (20, 0) the origin is at (-20, 0). Turned back by 90 degrees that is (0, 20),
    // and halved by the scale (0, 10). The angle becomes 45 - 90 = -45, given as 315.
    c->setPosition({0, 0});
    expectNear(c->localPosition(), {0, 10});
    c->setAngles({0, 0, 45});
    expectNear(c->localAngles(), {0, 0, 315});
}

TEST(Transforms, ANewParentCanLeaveThePlaceInTheWorld) {
    TestApp app;
    const auto a = make("a")->transform(), b = make("b")->transform();
    a->setLocalPosition({1, 2, 3});
    a->setLocalAngles({30, 40, 50});
    a->setLocalScale({3, 3, 3});
    b->setLocalPosition({5, 6});
    b->setLocalAngles({0, 0, 370});
    b->setParent(a);
    expectNear(b->position(), {5, 6});
    // 370 degrees is the same turn as 10, and the tripled scale of a must not show in the axis.
    expectNear(b->toWorld().x, Pose::of({}, {0, 0, 10}, {1, 1, 1}).x);
    expectNear(b->toWorld().z, {0, 0, 1});
    b->setParent(nullptr, Keep::Local);
    EXPECT_NE(b->position(), Vector3(5, 6));
    EXPECT_THROW(a->setParent(a), std::invalid_argument);

    // Without a turn in between, the numbers stay as they were set.
    const auto c = make("c")->transform(), moved = make("moved")->transform();
    moved->setLocalPosition({7, 7});
    c->setLocalAngles({0, 0, 370});
    c->setParent(moved);
    EXPECT_EQ(c->localAngles(), Vector3(0, 0, 370));
    EXPECT_EQ(c->localPosition(), Vector3(-7, -7));
}

TEST(Transforms, SiblingsKeepTheirOrder) {
    TestApp app;
    const auto parent = make("parent")->transform();
    const auto names = [&] {
        std::string names;
        for (int i = 0; i < parent->childCount(); ++i) {
            EXPECT_EQ(parent->child(i)->siblingIndex(), i);
            names += parent->child(i)->name();
        }
        return names;
    };
    for (const char* name : {"a", "b", "c", "d"}) make(name, parent);
    parent->child("c")->moveFirst();
    EXPECT_EQ(names(), "cabd");
    parent->child("a")->moveLast();
    // The order is cbda before this.
    parent->child("c")->setSiblingIndex(1);
    EXPECT_EQ(names(), "bcda");
    destroyNow(parent->child("c")->object());
    EXPECT_EQ(names(), "bda");
    make("x", parent->child("d"));
    EXPECT_EQ(parent->child("d/x")->name(), "x");
    // A path gives nothing if either of its parts is missing.
    EXPECT_FALSE(parent->child("d/y") || parent->child("z/x"));
    parent->detachChildren();
    EXPECT_EQ(names(), "");
}
