/*
 * Gathers what the device reports between frames and shows it as the input of one frame. press(),
 * move(), release() and mouse() queue reports of fingers; step() ends the old frame, resets the
 * touches that go on and applies the queue in order through show(). A report that does not fit
 * into this frame stays queued together with the later ones of its finger, so a quick tap shows
 * both its start and its end. Touches, keys and the wheel are kept from the app while
 * isTakenBySystem is set.
 */
#include "engine/input/input.h"

#include "engine/device/screen.h"
#include "engine/loop/per_run.h"
#include "engine/loop/time.h"

#include <algorithm>
#include <utility>

namespace Engine {

namespace {
struct Report {
    int finger;
    TouchPhase phase;
    Vector2 position; // not of `Ended` and `Canceled`
};
// What is named next gathers until step() hands it over. New reports go into reports; waiting
// holds those that step() is working through.
struct State {
    std::vector<Touch> touches, systemTouches;
    std::vector<Report> reports, waiting;
    std::vector<Key> keys, systemKeys, nextKeys;
    std::vector<Keystroke> keystrokes, nextKeystrokes;
    bool isMultiTouch = true, isTyping = false, isTakenBySystem = false;
    bool isShiftDown = false, isRightButtonDown = false, rightButtonPinches = true;
    Vector2 mouse;
    float wheel = 0, nextWheel = 0;
    bool isMouseDown[2] = {};
    Touch lastTap;
    // Below zero, so that a first tap at time 0 does not pass for a repeated one: 0 - -1 = 1,
    // which is more than QuickTap.
    double lastTapTime = -1;
};
PerRun<State> state;

constexpr double QuickTap = 0.3;
constexpr float SamePlace = 40;

// A finger stays with whom it began.
std::vector<Touch>& touchesWith(int finger) {
    // The lists are searched before the flag is read, so a change of the flag during a touch does
    // not split it between the two.
    if (std::ranges::count(state->touches, finger, &Touch::finger)) return state->touches;
    if (std::ranges::count(state->systemTouches, finger, &Touch::finger)) return state->systemTouches;
    return state->isTakenBySystem ? state->systemTouches : state->touches;
}

// Whether it shows in this frame. A finger that has begun or ended in it shows the rest later.
bool show(const Report& report) {
    std::vector<Touch>& touches = touchesWith(report.finger);
    const auto touch =
        std::find_if(touches.begin(), touches.end(), [&](const Touch& one) { return one.finger == report.finger; });
    if (report.phase == TouchPhase::Began) {
        // A finger that ended in this frame is still listed; false keeps its new press for the
        // next frame, when the old touch has been removed.
        if (touch != touches.end()) return !touch->isOver(); // told twice
        // The report is used up without a touch, and the later ones of this finger are dropped
        // below because it is not listed.
        if (!state->isMultiTouch && !touches.empty()) return true;
        // The time runs from the end of the last touch to this press. A third quick tap nearby
        // finds taps at 2 and gets 3.
        const bool isRepeated = Time::unscaledNow() - state->lastTapTime < QuickTap &&
                                (report.position - state->lastTap.position).length() < SamePlace;
        touches.push_back(
            {.finger = report.finger, .position = report.position, .taps = isRepeated ? state->lastTap.taps + 1 : 1});
        return true;
    }
    if (touch == touches.end()) return true;
    // One frame can show only one phase. Press, move and release between two frames give Began
    // now, then Ended with the delta of the move in the next.
    if (touch->phase == TouchPhase::Began || touch->isOver()) return false;
    if (report.phase == TouchPhase::Moved) {
        if (report.position == touch->position) return true;
        // Added up, since several moves of one finger can arrive in a frame: 3 and then 4 pixels
        // to the right give a delta of 7.
        touch->delta += report.position - touch->position;
        touch->position = report.position;
    } else {
        state->lastTap = *touch;
        state->lastTapTime = Time::unscaledNow();
    }
    touch->phase = report.phase;
    return true;
}
} // namespace

const std::vector<Touch>& Input::touches() { return state->touches; }

bool Input::wentDown(Key key) { return std::find(state->keys.begin(), state->keys.end(), key) != state->keys.end(); }
bool Input::isShiftDown() { return state->isShiftDown; }

Vector2 Input::mousePosition() { return state->mouse; }
float Input::wheel() { return state->wheel; }
bool Input::isRightButtonDown() { return state->isRightButtonDown && !state->isTakenBySystem; }
void Input::setRightButtonPinches(bool pinches) { state->rightButtonPinches = pinches; }

bool Input::isTyping() { return state->isTyping; }
void Input::setTyping(bool isTyping) { state->isTyping = isTyping; }
const std::vector<Keystroke>& Input::keystrokes() { return state->keystrokes; }

void Input::setTakenBySystem(bool isTaken) {
    // Only the change from app to system cancels touches. On the way back, those that began with
    // the system stay in its list until they are over.
    if (std::exchange(state->isTakenBySystem, isTaken) || !isTaken) return;
    for (const Touch& touch : state->touches) {
        // Put in front of the queue, so that the cancel comes before moves or releases of the same
        // finger that already wait there.
        state->reports.insert(state->reports.begin(), {touch.finger, TouchPhase::Canceled, {}});
    }
}
bool Input::isTakenBySystem() { return state->isTakenBySystem; }
const std::vector<Touch>& Input::touchesForSystem() { return state->systemTouches; }
bool Input::wentDownForSystem(Key key) { return std::ranges::count(state->systemKeys, key) > 0; }

bool Input::isMultiTouch() { return state->isMultiTouch; }
void Input::setMultiTouch(bool allowed) { state->isMultiTouch = allowed; }

void Input::press(int finger, Vector2 position) { state->reports.push_back({finger, TouchPhase::Began, position}); }
void Input::move(int finger, Vector2 position) { state->reports.push_back({finger, TouchPhase::Moved, position}); }
void Input::release(int finger) { state->reports.push_back({finger, TouchPhase::Ended, {}}); }

void Input::mouse(Vector2 position, bool left, bool right) {
    state->mouse = position;
    state->isRightButtonDown = right;
    const bool pinches = right && state->rightButtonPinches;
    // The second finger mirrors the mouse through the middle of the screen: on 800 by 600, a mouse
    // at (300, 200) puts it at (500, 400), and moving outwards spreads the two.
    const Vector2 places[] = {position, Screen::size() - position};
    const bool isDown[] = {left || pinches, pinches};
    for (int finger = 0; finger < 2; ++finger) {
        const bool wasDown = std::exchange(state->isMouseDown[finger], isDown[finger]);
        if (!wasDown && isDown[finger]) press(finger, places[finger]);
        // Sent before the release, which carries no position, so that the touch ends where the
        // mouse is.
        if (wasDown) move(finger, places[finger]);
        if (wasDown && !isDown[finger]) release(finger);
    }
}

void Input::turnWheel(float notches) { state->nextWheel += notches; }

void Input::press(Key key) {
    // A new key goes into both lists, since stepKeys() decides only later whether the frame wants
    // keys or keystrokes. A held key that repeats gives keystrokes alone.
    state->nextKeys.push_back(key);
    repeat(key);
}
void Input::repeat(Key key) { state->nextKeystrokes.push_back({key, state->isShiftDown}); }
void Input::type(std::string text) { state->nextKeystrokes.push_back({std::move(text)}); }
void Input::holdShift(bool isDown) { state->isShiftDown = isDown; }

void Input::cancelTouches() {
    // What still waits is dropped, so a press that has not been shown yet leaves no trace; touches
    // already shown get a cancel.
    state->reports.clear();
    for (const auto* touches : {&state->touches, &state->systemTouches}) {
        for (const Touch& touch : *touches) state->reports.push_back({touch.finger, TouchPhase::Canceled, {}});
    }
    state->isRightButtonDown = false;
    // With the buttons forgotten, one that is still held counts as a new press at the next call of
    // mouse().
    std::fill(std::begin(state->isMouseDown), std::end(state->isMouseDown), false);
}

// The keys of a frame go to one alone: the device, the text that is edited, or the app.
static void stepKeys() {
    state->keys.clear();
    state->systemKeys.clear();
    state->keystrokes.clear();
    if (state->isTakenBySystem) {
        // The target was cleared above, so the swap moves the keys without copying them.
        std::swap(state->systemKeys, state->nextKeys);
    } else if (state->isTyping) {
        std::swap(state->keystrokes, state->nextKeystrokes);
    } else {
        std::swap(state->keys, state->nextKeys);
    }
    // Whatever the receiver of this frame did not take is thrown away, so keys pressed while
    // typing do not reach the app later.
    state->nextKeys.clear();
    state->nextKeystrokes.clear();
}

void Input::step() {
    stepKeys();
    // Turns made while the system has the input are dropped, not saved up.
    state->wheel = state->isTakenBySystem ? 0 : state->nextWheel;
    state->nextWheel = 0;

    for (auto* touches : {&state->touches, &state->systemTouches}) {
        // A touch that is over has been seen for one frame and goes now, before the reports, so
        // that its finger can begin again in this one.
        std::erase_if(*touches, [](const Touch& touch) { return touch.isOver(); });
        for (Touch& touch : *touches) {
            touch.phase = TouchPhase::Stationary;
            touch.delta = {};
            touch.seconds = Time::unscaledDelta();
        }
    }
    std::swap(state->reports, state->waiting);
    state->reports.clear();
    for (const Report& report : state->waiting) {
        // Once a report of a finger is put off, its later ones must wait as well, or a release
        // could overtake the move before it. They are queued again in their old order, ahead of
        // what arrives before the next step.
        const bool isBehind = std::any_of(state->reports.begin(), state->reports.end(),
                                          [&](const Report& other) { return other.finger == report.finger; });
        if (isBehind || !show(report)) state->reports.push_back(report);
    }
}

} // namespace Engine
