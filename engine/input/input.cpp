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
struct State {
    std::vector<Touch> touches;
    std::vector<Report> reports, waiting;
    std::vector<Key> keys, nextKeys;
    bool isMultiTouch = true;
    bool isMouseDown[2] = {};
    Touch lastTap;
    double lastTapTime = -1;
};
PerRun<State> state;

constexpr double QuickTap = 0.3;
constexpr float SamePlace = 40;

// Whether it shows in this frame. A finger that has begun or ended in it shows the rest later.
bool show(const Report& report) {
    std::vector<Touch>& touches = state->touches;
    const auto touch =
        std::find_if(touches.begin(), touches.end(), [&](const Touch& one) { return one.finger == report.finger; });
    if (report.phase == TouchPhase::Began) {
        if (touch != touches.end()) return !touch->isOver(); // told twice
        if (!state->isMultiTouch && !touches.empty()) return true;
        const bool isRepeated = Time::unscaledNow() - state->lastTapTime < QuickTap &&
                                (report.position - state->lastTap.position).length() < SamePlace;
        touches.push_back(
            {.finger = report.finger, .position = report.position, .taps = isRepeated ? state->lastTap.taps + 1 : 1});
        return true;
    }
    if (touch == touches.end()) return true;
    if (touch->phase == TouchPhase::Began || touch->isOver()) return false;
    if (report.phase == TouchPhase::Moved) {
        if (report.position == touch->position) return true;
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

bool Input::isMultiTouch() { return state->isMultiTouch; }
void Input::setMultiTouch(bool allowed) { state->isMultiTouch = allowed; }

void Input::press(int finger, Vector2 position) { state->reports.push_back({finger, TouchPhase::Began, position}); }
void Input::move(int finger, Vector2 position) { state->reports.push_back({finger, TouchPhase::Moved, position}); }
void Input::release(int finger) { state->reports.push_back({finger, TouchPhase::Ended, {}}); }

void Input::mouse(Vector2 position, bool left, bool right) {
    const Vector2 places[] = {position, Screen::size() - position};
    const bool isDown[] = {left || right, right};
    for (int finger = 0; finger < 2; ++finger) {
        const bool wasDown = std::exchange(state->isMouseDown[finger], isDown[finger]);
        if (!wasDown && isDown[finger]) press(finger, places[finger]);
        if (wasDown) move(finger, places[finger]);
        if (wasDown && !isDown[finger]) release(finger);
    }
}

void Input::press(Key key) { state->nextKeys.push_back(key); }

void Input::cancelTouches() {
    state->reports.clear();
    for (const Touch& touch : state->touches) state->reports.push_back({touch.finger, TouchPhase::Canceled, {}});
    std::fill(std::begin(state->isMouseDown), std::end(state->isMouseDown), false);
}

void Input::step() {
    std::swap(state->keys, state->nextKeys);
    state->nextKeys.clear();

    std::erase_if(state->touches, [](const Touch& touch) { return touch.isOver(); });
    for (Touch& touch : state->touches) {
        touch.phase = TouchPhase::Stationary;
        touch.delta = {};
        touch.seconds = Time::unscaledDelta();
    }
    std::swap(state->reports, state->waiting);
    state->reports.clear();
    for (const Report& report : state->waiting) {
        const bool isBehind = std::any_of(state->reports.begin(), state->reports.end(),
                                          [&](const Report& other) { return other.finger == report.finger; });
        if (isBehind || !show(report)) state->reports.push_back(report);
    }
}

} // namespace Engine
