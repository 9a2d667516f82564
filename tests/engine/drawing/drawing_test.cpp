/*
 * Checks drawing from the order of sprites down to the pixels of textures. The fixture sets up a
 * camera and builds sprites whose one-letter names, joined in the order drawn, spell out the
 * expected result. The other tests work out camera positions by hand, send pictures through files
 * and back, and follow how long textures live. No picture is compared with a stored one here. One
 * test counts memory allocations, so work added to a frame can make it fail.
 */
#include "engine/content/assets.h"
#include "engine/content/resources.h"
#include "engine/device/screen.h"
#include "engine/drawing/assets/render_texture.h"
#include "engine/drawing/gpu/painter.h"
#include "engine/drawing/particles/particle_system.h"
#include "engine/drawing/scene/camera.h"
#include "engine/drawing/scene/sprite_renderer.h"
#include "engine/drawing/scene/stage.h"
#include "support/allocations.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

struct DrawOrder : ::testing::Test {
    DrawOrder() {
        const auto camera = make("camera");
        camera->add<Camera>();
        // The camera looks along positive z from -10, so a larger z is farther away and is drawn
        // earlier.
        camera->transform()->setLocalPosition({0, 0, -10});
    }
    Ref<SpriteRenderer> add(std::string name, const char* layer, int order, float z, Ref<Transform> parent = {}) {
        const auto renderer = make(std::move(name), parent)->add<SpriteRenderer>();
        renderer->transform()->setLocalPosition({0, 0, z});
        renderer->sprite = makeAsset<Sprite>("dot", Texture::white(), Rect{{}, {1, 1}});
        // Checked here because a refused layer would leave the sprite in another one and make the
        // order misleading.
        EXPECT_TRUE(renderer->setSortingLayer(layer));
        renderer->setSortingOrder(order);
        return renderer;
    }
    // Steps the app first, so that changes made since the last call count. The first letter is the
    // sprite drawn first, beneath the others.
    std::string order() {
        app.step();
        std::string names;
        for (const Drawn& drawn : app.drawn()) names += drawn.object->name();
        return names;
    }
    TestApp app{{.content = "tests/engine/content"}};
};

} // namespace

TEST_F(DrawOrder, LayerThenOrderThenDistanceThenHierarchy) {
    const auto outer = add("g", "Default", 0, 0);
    add("i", "Default", 0, 0);
    add("h", "Default", 0, 0, outer->transform());
    add("f", "Default", 0, 3);
    add("a", "Default", -1, -5);
    add("p", "Popup", -7, 5);
    const auto moved = add("j", "Default", 1, 0);
    // The order -1 puts a first although it is nearest, and f is the farthest of those with order
    // 0. At equal distance the hierarchy decides: g, its child h, then i, although i was made
    // before h. The layer of p outweighs its order of -7.
    EXPECT_EQ(order(), "afghijp");

    // Now j has the order of the others and stands first in the hierarchy, but f is farther away
    // and still comes before it.
    moved->transform()->moveFirst();
    moved->setSortingOrder(0);
    EXPECT_EQ(order(), "afjghip");
    outer->object()->setActive(false);
    EXPECT_EQ(order(), "afjip");
    outer->object()->setActive(true);
    destroy(moved);
    EXPECT_EQ(order(), "afghip");
    // The child h moves along with its parent, so both leave the view.
    outer->transform()->setLocalPosition({100, 0});
    EXPECT_EQ(order(), "afip") << "what is not on the screen is left out";
}

TEST_F(DrawOrder, AnUnknownLayerIsRefused) {
    const auto sprite = add("a", "Popup", 0, 0);
    // A refused layer leaves the sprite in the one it had.
    EXPECT_FALSE(sprite->setSortingLayer("Pop up"));
    EXPECT_EQ(sprite->sortingLayer(), "Popup");
    EXPECT_GT(*SortingLayer::find("Popup"), *SortingLayer::find("Default"));
}

// The graphics driver takes memory as it likes, so nothing is drawn here.
TEST_F(DrawOrder, AQuietFrameTakesNoMemory) {
    // Takes every call and does nothing, so the count covers the engine's own work.
    struct Nothing final : Painter {
        void quads(const Paint&, std::span<const Vertex>) override {}
        void triangles(const Paint&, std::span<const Vertex>, std::span<const std::uint16_t>) override {}
        void beginMask() override {}
        void useMask() override {}
        void endMask() override {}
        void beginPart(const Component&) override {}
    } painter;
    const auto first = add("a", "Default", 0, 0);
    // Mixed orders and distances, so that sorting has real work to do.
    for (int i = 0; i < 50; ++i) add("b", "Popup", i % 7, float(i % 3));
    const auto sparks = make("sparks")->add<ParticleSystem>();
    sparks->object()->add<ParticleRenderer>();
    // With so short a life, particles die and are replaced many times within a run, which has to
    // happen in memory already held.
    sparks->startLife = 0.2f;
    const auto run = [&] {
        for (int i = 0; i < 60; ++i) {
            // Switches between 0 and 10 from frame to frame, so that the order changes each time.
            first->setSortingOrder(i % 2 * 10);
            app.step();
            Stage::current().paint(Camera::all().front().get(), painter);
        }
        return allocationCount();
    };
    // The first run may still let buffers grow. The count goes on from there, so an equal number
    // after the second run means that it took nothing.
    const int before = run();
    EXPECT_EQ(run(), before);
}

TEST(Cameras, ScreenAndWorld) {
    TestApp app;
    Screen::set({200, 100});
    const auto camera = make("camera")->add<Camera>();
    EXPECT_FALSE(Camera::main());
    camera->object()->setTag("MainCamera");
    EXPECT_EQ(Camera::main(), camera);
    camera->transform()->setLocalPosition({10, 20, -10});
    // Half the height is 2 units, so 100 pixels show 4 units, or 25 pixels each. The point (14,
    // 22) lies 4 right and 2 above the centre: 100 + 4 * 25 = 200 and 50 + 2 * 25 = 100. Back
    // again, the pixel (50, 25) lies 2 units left and 1 below, at (8, 19).
    camera->orthographicSize = 2;
    for (const bool isOrthographic : {true, false}) {
        camera->isOrthographic = isOrthographic;
        camera->fieldOfView = 2 * std::atan(2.f / 10) / Degrees; // the same height at the distance of 10
        const Vector3 corner = camera->worldToScreen({14, 22, 0}), back = camera->screenToWorld({50, 25, 10});
        EXPECT_NEAR(corner.x, 200, 1e-3f);
        EXPECT_NEAR(corner.y, 100, 1e-3f);
        EXPECT_NEAR(corner.z, 10, 1e-3f);
        EXPECT_NEAR(back.x, 8, 1e-5f);
        EXPECT_NEAR(back.y, 19, 1e-5f);
        EXPECT_NEAR(back.z, 0, 1e-5f);
    }
    // The loop ends with perspective on. At distance 20, twice the former, the offset of 100
    // pixels shrinks to 50, and 100 + 50 = 150.
    EXPECT_NEAR(camera->worldToScreen({14, 22, 10}).x, 150, 1e-3f) << "what is farther away is smaller";
}

TEST(Textures, FilesKeepThePicture) {
    TestApp app;
    const auto texture = makeAsset<Texture>("two", 2, 2);
    // The third pixel is invisible but has a colour, which must survive as well.
    const std::vector<Colour32> pixels = {{255, 0, 0, 255}, {0, 255, 0, 128}, {0, 0, 255, 0}, {9, 8, 7, 255}};
    texture->setPixels(pixels);
    const auto png = Texture::decode("png", texture->png());
    ASSERT_TRUE(png);
    EXPECT_EQ(png->pixels(), pixels);
    EXPECT_EQ(png->format(), TextureFormat::Rgba32);

    const auto plain = makeAsset<Texture>("plain", 8, 4, TextureFormat::Rgb24);
    // The format has no alpha, so the 0 given here is dropped and reads back as 255. JPEG loses
    // detail, hence the tolerance for red.
    plain->setPixels(std::vector<Colour32>(32, Colour32(200, 100, 50, 0)));
    const auto jpeg = Texture::decode("jpeg", plain->jpeg(95));
    ASSERT_TRUE(jpeg);
    EXPECT_EQ(jpeg->size(), Vector2(8, 4));
    EXPECT_NEAR(jpeg->pixels()[9].r, 200, 4);
    EXPECT_EQ(jpeg->pixels()[9].a, 255);
    EXPECT_EQ(jpeg->format(), TextureFormat::Rgb24);
}

TEST(Textures, DecodedLateKeepThePictureAndEveryChange) {
    TestApp app;
    const auto original = makeAsset<Texture>("large", 600, 600);
    const Colour32 red(255, 0, 0, 128), green(0, 255, 0, 255);
    original->setPixels(1, 0, 1, 1, &red);
    const std::string file = original->png();

    const auto texture = Texture::decodeWhenNeeded("late", file);
    EXPECT_EQ(texture->size(), original->size());
    EXPECT_TRUE(texture->pixels() == original->pixels());
    // Drops the decoded pixels, so the next access has to read the file again. After the change
    // below, dropping them must lose neither the new green pixel nor the red one from the file.
    Texture::freeDecoded();
    texture->setPixels(0, 0, 1, 1, &green);
    Texture::freeDecoded();
    EXPECT_EQ(texture->pixels()[0], green);
    EXPECT_EQ(texture->pixels()[1], red);

    // The first 60 bytes include the PNG header, so the size is known while the pixels are not.
    // The texture keeps its full size, and the error appears when the pixels are asked for.
    EXPECT_EQ(Texture::decodeWhenNeeded("cut", file.substr(0, 60))->pixels().size(), 600u * 600u);
    EXPECT_TRUE(app.log().has(Log::Type::Error, "The picture cut cannot be read"));
}

TEST(Textures, DamagedAndHugeFilesAreRefused) {
    TestApp app;
    const std::string png = makeAsset<Texture>("small", 3, 3)->png();
    std::string huge = png;
    // A PNG holds its width as a big-endian number in bytes 16 to 19. Here 0x40 counts 64 * 256 =
    // 16384, on top of the 3 already there.
    huge[18] = '\x40'; // 16384 pixels wide
    // The last text needs its length of 8, because a plain literal would end at its first zero
    // byte.
    for (const std::string& file : {std::string(), std::string("GIF89a"), png.substr(0, 10), png.substr(0, 40), huge,
                                    std::string("\xff\xd8\xff\xe0"), std::string("\xff\xd8\xff\xe0\0\0\0\0", 8)}) {
        EXPECT_FALSE(Texture::decode("damaged", file));
    }
    EXPECT_EQ(app.log().texts(Log::Error).size(), 7);
}

TEST(Textures, SamplesLieBetweenPixels) {
    TestApp app;
    const auto texture = makeAsset<Texture>("row", 2, 1);
    texture->setPixels({Colour32(0, 0, 0), Colour32(255, 0, 0)});
    // The two pixel centres lie at 0.25 and 0.75. At 0.375 a sample is (0.375 - 0.25) / 0.5 = 0.25
    // of the way to red. Clamp holds the edge colour beyond the centres, while Repeat at 0 lies
    // midway between the last pixel and the first.
    const struct {
        Wrap wrap;
        float x, red;
    } cases[] = {{Wrap::Clamp, 0, 0},      {Wrap::Clamp, 0.25f, 0},   {Wrap::Clamp, 0.5f, 0.5f},
                 {Wrap::Clamp, 1, 1},      {Wrap::Clamp, 7, 1},       {Wrap::Repeat, 0, 0.5f},
                 {Wrap::Repeat, 1.75f, 1}, {Wrap::Repeat, -0.75f, 0}, {Wrap::Clamp, 0.375f, 0.25f}};
    for (const auto& [wrap, x, red] : cases) {
        texture->setWrap(wrap);
        EXPECT_NEAR(texture->sample({x, 0.5f}).r, red, 1e-5f) << x;
    }
}

TEST(Textures, TemporaryTargetsServeAgainAndAreFreed) {
    TestApp app;
    const auto first = RenderTexture::temporary(64, 32), second = RenderTexture::temporary(64, 32);
    EXPECT_NE(first, second);
    // The number is noted to recognise the target when it is handed out again. It must serve the
    // same size once more, but not 32 x 64, which has as many pixels.
    const int id = first.id();
    RenderTexture::release(first);
    EXPECT_NE(RenderTexture::temporary(32, 64).id(), id);
    EXPECT_EQ(RenderTexture::temporary(64, 32).id(), id);
    RenderTexture::release(second);
    Resources::unloadUnused();
    EXPECT_TRUE(second) << "somebody names it still";
}

TEST(DrawingFiles, PicturesAreSpritesAndMaterialsHaveValues) {
    TestApp app;
    const auto texture = Assets::get<Texture>("/art/tour/round");
    const auto sprite = Assets::get<Sprite>("/art/tour/round");
    ASSERT_TRUE(texture && sprite);
    EXPECT_EQ(sprite->texture(), texture);
    EXPECT_EQ(texture->size(), Vector2(144, 144)) << "twice as fine as the drawing";
    // 144 pixels over 0.72 units are 200 to a unit, or 100 for each pixel of the drawing.
    EXPECT_EQ(sprite->size(), Vector2(0.72f, 0.72f));
}
