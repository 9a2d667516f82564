/*
 * Builds a pose, three scaled axes and an origin, from position, angles in degrees and scale, and
 * works back from the axes to scale and angles. The turns apply about z first, then x, then y; of
 * and angles must agree on that order.
 */
#include "engine/math/pose.h"

namespace Engine {

Pose Pose::of(Vector3 position, Vector3 angles, Vector3 scale) {
    Pose pose;
    pose.origin = position;
    if (angles == Vector3()) {
        pose.x = {scale.x, 0, 0};
        pose.y = {0, scale.y, 0};
        pose.z = {0, 0, scale.z};
        return pose;
    }
    const float cz = std::cos(angles.z * Degrees), sz = std::sin(angles.z * Degrees);
    if (angles.x == 0 && angles.y == 0) {
        pose.x = Vector3(cz, sz) * scale.x;
        pose.y = Vector3(-sz, cz) * scale.y;
        pose.z = {0, 0, scale.z};
        return pose;
    }
    const float cx = std::cos(angles.x * Degrees), sx = std::sin(angles.x * Degrees);
    const float cy = std::cos(angles.y * Degrees), sy = std::sin(angles.y * Degrees);
    pose.x = Vector3(cy * cz + sy * sx * sz, cx * sz, cy * sx * sz - sy * cz) * scale.x;
    pose.y = Vector3(sy * sx * cz - cy * sz, cx * cz, sy * sz + cy * sx * cz) * scale.y;
    pose.z = Vector3(sy * cx, -sx, cy * cx) * scale.z;
    return pose;
}

Pose Pose::inverse() const {
    // The rows of the inverse are the cross products of the axes over the determinant.
    const float determinant = dot(x, cross(y, z));
    // With a scale of 0 on an axis there is no inverse; the factor 0 then gives a pose of zeros
    // instead of infinities.
    const float factor = determinant == 0 ? 0 : 1 / determinant;
    const Vector3 rx = cross(y, z) * factor, ry = cross(z, x) * factor, rz = cross(x, y) * factor;
    // Each axis takes one component from each of the rows, which turns rows into columns.
    Pose inverse{{rx.x, ry.x, rz.x}, {rx.y, ry.y, rz.y}, {rx.z, ry.z, rz.z}, {}};
    inverse.origin = -inverse.vector(origin);
    return inverse;
}

Vector3 Pose::scale() const {
    // A mirrored pose has one negative scale; which one cannot be told apart, so it is x.
    const float sign = dot(x, cross(y, z)) < 0 ? -1.f : 1.f;
    return {sign * x.length(), y.length(), z.length()};
}

Vector3 Pose::angles() const {
    const Vector3 size = scale();
    // The signed scale also takes a mirroring out of the axes, leaving a pure turn. An axis of
    // length 0 has no direction, so the unturned one stands in.
    const Vector3 right = size.x != 0 ? x / size.x : Vector3(1, 0, 0);
    const Vector3 up = size.y != 0 ? y / size.y : Vector3(0, 1, 0);
    const Vector3 ahead = size.z != 0 ? z / size.z : Vector3(0, 0, 1);

    // ahead.y is minus the sine of the x angle; rounding may push it just past 1, where asin gives
    // NaN.
    const float sine = std::clamp(-ahead.y, -1.f, 1.f);
    Vector3 angles;
    angles.x = std::asin(sine);
    if (std::abs(sine) < 0.99999f) {
        angles.y = std::atan2(ahead.x, ahead.z);
        angles.z = std::atan2(right.y, up.y);
    } else { // straight up or down: only the sum of the two turns counts
        // y stays 0 and z takes the whole turn: angles of 90, 30, 50 come back as 90, 0, 20.
        angles.z = std::atan2(-up.x, right.x);
    }
    const auto positive = [](float radians) {
        const float degrees = radians / Degrees;
        // -90 becomes 270. A tiny negative angle plus 360 can round to 360 itself, which fmod
        // brings to 0.
        return degrees < 0 ? std::fmod(degrees + 360, 360.f) : degrees;
    };
    return {positive(angles.x), positive(angles.y), positive(angles.z)};
}

} // namespace Engine
