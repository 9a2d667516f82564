#pragma once

#include "engine/drawing/assets/material.h"
#include "engine/drawing/gpu/painter.h"

#include <vector>

namespace Engine {

// A surface of triangles, made by code.
class Mesh final : public Asset {
public:
    std::vector<Vertex> vertices;         // in the space of the object that shows it
    std::vector<std::uint16_t> triangles; // three corners each, counted from the first vertex of their part

    // When it shows several textures: how many vertices and corners each part has. Without parts all of it shows the
    // texture of the material.
    struct Part {
        Ref<Texture> texture;
        std::size_t vertices = 0, corners = 0;
    };
    std::vector<Part> parts;

    void paint(Painter& painter, const Paint& paint, const Pose& pose) const;
};

} // namespace Engine
