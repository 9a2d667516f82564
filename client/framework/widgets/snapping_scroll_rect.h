#pragma once

#include "engine/interface/scroll_view.h"
#include "engine/motion/tween.h"

namespace Kesmar::UI {

// A scroll view that comes to rest with a child in its centre. The others shrink with their distance from there.
class SnappingScrollRect : public Engine::ScrollView {
public:
    bool InputEnabled() const { return m_inputEnabled; } // whether presses and releases count
    void SetInputEnabled(bool enabled) { m_inputEnabled = enabled; }

    void SnapToNearestChild();
    Engine::Ref<Engine::UiRect> GetNearestChild() const; // where a fling leads
    Engine::Tween MoveToChild(const Engine::UiRect& child);
    void ValueChanged(Engine::Vector2 position); // scales the children

    void wake() override;
    void prepareDrag(const Engine::PointerEvent& event) override;
    void beginDrag(const Engine::PointerEvent& event) override;
    void endDrag(const Engine::PointerEvent& event) override;
    void wheelTurned(float) override {} // would leave the content where no child is in the centre

private:
    float m_snapSensitivity = 0.1f; // seconds of the present speed that count when it looks for the nearest child
    float m_snapSpeed = 1;          // canvas units a second
    float m_nonFocusedScale = 1;    // of a child that is far from the centre
    float m_nonFocusedDeadZone = 0; // the share of the way up to which a child keeps its size
    float m_scalingAreaSize = 0;    // distance from the centre at which a child is smallest
    Engine::Tween m_snapTween;
    bool m_inputEnabled = true;

    BOOST_DESCRIBE_CLASS(SnappingScrollRect, (Engine::ScrollView), (), (),
                         (m_snapSensitivity, m_snapSpeed, m_nonFocusedScale, m_nonFocusedDeadZone, m_scalingAreaSize,
                          m_inputEnabled))
};

// Marks a child that never comes to the centre by itself.
class SnappingScrollRectIgnore : public Engine::Component {
private:
    BOOST_DESCRIBE_CLASS(SnappingScrollRectIgnore, (Engine::Component), (), (), ())
};

} // namespace Kesmar::UI
