#pragma once

#include "engine/drawing/gpu/atlas.h"
#include "engine/drawing/gpu/batches.h"
#include "engine/math/colour.h"
#include "engine/math/vector.h"

#include <algorithm>
#include <cstdint>
#include <memory>
#include <vector>

// What speaks to the graphics library. Only the engine includes this.
namespace Engine {

class RenderTexture;
class Texture;

// Where a texture lies on the GPU.
class GpuTexture {
public:
    GpuTexture() = default;
    ~GpuTexture();
    GpuTexture(const GpuTexture&) = delete;

    static std::int64_t totalBytes() { return s_totalBytes; }

    // At each change of scene: whether nobody has drawn it for so long that it is no longer worth its memory.
    bool ages() { return ++m_age > 2; }

    void markStale(int firstRow, int lastRow) {
        m_staleFrom = std::min(m_staleFrom, firstRow);
        m_staleTo = std::max(m_staleTo, lastRow);
        m_isSlotStale = true;
    }

private:
    friend class Gpu;

    unsigned m_texture = 0; // of its own
    int m_staleFrom = 0, m_staleTo = -1;
    Atlas::Slot m_slot; // a copy in one that it shares with others
    bool m_isSlotStale = true;
    unsigned m_framebuffer = 0, m_masks = 0; // of a target
    std::int64_t m_bytes = 0;
    int m_age = 0; // changes of scene since it was drawn

    static inline std::int64_t s_totalBytes = 0;
};

class Gpu {
public:
    explicit Gpu(bool isScreenInMemory); // there is a graphics context, and it stays until this is gone
    ~Gpu();
    Gpu(const Gpu&) = delete;
    static Gpu* current() { return s_current; } // null when nothing is drawn

    struct Place {
        unsigned texture = 0;
        Vector2 scale{1, 1}, offset; // from the texture's own coordinates
    };
    Place place(const Texture& texture, bool isWhole);

    // A screen that does not fill its window is drawn in memory, and then copied between black bars.
    void setScreenInMemory(bool isInMemory) { m_isScreenInMemory = isInMemory; }
    void copyScreenToWindow(int lowerBar); // its height in pixels
    void copyScreenTo(const RenderTexture& target);

    void setTarget(const RenderTexture* target); // null: the screen
    Vector2 targetSize() const { return m_targetSize; }
    void clear(Colour colour);
    void clearMasks();
    Batches& batches() { return m_batches; }

    // Transparent black when nothing is drawn. Null: the screen.
    static std::vector<Colour32> read(const RenderTexture* target, int x, int y, int width, int height);

private:
    friend class GpuTexture;

    static GpuTexture& of(const Texture& texture);
    static void makeTarget(GpuTexture& target, int width, int height);
    unsigned framebufferOf(const RenderTexture* target);
    static std::vector<Colour32> prepared(const Texture& texture, int firstRow, int lastRow, int edge);

    static inline Gpu* s_current = nullptr;

    bool m_isScreenInMemory;
    std::unique_ptr<GpuTexture> m_screen; // when it is in memory
    Vector2 m_screenSize, m_targetSize;
    Atlas m_atlas;
    std::vector<unsigned> m_pages;
    Batches m_batches;
};

} // namespace Engine
