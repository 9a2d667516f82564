#pragma once

#include "engine/math/vector.h"

namespace Engine {

// Where something stands, how it is turned and how large it is: a 3x4 matrix.
struct Pose {
    Vector3 x{1, 0, 0}, y{0, 1, 0}, z{0, 0, 1}; // the axes
    Vector3 origin;

    // The turn is given in degrees and goes about z first, then x, then y.
    static Pose of(Vector3 position, Vector3 angles, Vector3 scale);

    Vector3 vector(Vector3 v) const { return x * v.x + y * v.y + z * v.z; }
    Vector3 point(Vector3 p) const { return origin + vector(p); }
    Pose operator*(const Pose& inner) const {
        return {vector(inner.x), vector(inner.y), vector(inner.z), point(inner.origin)};
    }

    // A scale of 0 has no inverse; its axis counts as 0 then.
    Pose inverse() const;
    Vector3 angles() const; // 0 <= angle < 360
    Vector3 scale() const;  // exact as long as no turned parent has an uneven scale
    bool operator==(const Pose&) const = default;
};

} // namespace Engine
