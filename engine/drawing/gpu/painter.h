#pragma once

#include "engine/math/colour.h"
#include "engine/math/vector.h"

#include <cstdint>
#include <span>

namespace Engine {

class Component;
class Material;
class Properties;
class Texture;

struct Vertex {
    Vector3 position; // in the world; on the screen itself in pixels from the lower left
    Vector2 uv;       // in the texture, from 0 to 1, from the lower left
    Colour32 colour;
    Vector2 extra; // for the shader; over a sprite it goes from 0 to 1
};

// With what a surface is painted. All of it is only looked at during the call.
struct Paint {
    const Texture* texture = nullptr;       // none: that of the material, or plain white
    const Material* material = nullptr;     // none: "Sprites/Default"
    const Properties* properties = nullptr; // instead of those of the material
    bool onlyInMasks = false;               // where a SpriteMask is
};

// Takes the surfaces of what is drawn, from back to front. Those with the same paint become one draw call where nothing
// comes between them; small textures count as the same.
class Painter {
public:
    // Four vertices a quad: lower left, upper left, upper right, lower right.
    virtual void quads(const Paint& paint, std::span<const Vertex> vertices) = 0;
    // Three corners a triangle, each the index of a vertex.
    virtual void triangles(const Paint& paint, std::span<const Vertex> vertices,
                           std::span<const std::uint16_t> corners) = 0;

    // Masks can lie in masks.
    virtual void beginMask() = 0; // what is painted from here on is not shown: it gives the mask its shape
    virtual void useMask() = 0;   // from here on only what lies inside the shape is shown
    virtual void endMask() = 0;   // as before

    // Tells whose surfaces follow, for those who ask what was drawn. A drawable need not say it for itself.
    virtual void beginPart(const Component& part) = 0;

protected:
    ~Painter() = default;
};

} // namespace Engine
