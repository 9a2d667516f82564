/*
 * Moves the skeleton by the time of the engine, then has it built into quads and paints these part
 * by part, each with its texture.
 */
#include "engine/motion/skeleton_graphic.h"

#include "engine/loop/time.h"

namespace Engine {

void SkeletonGraphic::update() { advance(Time::delta()); }
void SkeletonGraphic::lateUpdate() { redraw(); }

void SkeletonGraphic::fill(std::vector<Vertex>& quads) {
    m_parts.clear();
    if (!data) return;
    skeleton().colour = colour();
    skeleton().build(quads, m_parts, 1 / data->scale);
}

void SkeletonGraphic::paint(Painter& painter, std::span<const Vertex> quads) const {
    // Each part takes its quads, four vertices apiece, off the front of what is left, so parts and
    // quads must be in the same order.
    for (const auto& [texture, count] : m_parts) {
        painter.quads({.texture = texture.get(), .material = material().get()}, quads.first(count * 4));
        quads = quads.subspan(count * 4);
    }
}

} // namespace Engine
