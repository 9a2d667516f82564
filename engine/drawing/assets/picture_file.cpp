/*
 * Decodes PNG and JPEG files to pixels and encodes pixels to such files. Decoding checks the
 * length of the file and the size that its head claims before SDL takes memory for the picture. A
 * Picture has its rows from the bottom up and a surface from the top down, so decodePicture and
 * toSurface, which both encoders use, turn them round.
 */
#include "engine/drawing/assets/picture_file.h"

#include <SDL_image.h>
#include <algorithm>
#include <memory>
#include <png.h>
#include <stdexcept>

namespace Engine {

namespace {

constexpr std::size_t LargestFile = 32 << 20;
constexpr int LongestSide = 8192;

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

struct Size {
    int width = 0, height = 0;
    bool isAllowed() const { return width >= 1 && height >= 1 && width <= LongestSide && height <= LongestSide; }
};

// From the head of the file, before any memory is taken for it.
Size sizeOf(std::string_view file) {
    // The highest byte comes first: 0x01 0x2c is 300. Four bytes from 2^31 on turn negative, which
    // isAllowed refuses.
    const auto number = [&](std::size_t at, int bytes) {
        if (at + std::size_t(bytes) > file.size()) throw std::invalid_argument("the picture is cut off");
        int value = 0;
        for (int i = 0; i < bytes; ++i) value = value << 8 | std::uint8_t(file[at + std::size_t(i)]);
        return value;
    };
    // The signature takes 8 bytes, the length and type of the first chunk 4 each; then come width
    // and height.
    if (file.starts_with("\x89PNG\r\n\x1a\n")) return {number(16, 4), number(20, 4)};
    if (file.starts_with("\xff\xd8\xff")) {
        // Goes from segment to segment. The length counts its own two bytes but not the marker,
        // hence the 2 added. Without a frame the walk ends when number throws at the end of the
        // file.
        for (std::size_t at = 2;; at += 2 + std::size_t(number(at + 2, 2))) {
            while (number(at, 2) == 0xffff) ++at; // padding
            const int marker = number(at, 2);
            // Markers from C0 to CF start a frame, except for C4, C8 and CC. In a frame the length
            // and one byte of precision come before the height.
            const bool isFrame =
                marker >= 0xffc0 && marker <= 0xffcf && marker != 0xffc4 && marker != 0xffc8 && marker != 0xffcc;
            if (isFrame) return {number(at + 7, 2), number(at + 5, 2)};
            if (marker < 0xff00) throw std::invalid_argument("the picture is damaged");
        }
    }
    throw std::invalid_argument("neither PNG nor JPEG");
}

// SDL has rows from the top down.
Surface toSurface(const Picture& picture) {
    Surface surface(SDL_CreateRGBSurfaceWithFormat(0, picture.width, picture.height, 32,
                                                   picture.hasAlpha ? SDL_PIXELFORMAT_RGBA32 : SDL_PIXELFORMAT_RGB24),
                    SDL_FreeSurface);
    if (!surface) throw std::runtime_error(SDL_GetError());
    const int bytes = surface->format->BytesPerPixel;
    for (int y = 0; y < picture.height; ++y) {
        // At a height of 3, row 0 of the surface comes from row 2 of the picture. The target goes
        // by the pitch, as a row of a surface may be longer than its pixels.
        const Colour32* from = &picture.pixels[std::size_t(picture.height - 1 - y) * std::size_t(picture.width)];
        auto* to = static_cast<std::uint8_t*>(surface->pixels) + y * surface->pitch;
        for (int x = 0; x < picture.width; ++x, to += bytes) std::copy_n(&from[x].r, bytes, to);
    }
    return surface;
}

} // namespace

Picture decodePicture(std::string_view file) {
    if (file.size() > LargestFile) throw std::invalid_argument("the picture has more than 32 MiB");
    if (!sizeOf(file).isAllowed()) throw std::invalid_argument("a picture has 1 to 8192 pixels a side");
    // sizeOf lets through PNG and JPEG alone, so the first byte tells them apart.
    const char* type = file.front() == '\x89' ? "PNG" : "JPG";
    const Surface read(IMG_LoadTyped_RW(SDL_RWFromConstMem(file.data(), int(file.size())), 1, type), SDL_FreeSurface);
    if (!read) throw std::invalid_argument(std::string("the picture is damaged: ") + SDL_GetError());
    // Whatever format was read, rows of four bytes a pixel can then be copied as Colour32.
    const Surface surface(SDL_ConvertSurfaceFormat(read.get(), SDL_PIXELFORMAT_RGBA32, 0), SDL_FreeSurface);
    if (!surface) throw std::runtime_error(SDL_GetError());

    Picture picture{surface->w, surface->h, false, {}};
    picture.pixels.resize(std::size_t(picture.width) * std::size_t(picture.height));
    for (int y = 0; y < picture.height; ++y) {
        const auto* row = reinterpret_cast<const Colour32*>(static_cast<const char*>(surface->pixels) +
                                                            (picture.height - 1 - y) * surface->pitch);
        std::copy_n(row, picture.width, &picture.pixels[std::size_t(y) * std::size_t(picture.width)]);
    }
    // Asked of the surface that was read, as the converted one has an alpha mask in any case. With
    // a palette there is no mask, so the pixels decide.
    picture.hasAlpha = read->format->Amask != 0 || std::any_of(picture.pixels.begin(), picture.pixels.end(),
                                                               [](Colour32 pixel) { return pixel.a != 255; });
    return picture;
}

std::optional<Picture> readPlainPngHead(std::string_view file) {
    constexpr std::size_t ColourType = 25;
    constexpr char Rgb = 2, Rgba = 6;
    if (!file.starts_with("\x89PNG\r\n\x1a\n") || file.size() <= ColourType) return std::nullopt;
    // A tRNS chunk gives plain RGB transparency, so such a file gets no answer here. The same
    // letters by chance in the packed data have the same effect, which costs the caller no more
    // than decoding at once.
    const bool isOpaque = file[ColourType] == Rgb && file.find("tRNS") == file.npos;
    const Size size = sizeOf(file);
    if ((!isOpaque && file[ColourType] != Rgba) || !size.isAllowed()) return std::nullopt;
    return Picture{size.width, size.height, !isOpaque, {}};
}

// Not by SDL, which always packs tightly: that takes several times as long, and the player waits for it.
std::string encodePng(const Picture& picture) {
    const Surface surface = toSurface(picture);
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = png_uint_32(picture.width);
    image.height = png_uint_32(picture.height);
    image.format = picture.hasAlpha ? PNG_FORMAT_RGBA : PNG_FORMAT_RGB;
    image.flags = PNG_IMAGE_FLAG_FAST;
    // An upper limit, so that one call is enough; libpng replaces it by the length that it has
    // written.
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    std::string bytes(size, '\0');
    if (!png_image_write_to_memory(&image, bytes.data(), &size, 0, surface->pixels, surface->pitch, nullptr))
        throw std::runtime_error(std::string("the picture cannot be written: ") + image.message);
    bytes.resize(size);
    return bytes;
}

std::string encodeJpeg(const Picture& picture, int quality) {
    const Surface surface = toSurface(picture);
    // This memory cannot grow while SDL writes, so it has 4 bytes a pixel and 64 KiB more: 105536
    // for 100 by 100.
    std::string bytes(std::size_t(picture.width) * std::size_t(picture.height) * 4 + (64 << 10), '\0');
    SDL_RWops* file = SDL_RWFromMem(bytes.data(), int(bytes.size()));
    // The 0 leaves the stream open, as its place afterwards is the length of the file.
    const bool isWritten = file && IMG_SaveJPG_RW(surface.get(), file, 0, std::clamp(quality, 0, 100)) == 0;
    const Sint64 size = file ? SDL_RWtell(file) : 0;
    if (file) SDL_RWclose(file);
    if (!isWritten) throw std::runtime_error(std::string("the picture cannot be written: ") + SDL_GetError());
    bytes.resize(std::size_t(size));
    return bytes;
}

} // namespace Engine
