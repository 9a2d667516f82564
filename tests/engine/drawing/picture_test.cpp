#include "engine/device/screen.h"
#include "engine/drawing/gpu/command_list.h"
#include "engine/drawing/gpu/gpu.h"
#include "engine/drawing/gpu/shader_files.h"
#include "engine/drawing/scene/camera.h"
#include "engine/drawing/scene/sprite_renderer.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

constexpr Colour Black{0, 0, 0}, Red{1, 0, 0}, Green{0, 1, 0}, Blue{0, 0, 1};

// A screen of 100 x 100 pixels that shows the world from (0, 0) to (10, 10).
struct Pictures : ::testing::Test {
    Pictures() {
        Screen::set({100, 100});
        camera = make("camera")->add<Camera>();
        camera->transform()->setLocalPosition({5, 5, -10});
    }

    // A square of that many units, with its lower left corner at the place.
    Ref<SpriteRenderer> add(Vector2 place, float size, Colour colour, Ref<Texture> texture = Texture::white()) {
        const auto renderer = make("square")->add<SpriteRenderer>();
        renderer->transform()->setLocalPosition(place);
        renderer->sprite =
            makeAsset<Sprite>("square", texture, Rect{{}, texture->size()}, Vector2(0, 0), texture->size().x / size);
        renderer->colour = colour;
        return renderer;
    }

    // The colour at a place in the world, after a new frame.
    Colour32 at(float x, float y) {
        app.step();
        return app.picture()->pixels()[std::size_t(int(y * 10) * 100 + int(x * 10))];
    }

    TestApp app{Drawing::InMemory};
    Ref<Camera> camera;
};

Ref<Texture> makeTexture(int width, int height, std::vector<Colour32> pixels) {
    const auto texture = makeAsset<Texture>("made", width, height);
    texture->setPixels(std::move(pixels));
    return texture;
}

} // namespace

TEST_F(Pictures, SpritesStandWhereTheyShouldAndAboveEachOther) {
    add({1, 1}, 2, Red);
    add({2, 2}, 2, Green)->setSortingOrder(1);
    const auto blue = add({0, 0}, 2, Blue);
    blue->flipX = true; // about its pivot, which is the corner
    blue->transform()->setLocalPosition({9, 1});
    EXPECT_EQ(at(1.5f, 1.5f), Colour32(Red));
    EXPECT_EQ(at(2.5f, 2.5f), Colour32(Green));
    EXPECT_EQ(at(7.5f, 1.5f), Colour32(Blue));
    EXPECT_EQ(at(9.5f, 1.5f), Colour32(Black));
    camera->layers = 0;
    EXPECT_EQ(at(1.5f, 1.5f), Colour32(Black));
}

// Small textures share a large one: none may show in another, and all are drawn at once.
TEST_F(Pictures, SmallTexturesAreDrawnTogetherAndStayApart) {
    for (int i = 0; i < 50; ++i) {
        const Colour32 colour = i % 2 ? Red : Green;
        add({float(i % 10), float(i / 10)}, 1, {}, makeTexture(3, 3, std::vector<Colour32>(9, colour)));
    }
    Gpu::current()->batches().calls = 0;
    EXPECT_EQ(at(0.05f, 0.05f), Colour32(Green));
    EXPECT_EQ(Gpu::current()->batches().calls, 1);
    const auto picture = app.picture();
    for (int x = 0; x < 100; ++x) EXPECT_EQ(picture->pixels()[std::size_t(x)], Colour32(x / 10 % 2 ? Red : Green)) << x;
}

// A column of icons with captions takes two calls. What lies above others stays there.
TEST_F(Pictures, WhatDoesNotOverlapIsDrawnTogether) {
    const auto icons = makeTexture(2, 2, std::vector<Colour32>(4, Red));
    const auto captions = makeTexture(2, 2, std::vector<Colour32>(4, Green));
    for (const auto& texture : {icons, captions}) texture->setWrap(Wrap::Repeat); // each stays by itself
    for (int row = 0; row < 8; ++row) {
        add({0, float(row)}, 1, {}, icons)->setSortingOrder(row);
        add({1, float(row)}, 1, {}, captions)->setSortingOrder(row);
    }
    add({20, 0}, 1, {})->setSortingOrder(4); // nobody sees it
    Gpu::current()->batches().calls = 0;
    EXPECT_EQ(at(1.5f, 7.5f), Colour32(Green));
    EXPECT_EQ(Gpu::current()->batches().calls, 2);

    add({0.5f, 4}, 1, {}, icons)->setSortingOrder(9);
    add({0.7f, 4}, 1, {}, captions)->setSortingOrder(10);
    EXPECT_EQ(at(1.2f, 4.5f), Colour32(Green));
    EXPECT_EQ(at(0.6f, 4.5f), Colour32(Red));
}

TEST_F(Pictures, TexturesChangeAndScroll) {
    const auto texture = makeTexture(2, 1, {Colour32(Red), Colour32(Green)});
    const auto sprite = add({0, 0}, 4, {}, texture);
    EXPECT_EQ(at(0.5f, 0.5f), Colour32(Red));
    const Colour32 blue = Blue;
    texture->setPixels(0, 0, 1, 1, &blue);
    EXPECT_EQ(at(0.5f, 0.5f), blue);

    texture->setWrap(Wrap::Repeat);
    sprite->material()->setTextureOffset("_MainTex", {0.5f, 0});
    EXPECT_GT(at(1, 0.5f).g, 240);
    EXPECT_GT(at(3, 0.5f).b, 240);
}

// A small one goes when no scene needs it any more, and comes back when it is drawn again.
TEST_F(Pictures, OfEarlierScenesTakeNoMemory) {
    const auto texture = Texture::decodeWhenNeeded("kept", makeTexture(2, 2, std::vector<Colour32>(4, Green))->png());
    add({0, 0}, 4, {}, texture);
    EXPECT_EQ(at(1, 1), Colour32(Green));
    const auto before = Texture::gpuMemory();
    Texture::freeDecoded();
    Texture::freeDecoded();
    EXPECT_EQ(Texture::gpuMemory(), before);
    Texture::freeDecoded();
    EXPECT_EQ(Texture::gpuMemory(), before - 16);
    EXPECT_EQ(at(1, 1), Colour32(Green));
}

// A picture that is enlarged blends its pixels with transparent ones, whose colour must not show.
TEST_F(Pictures, TransparentPixelsHaveNoColour) {
    camera->background = Red;
    add({0, 0}, 10, {}, makeTexture(2, 1, {Colour32(255, 0, 0), Colour32(0, 0, 0, 0)}));
    for (const float x : {1.f, 4.f, 5.f, 6.f, 9.f}) EXPECT_EQ(at(x, 5), Colour32(Red)) << x;
}

TEST_F(Pictures, MasksOfSprites) {
    const auto hidden = add({0, 0}, 10, Red);
    hidden->onlyInMasks = true;
    const auto mask = make("mask")->add<SpriteMask>();
    mask->sprite = add({20, 20}, 2, {})->sprite;
    mask->transform()->setLocalPosition({4, 4});
    EXPECT_EQ(at(5, 5), Colour32(Red));
    EXPECT_EQ(at(3, 5), Colour32(Black));
    mask->setEnabled(false);
    EXPECT_EQ(at(5, 5), Colour32(Black));
}

namespace {
// Red where the inner mask is, green where only the outer one is, and blue above all of it.
struct Masked final : Drawable {
    void draw(Painter& painter) override {
        const auto square = [&](float from, float to, Colour32 colour) {
            const Vertex corners[] = {
                {{from, from}, {}, colour}, {{from, to}, {}, colour}, {{to, to}, {}, colour}, {{to, from}, {}, colour}};
            painter.quads({}, corners);
        };
        painter.beginMask();
        square(1, 9, {});
        painter.useMask();
        square(0, 8, Green);
        painter.beginMask();
        square(3, 7, {});
        painter.useMask();
        square(0, 10, Red);
        painter.endMask();
        painter.endMask();
        square(0, 2, Blue);
    }
};
} // namespace

TEST_F(Pictures, MasksInMasks) {
    make("masked")->add<Masked>();
    EXPECT_EQ(at(1.5f, 1.5f), Colour32(Blue));
    EXPECT_EQ(at(2.5f, 2.5f), Colour32(Green));
    EXPECT_EQ(at(5, 5), Colour32(Red));
    EXPECT_EQ(at(7.5f, 7.5f), Colour32(Green));
    EXPECT_EQ(at(8.5f, 8.5f), Colour32(Black));
}

TEST_F(Pictures, EveryShaderCompiles) {
    for (const ShaderFile& file : shaderFiles) {
        add({0, 0}, 1, {})->setSharedMaterial(makeAsset<Material>("any", Shader::find(file.name)));
    }
    app.step(); // a mistake is an error in the log
}

TEST_F(Pictures, ACameraDrawsToATargetAndCodeGoesOnFromThere) {
    add({0, 0}, 5, Red);
    camera->target = makeAsset<RenderTexture>("target", 100, 100);
    const auto half = makeAsset<RenderTexture>("half", 50, 50);
    CommandList list;
    list.copy(camera->target, half);
    list.copy(half, nullptr);
    camera->imageReady.add([&](Ref<RenderTexture> image) {
        EXPECT_EQ(image, camera->target);
        list.execute();
    });
    EXPECT_EQ(at(2, 2), Colour32(Red)); // the same way up
    EXPECT_EQ(at(2, 7), Colour32(Black));

    const auto read = makeAsset<Texture>("read", 10, 10);
    read->copyFrom(half, {{20, 0}, {10, 10}});
    EXPECT_EQ(read->pixels()[4], Colour32(Red));
    EXPECT_EQ(read->pixels()[5], Colour32(Black));
}
