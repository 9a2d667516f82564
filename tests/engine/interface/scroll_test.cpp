/*
 * Drives a loaded scroll view with simulated touches and reads back where its content stands. The
 * fixture loads the scene and runs a frame; the tests then press, move and release through the
 * app, and frames have to run in between for input and gliding to take effect. Positions appear in
 * two measures: units scrolled down from the top, and a normalised one that is 1 at the top and 0
 * at the bottom.
 */
#include "engine/device/screen.h"
#include "engine/input/event_system.h"
#include "engine/interface/button.h"
#include "engine/interface/scroll_view.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

// Two rows of 500 units behind a viewport of 300 in the middle of the screen, with a bar beside it.
class Scrolling : public ::testing::Test {
protected:
    void SetUp() override {
        app.load("List");
        view = app.find<ScrollView>();
        app.step();
    }
    // Moves in equal parts with a frame after each and leaves the finger down, so that a test can
    // look at the state before the release.
    void drag(Vector2 from, Vector2 way, int frames) {
        app.press(from);
        app.step();
        for (int i = 1; i <= frames; ++i) {
            app.move(from + way * (float(i) / float(frames)));
            app.step();
        }
    }
    float top() const { return view->content()->anchoredPosition().y; } // how far it has been scrolled down

    TestApp app{{.content = "tests/engine/content"}};
    Ref<ScrollView> view;
    const Vector2 middle = Screen::size() * 0.5f;
};

} // namespace

TEST_F(Scrolling, FollowsTheFingerAndGlidesOn) {
    EXPECT_EQ(view->content()->size(), Vector2(200, 1000));
    EXPECT_EQ(view->normalisedPosition().y, 1);
    int told = 0;
    view->valueChanged.add([&](Vector2) { ++told; });
    drag(middle, {50, 200}, 10);
    EXPECT_NEAR(top(), 200, 0.01f);
    // Ten moves, ten calls: the press tells nothing.
    EXPECT_EQ(told, 10);
    EXPECT_GT(view->velocity().y, 500);
    app.release();
    app.run(0.2f);
    EXPECT_GT(top(), 220);
    app.press(middle); // stops it
    app.step();
    const float stopped = top();
    app.run(0.1f);
    EXPECT_EQ(top(), stopped);
    app.release();
    app.run(1);
    told = 0;
    app.step();
    EXPECT_EQ(told, 0);
}

TEST_F(Scrolling, SpringsBackFromItsEnds) {
    drag(middle, {0, -140}, 10);
    EXPECT_LT(top(), -20);
    EXPECT_GT(top(), -100); // with resistance
    app.release();
    app.run(1);
    EXPECT_NEAR(top(), 0, 0.01f);

    view->setNormalisedPosition(Axis::Vertical, 0);
    // 1000 of content less 300 of viewport leave 700 to scroll.
    EXPECT_NEAR(top(), 700, 0.01f);
    app.step();
    EXPECT_EQ(view->normalisedPosition().y, 0);
    drag({middle.x + 150, middle.y - 100}, {0, 210}, 5); // the bar: all of the way that its handle has
    EXPECT_NEAR(top(), 0, 0.01f);
}

TEST_F(Scrolling, WhatTheMaskHidesTakesNoTouches) {
    const auto button = app.find<Button>();
    int clicks = 0;
    button->click.add([&] { ++clicks; });
    const auto rect = as<UiRect>(button->transform());
    EXPECT_EQ(EventSystem::cast(Vector2(rect->position())).size(), 0u);
    view->setNormalisedPosition(Axis::Vertical, 0);
    // The position is read again here because scrolling has moved the button; before that, its
    // middle lay outside the viewport.
    app.tap(Vector2(rect->position()) - Vector2{0, 150});
    EXPECT_EQ(clicks, 1);
    app.step();
    drag(middle, {0, -50}, 2); // scrolls instead of clicking
    app.release();
    app.step();
    EXPECT_EQ(clicks, 1);
}
