/*
 * Drags, wheel notches and bar movements change the anchored position of the content at once,
 * while `lateUpdate` does what takes time: it measures the speed during a drag, and afterwards
 * lets the content glide or spring back. Both rest on `room()`, which gives viewport and content
 * in one space, and on `correction()`, which says how far the content is beyond an end. A bar
 * never moves the content itself; it asks the view for a position, and the view answers with
 * `show()` in a later `lateUpdate`.
 */
#include "engine/interface/scroll_view.h"

#include "engine/loop/time.h"

#include <algorithm>
#include <cmath>

namespace Engine {

static constexpr Axis Axes[] = {Axis::Horizontal, Axis::Vertical};
static constexpr float SpringSpeed = 20; // the higher, the sooner the content is back at its end
static constexpr float WheelStep = 80;   // of the content, for a notch

Ref<UiRect> ScrollView::viewport() const { return m_viewport ? m_viewport : as<UiRect>(transform()); }

ScrollView::Room ScrollView::room() const {
    const Ref<UiRect> view = viewport();
    // The corners go through the world into the space of the viewport, so the content may have
    // another parent or scale. It must be set, because this is not checked here.
    const Pose toView = view->toWorld().inverse() * m_content->toWorld();
    const Rect content = m_content->rect();
    const Vector2 min = toView.point(content.min), max = toView.point(content.max());
    return {view->rect(), {min, max - min}};
}

// How far the content has to move so that no end of it lies inside the viewport. A content that is smaller than the
// viewport rests where its pivot says.
Vector2 ScrollView::correction(const Room& room) const {
    Vector2 move;
    if (m_ends == Ends::Open) return move;
    for (const Axis axis : Axes) {
        // `before` is the part of the content left of or below the viewport, and from 0 to
        // `hidden` no end shows. With a viewport of 100 and a content of 300, `hidden` is 200; a
        // content that starts at 20 has -20 before it and must move by -20. A content of 60 with
        // its pivot at 0.5 rests at 20, in the middle.
        const float hidden = along(axis, room.content.size) - along(axis, room.view.size);
        const float before = along(axis, room.view.min) - along(axis, room.content.min);
        if (!(axis == Axis::Horizontal ? m_isHorizontal : m_isVertical)) continue;
        along(axis, move) =
            before - (hidden > 0 ? std::clamp(before, 0.f, hidden) : hidden * along(axis, m_content->pivot()));
    }
    return move;
}

Vector2 ScrollView::normalisedPosition() const {
    const Room room = this->room();
    Vector2 position;
    for (const Axis axis : Axes) {
        const float hidden = along(axis, room.content.size) - along(axis, room.view.size);
        const float before = along(axis, room.view.min) - along(axis, room.content.min);
        // Without a hidden part there is nothing to divide by, so the result is 1 if the content
        // starts before the viewport and 0 otherwise.
        along(axis, position) = hidden > 0 ? before / hidden : before > 0;
    }
    return position;
}

void ScrollView::setNormalisedPosition(Axis axis, float position) {
    const Room room = this->room();
    const float hidden = along(axis, room.content.size) - along(axis, room.view.size);
    if (hidden <= 0) return;
    Vector2 place = m_content->anchoredPosition();
    // Moving the content forward lowers the part before the viewport by as much. With 200 hidden,
    // 30 of it before and a position of 0.5, the content moves by -70, which leaves 100 before.
    along(axis, place) += along(axis, room.view.min) - along(axis, room.content.min) - position * hidden;
    m_content->setAnchoredPosition(place);
}

void ScrollView::prepareDrag(const PointerEvent&) { stop(); }

void ScrollView::beginDrag(const PointerEvent& event) {
    // Counting from the press, not from the present position, includes the way that the finger
    // made before the drag began.
    const auto finger = viewport()->fromScreen(event.pressPosition);
    if (!finger || !m_content) return;
    m_isDragged = true;
    m_fingerStart = *finger;
    m_contentStart = m_content->anchoredPosition();
}

void ScrollView::drag(const PointerEvent& event) {
    const auto finger = viewport()->fromScreen(event.position);
    if (!finger || !m_content || !m_isDragged) return;
    // Each event starts again from the beginning of the drag. Adding to the last place instead
    // would apply the resistance at the ends over and over.
    const Vector2 way = *finger - m_fingerStart;
    m_content->setAnchoredPosition(m_contentStart + Vector2{m_isHorizontal ? way.x : 0, m_isVertical ? way.y : 0});
    const Room room = this->room();
    Vector2 back = correction(room);
    if (m_ends == Ends::Elastic) { // the further beyond the end, the harder it becomes
        for (const Axis axis : Axes) {
            float& part = along(axis, back);
            const float size = std::max(1.f, along(axis, room.view.size));
            // `part` is the whole way back, and this takes off what may stay beyond the end. In a
            // viewport of 400, a finger 100 beyond it leaves the content about 48 beyond; however
            // far it goes, that stays below 400.
            part -= std::copysign(size * (1 - 1 / (std::abs(part) * 0.55f / size + 1)), part);
        }
    }
    m_content->setAnchoredPosition(m_content->anchoredPosition() + back);
}

// The velocity is kept, so the next `lateUpdate` glides on with it.
void ScrollView::endDrag(const PointerEvent&) { m_isDragged = false; }

void ScrollView::wheelTurned(float notches) {
    // During a drag a turn would be lost, because the next `drag` computes the place from the
    // start.
    if (!m_content || m_isDragged || (!m_isVertical && !m_isHorizontal)) return;
    stop();
    const Vector2 way = m_isVertical ? Vector2{0, -WheelStep} : Vector2{WheelStep, 0};
    m_content->setAnchoredPosition(m_content->anchoredPosition() + way * notches);
    // The whole correction is applied even with elastic ends, so the wheel does not draw the
    // content beyond them.
    m_content->setAnchoredPosition(m_content->anchoredPosition() + correction(room()));
}

void ScrollView::glide(const Room& room, float seconds) {
    const Vector2 back = correction(room);
    if (m_velocity == Vector2() && back == Vector2()) return;
    Vector2 place = m_content->anchoredPosition();
    for (const Axis axis : Axes) {
        float &speed = along(axis, m_velocity), away = -along(axis, back);
        if (away != 0 && m_ends == Ends::Elastic) { // a spring that does not swing over
            // This is the exact solution for a critically damped spring, so the frame rate does
            // not change the movement. From 50 beyond the end at rest, 0.05 seconds lead to about
            // 36.8 and a speed of about -368.
            const float pull = speed + SpringSpeed * away, fading = std::exp(-SpringSpeed * seconds);
            const float next = (away + pull * seconds) * fading;
            speed = (speed - SpringSpeed * pull * seconds) * fading;
            // The spring alone would only come ever closer to the end. Both limits are needed,
            // since a fast content may just be passing the end.
            const bool isBack = std::abs(next) < 0.1f && std::abs(speed) < 1;
            if (isBack) speed = 0;
            along(axis, place) += (isBack ? 0 : next) - away;
        } else if (away != 0) {
            speed = 0;
            along(axis, place) -= away;
        } else {
            // The power makes the slowing independent of the frame rate. With 0.135, a speed of
            // 1000 is 135 after a second, and the whole way is about 500.
            speed *= std::pow(m_slowing, seconds);
            if (std::abs(speed) < 1) speed = 0;
            along(axis, place) += speed * seconds;
        }
    }
    m_content->setAnchoredPosition(place);
}

void ScrollView::lateUpdate() {
    const float seconds = Time::unscaledDelta();
    if (!m_content || seconds <= 0) return;
    if (m_isDragged) {
        const Vector2 speed = (m_content->anchoredPosition() - m_lastPosition) / seconds;
        // A finger that rests before it lets go brings the velocity down, so the content is not
        // flung.
        m_velocity = mix(m_velocity, speed, std::min(1.f, seconds * 10)); // of the last tenth of a second
    } else {
        glide(room(), seconds);
    }
    m_lastPosition = m_content->anchoredPosition();

    const Room now = room();
    // Comparing the rectangles also notices when something else has moved or resized the content
    // or the viewport.
    if (now == m_told) return;
    m_told = now;
    const Vector2 position = normalisedPosition();
    const auto visible = [&](Axis axis) {
        return std::min(1.f, along(axis, now.view.size) / std::max(1.f, along(axis, now.content.size)));
    };
    if (m_horizontalBar) m_horizontalBar->show(*this, position.x, visible(Axis::Horizontal));
    if (m_verticalBar) m_verticalBar->show(*this, position.y, visible(Axis::Vertical));
    valueChanged.fire(position);
}

void ScrollBar::show(ScrollView& view, float position, float visible) {
    m_view = &view;
    m_position = std::clamp(position, 0.f, 1.f);
    m_visible = visible;
    if (!m_handle) return;
    Vector2 min = m_handle->anchorMin(), max = m_handle->anchorMax();
    // The handle covers the visible share and moves in the rest. With 0.25 visible and a position
    // of 0.5, its anchors are 0.375 and 0.625.
    along(m_axis, min) = m_position * (1 - visible);
    along(m_axis, max) = along(m_axis, min) + visible;
    m_handle->setAnchors(min, max);
}

void ScrollBar::drag(const PointerEvent& event) {
    const auto area = m_handle ? as<UiRect>(m_handle->parent()) : nullptr;
    if (!area || !m_view || m_visible >= 1) return;
    const auto now = area->fromScreen(event.position), before = area->fromScreen(event.position - event.delta);
    if (!now || !before) return;
    // The handle can travel only the part of the area that it does not cover: in an area of 200
    // with 0.25 visible that is 150, so a way of 30 changes the position by 0.2.
    const float way = along(m_axis, *now - *before) / (along(m_axis, area->size()) * (1 - m_visible));
    m_view->setNormalisedPosition(m_axis, std::clamp(m_position + way, 0.f, 1.f));
}

} // namespace Engine
