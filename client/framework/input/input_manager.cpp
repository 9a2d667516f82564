/*
 * Turns the touches of the engine into TouchEvent objects that last from frame to frame, and tells
 * handlers about new touches and the back button. Each update first brings the events up to date,
 * then places the two cursors, then calls the touch handlers, and looks at the back button last,
 * so handlers see the state of the current frame. Both kinds of handlers run from the newest to
 * the oldest. While input is disabled none of this happens.
 */
#include "client/framework/input/input_manager.h"

#include "client/framework/tasks/time_manager.h"
#include "engine/device/screen.h"
#include "engine/input/event_system.h"
#include "engine/objects/transform.h"

#include <algorithm>

namespace Kesmar::Managers {

using Engine::Input;
using Engine::TouchPhase;

void InputManager::OnStart() {
    m_cursorOne = Engine::find("CursorOne");
    m_cursorTwo = Engine::find("CursorTwo");
    ShowCursors(0);
    RegisterUpdate();
}

void InputManager::OnUpdate() {
    if (!m_enabled) return;
    UpdateTouches();
    UpdateBackButton();
}

void InputManager::SetInputEnabled(bool enabled) {
    m_enabled = enabled;
    if (enabled) return;
    // Destroys the events, so pointers from GetTouch and its relatives must not be kept beyond
    // this.
    m_touches.clear();
    ShowCursors(0);
}

TouchEvent* InputManager::GetTouch(int index) const {
    return index >= 0 && index < TouchCount() ? m_touches[std::size_t(index)].get() : nullptr;
}

TouchEvent* InputManager::GetTouchWithFingerId(int fingerId) const {
    const auto found = std::ranges::find_if(m_touches, [&](const auto& touch) { return touch->fingerId == fingerId; });
    return found == m_touches.end() ? nullptr : found->get();
}

TouchEvent* InputManager::CreateTouchWithFingerId(int fingerId) {
    if (TouchEvent* touch = GetTouchWithFingerId(fingerId)) return touch;
    // Each event has its own allocation, so its address stays the same when the vector grows.
    TouchEvent& touch = *m_touches.emplace_back(std::make_unique<TouchEvent>());
    touch.fingerId = fingerId;
    return &touch;
}

void InputManager::UpdateTouches() {
    const auto& touches = Input::touches();
    for (const Engine::Touch& touch : touches) UpdateTouch(touch);
    if (m_touches.size() > touches.size()) m_touches.resize(touches.size());
    ShowCursors(touches.size());
    CallTouchHandlers();
}

void InputManager::UpdateTouch(const Engine::Touch& touch) {
    TouchEvent& event = *CreateTouchWithFingerId(touch.finger);
    const Engine::Vector3 position = touch.position;
    if (touch.phase == TouchPhase::Began) event.startPosition = position;

    TouchPhase phase = touch.phase;
    event.deltaPosition = touch.delta;
    // Up to the assignments below, event still holds the last frame. The movement is therefore
    // measured from the position seen then, in place of the engine's own delta, unless the
    // previous touch of this finger had ended.
    if (event.phase != TouchPhase::Ended && event.phase != TouchPhase::Canceled) {
        event.deltaPosition = position - event.position;
        const bool wasStill = event.phase == TouchPhase::Began || event.phase == TouchPhase::Stationary;
        const auto events = Engine::EventSystem::current();
        // A finger that has strayed from its start by the drag threshold counts as moved, even if
        // the engine reports it as still. With a threshold of 10, steps of 4 pixels change the
        // phase at the third one, at 12. A touch that is over keeps its phase, so its end is not
        // lost.
        if (wasStill && !touch.isOver() && events &&
            (position - event.startPosition).length() >= events->dragThreshold) {
            phase = TouchPhase::Moved;
        }
    }
    event.position = position;
    event.deltaTime = touch.seconds;
    event.phase = phase;
    event.tapCount = touch.taps;
    const float frame = TimeManager::Instance()->DefaultClock()->Dt();
    // Adds up the frames of the default clock while the finger rests, and falls back to 0 with any
    // other phase.
    event.stationaryTime = phase == TouchPhase::Stationary ? event.stationaryTime + frame : 0;
}

void InputManager::ShowCursors(std::size_t count) {
    const Engine::Vector3 centre = Engine::Screen::size() * 0.5f;
    const auto show = [&](const Engine::Ref<Engine::SceneObject>& cursor, std::size_t index) {
        if (!cursor) return;
        cursor->setActive(index < count);
        // Cursor positions count from the middle of the screen: on 1000 by 600 a touch at 700, 300
        // puts the cursor at 200, 0.
        if (index < m_touches.size()) cursor->transform()->setLocalPosition(m_touches[index]->position - centre);
    };
    show(m_cursorOne, 0);
    show(m_cursorTwo, 1);
}

void InputManager::CallTouchHandlers() {
    if (m_touches.empty() || m_touches.front()->phase != TouchPhase::Began) return;
    const Engine::Vector3 position = m_touches.front()->position;
    std::erase_if(m_touchHandlers, [](const TouchHandler& handler) { return !handler; });
    // Runs over a copy, because a handler may add or remove handlers, which would invalidate the
    // iterators. One that is removed meanwhile is still called this time.
    const std::vector<TouchHandler> handlers = m_touchHandlers;
    for (auto handler = handlers.rbegin(); handler != handlers.rend(); ++handler) (*handler)(position);
}

void InputManager::UpdateBackButton() {
    if (DisableBackButton || !Input::wentDown(Engine::Key::Back)) return;
    std::erase_if(m_backButtonHandlers, [](const BackButtonHandler& handler) { return !handler; });
    // A handler may remove itself and others.
    for (std::size_t next = m_backButtonHandlers.size(); next > 0;) {
        // The copy keeps the handler alive while it runs, even if it removes itself. The first one
        // that returns true ends the search, and older ones do not hear of the key.
        const BackButtonHandler handler = m_backButtonHandlers[--next];
        if (handler()) return;
        // If the handler at 4 of 5 removes itself and two others, 2 are left, so next drops from 4
        // to 2 and the handler at 1 follows.
        next = std::min(next, m_backButtonHandlers.size());
    }
}

template<class Handler> static void Add(std::vector<Handler>& handlers, Handler handler) {
    if (handler) handlers.push_back(std::move(handler));
}
template<class Handler> static void Remove(std::vector<Handler>& handlers, const Handler& handler, const char* kind) {
    // Takes out the first equal handler only, so one that was added twice must be removed twice.
    const auto found = std::ranges::find(handlers, handler);
    if (found != handlers.end()) {
        handlers.erase(found);
    } else {
        Engine::Log::warning(std::string("Attempted to remove non-existent ") + kind + " handler!");
    }
}

void InputManager::AddTouchHandler(TouchHandler handler) { Add(m_touchHandlers, std::move(handler)); }
void InputManager::RemoveTouchHandler(const TouchHandler& handler) { Remove(m_touchHandlers, handler, "touch"); }
void InputManager::AddBackButtonHandler(BackButtonHandler handler) { Add(m_backButtonHandlers, std::move(handler)); }
void InputManager::RemoveBackButtonHandler(const BackButtonHandler& handler) {
    Remove(m_backButtonHandlers, handler, "back button");
}

} // namespace Kesmar::Managers
