#pragma once

#include "engine/drawing/gpu/painter.h"
#include "engine/math/rect.h"

#include <array>
#include <optional>
#include <vector>

namespace Engine {

class Shader;

// Column by column, from the world to the screen, which goes from -1 to 1.
using ViewMatrix = std::array<float, 16>;

// Collects what one camera sees and draws it in few calls: a piece joins an earlier call with the same paint unless
// something between the two lies below it. What nobody would see is left out. Only the engine includes this.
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

    struct Piece {
        std::size_t firstCorner, corners;
        std::size_t next; // in the same batch; 0 for none
        Rect bounds;      // on the screen
    };
    struct Batch {
        const Shader* shader;
        std::size_t firstValue, firstTexture; // of its inputs
        Does does;
        bool onlyInMasks;
        int mask, depth;                 // the innermost mask around it, and how many there are
        Rect bounds{};                   // of all its pieces
        std::size_t first = 0, last = 0; // of them
        std::size_t firstCorner = 0;     // when they are sorted
    };
    struct Mask {
        int outer;
        std::size_t firstBatch, lastBatch; // of its shape
    };
    struct Mapping {
        Vector2 scale{1, 1}, offset;
    };

    std::optional<std::uint32_t> add(const Paint& paint, std::span<const Vertex> vertices);
    const Shader& shaderOf(const Paint& paint) const;
    Rect boundsOf(std::span<const Vertex> vertices) const;
    std::size_t choose(const Paint& paint, const Rect& bounds);
    Batch collect(const Paint& paint);
    bool isSame(const Batch& batch, const Batch& newest) const;
    bool liesBelow(const Batch& batch, const Rect& bounds) const;
    void paintTo(Does does);
    void setMasks(const Batch& batch) const;

    ViewMatrix m_view{};
    std::vector<Vertex> m_vertices;
    std::vector<std::uint32_t> m_corners, m_sorted;
    std::vector<Piece> m_pieces;
    std::vector<Batch> m_batches;
    std::vector<float> m_values;
    std::vector<unsigned> m_textures;

    std::vector<Mask> m_masks;
    int m_mask = 0, m_lastMask = 0;
    Does m_does = Does::Show;

    Paint m_paint; // the last one, with its batch and mapping
    bool m_isPaintKnown = false;
    std::size_t m_batch = 0;
    Mapping m_mapping;

    const Shader *m_defaultShader = nullptr, *m_maskShader = nullptr;
    unsigned m_arrays = 0, m_vertexBuffer = 0, m_cornerBuffer = 0;
};

} // namespace Engine
