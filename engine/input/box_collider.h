#pragma once

#include "engine/content/field_kinds.h"
#include "engine/objects/scene_object.h"

#include <vector>

namespace Engine {

// An area in the world that takes touches, flat in the plane of its object.
class BoxCollider final : public Component {
public:
    Vector2 size{1, 1}, offset; // the offset leads to its centre

    // Adds the objects whose colliders lie under a point of the screen, the nearest first.
    static void cast(Vector2 point, std::vector<Ref<SceneObject>>& hits);

    void enable() override;
    void disable() override;

private:
    BOOST_DESCRIBE_CLASS(BoxCollider, (Component), (size, offset), (), ())
};

} // namespace Engine
