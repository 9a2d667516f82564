/*
 * Leaves points behind the object and joins them into a band. lateUpdate() drops the points that
 * are too old and adds one when the object has moved far enough. draw() puts a quad between
 * neighbours and ends at the present position, so the band reaches the object between two points
 * as well.
 */
#include "engine/drawing/scene/trail_renderer.h"

#include "engine/drawing/gpu/painter.h"
#include "engine/loop/time.h"
#include "engine/objects/transform.h"

namespace Engine {

void TrailRenderer::enable() {
    Renderer::enable();
    clear();
}

void TrailRenderer::lateUpdate() {
    while (!m_points.empty() && Time::now() - m_points.front().time >= double(seconds)) m_points.pop_front();
    const Vector3 here = transform()->position();
    if (m_points.empty() || (here - m_points.back().position).length() >= step) m_points.push_back({here, Time::now()});
}

void TrailRenderer::draw(Painter& painter) {
    static std::vector<Vertex> vertices;
    vertices.clear();
    const Vector3 head = transform()->position();
    Vector3 side;
    Vertex last[2];
    for (std::size_t i = 0; i <= m_points.size(); ++i) { // the head is a point as well
        const Vector3 at = i < m_points.size() ? m_points[i].position : head;
        const Vector3 next = i + 1 < m_points.size() ? m_points[i + 1].position : head;
        const Vector3 way = normalised(next - at);
        // At the head, next equals at, so the way is zero and the side of the piece before it
        // stays in use.
        if (way != Vector3()) side = {-way.y, way.x};
        // Runs from 0 for a new point to 1 for one that is due to go: with seconds at 0.5, a point
        // 0.25 s old gets 0.5, midway between the start and end values.
        const float age = i < m_points.size() ? float(Time::now() - m_points[i].time) / seconds : 0;
        const Vector3 half = side * (mix(startWidth, endWidth, age) / 2);
        const Colour32 colour = mix(startColour, endColour, age);
        const Vertex now[2] = {{at - half, {age, 0}, colour, {age, 0}}, {at + half, {age, 1}, colour, {age, 1}}};
        if (i > 0) vertices.insert(vertices.end(), {last[0], last[1], now[1], now[0]});
        last[0] = now[0];
        last[1] = now[1];
    }
    if (!vertices.empty()) painter.quads(paintWith(nullptr), vertices);
}

} // namespace Engine
