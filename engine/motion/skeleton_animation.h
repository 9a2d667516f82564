#pragma once

#include "engine/drawing/scene/mesh_renderer.h"
#include "engine/motion/skeleton_figure.h"

namespace Engine {

// Shows a skeleton in the world, by the MeshRenderer on its object, which it adds if there is none. Switched off it
// keeps its pose, and its functions still work.
class SkeletonAnimation : public Component, public SkeletonFigure {
public:
    virtual void initialise(bool anew) { make(anew); } // anew: everything that was set or played is lost

    void wake() override;
    void update() override;     // the animations, by the time of the engine
    void lateUpdate() override; // what is drawn
    void destroyed() override;

private:
    Ref<Mesh> m_mesh;
    std::vector<Skeleton::Part> m_parts;

    BOOST_DESCRIBE_CLASS(SkeletonAnimation, (Component, SkeletonFigure), (), (), ())
};

} // namespace Engine
