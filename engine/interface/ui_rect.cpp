/*
 * Anchors, pivot, anchored position and size delta describe a rectangle relative to its parent,
 * and `place` turns them into a local position and a full size. Setters that affect more than the
 * position call `placeTree`, which goes down through the children and afterwards tells those whose
 * size has changed.
 */
#include "engine/interface/ui_rect.h"

#include "engine/input/screen_point.h"
#include "engine/interface/canvas.h"
#include "engine/objects/world.h"

namespace Engine {

// A move made directly on the transform since the last placing counts too: with a position of 10,
// placed at 50 and now at 57, the result is 17.
Vector2 UiRect::anchoredPosition() const { return m_position + (localPosition() - m_placed); }

void UiRect::setAnchoredPosition(Vector2 position) {
    m_placed = m_placed + (position - m_position);
    m_position = position;
    setLocalPosition({m_placed, localPosition().z});
}

void UiRect::setAnchors(Vector2 min, Vector2 max) {
    if (min == m_anchorMin && max == m_anchorMax) return;
    m_anchorMin = min;
    m_anchorMax = max;
    placeTree();
}

void UiRect::setPivot(Vector2 pivot) {
    // The position moves with the pivot so that the rectangle stays where it is: at a width of
    // 100, going from 0 to 0.5 adds 50.
    m_position = anchoredPosition() + m_size * (pivot - m_pivot);
    // The line above has taken in any direct move, and without this `place` would add it again.
    m_placed = localPosition();
    m_pivot = pivot;
    placeTree();
}

void UiRect::setSizeDelta(Vector2 size) {
    if (size == m_size) return;
    m_size = size;
    placeTree();
}

void UiRect::setOffsets(Vector2 min, Vector2 max) {
    m_size = max - min;
    m_position = min + m_size * m_pivot;
    m_placed = localPosition();
    placeTree();
}

void UiRect::setSize(Axis axis, float size) {
    Vector2 delta = m_size;
    // Only the difference is added, which keeps the stretched part: a delta of -20 that fills 180
    // of 200 becomes -100 for a size of 100.
    along(axis, delta) += size - along(axis, m_fullSize);
    setSizeDelta(delta);
}

std::optional<Vector2> UiRect::fromScreen(Vector2 point, const Ref<Camera>& camera) const {
    return Engine::fromScreen(point, camera.get(), *this);
}

std::optional<Vector2> UiRect::fromScreen(Vector2 point) const {
    const Ref<Canvas> canvas = getInParents<Canvas>(See::All);
    return fromScreen(point, canvas ? canvas->root()->touchCamera() : nullptr);
}

void UiRect::placeChanged() {
    Canvas::refresh();
    placeTree();
    Transform::placeChanged();
}

// Computes place and size anew, and says whether that concerns the children.
bool UiRect::place() {
    const auto outer = as<UiRect>(parent());
    const Vector2 room = outer ? outer->m_fullSize : Vector2();
    const Vector2 oldSize = std::exchange(m_fullSize, m_size + (m_anchorMax - m_anchorMin) * room);
    // Direct moves must be taken in before `m_placed` is overwritten, or they would be lost.
    m_position = anchoredPosition();
    m_placed = m_position + (m_anchorMin + (m_anchorMax - m_anchorMin) * m_pivot) * room;
    // Local positions count from the pivot of the parent, anchors from its lower left corner.
    if (outer) m_placed -= outer->m_pivot * room;
    if (const Vector3 place(m_placed, localPosition().z); place != localPosition()) setLocalPosition(place);
    if (!outer) {
        if (const Ref<Canvas> canvas = object()->get<Canvas>()) canvas->fit(*this);
    }
    return m_fullSize != oldSize;
}

void UiRect::placeTree() {
    // The hooks come when all places are right, because they may change them.
    std::vector<Ref<UiRect>> resized;
    const auto placeBelow = [&resized](auto& self, UiRect& rect) -> void {
        for (int i = 0; i < rect.childCount(); ++i) {
            const auto child = as<UiRect>(rect.child(i));
            if (!child || !child->place()) continue;
            resized.push_back(child);
            self(self, *child);
        }
    };
    if (place()) resized.push_back(this);
    // The direct children are placed even if the size is the same, because a new pivot shifts
    // them.
    placeBelow(placeBelow, *this);
    for (const Ref<UiRect>& rect : resized) {
        if (rect) World::tellRectChanged(*rect);
    }
}

} // namespace Engine
