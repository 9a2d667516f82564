#pragma once

#include "engine/math/vector.h"

#include <string>
#include <variant>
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

enum class Key {
    Back, // also Escape
    Backspace,
    O,
    P,
    KeypadPlus,
    KeypadMinus,
    KeypadMultiply,
    KeypadDivide,
    // For editing texts. The last four are Control with A, C, X and V.
    Left,
    Right,
    Home,
    End,
    Delete,
    Enter,
    SelectAll,
    Copy,
    Cut,
    Paste
};

// A key or a piece of text, typed while a text is edited.
struct Keystroke {
    std::variant<Key, std::string> typed;
    bool withShift = false;
};

class Input {
public:
    static const std::vector<Touch>& touches(); // the one that came first stands first

    // Of the first finger.
    static bool pointerWentDown() { return !touches().empty() && touches().front().phase == TouchPhase::Began; }
    static bool isPointerDown() { return !touches().empty() && !touches().front().isOver(); }
    static bool pointerWentUp() { return !touches().empty() && touches().front().isOver(); }

    static bool wentDown(Key key); // in this frame; never while a text is edited
    static bool isShiftDown();

    // The mouse, for tools.
    static Vector2 mousePosition(); // also without a press
    static float wheel();           // notches in this frame; above 0 away from the player
    static bool isRightButtonDown();
    static void setRightButtonPinches(bool pinches); // without it the right button is no finger

    // While a text is edited all keys go to it, with their repeats and in their order.
    static bool isTyping();
    static void setTyping(bool isTyping);
    static const std::vector<Keystroke>& keystrokes(); // of this frame

    // While the device shows something of its own it gets the keys and all new fingers; the app's are canceled.
    static void setTakenBySystem(bool isTaken);
    static bool isTakenBySystem();
    static const std::vector<Touch>& touchesForSystem();
    static bool wentDownForSystem(Key key);

    // Without it no finger counts beside the first.
    static bool isMultiTouch();
    static void setMultiTouch(bool allowed);

    // What the device, or a test, reports. It shows in the next frame.
    static void press(int finger, Vector2 position);
    static void move(int finger, Vector2 position);
    static void release(int finger);
    static void mouse(Vector2 position, bool left, bool right);
    static void turnWheel(float notches);
    static void press(Key key);
    static void repeat(Key key); // one that is held
    static void type(std::string text);
    static void holdShift(bool isDown);
    static void cancelTouches(); // somebody else takes them

    static void step(); // the frame does it
};

} // namespace Engine
