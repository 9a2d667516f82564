/*
 * Compares a picture with a stored PNG block by block, so that small differences between pixels do
 * not count. The picture is first shrunk to half its size, then the differences in each whole
 * block are summed and held against a limit. Without a match the shrunk picture is written out and
 * the test fails, but goes on.
 */
#include "support/accepted_picture.h"

#include "engine/content/files.h"

#include <cstdlib>
#include <gtest/gtest.h>

namespace Engine {

// Each new pixel is the mean of four. An odd last row or column is dropped: 1334 by 750 becomes
// 667 by 375.
static Ref<Texture> half(const Texture& picture) {
    const int width = picture.width() / 2, height = picture.height() / 2;
    std::vector<Colour32> pixels;
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            const Colour32* from = &picture.pixels()[std::size_t(2 * y * picture.width() + 2 * x)];
            pixels.push_back((Colour(from[0]) + from[1] + from[picture.width()] + from[picture.width() + 1]) * 0.25f);
        }
    }
    const auto made = makeAsset<Texture>("half", width, height, TextureFormat::Rgb24);
    made->setPixels(std::move(pixels));
    return made;
}

void expectAccepted(const Texture& picture, const std::string& name) {
    const std::string path = "tests/pictures/" + name;
    const Ref<Texture> now = half(picture);
    const auto file = Files::read(path + ".png");
    const Ref<Texture> accepted = file ? Texture::decode(name, *file) : nullptr;
    // Drivers differ in the last bits and along edges. What differs more than that is a place where many pixels do.
    constexpr int Side = 8, Tolerance = 6;
    int wrong = 0;
    if (accepted && accepted->size() == now->size()) {
        // Only whole blocks are compared: a width of 667 gives 83 blocks, up to column 664.
        for (int top = 0; top + Side <= now->height(); top += Side) {
            for (int left = 0; left + Side <= now->width(); left += Side) {
                int difference = 0;
                for (int i = 0; i < Side * Side; ++i) {
                    const std::size_t place = std::size_t((top + i / Side) * now->width() + left + i % Side);
                    const Colour32 a = now->pixels()[place], b = accepted->pixels()[place];
                    difference += std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b);
                }
                // The limit is 6 * 64 * 3 = 1152. One pixel differs by 765 at most and cannot
                // spoil a block alone; two that turn from black to white give 1530 and do.
                wrong += difference > Tolerance * Side * Side * 3;
            }
        }
    }
    // The size is asked again because `wrong` is also 0 when nothing was compared.
    if (accepted && accepted->size() == now->size() && wrong == 0) return;
    Files::write(path + ".now.png", now->png());
    ADD_FAILURE() << path << ".now.png is not like the accepted picture" << (accepted ? "" : ", because there is none")
                  << "; " << wrong << " places differ";
}

} // namespace Engine
