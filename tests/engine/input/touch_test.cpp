/*
 * Checks how presses, moves and releases that arrive between two steps become the touches of a
 * frame. A helper writes those touches as text, so that one comparison covers finger, phase and
 * place. The mouse goes the same way: it can stand for one finger or two, or just tell its place,
 * wheel and right button.
 */
#include "engine/device/screen.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using namespace Engine;

// The touches of this frame as "finger phase x,y".
static std::string touches() {
    // Indexed by the phase, so the order must be that of the enumeration.
    constexpr const char* phases[] = {"began", "moved", "rests", "ended", "canceled"};
    std::string text;
    for (const Touch& touch : Input::touches()) {
        if (!text.empty()) text += "; ";
        text += std::to_string(touch.finger) + " " + phases[int(touch.phase)] + " " +
                std::to_string(int(touch.position.x)) + "," + std::to_string(int(touch.position.y));
    }
    return text;
}

TEST(Touches, OneFrameForEachEndHoweverFast) {
    TestApp app;
    app.press({10, 20});
    app.move({30, 20});
    app.release();
    app.press({50, 20});
    // Four inputs wait here, but a touch shows its beginning and its end in frames of their own.
    // The first frame stops at the press, the second takes the move and the release together,
    // hence a delta of 30 - 10 = 20, and the second press waits for the third.
    app.step();
    EXPECT_EQ(touches(), "0 began 10,20");
    EXPECT_TRUE(Input::pointerWentDown());
    app.step();
    EXPECT_EQ(touches(), "0 ended 30,20");
    EXPECT_EQ(Input::touches()[0].delta, Vector2(20, 0));
    EXPECT_TRUE(Input::pointerWentUp());
    app.step();
    EXPECT_EQ(touches(), "0 began 50,20");
    EXPECT_EQ(Input::touches()[0].taps, 2);
    app.step();
    EXPECT_EQ(touches(), "0 rests 50,20");
    app.pause();
    app.step();
    EXPECT_EQ(touches(), "0 canceled 50,20");
    app.step();
    EXPECT_EQ(touches(), "");
}

TEST(Touches, TheSecondMouseButtonPinches) {
    TestApp app;
    const Vector2 size = Screen::size();
    Input::mouse({100, 200}, true, true);
    app.step();
    Input::mouse({110, 200}, true, true);
    app.step();
    ASSERT_EQ(Input::touches().size(), 2u);
    EXPECT_EQ(Input::touches()[0].position, Vector2(110, 200));
    // The second finger mirrors the first about the centre of the screen.
    EXPECT_EQ(Input::touches()[1].position, size - Vector2(110, 200));
    Input::mouse({110, 200}, false, false);
    app.step();
    EXPECT_TRUE(Input::touches()[0].isOver() && Input::touches()[1].isOver());
}

TEST(Touches, OnlyTheFirstFingerCountsWithoutMultiTouch) {
    TestApp app;
    Input::setMultiTouch(false);
    app.press({10, 20});
    app.press({30, 40}, 1);
    app.step();
    EXPECT_EQ(touches(), "0 began 10,20");
    app.release();
    app.release(1);
    app.step();
    EXPECT_EQ(touches(), "0 ended 10,20");
}

TEST(Mouse, TellsItsPlaceWheelAndRightButtonWithoutAFinger) {
    TestApp app;
    // Otherwise the right button would make touches, as in the pinch above.
    Input::setRightButtonPinches(false);
    Input::mouse({10, 20}, false, true);
    Input::turnWheel(1);
    Input::turnWheel(2);
    app.step();
    EXPECT_EQ(Input::mousePosition(), Vector2(10, 20));
    EXPECT_TRUE(Input::isRightButtonDown());
    EXPECT_TRUE(Input::touches().empty());
    // Turns within a frame add up, 1 + 2 = 3, and the next frame starts at 0 again.
    EXPECT_EQ(Input::wheel(), 3);
    app.step();
    EXPECT_EQ(Input::wheel(), 0);
}
