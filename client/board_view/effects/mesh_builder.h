#pragma once

#include "base/describe.h"
#include "client/common.h"
#include "engine/drawing/assets/mesh.h"

// Flat surfaces from -1 to 1. The finer they are, the more a shader can bend them.
class MeshBuilder {
public:
    enum class MeshType : int { SimpleQuad = 0, Quad = 1, Circular = 2, Existing = 3 }; // the last: given by code
    BOOST_DESCRIBE_NESTED_ENUM(MeshType, SimpleQuad, Quad, Circular, Existing)

    static Ref<Engine::Mesh> Build(MeshType type); // none for `Existing`
    static Ref<Engine::Mesh> BuildQuadMesh(int gridSize);
    static Ref<Engine::Mesh> BuildCircularMesh(int tiers);
};
