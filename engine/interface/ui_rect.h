#pragma once

#include "engine/content/field_kinds.h"
#include "engine/math/rect.h"
#include "engine/objects/transform.h"

#include <optional>

namespace Engine {

class Camera;

enum class Axis { Horizontal, Vertical };
BOOST_DESCRIBE_ENUM(Axis, Horizontal, Vertical)

constexpr float& along(Axis axis, Vector2& v) { return axis == Axis::Horizontal ? v.x : v.y; }
constexpr float along(Axis axis, const Vector2& v) { return axis == Axis::Horizontal ? v.x : v.y; }

// The rectangle of an object in a canvas. Its corners follow two points of the parent's rectangle, the anchors: each
// lies at its anchor, a share of the parent's size from 0 to 1, plus an offset. Where the anchors are equal the size is
// fixed; where they differ it grows with the parent.
class UiRect final : public Transform {
public:
    Vector2 anchorMin() const { return m_anchorMin; }
    Vector2 anchorMax() const { return m_anchorMax; }
    Vector2 pivot() const { return m_pivot; }    // as a share of its own size: what it turns and scales about
    Vector2 anchoredPosition() const;            // of the pivot, seen from the anchors
    Vector2 sizeDelta() const { return m_size; } // how much larger it is than the distance of the anchors
    Vector2 offsetMin() const { return anchoredPosition() - m_size * m_pivot; }
    Vector2 offsetMax() const { return offsetMin() + m_size; }

    void setAnchors(Vector2 min, Vector2 max); // keeps the anchored position and the size delta
    void setAnchorMin(Vector2 anchor) { setAnchors(anchor, m_anchorMax); }
    void setAnchorMax(Vector2 anchor) { setAnchors(m_anchorMin, anchor); }
    void setPivot(Vector2 pivot); // keeps the offsets
    void setAnchoredPosition(Vector2 position);
    void setSizeDelta(Vector2 size);
    void setOffsetMax(Vector2 offset) { setOffsets(offsetMin(), offset); }
    void setOffsets(Vector2 min, Vector2 max);

    Vector2 size() const { return m_fullSize; }
    Rect rect() const { return {-(m_fullSize * m_pivot), m_fullSize}; } // in its own space
    void setSize(Axis axis, float size);                                // with the anchors that it has

    // A point of the screen in its own space, seen through a camera. None when the camera does not see its plane there.
    // Without a camera the world is measured in pixels, as it is for a canvas on the screen itself.
    std::optional<Vector2> fromScreen(Vector2 point, const Ref<Camera>& camera) const;
    std::optional<Vector2> fromScreen(Vector2 point) const; // through the camera of its canvas

protected:
    void placeChanged() override;

private:
    friend class Canvas;

    bool place();
    void placeTree();

    Vector2 m_anchorMin{0.5f, 0.5f}, m_anchorMax{0.5f, 0.5f}, m_pivot{0.5f, 0.5f};
    Vector2 m_position, m_size{100, 100}; // as files have them: the anchored position and the size delta
    Vector2 m_placed;                     // the local position that belongs to m_position; others may move the object
    Vector2 m_fullSize;

    BOOST_DESCRIBE_CLASS(UiRect, (Transform), (), (), (m_anchorMin, m_anchorMax, m_pivot, m_position, m_size, m_placed))
};

} // namespace Engine
