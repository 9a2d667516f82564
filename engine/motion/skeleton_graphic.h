#pragma once

#include "engine/interface/graphic.h"
#include "engine/motion/skeleton_figure.h"

namespace Engine {

// Shows a skeleton in a canvas, around the pivot of its rectangle.
class SkeletonGraphic : public Graphic, public SkeletonFigure {
public:
    void wake() override {
        if (data) make(false);
    }
    void update() override;     // the animations, by the time of the engine
    void lateUpdate() override; // what is drawn

protected:
    void fill(std::vector<Vertex>& quads) override;
    void paint(Painter& painter, std::span<const Vertex> quads) const override;

private:
    std::vector<Skeleton::Part> m_parts;

    BOOST_DESCRIBE_CLASS(SkeletonGraphic, (Graphic, SkeletonFigure), (), (), ())
};

} // namespace Engine
