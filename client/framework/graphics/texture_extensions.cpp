/*
 * Makes resized, cropped and blurred copies of textures on the processor. Resizing mixes the four
 * nearest source pixels; blurring runs three box blurs, each over the rows and then over the
 * columns, which together come close to a Gaussian. The functions on plain pixel vectors do the
 * work without a texture, so the asynchronous form can run them on another thread and make the
 * texture afterwards.
 */
#include "client/framework/graphics/texture_extensions.h"

#include "client/framework/tasks/co.h"
#include "engine/loop/background.h"

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <stdexcept>

using Engine::Colour;
using Engine::Colour32;
using Engine::Ref;
using Engine::Texture;
using Engine::TextureFormat;

namespace Kesmar {
inline namespace TextureExtensions {

// Channels of a pixel as they are, without the change of scale between bytes and floats.
static Colour Channels(Colour pixel) { return pixel; }
static Colour Channels(Colour32 pixel) { return {float(pixel.r), float(pixel.g), float(pixel.b), float(pixel.a)}; }
static void Store(Colour& pixel, Colour channels) { pixel = channels; }
static void Store(Colour32& pixel, Colour channels) {
    // A mean of bytes stays within 0 to 255, so it fits. Rounding to the nearest also hides the
    // small error of multiplying by a share such as 1/3, where cutting off could turn 60 into 59.
    const auto byte = [](float channel) { return std::uint8_t(std::nearbyint(channel)); };
    pixel = {byte(channels.r), byte(channels.g), byte(channels.b), byte(channels.a)};
}

// Each pixel of a line becomes the mean of those that are at most `radius` away. Beyond its ends the line goes on with
// its last pixels. Sums of bytes are exact in floats.
template<class Pixel> static void BlurLine(const Pixel* from, Pixel* to, int count, std::ptrdiff_t step, int radius) {
    const auto at = [&](int index) { return Channels(from[std::clamp(index, 0, count - 1) * step]); };
    const float share = 1 / float(2 * radius + 1);
    // The sum starts as the window of the pixel before the first: radius + 1 places off the end,
    // which count as pixel 0, and then pixels 0 to radius - 1. Each step adds the pixel that
    // enters and takes away the one that leaves, so the cost does not grow with the radius. For
    // 10, 20, 60 and radius 1 the sum goes from 30 to 40, 90 and 140, which gives the bytes 13, 30
    // and 47.
    Colour sum = at(0) * float(radius + 1);
    for (int i = 0; i < radius; ++i) sum = sum + at(i);
    for (int i = 0; i < count; ++i) {
        sum = sum + at(i + radius) - at(i - radius - 1);
        Store(to[i * step], sum * share);
    }
}

// The amount is the sigma of the Gaussian, not the reach of a box. Rows go from pixels to the
// buffer and columns back again, because BlurLine still reads source pixels behind the one it
// writes and so cannot work in place. After each box the result is in pixels again.
template<class Pixel> static void BlurPixels(std::vector<Pixel>& pixels, int width, int height, int amount) {
    std::vector<Pixel> rows(pixels.size());
    for (const int box : GetBoxesForGauss(float(amount), 3)) {
        const int radius = (box - 1) / 2;
        for (int y = 0; y < height; ++y) {
            const std::ptrdiff_t start = std::ptrdiff_t(y) * width;
            BlurLine(pixels.data() + start, rows.data() + start, width, 1, radius);
        }
        for (int x = 0; x < width; ++x) BlurLine(rows.data() + x, pixels.data() + x, height, width, radius);
    }
}

// Throws for the picture of a target, whose pixels only the graphics have.
static const Pixels& PixelsOf(const Texture& texture) {
    if (!texture.isReadable()) throw std::invalid_argument("The texture " + texture.name() + " is not readable");
    return texture.pixels();
}

static Ref<Texture> MakeOpaque(int width, int height, Pixels pixels) {
    const auto made = Engine::makeAsset<Texture>("", width, height, TextureFormat::Rgb24);
    made->setPixels(std::move(pixels));
    return made;
}

bool HasAlpha(const Texture& texture) { return Engine::hasAlpha(texture.format()); }

Ref<Texture> CropToSquareAndResample(const Texture& texture, int size) {
    // Called only for its exception, before anything is made.
    PixelsOf(texture);
    const float side = std::min(texture.size().x, texture.size().y);
    const Engine::Vector2 part{side / texture.size().x, side / texture.size().y};
    // Centres the square in texture coordinates: for 400 by 200 the part is 0.5 by 1 and starts at
    // 0.25, 0.
    const Engine::Vector2 start = (Engine::Vector2{1, 1} - part) * 0.5f;
    const auto made = Engine::makeAsset<Texture>("", size, size, texture.format());
    Pixels pixels;
    pixels.reserve(made->pixels().size());
    for (int y = 0; y < size; ++y) {
        for (int x = 0; x < size; ++x) {
            pixels.push_back(texture.sample(start + part * Engine::Vector2{float(x), float(y)} / float(size)));
        }
    }
    made->setPixels(std::move(pixels));
    return made;
}

Ref<Texture> Resample(const Texture& texture, int width, int height) {
    const auto format = HasAlpha(texture) ? TextureFormat::Rgba32 : TextureFormat::Rgb24;
    const auto made = Engine::makeAsset<Texture>("", width, height, format);
    made->setPixels(ResamplePixels(width, height, texture.width(), texture.height(), PixelsOf(texture)));
    return made;
}

Ref<Texture> Blur(const Texture& texture, int radius) {
    PixelsOf(texture);
    // Blurs in floats, so nothing is rounded to bytes between the passes. The change to bytes
    // comes once, at the end.
    std::vector<Colour> colours = texture.colours();
    BlurPixels(colours, texture.width(), texture.height(), radius);
    return MakeOpaque(texture.width(), texture.height(), {colours.begin(), colours.end()});
}

Ref<Texture> ResampleAndBlur(const Texture& texture, int width, int height, int radius) {
    return MakeOpaque(
        width, height,
        ResampleAndBlurPixels(PixelsOf(texture), texture.width(), texture.height(), width, height, radius));
}

static Task CoMakeTexture(std::shared_ptr<Engine::Background::Work<Pixels>> work, int width, int height,
                          TextureCallback callback) {
    co_yield Co::Wait(work);
    callback(MakeOpaque(width, height, std::move(work->result())));
}

void ResampleAndBlurAsync(const Texture& texture, Host host, int width, int height, int radius,
                          TextureCallback callback) {
    // The capture copies the pixels here, on the calling thread, so the work never touches the
    // texture. An unreadable texture throws here too, before any work starts. The lambda is
    // mutable so that it can move its copy on.
    const auto work = Engine::Background::run([pixels = PixelsOf(texture), sourceWidth = texture.width(),
                                               sourceHeight = texture.height(), width, height, radius]() mutable {
        return ResampleAndBlurPixels(std::move(pixels), sourceWidth, sourceHeight, width, height, radius);
    });
    RunCoroutine(host, CoMakeTexture(work, width, height, std::move(callback)));
}

Pixels ResamplePixels(int width, int height, int sourceWidth, int sourceHeight, const Pixels& sourcePixels) {
    // Where a pixel of the result lies between two of the source.
    struct Place {
        Place(int index, int count, int sourceCount) {
            // Pixel 1 of 4 from a source of 6 lies at 1.5, halfway between pixels 1 and 2. Pixel 3
            // of 4 from a source of 2 also lies at 1.5, but there high is held at 1, so the last
            // pixel is mixed with itself.
            const float at = float(index) / float(count) * float(sourceCount);
            low = std::min(int(at), sourceCount - 1);
            high = std::min(low + 1, sourceCount - 1);
            share = at - std::floor(at);
        }
        int low, high;
        float share;
    };
    const auto mix = [](Colour32 a, Colour32 b, float share) {
        const Colour mixed = Channels(a) + (Channels(b) - Channels(a)) * share;
        // Cuts off the fraction, unlike Store: halfway between 10 and 15 is 12.
        return Colour32(std::uint8_t(mixed.r), std::uint8_t(mixed.g), std::uint8_t(mixed.b), std::uint8_t(mixed.a));
    };
    std::vector<Place> columns;
    for (int x = 0; x < width; ++x) columns.emplace_back(x, width, sourceWidth);

    Pixels result;
    result.reserve(std::size_t(width) * std::size_t(height));
    for (int y = 0; y < height; ++y) {
        const Place row(y, height, sourceHeight);
        const Colour32* below = sourcePixels.data() + std::ptrdiff_t(row.low) * sourceWidth;
        const Colour32* above = sourcePixels.data() + std::ptrdiff_t(row.high) * sourceWidth;
        for (const Place& x : columns) {
            result.push_back(
                mix(mix(below[x.low], below[x.high], x.share), mix(above[x.low], above[x.high], x.share), row.share));
        }
    }
    return result;
}

Pixels ResampleAndBlurPixels(Pixels pixels, int sourceWidth, int sourceHeight, int width, int height, int radius) {
    if (width != sourceWidth || height != sourceHeight) {
        pixels = ResamplePixels(width, height, sourceWidth, sourceHeight, pixels);
    }
    // A radius of 0 or less skips the blur and also keeps the alpha of the source; after a blur
    // every pixel is opaque.
    if (radius > 0) {
        BlurPixels(pixels, width, height, radius);
        for (Colour32& pixel : pixels) pixel.a = 255;
    }
    return pixels;
}

// All widths are odd, so that a box has a middle pixel, and they differ by at most 2. The first
// `narrow` boxes take the smaller width, which brings their joint variance near sigma squared. For
// sigma 2 and n 3 the root of 17 is cut to 4 and lowered to 3; narrow is 1.5, rounded to 2, and
// the boxes are 3, 3 and 5. Sigma 0 gives boxes of 1, which change nothing.
std::vector<int> GetBoxesForGauss(float sigma, int n) {
    const float variance = 12 * sigma * sigma, count = float(n);
    int width = int(std::sqrt(variance / count + 1));
    if (width % 2 == 0) --width;
    const float w = float(width);
    const int narrow = int(std::nearbyint((variance - count * w * w - 4 * count * w - 3 * count) / (-4 * w - 4)));
    std::vector<int> boxes;
    for (int i = 0; i < n; ++i) boxes.push_back(i < narrow ? width : width + 2);
    return boxes;
}

} // namespace TextureExtensions
} // namespace Kesmar
