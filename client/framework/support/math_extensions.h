/*
 * Small helpers for colours, vectors and rectangles that work on values. The `With` functions take
 * their argument by value and return a changed copy, so the result has to be used. The colour and
 * vector helpers sit in inline namespaces and are called as members of `Kesmar`, while the
 * rectangle helper is reached from the global namespace.
 */
#pragma once

#include "engine/math/colour.h"
#include "engine/math/rect.h"

#include <algorithm>
#include <cmath>

namespace Kesmar {

inline namespace ColorExtensions {

constexpr Engine::Colour WithR(Engine::Colour colour, float r) { return {r, colour.g, colour.b, colour.a}; }
constexpr Engine::Colour WithG(Engine::Colour colour, float g) { return {colour.r, g, colour.b, colour.a}; }
constexpr Engine::Colour WithB(Engine::Colour colour, float b) { return {colour.r, colour.g, b, colour.a}; }
constexpr Engine::Colour WithA(Engine::Colour colour, float a) { return colour.withAlpha(a); }

// The largest difference of two channels.
inline float Distance(Engine::Colour a, Engine::Colour b) {
    // Alpha counts like the other channels: (1, 0, 0, 1) and (0.5, 0.2, 0, 1) are 0.5 apart.
    const Engine::Colour difference = a - b;
    return std::max({std::abs(difference.r), std::abs(difference.g), std::abs(difference.b), std::abs(difference.a)});
}

} // namespace ColorExtensions

inline namespace VectorExtensions {

constexpr Engine::Vector2 WithX(Engine::Vector2 v, float x) { return {x, v.y}; }
constexpr Engine::Vector2 WithY(Engine::Vector2 v, float y) { return {v.x, y}; }
constexpr Engine::Vector3 WithX(Engine::Vector3 v, float x) { return {x, v.y, v.z}; }
constexpr Engine::Vector3 WithY(Engine::Vector3 v, float y) { return {v.x, y, v.z}; }
constexpr Engine::Vector3 WithZ(Engine::Vector3 v, float z) { return {v.x, v.y, z}; }
constexpr Engine::Vector3 WithXY(Engine::Vector3 v, float x, float y) { return {x, y, v.z}; }
constexpr Engine::Vector3 WithXZ(Engine::Vector3 v, float x, float z) { return {x, v.y, z}; }
constexpr Engine::Vector3 WithYZ(Engine::Vector3 v, float y, float z) { return {v.x, y, z}; }

// Counter-clockwise.
inline Engine::Vector2 Rotate(Engine::Vector2 v, float degrees) {
    // The angle is turned into radians for `cos` and `sin`; (1, 0) turned by 90 degrees becomes
    // (0, 1), up to rounding.
    const float angle = degrees * Engine::Degrees, cosine = std::cos(angle), sine = std::sin(angle);
    return {v.x * cosine - v.y * sine, v.x * sine + v.y * cosine};
}

} // namespace VectorExtensions
} // namespace Kesmar

inline namespace RectExtensions {

// Whether they overlap, and where; all 0 where they don't.
constexpr bool Intersection(const Engine::Rect& a, const Engine::Rect& b, Engine::Rect& overlap) {
    // Cleared before the inputs are read, so `overlap` must not be the same object as `a` or `b`.
    overlap = {};
    if (!a.overlaps(b)) return false;
    // The larger of the lower corners and the smaller of the upper ones bound the overlap: corners
    // (0, 0) to (4, 4) and (2, 1) to (6, 3) give (2, 1) with size 2 by 2.
    const Engine::Vector2 min(std::max(a.min.x, b.min.x), std::max(a.min.y, b.min.y));
    const Engine::Vector2 max(std::min(a.max().x, b.max().x), std::min(a.max().y, b.max().y));
    overlap = {min, {std::max(0.f, max.x - min.x), std::max(0.f, max.y - min.y)}};
    return true;
}

} // namespace RectExtensions
