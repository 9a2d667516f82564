/*
 * Builds flat meshes that span -1 to 1 in both directions, as a grid or as a disc of rings.
 * Build() picks the shape and its fineness; the builders lay down the vertices in a fixed order,
 * from which the triangle indices are worked out.
 */
#include "client/board_view/effects/mesh_builder.h"

#include <cmath>
#include <numbers>

using Engine::Mesh;

static Ref<Mesh> MakeMesh() { return Engine::makeAsset<Mesh>("PostProcessing Mesh"); }

static void AddTriangle(Mesh& mesh, int a, int b, int c) {
    // Indices have 16 bits, so a mesh can use at most 65,536 vertices. The disc of five rings has
    // 1 + 5 * 37 = 186.
    for (const int corner : {a, b, c}) mesh.triangles.push_back(std::uint16_t(corner));
}

Ref<Mesh> MeshBuilder::Build(MeshType type) {
    switch (type) {
    case MeshType::SimpleQuad:
        return BuildQuadMesh(2);
    case MeshType::Quad:
        return BuildQuadMesh(10);
    case MeshType::Circular:
        return BuildCircularMesh(5);
    case MeshType::Existing:
        // There is nothing to build for this type, so the caller gets a null reference.
        break;
    }
    return nullptr;
}

Ref<Mesh> MeshBuilder::BuildQuadMesh(int gridSize) {
    const Ref<Mesh> mesh = MakeMesh();
    // Maps 0 to gridSize onto -1 to 1; a size of 2 gives -1, 0 and 1. The size must not be 0.
    const auto place = [gridSize](int index) { return 2 * float(index) / float(gridSize) - 1; };
    for (int row = 0; row <= gridSize; ++row) {
        for (int column = 0; column <= gridSize; ++column) mesh->vertices.push_back({{place(column), place(row)}});
    }
    for (int row = 0; row < gridSize; ++row) {
        for (int column = 0; column < gridSize; ++column) {
            // A row holds gridSize + 1 vertices. With a size of 2, the cell in row 1, column 0 has
            // corner 3 and above 6, giving the triangles 3, 6, 4 and 4, 6, 7.
            const int corner = column + (gridSize + 1) * row, above = corner + gridSize + 1;
            AddTriangle(*mesh, corner, above, corner + 1);
            AddTriangle(*mesh, corner + 1, above, above + 1);
        }
    }
    return mesh;
}

// Rings around a centre.
Ref<Mesh> MeshBuilder::BuildCircularMesh(int tiers) {
    constexpr int Sides = 36, RingSize = Sides + 1; // the last vertex of a ring lies on its first
    const Ref<Mesh> mesh = MakeMesh();
    mesh->vertices.push_back({});
    for (int ring = 0; ring < tiers; ++ring) {
        const float radius = float(ring + 1) / float(tiers);
        for (int side = 0; side < RingSize; ++side) {
            const float angle = (float(side) / Sides * 2 - 1) * std::numbers::pi_v<float>;
            mesh->vertices.push_back({{std::cos(angle) * radius, std::sin(angle) * radius}});
        }
        // The 1 skips the centre. For ring 1, inner is 1 and outer 38; for ring 0, inner is
        // negative and not used.
        const int inner = 1 + (ring - 1) * RingSize, outer = 1 + ring * RingSize;
        for (int side = 0; side < RingSize; ++side) {
            const int next = (side + 1) % RingSize;
            // The first ring has no ring inside it, so its triangles meet at the centre, vertex 0.
            // Later rings are joined to the one before by two triangles per side.
            if (ring == 0) {
                AddTriangle(*mesh, 0, outer + side, outer + next);
            } else {
                AddTriangle(*mesh, inner + side, outer + side, outer + next);
                AddTriangle(*mesh, inner + side, outer + next, inner + next);
            }
        }
    }
    return mesh;
}
