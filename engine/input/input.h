#pragma once

#include "engine/math/vector.h"

#include <vector>

namespace Engine {

enum class TouchPhase { Began, Moved, Stationary, Ended, Canceled };

// A finger on the screen in this frame. Each one shows `Began` in one frame and `Ended` or `Canceled` in a later one,
// however fast it was. The left mouse button is a finger. The right one adds a second finger, mirrored through the
// centre of the screen, so that both together pinch.
struct Touch {
    int finger = 0;
    TouchPhase phase = TouchPhase::Began;
    Vector2 position;  // in pixels from the lower left
    Vector2 delta;     // since the frame before
    float seconds = 0; // the same
    int taps = 1;      // 2 for the second of two quick ones at one place

    bool isOver() const { return phase == TouchPhase::Ended || phase == TouchPhase::Canceled; }
};

enum class Key { Back, Backspace, O, P, KeypadPlus, KeypadMinus, KeypadMultiply, KeypadDivide }; // Back is also Escape

class Input {
public:
    static const std::vector<Touch>& touches(); // the one that came first stands first

    // Of the first finger.
    static bool pointerWentDown() { return !touches().empty() && touches().front().phase == TouchPhase::Began; }
    static bool isPointerDown() { return !touches().empty() && !touches().front().isOver(); }
    static bool pointerWentUp() { return !touches().empty() && touches().front().isOver(); }

    static bool wentDown(Key key); // in this frame

    // Without it no finger counts beside the first.
    static bool isMultiTouch();
    static void setMultiTouch(bool allowed);

    // What the device, or a test, reports. It shows in the next frame.
    static void press(int finger, Vector2 position);
    static void move(int finger, Vector2 position);
    static void release(int finger);
    static void mouse(Vector2 position, bool left, bool right);
    static void press(Key key);
    static void cancelTouches(); // somebody else takes them

    static void step(); // the frame does it
};

} // namespace Engine
