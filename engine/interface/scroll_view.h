#pragma once

#include "engine/input/pointer.h"
#include "engine/interface/ui_rect.h"
#include "engine/objects/event.h"

namespace Engine {

class ScrollBar;

// Moves a rectangle, the content, behind a smaller one, the viewport. A flung content glides on, and one that was drawn
// beyond its end springs back. A subclass that overrides a hook or an event calls this one.
class ScrollView : public Component, public DragHandler, public WheelHandler {
public:
    // What a finger can do at the ends of the content: draw it beyond them for a while, nothing, or anything.
    enum class Ends { Elastic, Hard, Open };
    BOOST_DESCRIBE_NESTED_ENUM(Ends, Elastic, Hard, Open)

    Event<Vector2> valueChanged; // once a frame in which anything has moved, with the normalised position

    const Ref<UiRect>& content() const { return m_content; }
    Ref<UiRect> viewport() const; // its own rectangle where no other is set
    bool isHorizontal() const { return m_isHorizontal; }
    bool isVertical() const { return m_isVertical; }
    const Ref<ScrollBar>& horizontalBar() const { return m_horizontalBar; }
    const Ref<ScrollBar>& verticalBar() const { return m_verticalBar; }

    Vector2 velocity() const { return m_velocity; } // of the content, in its units a second
    void stop() { m_velocity = {}; }
    void fling(Vector2 velocity) { m_velocity = velocity; } // it glides on for half of that

    // From 0 to 1; 1 shows the right end and the top.
    Vector2 normalisedPosition() const;
    void setNormalisedPosition(Axis axis, float position);

    void lateUpdate() override;

    void prepareDrag(const PointerEvent& event) override;
    void beginDrag(const PointerEvent& event) override;
    void drag(const PointerEvent& event) override;
    void endDrag(const PointerEvent& event) override;
    void wheelTurned(float notches) override;

private:
    struct Room { // the viewport, and the content as it lies in it
        Rect view, content;
        bool operator==(const Room&) const = default;
    };
    Room room() const;
    Vector2 correction(const Room& room) const;
    void glide(const Room& room, float seconds);

    Ref<UiRect> m_content, m_viewport;
    Ref<ScrollBar> m_horizontalBar, m_verticalBar;
    bool m_isHorizontal = true, m_isVertical = true;
    Ends m_ends = Ends::Elastic;
    float m_slowing = 0.135f; // the share of its speed that a gliding content keeps after a second

    Vector2 m_velocity;
    bool m_isDragged = false;
    Vector2 m_fingerStart, m_contentStart; // of the drag
    Vector2 m_lastPosition;
    Room m_told;

    BOOST_DESCRIBE_CLASS(ScrollView, (Component), (valueChanged), (),
                         (m_content, m_viewport, m_horizontalBar, m_verticalBar, m_isHorizontal, m_isVertical, m_ends,
                          m_slowing))
};

// Shows where a scroll view stands, and lets a finger move it.
class ScrollBar final : public Component, public DragHandler {
public:
    void show(ScrollView& view, float position, float visible); // of the content, from 0 to 1

    void drag(const PointerEvent& event) override;

private:
    Ref<UiRect> m_handle; // moves in the rectangle above it
    Axis m_axis = Axis::Vertical;
    Ref<ScrollView> m_view;
    float m_position = 0, m_visible = 1;

    BOOST_DESCRIBE_CLASS(ScrollBar, (Component), (), (), (m_handle, m_axis))
};

} // namespace Engine
