#pragma once

#include "engine/input/pointer.h"
#include "engine/interface/ui_rect.h"
#include "engine/objects/event.h"

namespace Engine {

class ScrollBar;

// Moves a rectangle, the content, behind a smaller one, the viewport. A flung content glides on, and one that was drawn
// beyond its end springs back. A subclass that overrides a hook or an event calls this one.
class ScrollView : public Component, public DragHandler {
public:
    Event<Vector2> valueChanged; // with the normalised position, whenever it has changed

    const Ref<UiRect>& content() const { return m_content; }
    Ref<UiRect> viewport() const; // its own rectangle where no other is set
    bool isHorizontal() const { return m_isHorizontal; }
    bool isVertical() const { return m_isVertical; }
    const Ref<ScrollBar>& horizontalBar() const { return m_horizontalBar; }
    const Ref<ScrollBar>& verticalBar() const { return m_verticalBar; }

    Vector2 velocity() const { return m_velocity; } // of the content, in its units a second
    void stop() { m_velocity = {}; }

    // From 0 to 1; 1 shows the right end and the top.
    Vector2 normalisedPosition() const;
    void setNormalisedPosition(Axis axis, float position);

    void lateUpdate() override;

    void prepareDrag(const PointerEvent& event) override;
    void beginDrag(const PointerEvent& event) override;
    void drag(const PointerEvent& event) override;
    void endDrag(const PointerEvent& event) override;

private:
    Rect contentBounds() const; // in the space of the viewport
    Vector2 beyond(Vector2 move) const;
    void tell();

    Ref<UiRect> m_content, m_viewport;
    Ref<ScrollBar> m_horizontalBar, m_verticalBar;
    bool m_isHorizontal = true, m_isVertical = true;
    bool m_isElastic = true;  // can be drawn beyond its ends
    float m_slowing = 0.135f; // the share of its speed that a gliding content keeps for a second

    Vector2 m_velocity;
    Vector2 m_dragStart, m_contentStart;
    bool m_isDragged = false;
    Vector2 m_lastPosition, m_told;

    BOOST_DESCRIBE_CLASS(ScrollView, (Component), (valueChanged), (),
                         (m_content, m_viewport, m_horizontalBar, m_verticalBar, m_isHorizontal, m_isVertical,
                          m_isElastic, m_slowing))
};

// Shows where a scroll view stands, and moves it.
class ScrollBar final : public Component, public DragHandler {
public:
    Event<float> valueChanged; // by the finger

    float value() const { return m_value; }
    // The share of the content that is visible gives the size of the handle.
    void show(float value, float visible);

    void drag(const PointerEvent& event) override;

private:
    Ref<UiRect> m_handle; // below a rectangle in which it moves
    Axis m_axis = Axis::Vertical;
    float m_value = 0, m_visible = 1;

    BOOST_DESCRIBE_CLASS(ScrollBar, (Component), (valueChanged), (), (m_handle, m_axis))
};

} // namespace Engine
