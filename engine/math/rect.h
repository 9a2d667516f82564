#pragma once

#include "engine/math/vector.h"

namespace Engine {

struct Rect {
    Vector2 min; // the lower left corner
    Vector2 size;

    constexpr Vector2 max() const { return min + size; }
    constexpr Vector2 centre() const { return min + size * 0.5f; }
    // The lower and left edges belong to it, the others do not.
    constexpr bool contains(Vector2 p) const { return p.x >= min.x && p.y >= min.y && p.x < max().x && p.y < max().y; }
    constexpr bool overlaps(const Rect& other) const {
        return other.min.x < max().x && min.x < other.max().x && other.min.y < max().y && min.y < other.max().y;
    }
    constexpr bool operator==(const Rect&) const = default;
};

} // namespace Engine
