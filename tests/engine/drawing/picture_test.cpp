#include "engine/device/screen.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/sprite_renderer.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

constexpr Colour Red{1, 0, 0}, Green{0, 1, 0}, Blue{0, 0, 1};

struct Picture : ::testing::Test {
    Picture() {
        Screen::set({100, 100});
        camera = make("camera")->add<Camera>();
        camera->transform()->setLocalPosition({0, 0, -10});
        camera->orthographicSize = 5;
        square = makeAsset<Sprite>("square", Texture::white(), Rect{{}, {1, 1}}, Vector2(0, 0), 1.f);
    }
    Ref<SpriteRenderer> add(const char* name, Vector3 position, Colour colour, float size) {
        const auto renderer = make(name)->add<SpriteRenderer>();
        renderer->transform()->setLocalPosition(position);
        renderer->transform()->setLocalScale({size, size, 1});
        renderer->sprite = square;
        renderer->colour = colour;
        return renderer;
    }
    TestApp app{Drawing::InMemory};
    Ref<Camera> camera;
    Ref<Sprite> square;
};

} // namespace

TEST_F(Picture, SpritesLieWhereTheyStand) {
    add("red", {0, 0}, Red, 2);
    add("green", {1, 1}, Green, 2);
    app.step();
    const auto picture = app.picture();
    const auto at = [&](int x, int y) { return picture->pixels()[std::size_t(y * 100 + x)]; };
    EXPECT_EQ(at(55, 55), Colour32(Red));
    EXPECT_EQ(at(65, 65), Colour32(Green));
    EXPECT_EQ(at(75, 75), Colour32(Green));
    EXPECT_EQ(at(45, 45), Colour32(Colour{0, 0, 0}));
}
