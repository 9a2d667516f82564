/*
 * Brings the content to rest on a child after a drag and scales the children by their distance
 * from the middle. Releasing picks the child nearest to where the content is heading, and
 * MoveToChild starts a tween towards it. Each step of the tween fires valueChanged, just as
 * scrolling does, so ValueChanged keeps the scales up to date in both cases. At most one snap
 * tween is held, and a drag or a new snap cancels it.
 */
#include "client/framework/widgets/snapping_scroll_rect.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

using Engine::Axis;
using Engine::Ref;
using Engine::UiRect;
using Engine::Vector2;

namespace Kesmar::UI {

template<class Visit> static void VisitChildren(const UiRect& content, Visit visit) {
    for (int i = 0; i < content.childCount(); ++i) {
        if (const auto child = Engine::as<UiRect>(content.child(i))) visit(child);
    }
}

void SnappingScrollRect::wake() {
    valueChanged.add(Base::Callback<void(Vector2)>::of<&SnappingScrollRect::ValueChanged>(this));
}

void SnappingScrollRect::prepareDrag(const Engine::PointerEvent& event) {
    if (!m_inputEnabled) return;
    if (m_snapTween) {
        // The new snap starts from where the content is now. If the press does become a drag,
        // beginDrag cancels it again.
        m_snapTween.cancel();
        SnapToNearestChild(); // the press may be no drag
    }
    ScrollView::prepareDrag(event);
}

void SnappingScrollRect::beginDrag(const Engine::PointerEvent& event) {
    m_snapTween.cancel(); // else it would pull the content away from the finger
    ScrollView::beginDrag(event);
}

void SnappingScrollRect::endDrag(const Engine::PointerEvent& event) {
    if (!m_inputEnabled) return;
    ScrollView::endDrag(event);
    SnapToNearestChild();
}

void SnappingScrollRect::SnapToNearestChild() {
    if (const auto child = GetNearestChild()) MoveToChild(*child);
}

Ref<UiRect> SnappingScrollRect::GetNearestChild() const {
    // The point of the content that would be in the middle after m_snapSensitivity seconds at the
    // present speed. Across a view of 400, with the content at -300 and a speed of -500, it is 200
    // + 300 + 50 = 550, so a child at 500 wins over one at 700.
    const Vector2 centre = viewport()->size() * 0.5f - content()->anchoredPosition() - velocity() * m_snapSensitivity;
    Ref<UiRect> nearest;
    float least = std::numeric_limits<float>::infinity();
    VisitChildren(*content(), [&](const Ref<UiRect>& child) {
        if (child->get<SnappingScrollRectIgnore>()) return;
        const float distance = (child->anchoredPosition() - centre).length();
        // Of two children equally far away the earlier one wins. Without an eligible child the
        // result is null, and SnapToNearestChild moves nothing.
        if (distance >= least) return;
        least = distance;
        nearest = child;
    });
    return nearest;
}

Engine::Tween SnappingScrollRect::MoveToChild(const UiRect& child) {
    // The fling ends here, so the child must be chosen before this call, while the velocity still
    // counts.
    stop();
    m_snapTween.cancel();
    const Vector2 from = content()->anchoredPosition();
    const Vector2 centred = viewport()->size() * 0.5f - child.anchoredPosition();
    // An axis that does not scroll keeps its place. The time is distance over speed: 300 units at
    // a speed of 600 take half a second.
    const Vector2 to{isHorizontal() ? centred.x : from.x, isVertical() ? centred.y : from.y};
    const auto tell = [this](float) { valueChanged.fire(content()->anchoredPosition()); };
    m_snapTween = Engine::Tween::moveAnchored(content(), to, (to - from).length() / m_snapSpeed)
                      .ease(Engine::Ease::OutCubic)
                      .onUpdate(tell);
    return m_snapTween;
}

void SnappingScrollRect::ValueChanged(Vector2) {
    // An area of 0 turns scaling off and would otherwise be a divisor below.
    if (m_scalingAreaSize <= 0) return;
    const Vector2 view = viewport()->size() * 0.5f, place = content()->anchoredPosition();
    VisitChildren(*content(), [&](const Ref<UiRect>& child) {
        const Vector2 at = place + child->anchoredPosition();
        float distance = 0; // from the middle of a list that begins at the upper left
        if (isHorizontal()) distance += std::abs(view.x - at.x) / m_scalingAreaSize;
        if (isVertical()) distance += std::abs(-view.y - at.y) / m_scalingAreaSize;
        // The dead zone shifts the whole curve, so the smallest size comes at 1 +
        // m_nonFocusedDeadZone areas. With an area of 200, a dead zone of 0.2 and a scale of 0.5,
        // a child 140 away has distance 0.7, away 0.5 and a scale of about 0.65.
        const float away = std::clamp(distance - m_nonFocusedDeadZone, 0.f, 1.f);
        const float scale = 1 + (m_nonFocusedScale - 1) * std::sin(away * std::numbers::pi_v<float> * 0.5f);
        child->setLocalScale({scale, scale, scale});
    });
}

} // namespace Kesmar::UI
