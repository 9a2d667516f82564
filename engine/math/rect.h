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
    // The smallest one that holds both.
    constexpr Rect with(const Rect& other) const {
        const Vector2 low(std::min(min.x, other.min.x), std::min(min.y, other.min.y));
        const Vector2 high(std::max(max().x, other.max().x), std::max(max().y, other.max().y));
        return {low, high - low};
    }
    constexpr bool operator==(const Rect&) const = default;
};

} // namespace Engine
