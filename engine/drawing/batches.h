#pragma once

#include "engine/drawing/painter.h"

#include <array>
#include <vector>

namespace Engine {

class Shader;

// Column by column, from the world to the screen, which goes from -1 to 1.
using ViewMatrix = std::array<float, 16>;

// Collects what one camera sees and draws it in as few calls as its order allows. Only the engine includes this.
class Batches final : public Painter {
public:
    Batches();
    ~Batches();

    void begin(const ViewMatrix& view);
    void end(); // draws it all

    void quads(const Paint& paint, std::span<const Vertex> vertices) override;
    void triangles(const Paint& paint, std::span<const Vertex> vertices,
                   std::span<const std::uint16_t> corners) override;
    void beginMask() override;
    void useMask() override;
    void endMask() override;
    void beginPart(const Component&) override {}

    // Between these, what is painted shapes the mask of all that is painted `onlyInMasks`.
    void beginSpriteMasks() { paintTo(Does::ShapeForSprites); }
    void endSpriteMasks() { paintTo(Does::Show); }

    void forgetPaint() { m_isPaintKnown = false; } // because a texture has changed

    int calls = 0; // since somebody set it to 0

private:
    enum class Does : std::uint8_t { Show, Shape, Unshape, ShapeForSprites };

    struct Batch {
        const Shader* shader;
        std::size_t firstValue, firstTexture; // of its inputs
        std::size_t firstCorner, corners;
        Does does;
        std::uint8_t depth; // of the masks around it
        bool onlyInMasks;
    };
    struct Mask {
        std::size_t firstBatch, lastBatch; // of its shape
    };
    struct Mapping {
        Vector2 scale{1, 1}, offset;
    };

    void prepare(const Paint& paint); // the last batch is right for it then
    void add(std::span<const Vertex> vertices);
    void paintTo(Does does);
    void setMasks(const Batch& batch) const;

    ViewMatrix m_view{};
    std::vector<Vertex> m_vertices;
    std::vector<std::uint32_t> m_corners;
    std::vector<Batch> m_batches;
    std::vector<float> m_values;
    std::vector<unsigned> m_textures;
    std::vector<Mask> m_masks;
    int m_depth = 0;
    Does m_does = Does::Show;

    Paint m_paint; // the last one
    Mapping m_mapping;
    bool m_isPaintKnown = false;

    const Shader *m_defaultShader = nullptr, *m_maskShader = nullptr;
    unsigned m_arrays = 0, m_vertexBuffer = 0, m_cornerBuffer = 0;
};

} // namespace Engine
