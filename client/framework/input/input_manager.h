#pragma once

#include "client/framework/components/singleton_behaviour.h"
#include "engine/input/input.h"

#include <compare>
#include <memory>
#include <vector>

// A finger on the screen. The input manager uses its records again, so nobody keeps one beyond the frame.
struct TouchEvent {
    int fingerId = 0;
    float deltaTime = 0;
    float stationaryTime = 0;                               // how long it rests already
    Engine::Vector3 startPosition, position, deltaPosition; // in pixels from the lower left
    Engine::TouchPhase phase = Engine::TouchPhase::Canceled;
    int tapCount = 0;

    auto operator<=>(const TouchEvent& other) const { return fingerId <=> other.fingerId; }
    bool operator==(const TouchEvent& other) const { return fingerId == other.fingerId; }
};

namespace Kesmar::Managers {

// Follows the fingers, and gives the back key to whoever has asked for it last. Buttons and other parts of the
// interface get their touches from the engine.
class InputManager : public SingletonBehaviour<InputManager, SingletonScopeGame> {
public:
    using TouchHandler = Base::Callback<void(Engine::Vector3 position)>; // a first finger comes down
    using BackButtonHandler = Base::Callback<bool()>;                    // true: nobody else is asked

    bool DisableBackButton = false;

    bool InputEnabled() const { return m_enabled; }
    void SetInputEnabled(bool enabled);

    int TouchCount() const { return int(m_touches.size()); }
    TouchEvent* GetTouch(int index) const; // null when there is none
    TouchEvent* GetTouchWithFingerId(int fingerId) const;
    TouchEvent* CreateTouchWithFingerId(int fingerId); // or the one that there is

    // Whoever was added last is called first.
    void AddTouchHandler(TouchHandler handler);
    void RemoveTouchHandler(const TouchHandler& handler);
    void AddBackButtonHandler(BackButtonHandler handler);
    void RemoveBackButtonHandler(const BackButtonHandler& handler);

    void OnStart() override;
    void OnUpdate() override;

private:
    void UpdateTouches();
    void UpdateTouch(const Engine::Touch& touch);
    void ShowCursors(std::size_t count);
    void CallTouchHandlers();
    void UpdateBackButton();

    std::vector<BackButtonHandler> m_backButtonHandlers;
    std::vector<TouchHandler> m_touchHandlers;
    std::vector<std::unique_ptr<TouchEvent>> m_touches;
    bool m_enabled = true;
    Engine::Ref<Engine::SceneObject> m_cursorOne, m_cursorTwo; // show where the fingers are; may be missing

    BOOST_DESCRIBE_CLASS(InputManager, (Behaviour), (), (), ())
};

} // namespace Kesmar::Managers
