/*
 * Takes the line through a screen point and meets it with the plane z = 0 of an object's own
 * space.
 */
#include "engine/input/screen_point.h"

#include "engine/drawing/scene/camera.h"
#include "engine/objects/transform.h"

namespace Engine {

std::optional<Vector2> fromScreen(Vector2 point, const Camera* camera, const Transform& plane) {
    const Pose toPlane = plane.toWorld().inverse();
    if (!camera) return toPlane.point(point);
    const Vector3 near = toPlane.point(camera->screenToWorld({point, 0}));
    const Vector3 farther = toPlane.point(camera->screenToWorld({point, 1}));
    const float perUnit = farther.z - near.z;
    // With z going from 4 to 3 the share is 4; a negative one lies behind `near`.
    if (perUnit == 0 || -near.z / perUnit < 0) return std::nullopt;
    return mix(near, farther, -near.z / perUnit);
}

} // namespace Engine
