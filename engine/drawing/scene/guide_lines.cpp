/*
 * Turns the guides of all sources on the object into flat quads and passes them to the painter in
 * one call.
 */
#include "engine/drawing/scene/guide_lines.h"

#include "engine/drawing/gpu/painter.h"
#include "engine/drawing/scene/camera.h"
#include "engine/objects/transform.h"

namespace Engine {

void GuideLines::draw(Painter& painter) {
    const Ref<Camera> camera = Camera::main();
    if (!camera) return;
    std::vector<GuideLine> lines;
    for (const Ref<GuideSource>& source : getAll<GuideSource>()) source->drawGuides(lines);

    std::vector<Vertex> quads;
    for (const auto& [from, to, colour] : lines) {
        const Vector3 way = to - from;
        if (way.length() == 0) continue;
        // Half the width in world units at the start of the line: 2 pixels with a half size of 5
        // on 1000 pixels give 0.01, so the band is 0.02 across.
        const float halfWidth = width * camera->halfSize(camera->worldToScreen(from).z).y / camera->pixels().y;
        const Vector3 side = Vector3(-way.y, way.x, 0) * (halfWidth / way.length());
        for (const Vector3 corner : {from - side, from + side, to + side, to - side}) {
            quads.push_back({.position = corner, .colour = colour});
        }
    }
    painter.quads({}, quads);
}

} // namespace Engine
