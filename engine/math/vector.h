/*
 * Gives the engine its small float vectors and the arithmetic on them. Both types are plain values
 * that start at 0 and turn into each other without a cast, so positions in the plane and in space
 * can be mixed in one expression. The free functions work on these values and keep no state.
 */
#pragma once

#include <algorithm>
#include <cmath>
#include <limits>

namespace Engine {

// Equal but for the noise of floats.
inline bool nearly(float a, float b) {
    // The tolerance grows with the larger number: at 1000 it is 0.001, so 1000 and 1000.0005 count
    // as equal. Around 0 it would shrink to nothing, and 0 would not even be near 0 without the
    // tiny floor in the next line.
    const float tolerance = 1e-6f * std::max(std::abs(a), std::abs(b));
    return std::abs(b - a) < std::max(tolerance, 8 * std::numeric_limits<float>::denorm_min());
}

inline constexpr float Degrees = 0.01745329252f; // one degree in radians

struct Vector2 {
    float x = 0, y = 0;

    constexpr Vector2 operator+(Vector2 b) const { return {x + b.x, y + b.y}; }
    constexpr Vector2 operator-(Vector2 b) const { return {x - b.x, y - b.y}; }
    constexpr Vector2 operator*(Vector2 b) const { return {x * b.x, y * b.y}; }
    constexpr Vector2 operator*(float f) const { return {x * f, y * f}; }
    constexpr Vector2 operator/(float f) const { return {x / f, y / f}; }
    constexpr Vector2 operator-() const { return {-x, -y}; }
    constexpr Vector2& operator+=(Vector2 b) { return *this = *this + b; }
    constexpr Vector2& operator-=(Vector2 b) { return *this = *this - b; }
    constexpr bool operator==(const Vector2&) const = default;

    float length() const { return std::sqrt(x * x + y * y); }
};

// x points right, y up and z away from the viewer.
struct Vector3 {
    float x = 0, y = 0, z = 0;

    constexpr Vector3() = default;
    constexpr Vector3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
    constexpr Vector3(Vector2 v, float z = 0) : x(v.x), y(v.y), z(z) {}
    // Drops z without a word; coming back through the constructor above gives z = 0 unless one is
    // passed.
    constexpr operator Vector2() const { return {x, y}; }

    constexpr Vector3 operator+(Vector3 b) const { return {x + b.x, y + b.y, z + b.z}; }
    constexpr Vector3 operator-(Vector3 b) const { return {x - b.x, y - b.y, z - b.z}; }
    constexpr Vector3 operator*(Vector3 b) const { return {x * b.x, y * b.y, z * b.z}; }
    constexpr Vector3 operator*(float f) const { return {x * f, y * f, z * f}; }
    constexpr Vector3 operator/(float f) const { return {x / f, y / f, z / f}; }
    constexpr Vector3 operator-() const { return {-x, -y, -z}; }
    constexpr Vector3& operator+=(Vector3 b) { return *this = *this + b; }
    constexpr Vector3& operator-=(Vector3 b) { return *this = *this - b; }
    // Exact, part by part; `nearly` is for single floats that have been calculated.
    constexpr bool operator==(const Vector3&) const = default;

    float length() const { return std::sqrt(x * x + y * y + z * z); }
};

constexpr float dot(Vector2 a, Vector2 b) { return a.x * b.x + a.y * b.y; }
constexpr float dot(Vector3 a, Vector3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
// The order counts: x cross y is z, (0, 0, 1), while y cross x is (0, 0, -1).
constexpr Vector3 cross(Vector3 a, Vector3 b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

// Length 1, or 0 for a vector without direction.
template<class Vector> Vector normalised(Vector v) {
    // (3, 4) has length 5 and becomes (0.6, 0.8); the test below avoids dividing by 0.
    const float length = v.length();
    return length > 0 ? v / length : Vector();
}

// From a at 0 to b at 1, and on beyond both.
template<class Value> constexpr Value mix(Value a, Value b, float t) { return a + (b - a) * t; }

} // namespace Engine
