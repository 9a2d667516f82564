#pragma once

#include "engine/content/asset.h"
#include "engine/math/colour.h"
#include "engine/math/rect.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

class GpuTexture;

// What a texture says of itself. Whatever it says, its data has 24 or 32 bits a pixel.
enum class TextureFormat : std::uint8_t {
    Rgb24,
    Dxt5,
    AstcRgba4x4,
    AstcRgba5x5,
    AstcRgba6x6,
    AstcRgba8x8,
    AstcRgba10x10,
    AstcRgba12x12,
    AstcHdr4x4,
    AstcHdr5x5,
    AstcHdr6x6,
    AstcHdr8x8,
    AstcHdr10x10,
    AstcHdr12x12,
    // From here on with an alpha channel.
    Alpha8,
    Argb4444,
    Rgba32,
    Argb32,
    Rgba4444,
    Bgra32,
    RgbaHalf,
    RgbaFloat,
    PvrtcRgba2,
    PvrtcRgba4,
    Etc2Rgba1,
    Etc2Rgba8,
    Astc4x4,
    Astc5x5,
    Astc6x6,
    Astc8x8,
    Astc10x10,
    Astc12x12
};
constexpr bool hasAlpha(TextureFormat format) { return format >= TextureFormat::Alpha8; }

enum class Wrap : std::uint8_t { Clamp, Repeat };

// A picture. It comes from a PNG or JPEG file, or is made by code: `makeAsset<Texture>("name", 64, 64)`.
// Rows go from the bottom up, as everywhere in the engine.
class Texture : public Asset {
public:
    // Transparent, or black without an alpha channel.
    Texture(int width, int height, TextureFormat format = TextureFormat::Rgba32, Wrap wrap = Wrap::Clamp);
    ~Texture() override;

    // None, with an error in the log, for anything but a PNG or JPEG of at most 8192 pixels a side.
    static Ref<Texture> decode(std::string name, std::string_view file);
    // The same, but it keeps the file, and decodes it only when its pixels are drawn or asked for: a scene names many
    // pictures that it may never show. Damage behind the file's head is an error then, and the picture is empty.
    static Ref<Texture> decodeWhenNeeded(std::string name, std::string file);
    static void freeDecoded();       // the large ones of these hold nothing but their files again
    static Ref<Texture> white();     // one pixel
    static std::int64_t gpuMemory(); // the bytes of all that have been drawn and are still held for it

    int width() const { return m_width; }
    int height() const { return m_height; }
    Vector2 size() const { return {float(m_width), float(m_height)}; }
    TextureFormat format() const { return m_format; }
    Wrap wrap() const { return m_wrap; }
    void setWrap(Wrap wrap);

    bool isReadable() const { return !m_pixels.empty() || !m_file.empty(); } // not the picture of a target
    const std::vector<Colour32>& pixels() const;
    void setPixels(std::vector<Colour32> pixels); // throws std::invalid_argument unless there are width x height
    void setPixels(int x, int y, int width, int height, const Colour32* pixels); // a part
    std::vector<Colour> colours() const { return {pixels().begin(), pixels().end()}; }
    Colour sample(Vector2 place) const; // from 0 to 1, between the four nearest pixels
    void resize(int width, int height); // what it showed is lost

    // Copies a part of a target, or of the screen, to a place in this texture. The screen has its picture from the
    // drawing until the end of the frame.
    void copyFrom(Ref<RenderTexture> target, Rect part, int x = 0, int y = 0);

    std::string png() const;
    std::string jpeg(int quality) const;

protected:
    struct NoPixels {};
    Texture(NoPixels, int width, int height);

private:
    friend class Gpu;

    Colour32& at(int x, int y) { return m_pixels[std::size_t(y) * std::size_t(m_width) + std::size_t(x)]; }
    const Colour32& at(int x, int y) const { return pixels()[std::size_t(y) * std::size_t(m_width) + std::size_t(x)]; }
    void freePixels() const; // if they can be decoded again
    void changed(int firstRow, int lastRow);

    int m_width, m_height;
    TextureFormat m_format;
    Wrap m_wrap;
    std::string m_file; // until the pixels are changed
    mutable std::vector<Colour32> m_pixels;
    mutable std::unique_ptr<GpuTexture> m_gpu; // made when it is drawn first
};

} // namespace Engine
