#pragma once

#include "engine/math/vector.h"

#include <optional>

namespace Engine {

class Camera;
class Transform;

// Where a point of the screen lies in the plane of an object, seen through a camera and told in the object's own space.
// None when the camera looks along that plane or away from it. Without a camera the world is measured in pixels.
std::optional<Vector2> fromScreen(Vector2 point, const Camera* camera, const Transform& plane);

} // namespace Engine
