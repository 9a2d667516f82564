/*
 * Keeps the pixels of textures in memory, and their copies on the GPU in step with them. A texture
 * from a plain PNG holds on to its file, so that freeDecoded can drop the pixels and pixels() can
 * decode them again. Both setPixels end in changed(), which gives up the file, as it no longer
 * tells what the texture shows, and marks the rows that the GPU must get anew. setWrap and resize
 * drop the copy on the GPU altogether.
 */
#include "engine/drawing/assets/texture.h"

#include "engine/drawing/assets/picture_file.h"
#include "engine/drawing/assets/render_texture.h"
#include "engine/drawing/gpu/gpu.h"
#include "engine/log/log.h"
#include "engine/loop/per_run.h"

#include <algorithm>
#include <stdexcept>

namespace Engine {

// Widens before it multiplies, as 65536 times 65536 does not fit an int.
static std::size_t countOf(int width, int height) {
    if (width < 1 || height < 1) throw std::invalid_argument("A texture has at least one pixel");
    return std::size_t(width) * std::size_t(height);
}

Texture::Texture(int width, int height, TextureFormat format, Wrap wrap)
    : m_width(width), m_height(height), m_format(format), m_wrap(wrap),
      m_pixels(countOf(width, height), Colour32(0, 0, 0, hasAlpha(format) ? 0 : 255)) {}

Texture::Texture(NoPixels, int width, int height)
    : m_width(width), m_height(height), m_format(TextureFormat::Rgba32), m_wrap(Wrap::Clamp) {
    // Called for its check alone; m_pixels stays empty.
    countOf(width, height);
}

Texture::~Texture() = default;

std::int64_t Texture::gpuMemory() { return GpuTexture::totalBytes(); }

Ref<Texture> Texture::decode(std::string name, std::string_view file) {
    try {
        Picture picture = decodePicture(file);
        const auto format = picture.hasAlpha ? TextureFormat::Rgba32 : TextureFormat::Rgb24;
        const auto texture = makeAsset<Texture>(std::move(name), picture.width, picture.height, format);
        texture->m_pixels = std::move(picture.pixels);
        return texture;
    } catch (const std::exception& reason) {
        // decodePicture throws before the name is moved away, so the message can still show it.
        Log::error("The picture " + name + " cannot be read: " + reason.what());
        return nullptr;
    }
}

static PerRun<std::vector<Ref<Object>>> fileTextures; // not as textures, whose Refs would keep them in use

// Other files than plain PNGs are decoded at once and not kept, so freePixels leaves their pixels
// alone.
Ref<Texture> Texture::decodeWhenNeeded(std::string name, std::string file) {
    const std::optional<Picture> head = readPlainPngHead(file);
    if (!head) return decode(std::move(name), file);
    // Starts with one pixel, so that no memory is filled for the whole picture; the true size
    // follows.
    const auto texture = makeAsset<Texture>(std::move(name), 1, 1);
    texture->m_width = head->width;
    texture->m_height = head->height;
    texture->m_format = head->hasAlpha ? TextureFormat::Rgba32 : TextureFormat::Rgb24;
    texture->m_file = std::move(file);
    // Has to come after m_file is set, without which it does nothing.
    texture->freePixels();
    fileTextures->push_back(texture);
    return texture;
}

// Large pictures go at each call: 512 by 512 is 262144 pixels, over the 65536 allowed. Smaller
// ones, 256 by 256 included, go if their copy on the GPU ages. A texture that was changed since it
// was loaded has no file any more and loses that copy alone.
void Texture::freeDecoded() {
    constexpr int ManyPixels = 256 * 256; // the pieces are smaller, and the next level needs most of them again
    std::erase_if(*fileTextures, [](const Ref<Object>& texture) { return !texture; });
    for (const Ref<Object>& object : *fileTextures) {
        Texture& texture = *as<Texture>(object);
        const bool isLarge = texture.m_width * texture.m_height > ManyPixels;
        if (!isLarge && !(texture.m_gpu && texture.m_gpu->ages())) continue;
        texture.freePixels();
        texture.m_gpu.reset();
    }
}

void Texture::freePixels() const {
    // A new vector gives the memory back, which clear() would not.
    if (!m_file.empty()) m_pixels = std::vector<Colour32>();
}

const std::vector<Colour32>& Texture::pixels() const {
    if (m_pixels.empty() && !m_file.empty()) {
        try {
            m_pixels = decodePicture(m_file).pixels;
        } catch (const std::exception& reason) {
            Log::error("The picture " + name() + " cannot be read: " + reason.what());
        }
        // After a failure this fills in transparent pixels, so that callers find the full number,
        // and the file is not tried again until the pixels are freed.
        m_pixels.resize(countOf(m_width, m_height), Colour32(0, 0, 0, 0));
    }
    return m_pixels;
}

Ref<Texture> Texture::white() {
    struct White {
        Ref<Texture> texture = makeAsset<Texture>("white", 1, 1);
        White() { texture->setPixels({Colour32()}); }
    };
    static PerRun<White> white;
    return white->texture;
}

void Texture::setWrap(Wrap wrap) {
    m_wrap = wrap;
    // The copy on the GPU was made under the old wrap.
    m_gpu.reset();
}

void Texture::setPixels(std::vector<Colour32> pixels) {
    if (pixels.size() != countOf(m_width, m_height)) {
        throw std::invalid_argument("The texture " + name() + " has another number of pixels");
    }
    m_pixels = std::move(pixels);
    changed(0, m_height - 1);
}

void Texture::setPixels(int x, int y, int width, int height, const Colour32* pixels) {
    // Compares with the room that is left, since x + width could overflow.
    if (!isReadable() || x < 0 || y < 0 || width < 1 || height < 1 || width > m_width - x || height > m_height - y) {
        throw std::invalid_argument("The texture " + name() + " has no such part");
    }
    // Has to come before changed(), which gives up the file: pixels not decoded by then would be
    // lost.
    this->pixels(); // the rest stays
    for (int row = 0; row < height; ++row) std::copy_n(pixels + row * width, width, &at(x, y + row));
    changed(y, y + height - 1);
}

// Both rows are included. The file must go, or freePixels would let the old picture come back.
void Texture::changed(int firstRow, int lastRow) {
    m_file = std::string();
    if (!hasAlpha(m_format)) {
        // Runs straight through, as the rows lie one after the other. Without alpha in the format,
        // pixels must stay opaque whatever the caller passed.
        for (Colour32* pixel = &at(0, firstRow); pixel <= &at(m_width - 1, lastRow); ++pixel) pixel->a = 255;
    }
    if (m_gpu) m_gpu->markStale(firstRow, lastRow);
    if (Gpu* gpu = Gpu::current()) gpu->batches().forgetPaint();
}

Colour Texture::sample(Vector2 place) const {
    if (!isReadable()) return {0, 0, 0, 0};
    // Between the middles of two pixels, which are neighbours also across the edges of a repeated texture.
    struct Axis {
        Axis(float place, int count, Wrap wrap) {
            place = wrap == Wrap::Repeat ? place - std::floor(place) : place > 0 ? std::min(place, 1.f) : 0;
            // With 4 pixels, place 0 gives -0.5, so below is -1 and share 0.5. Repeated, that
            // mixes pixels 3 and 0; clamped, it is pixel 0 twice. Clamped at place 1 it is 3.5,
            // and high stays at 3.
            const float at = place * float(count) - 0.5f, below = std::floor(at);
            const int end = wrap == Wrap::Repeat ? count - 1 : 0;
            low = below < 0 ? end : int(below);
            high = int(below) + 1 < count ? int(below) + 1 : count - 1 - end;
            share = at - below;
        }
        int low, high;
        float share;
    };
    const Axis x(place.x, m_width, m_wrap), y(place.y, m_height, m_wrap);
    const auto row = [&](int y) { return mix<Colour>(at(x.low, y), at(x.high, y), x.share); };
    // Mixes along x in two rows first, then between these along y.
    return mix(row(y.low), row(y.high), y.share);
}

void Texture::resize(int width, int height) {
    // The old content is lost. countOf throws for a bad size before anything has changed.
    m_pixels.assign(countOf(width, height), Colour32(0, 0, 0, hasAlpha(m_format) ? 0 : 255));
    m_file = std::string();
    m_width = width;
    m_height = height;
    m_gpu.reset();
}

void Texture::copyFrom(Ref<RenderTexture> target, Rect part, int x, int y) {
    // Cuts off what would stand out: at x 80 in a texture 100 wide, 20 columns of a part 50 wide
    // are left.
    const int width = std::min(int(part.size.x), m_width - x), height = std::min(int(part.size.y), m_height - y);
    if (!isReadable() || width < 1 || height < 1 || x < 0 || y < 0) return;
    std::vector<Colour32> read = Gpu::read(target.get(), int(part.min.x), int(part.min.y), width, height);
    // At full size x and y can only be 0, and the old pixels need not be decoded.
    if (width == m_width && height == m_height) return setPixels(std::move(read));
    setPixels(x, y, width, height, read.data());
}

// Copies the pixels, which are decoded first if they were freed.
static Picture toPicture(const Texture& texture) {
    if (!texture.isReadable()) throw std::logic_error("The texture " + texture.name() + " is not readable");
    return {texture.width(), texture.height(), hasAlpha(texture.format()), texture.pixels()};
}
std::string Texture::png() const { return encodePng(toPicture(*this)); }
std::string Texture::jpeg(int quality) const { return encodeJpeg(toPicture(*this), quality); }

} // namespace Engine
