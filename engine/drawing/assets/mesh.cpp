/*
 * Draws a mesh by moving a copy of its vertices into the world and handing that to the painter.
 */
#include "engine/drawing/assets/mesh.h"

#include "engine/drawing/scene/mesh_renderer.h"
#include "engine/objects/transform.h"

namespace Engine {

void Mesh::paint(Painter& painter, const Paint& paint, const Pose& pose) const {
    static std::vector<Vertex> placed;
    placed = vertices;
    for (Vertex& vertex : placed) vertex.position = pose.point(vertex.position);
    if (parts.empty()) return painter.triangles(paint, placed, triangles);

    std::span<const Vertex> points = placed;
    std::span<const std::uint16_t> corners = triangles;
    // Parts take their share from the front: after one of 4 vertices and 6 corners the next begins
    // at vertex 4 and corner 6. Together they must not ask for more than the mesh has.
    for (const Part& part : parts) {
        Paint own = paint;
        if (part.texture) own.texture = part.texture.get();
        painter.triangles(own, points.first(part.vertices), corners.first(part.corners));
        points = points.subspan(part.vertices);
        corners = corners.subspan(part.corners);
    }
}

void MeshRenderer::draw(Painter& painter) {
    if (mesh) mesh->paint(painter, paintWith(nullptr), transform()->toWorld());
}

} // namespace Engine
