/*
 * Checks blurring and resampling of pixels, the cache that shares textures by name, images that
 * show a blurred version of their texture, and screenshots. The blurred images meet in the cache:
 * the name made from texture and settings lets several of them share one result. Work on a texture
 * and the calls to those who wait for it finish in later frames, hence the steps between request
 * and check.
 */
#include "client/framework/graphics/blur_raw_image.h"
#include "client/framework/graphics/screenshot.h"
#include "client/framework/graphics/texture_cache.h"
#include "client/type_table.h"
#include "engine/content/files.h"
#include "engine/content/resources.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using namespace Kesmar;
using Engine::Colour32;
using Engine::Ref;
using Engine::Texture;

namespace {
struct Pictures : ::testing::Test {
    static Ref<Texture> make(std::string name, int width, int height, const std::vector<int>& greys = {}) {
        const auto texture = Engine::makeAsset<Texture>(std::move(name), width, height);
        if (!greys.empty()) texture->setPixels(pixels(greys));
        return texture;
    }
    static Pixels pixels(const std::vector<int>& greys) {
        Pixels made;
        // The alpha of 100 shows whether an operation keeps it or makes the pixels opaque.
        for (const int grey : greys) made.emplace_back(std::uint8_t(grey), std::uint8_t(grey), std::uint8_t(grey), 100);
        return made;
    }
    static std::vector<int> greys(const Pixels& pixels) {
        std::vector<int> made;
        for (const Colour32 pixel : pixels) {
            // Reading red alone is enough once the three channels are known to be equal.
            EXPECT_TRUE(pixel.r == pixel.g && pixel.g == pixel.b);
            made.push_back(pixel.r);
        }
        return made;
    }
    Engine::TestApp app{{.types = {&frameworkTypes}, .content = "tests/client/content"}};
};
using Greys = std::vector<int>;
} // namespace

TEST_F(Pictures, AreBlurredAndResampled) {
    EXPECT_EQ(GetBoxesForGauss(0, 3), (Greys{1, 1, 1}));
    // A box of width 1 changes nothing, so at radius 1 the last box, of width 3, does the whole
    // blur.
    EXPECT_EQ(GetBoxesForGauss(1, 3), (Greys{1, 1, 3}));
    EXPECT_EQ(GetBoxesForGauss(2, 3), (Greys{3, 3, 5}));

    // Across first: 30 90 150 below and 30 30 30 above.
    const Greys sharp{0, 90, 180, 30, 30, 30}, soft{30, 70, 110, 30, 50, 70};
    const Pixels blurred = ResampleAndBlurPixels(pixels(sharp), 3, 2, 3, 2, 1);
    EXPECT_EQ(greys(blurred), soft);
    // Blurring makes the pixels opaque, while radius 0 in the same function returns them with
    // their alpha. Blur gives an opaque texture even at radius 0.
    EXPECT_EQ(blurred[0].a, 255);
    const auto texture = make("sharp", 3, 2, sharp);
    EXPECT_EQ(greys(Blur(*texture, 1)->pixels()), soft);
    EXPECT_EQ(greys(Blur(*texture, 0)->pixels()), sharp);
    EXPECT_FALSE(HasAlpha(*Blur(*texture, 0)));
    EXPECT_EQ(ResampleAndBlurPixels(pixels(sharp), 3, 2, 3, 2, 0), pixels(sharp));
    // An even colour must stay as it is, also when the boxes reach far beyond both edges.
    EXPECT_EQ(greys(ResampleAndBlurPixels(pixels(Greys(6, 200)), 3, 2, 3, 2, 50)), Greys(6, 200)); // wider than it is

    const auto larger = Resample(*make("line", 2, 1, {0, 99}), 4, 1);
    // The second pixel lies halfway, at 49.5, and is cut to 49; the last lies past the end and
    // repeats 99.
    EXPECT_EQ(greys(larger->pixels()), (Greys{0, 49, 99, 99}));
    EXPECT_TRUE(HasAlpha(*larger) && larger->pixels()[0].a == 100);
    const auto square = CropToSquareAndResample(*make("wide", 4, 2, {0, 100, 200, 40, 0, 100, 200, 40}), 2);
    // Each result is the mean of a middle pixel and its left neighbour: (0 + 100) / 2 = 50 and
    // (100 + 200) / 2 = 150.
    EXPECT_EQ(greys(square->pixels()), (Greys{50, 150, 50, 150}));
    const auto target = Engine::makeAsset<Engine::RenderTexture>("target", 2, 2);
    EXPECT_THROW(Resample(*target, 1, 1), std::invalid_argument);
    EXPECT_THROW(CropToSquareAndResample(*target, 1), std::invalid_argument);
}

TEST_F(Pictures, AreSharedUnderTheirNames) {
    const auto cache = TextureCache::Instance();
    std::vector<Ref<Texture>> told;
    const auto tell = [&](Ref<Texture> texture) { told.push_back(texture); };
    EXPECT_FALSE(cache->WaitPreLoad<Texture>("a", tell)); // nobody makes it
    // With no PreLoad under way the callback is still called, at once and with null, so a caller
    // is not left waiting.
    EXPECT_EQ(told, std::vector<Ref<Texture>>{nullptr});
    told.clear();

    cache->PreLoad("a");
    cache->WaitPreLoad<Texture>("a", tell);
    cache->WaitPreLoad<Texture>("a", tell);
    app.step();
    const auto a = make("a", 512, 512), b = make("b", 1, 1), c = make("c", 1, 1);
    cache->Cache("a", a);
    // Cache does not call those who wait; they are told during the next frame, both with the same
    // texture.
    EXPECT_TRUE(told.empty());
    app.step();
    EXPECT_EQ(told, (std::vector{a, a}));
    // A name that is taken is refused, and the first texture stays.
    EXPECT_THROW(cache->Cache("a", b), std::invalid_argument);
    EXPECT_EQ(cache->Get("a"), a);
    // A texture held under the name but of another type counts as not found.
    EXPECT_FALSE(cache->Get<Engine::RenderTexture>("a"));

    cache->Cache("b", b);
    // Release hands the texture back to the caller and forgets it, so the Destroy that follows has
    // nothing to destroy and logs nothing.
    EXPECT_EQ(cache->Release("b"), b);
    cache->Destroy("b");
    cache->Cache("c", c);
    cache->Destroy("c");
    app.step();
    EXPECT_TRUE(a && b && !c);
    // 512 by 512 pixels of 4 bytes make 1 MB; the textures of a single pixel do not show in the
    // sum.
    EXPECT_TRUE(app.log().has(Engine::Log::Info, "Cached texture a, cache size: 1 MB"));
    EXPECT_FALSE(app.log().has(Engine::Log::Info, "Freed texture b"));
    EXPECT_TRUE(app.log().has(Engine::Log::Info, "Freed texture c, cache size: 1 MB"));
    Engine::destroy(cache->object());
    app.step();
    // The cache takes along what it still holds, but not b, which it gave up.
    EXPECT_TRUE(!a && b);
}

TEST_F(Pictures, AreShownBlurredOnce) {
    const auto show = [](std::string_view name, Ref<Texture> texture) {
        const auto image = Engine::instantiate(Engine::Resources::blueprint(name))->get<BlurRawImage>();
        EXPECT_TRUE(image->IsReady()); // there is nothing to blur yet
        image->get<Engine::RawImage>()->setTexture(texture);
        // Setting the texture alone is not enough here: this call tells the image to look at its
        // new content.
        image->OnTagContentChanged();
        return image;
    };
    const auto shown = [](const auto& image) { return image->template get<Engine::RawImage>()->texture(); };
    const auto bg = make("bg", 1024, 768), other = make("other", 2, 2);
    const auto gone = show("Blurred", bg), one = show("Blurred", bg), changed = show("Blurred", bg);
    const auto alone = show("BlurredAlone", bg), goneAlone = show("BlurredAlone", bg);
    EXPECT_FALSE(one->IsReady());
    // Asking for a blur that is already under way gives its name.
    EXPECT_EQ(BlurRawImage::PreLoad(bg, 8, 2), "Blurred_bg_8_2"); // it is being made
    // Two images end while their blur is pending; the others must still get theirs.
    Engine::destroy(gone->object());
    Engine::destroy(goneAlone->object());
    changed->get<Engine::RawImage>()->setTexture(other);
    // Its content changes while the first blur is pending, so the late result for bg must not
    // replace the one for other.
    changed->OnTagContentChanged();
    app.step();
    app.step();

    const auto blurred = TextureCache::Instance()->Get("Blurred_bg_8_2");
    ASSERT_TRUE(blurred);
    // A quarter of 1024 by 768. The texture of 2 by 2 would fall below one pixel and is kept at 1
    // by 1.
    EXPECT_EQ(blurred->size(), Engine::Vector2(256, 192));
    EXPECT_TRUE(app.log().has(Engine::Log::Info, "Cached texture Blurred_bg_8_2, cache size: "));
    EXPECT_TRUE(one->IsReady() && shown(one) == blurred);
    EXPECT_EQ(shown(changed)->name(), "Blurred_other_8_2");
    EXPECT_EQ(shown(changed)->size(), Engine::Vector2(1, 1));

    const Ref<Texture> own = shown(alone);
    // This one has a texture of its own, under the same name but outside the cache. It goes with
    // its image, while the shared one outlives the image that showed it.
    EXPECT_TRUE(own != blurred && own->name() == "Blurred_bg_8_2");
    Engine::destroy(one->object());
    Engine::destroy(alone->object());
    app.step();
    EXPECT_TRUE(blurred && !own);
}

TEST(Screenshots, KeepWhatIsOnTheScreen) {
    // Drawing into memory lets the test compare the screenshot with the picture itself.
    Engine::TestApp app(Engine::Drawing::InMemory);
    Engine::make("Camera")->add<Engine::Camera>();
    const auto shots = Engine::make("Shots")->add<Screenshot>();
    const std::string path = Engine::Folders::temporaryCache() + "/Shot.JPG";
    shots->Save(path);
    Engine::start(shots, Screenshot::CoTakeScreenshot("", false, true));
    // The pictures are taken as the frame runs, so both requests wait for this step.
    app.step();
    EXPECT_EQ(Screenshot::LastScreenshotPixels(), app.picture()->pixels());
    // A JPEG begins with these two bytes; the ending in capitals must be understood too.
    EXPECT_TRUE(Engine::Files::read(path).value().starts_with("\xff\xd8"));
    shots->Save(Engine::Folders::temporaryCache() + "/none/shot.png");
    app.step();
    // The failure comes during the frame, after Save has returned, and so ends in the log.
    EXPECT_TRUE(app.log().has(Engine::Log::Exception, "cannot be written"));
}
