#pragma once

#include "engine/drawing/scene/drawable.h"
#include "engine/math/colour.h"
#include "engine/math/vector.h"

#include <vector>

namespace Engine {

// A line in the world that helps whoever edits a scene.
struct GuideLine {
    Vector3 from, to;
    Colour colour;
};

// A component that has guides to show. It is asked for each picture.
class GuideSource {
public:
    virtual ~GuideSource() = default;
    virtual void drawGuides(std::vector<GuideLine>& lines) const = 0;
};

// Shows the guides of the components on its object. They keep their width on the screen, whatever the main camera sees.
class GuideLines final : public Drawable {
public:
    float width = 1; // in pixels

    void draw(Painter& painter) override;

private:
    BOOST_DESCRIBE_CLASS(GuideLines, (Drawable), (width), (), ())
};

} // namespace Engine
