/*
 * Keeps textures, targets and the screen as GL objects, made when first needed. place() uploads a
 * texture and tells where it lies: in a GL texture of its own or in a page shared with other small
 * ones. framebufferOf() does the like for what is painted into. A texture owns its GpuTexture,
 * which finds the pages and the context through s_current, so it may outlive the Gpu. Colours are
 * stored multiplied by their alpha: prepared() and clear() multiply, read() divides again.
 */
#include "engine/drawing/gpu/gpu.h"

#include "engine/device/screen.h"
#include "engine/drawing/assets/render_texture.h"

#include <GLES3/gl3.h>
#include <algorithm>

namespace Engine {

GpuTexture::~GpuTexture() {
    // Comes before the return so that the total is right even when the texture outlives the Gpu.
    s_totalBytes -= m_bytes;
    if (!Gpu::s_current) return; // with the context all of it is gone
    if (m_slot.page >= 0) Gpu::s_current->m_atlas.giveBack(m_slot);
    if (m_texture) glDeleteTextures(1, &m_texture);
    if (m_framebuffer) glDeleteFramebuffers(1, &m_framebuffer);
    if (m_masks) glDeleteRenderbuffers(1, &m_masks);
}

Gpu::Gpu(bool isScreenInMemory) : m_isScreenInMemory(isScreenInMemory) {
    s_current = this;
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA); // colours are multiplied by their alpha
}

Gpu::~Gpu() {
    glDeleteTextures(GLsizei(m_pages.size()), m_pages.data());
    // The members go after this, so the GpuTexture of a screen in memory finds null and makes no
    // GL calls.
    s_current = nullptr;
}

static unsigned makeTexture(int width, int height, GLint wrap) {
    unsigned texture = 0;
    glGenTextures(1, &texture);
    glBindTexture(GL_TEXTURE_2D, texture);
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, width, height);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
    return texture;
}

GpuTexture& Gpu::of(const Texture& texture) {
    if (!texture.m_gpu) {
        texture.m_gpu = std::make_unique<GpuTexture>();
        // With all rows stale, the first upload takes the whole texture.
        texture.m_gpu->markStale(0, texture.height() - 1);
        texture.m_gpu->m_bytes = std::int64_t(sizeof(Colour32)) * texture.width() * texture.height();
        GpuTexture::s_totalBytes += texture.m_gpu->m_bytes;
    }
    return *texture.m_gpu;
}

// Rows of pixels as the GPU wants them. The edge repeats the outermost pixels all around.
std::vector<Colour32> Gpu::prepared(const Texture& texture, int firstRow, int lastRow, int edge) {
    const int width = texture.width();
    std::vector<Colour32> pixels;
    pixels.reserve(std::size_t(width + 2 * edge) * std::size_t(lastRow - firstRow + 1 + 2 * edge));
    for (int row = firstRow - edge; row <= lastRow + edge; ++row) {
        const Colour32* from = &texture.pixels()[std::size_t(std::clamp(row, firstRow, lastRow) * width)];
        for (int column = -edge; column < width + edge; ++column) {
            const Colour32 pixel = from[std::clamp(column, 0, width - 1)];
            // Adding 127 rounds to the nearest: 200 at alpha 128 gives 25727 / 255, which is 100.
            const auto times = [&](int part) { return std::uint8_t((part * pixel.a + 127) / 255); };
            pixels.push_back({times(pixel.r), times(pixel.g), times(pixel.b), pixel.a});
        }
    }
    texture.freePixels();
    return pixels;
}

Gpu::Place Gpu::place(const Texture& texture, bool isWhole) {
    constexpr int Edge = 1;
    constexpr float Side = Atlas::Side;
    GpuTexture& gpu = of(texture);
    gpu.m_age = 0;
    const int width = texture.width(), height = texture.height();
    if (!texture.isReadable()) {
        if (!gpu.m_texture) makeTarget(gpu, width, height);
        return {gpu.m_texture};
    }
    const bool isSmall = std::max(width, height) <= Atlas::Largest - 2 * Edge;
    // A repeating texture cannot share a page: coordinates beyond 1 would reach its neighbours.
    if (isWhole || !isSmall || texture.wrap() == Wrap::Repeat) {
        if (!gpu.m_texture) {
            gpu.m_texture = makeTexture(width, height, texture.wrap() == Wrap::Clamp ? GL_CLAMP_TO_EDGE : GL_REPEAT);
        }
        // The range is empty when its start is above its end. After an upload they are height and
        // -1, so a later markStale(3, 5) yields exactly rows 3 to 5.
        if (gpu.m_staleFrom <= gpu.m_staleTo) {
            const std::vector<Colour32> rows = prepared(texture, gpu.m_staleFrom, gpu.m_staleTo, 0);
            glBindTexture(GL_TEXTURE_2D, gpu.m_texture);
            glTexSubImage2D(GL_TEXTURE_2D, 0, 0, gpu.m_staleFrom, width, gpu.m_staleTo - gpu.m_staleFrom + 1, GL_RGBA,
                            GL_UNSIGNED_BYTE, rows.data());
            gpu.m_staleFrom = height;
            gpu.m_staleTo = -1;
        }
        return {gpu.m_texture};
    }

    Atlas::Slot& slot = gpu.m_slot;
    if (slot.page < 0) slot = m_atlas.take(width + 2 * Edge, height + 2 * Edge);
    while (int(m_pages.size()) <= slot.page) {
        m_pages.push_back(makeTexture(Atlas::Side, Atlas::Side, GL_CLAMP_TO_EDGE));
    }
    const unsigned page = m_pages[std::size_t(slot.page)];
    if (gpu.m_isSlotStale) {
        glBindTexture(GL_TEXTURE_2D, page);
        // Uploads the slot with its border of repeated pixels; without that, linear filtering at
        // the rim would mix in the neighbour's colours.
        glTexSubImage2D(GL_TEXTURE_2D, 0, slot.x, slot.y, slot.width, slot.height, GL_RGBA, GL_UNSIGNED_BYTE,
                        prepared(texture, 0, height - 1, Edge).data());
        gpu.m_isSlotStale = false;
    }
    // With the slot at x 10 and a width of 30, uv 0 lands on pixel 11 and uv 1 on pixel 41, both
    // divided by Side.
    return {page, texture.size() / Side, Vector2(float(slot.x + Edge), float(slot.y + Edge)) / Side};
}

void Gpu::makeTarget(GpuTexture& target, int width, int height) {
    GLint bound = 0;
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &bound);
    target.m_texture = makeTexture(width, height, GL_CLAMP_TO_EDGE);
    glGenRenderbuffers(1, &target.m_masks);
    glBindRenderbuffer(GL_RENDERBUFFER, target.m_masks);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_STENCIL_INDEX8, width, height);
    glGenFramebuffers(1, &target.m_framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, target.m_framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, target.m_texture, 0);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_STENCIL_ATTACHMENT, GL_RENDERBUFFER, target.m_masks);
    // New storage holds undefined pixels until it is cleared.
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT);
    glBindFramebuffer(GL_FRAMEBUFFER, unsigned(bound)); // somebody may be painting
}

unsigned Gpu::framebufferOf(const RenderTexture* target) {
    // Framebuffer 0 is the window itself.
    if (!target && !m_isScreenInMemory) return 0;
    const Vector2 size = target ? target->size() : Screen::size();
    // A new size drops the old screen and its picture; makeTarget() below then builds a fresh one.
    if (!target && (!m_screen || m_screenSize != size)) {
        m_screen = std::make_unique<GpuTexture>();
        m_screenSize = size;
    }
    GpuTexture& gpu = target ? of(*target) : *m_screen;
    if (!gpu.m_framebuffer) makeTarget(gpu, int(size.x), int(size.y));
    return gpu.m_framebuffer;
}

void Gpu::setTarget(const RenderTexture* target) {
    m_targetSize = target ? target->size() : Screen::size();
    glBindFramebuffer(GL_FRAMEBUFFER, framebufferOf(target));
    glViewport(0, 0, int(m_targetSize.x), int(m_targetSize.y));
}

void Gpu::copyScreenToWindow(int lowerBar) {
    const int width = Screen::width(), height = Screen::height();
    glBindFramebuffer(GL_READ_FRAMEBUFFER, framebufferOf(nullptr));
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    // Clears the draw framebuffer, here the window. The picture then covers the rows from lowerBar
    // up to lowerBar + height, and what stays black is the bars.
    clear({0, 0, 0, 1});
    glBlitFramebuffer(0, 0, width, height, 0, lowerBar, width, lowerBar + height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

void Gpu::copyScreenTo(const RenderTexture& target) {
    // Both are looked up before either is bound: makeTarget() binds GL_FRAMEBUFFER, which replaces
    // the read and the draw binding at once.
    const unsigned from = framebufferOf(nullptr), to = framebufferOf(&target);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, from);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to);
    glBlitFramebuffer(0, 0, Screen::width(), Screen::height(), 0, 0, target.width(), target.height(),
                      GL_COLOR_BUFFER_BIT, GL_LINEAR);
}

void Gpu::clear(Colour colour) {
    glClearColor(colour.r * colour.a, colour.g * colour.a, colour.b * colour.a, colour.a);
    glClear(GL_COLOR_BUFFER_BIT);
}

void Gpu::clearMasks() {
    // glClear heeds the stencil mask, so bits still locked by earlier drawing would survive
    // without this.
    glStencilMask(0xff);
    glClear(GL_STENCIL_BUFFER_BIT);
}

std::vector<Colour32> Gpu::read(const RenderTexture* target, int x, int y, int width, int height) {
    std::vector<Colour32> pixels(std::size_t(width) * std::size_t(height), Colour32(0, 0, 0, 0));
    if (!s_current) return pixels;
    glBindFramebuffer(GL_FRAMEBUFFER, s_current->framebufferOf(target));
    glReadPixels(x, y, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    for (Colour32& pixel : pixels) {
        // Opaque pixels need no change, and alpha 0 cannot be divided by.
        if (pixel.a == 255 || pixel.a == 0) continue;
        // The rounding on the way in costs a little: 200 at alpha 128 was stored as 100 and comes
        // back as 199. The limit of 255 matters where a part exceeds its alpha.
        const auto by = [&](int part) { return std::uint8_t(std::min(255, (part * 255 + pixel.a / 2) / pixel.a)); };
        pixel = {by(pixel.r), by(pixel.g), by(pixel.b), pixel.a};
    }
    return pixels;
}

} // namespace Engine
