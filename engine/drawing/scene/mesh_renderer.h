/*
 * A Renderer whose one addition is the mesh; its material and property values are inherited.
 */
#pragma once

#include "engine/drawing/assets/mesh.h"
#include "engine/drawing/scene/renderer.h"

namespace Engine {

class MeshRenderer final : public Renderer {
public:
    Ref<Mesh> mesh;

    void draw(Painter& painter) override;

private:
    BOOST_DESCRIBE_CLASS(MeshRenderer, (Renderer), (), (), ())
};

} // namespace Engine
