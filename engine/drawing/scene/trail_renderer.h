#pragma once

#include "engine/drawing/scene/renderer.h"

#include <deque>

namespace Engine {

// A band along the way that its object has come. It begins anew whenever the component is enabled.
class TrailRenderer final : public Renderer {
public:
    float seconds = 0.5f; // after which a piece is gone
    float startWidth = 0.2f, endWidth = 0;
    Colour startColour, endColour{1, 1, 1, 0};
    float step = 0.05f; // length of its pieces

    void clear() { m_points.clear(); }

    void enable() override;
    void lateUpdate() override;
    void draw(Painter& painter) override;

private:
    struct Point {
        Vector3 position;
        double time;
    };
    std::deque<Point> m_points; // the oldest first

    BOOST_DESCRIBE_CLASS(TrailRenderer, (Renderer), (seconds, startWidth, endWidth, startColour, endColour, step), (),
                         ())
};

} // namespace Engine
