/*
 * Runs tweens in a test application and compares the values they tell, or the poses and colours
 * they set, with numbers worked out beforehand. In the fixture, value() begins a number tween
 * whose updates are appended to told, and step() moves the app on by quarters of a second, so one
 * second is four steps. The record is shared by the tweens of a test and has to be cleared before
 * the next one is judged.
 */
#include "engine/drawing/scene/sprite_renderer.h"
#include "engine/motion/tween.h"
#include "support/test_app.h"

#include <functional>
#include <gtest/gtest.h>

using namespace Engine;

namespace {

struct Tweening : testing::Test {
    TestApp app;
    const Ref<SceneObject> object = make("object");
    const Ref<Transform> place = object->transform();
    std::vector<float> told;

    Tween value(float from, float to, float seconds) {
        return Tween::value(object, from, to, seconds).onUpdate([this](float now) { told.push_back(now); });
    }
    void step(int frames) {
        for (int i = 0; i < frames; ++i) app.step(0.25f);
    }
};
using Values = std::vector<float>;

} // namespace

TEST_F(Tweening, RoundsAndDelays) {
    // The bare tween rises by 1 a step. With repeat(2) the fourth step falls on the seam between
    // the rounds and tells 0, so 4 comes only at the very end. With a delay of 0.1 the first step
    // has 0.15 seconds left to play, hence 0.6, and the 13th, at 3.15 seconds, is held at 4.
    const struct {
        Tween (*set)(Tween);
        Values told;
    } cases[] = {
        {[](Tween tween) { return tween; }, {1, 2, 3, 4}},
        {[](Tween tween) { return tween.delay(0.5f); },
         {0, 1, 2, 3, 4}}, // the step at which the delay ends is its first
        {[](Tween tween) { return tween.repeat(2); }, {1, 2, 3, 0, 1, 2, 3, 4}},
        {[](Tween tween) { return tween.pingPong(2); }, {1, 2, 3, 4, 3, 2, 1, 0}},
        {[](Tween tween) { return tween.pingPong(3).delay(0.1f); },
         {0.6f, 1.6f, 2.6f, 3.6f, 3.4f, 2.4f, 1.4f, 0.4f, 0.6f, 1.6f, 2.6f, 3.6f, 4}},
        {[](Tween tween) { return tween.ease(Ease::InQuad); }, {0.25f, 1, 2.25f, 4}},
    };
    for (const auto& [set, expected] : cases) {
        told.clear();
        bool hasEnded = false;
        // The callback may read the handle it is attached to, because it runs in a later step,
        // when tween is initialised.
        const Tween tween = set(value(0, 4, 1)).onEnd([&] {
            hasEnded = true;
            EXPECT_FALSE(tween.isRunning());
        });
        // The handle turns false at the end. The limit, above the 13 steps of the longest case,
        // keeps an endless tween from hanging the test.
        for (int i = 0; i < 20 && tween; ++i) {
            EXPECT_FALSE(hasEnded);
            step(1);
        }
        EXPECT_TRUE(hasEnded);
        ASSERT_EQ(told.size(), expected.size());
        for (std::size_t i = 0; i < told.size(); ++i) EXPECT_NEAR(told[i], expected[i], 1e-5f) << i;
        EXPECT_EQ(told.back(), expected.back());
    }

    // Without a number of rounds it swings on, two steps each way.
    value(0, 4, 0.5f).pingPong();
    told.clear();
    step(9);
    EXPECT_EQ(told, (Values{2, 4, 2, 0, 2, 4, 2, 0, 2}));
}

// Whatever the length, no frame falls back to the beginning of a round.
TEST_F(Tweening, GoesOneWayToTheEnd) {
    for (int i = 1; i < 300; ++i) { // whole numbers of frames, but for what is lost in rounding
        told.clear();
        const Tween tween = value(0, 1, float(i) / 60);
        while (tween) app.step();
        // A value from the beginning of another round would be smaller than the one before it and
        // break the order.
        EXPECT_TRUE(std::is_sorted(told.begin(), told.end())) << i;
        EXPECT_EQ(told.back(), 1);
    }
}

// Each kind begins where the object is when its delay is over, and ends exactly where it should.
TEST_F(Tweening, SetsOneThingAndLeavesTheRest) {
    const auto sprite = object->add<SpriteRenderer>();
    const auto parent = make("parent");
    parent->transform()->setLocalPosition({10, 0});
    place->setParent(parent->transform());

    const auto at = [&](Vector3 (Transform::*get)() const) { return [=, this] { return (place.get()->*get)(); }; };
    const auto local = [&] { return place->localPosition(); };
    const auto scale = [&] { return place->localScale(); };
    const auto angles = [&] { return place->localAngles(); };
    // Vector3 has room for three, so blue is left out.
    const auto colour = [&] { return Vector3(sprite->colour.r, sprite->colour.g, sprite->colour.a); };
    const struct {
        std::function<Tween()> begin;
        std::function<Vector3()> now;
        Vector3 half, end;
    } cases[] = {
        {[&] {
             return Tween::move(place, {4, 4, 4}, 1);
         },
         at(&Transform::position),
         {3, 3, 3},
         {4, 4, 4}},
        {[&] { return Tween::moveX(place, 4, 1); }, at(&Transform::position), {3, 2, 2}, {4, 2, 2}},
        {[&] { return Tween::moveY(place, 4, 1); }, at(&Transform::position), {2, 3, 2}, {2, 4, 2}},
        {[&] { return Tween::moveLocal(place, {}, 1); }, local, {-4, 1, 1}, {}},
        {[&] { return Tween::moveLocalX(place, 0, 1); }, local, {-4, 2, 2}, {0, 2, 2}},
        {[&] { return Tween::moveLocalY(place, 0, 1); }, local, {-8, 1, 2}, {-8, 0, 2}},
        {[&] { return Tween::scale(object, {}, 1); }, scale, {1, 1, 1}, {}},
        {[&] { return Tween::turn(object, 0, 1); }, angles, {5, 5, 45}, {5, 5, 0}},
        {[&] {
             return Tween::colour(sprite, {0, 0, 0, 0}, 1);
         },
         colour,
         {0.5f, 0.5f, 0.5f},
         {}},
        {[&] { return Tween::alpha(sprite, 0, 1); }, colour, {1, 1, 0.5f}, {1, 1, 0}},
    };
    for (const auto& [begin, now, half, end] : cases) {
        SCOPED_TRACE(&begin - &cases[0].begin);
        const Tween tween = begin().delay(0.5f);
        step(1);
        // Half of the delay is still to come, so the tween has to start from this pose, not from
        // the one at its creation. Under the parent at 10 a world x of 2 is -8, hence -4 halfway
        // to 0.
        place->setPosition({2, 2, 2});
        place->setLocalScale({2, 2, 2});
        place->setLocalAngles({5, 5, 90});
        sprite->colour = {};
        // One step ends the delay, two more play half a second.
        step(3);
        EXPECT_EQ(now(), half);
        step(2);
        EXPECT_EQ(now(), end);
        EXPECT_FALSE(tween);
    }
}

TEST_F(Tweening, MayDoAnythingToTheOthers) {
    const auto other = make("other");
    const Tween cancelled = value(0, 8, 1), lost = Tween::value(other, 0, 1, 1);
    const Tween failing = Tween::value(object, 0, 1, 1).onUpdate([](float) { throw std::runtime_error("failing"); });
    Tween next;
    Tween::moveLocal(object, {8, 0}, 1).onUpdate([&](float) {
        // The tween has already set x to 8 * 0.25 = 2 when this runs.
        place->setLocalPosition(place->localPosition() + Vector3(0, 1)); // on top of what it has set
        if (next) return;
        for (int i = 0; i < 100; ++i) next = value(0, 100, 10); // the list moves while it is walked
        cancelled.cancel();
        destroyNow(other);
        object->setActive(false); // does not matter
    });
    // Ends in the first step, after the move has made its tweens, so cancelAll takes next away
    // too. The turn survives because it is begun afterwards.
    Tween last = Tween::scale(object, {3, 3, 3}, 0.25f).onEnd([&] {
        Tweens::cancelAll(place);
        last = Tween::turn(object, 90, 0);
    });
    step(1);
    EXPECT_EQ(told, Values{2}); // the new ones begin with the next pass
    EXPECT_EQ(place->localPosition(), Vector3(2, 1));
    EXPECT_EQ(place->localScale(), Vector3(3, 3, 3));
    EXPECT_FALSE(cancelled || lost || failing || next);
    EXPECT_TRUE(last);
    EXPECT_TRUE(app.log().has(Log::Exception, "failing"));
    step(1);
    EXPECT_EQ(place->localAngles().z, 90);
    EXPECT_EQ(Tweens::count(), 0);
}
