/*
 * Loads the scene Tour, compares its picture with accepted ones, works its button and list by
 * touches, and visits it twice to see that the count of objects does not grow. Both tests use
 * addRipple, which sends the camera's picture into a texture and draws it on through a material
 * once it is ready.
 */
#include "engine/content/resources.h"
#include "engine/device/screen.h"
#include "engine/drawing/gpu/command_list.h"
#include "engine/drawing/particles/particle_system.h"
#include "engine/drawing/scene/camera.h"
#include "engine/drawing/scene/sprite_renderer.h"
#include "engine/interface/button.h"
#include "engine/interface/scroll_view.h"
#include "engine/motion/tween.h"
#include "support/accepted_picture.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using namespace Engine;

// Bends the picture of a camera around a place of the screen.
static void addRipple(const Ref<Camera>& camera, Vector2 place) {
    // Two triangles that share the diagonal from corner 0 to corner 2 and span -1 to 1 both ways.
    const auto square = makeAsset<Mesh>("square");
    square->vertices = {{{-1, -1}}, {{-1, 1}}, {{1, 1}}, {{1, -1}}};
    square->triangles = {0, 1, 2, 0, 2, 3};
    const auto ripple = makeAsset<Material>("ripple", Shader::find("Effects/Ripple"));
    // Turns pixels into the range of the square: 250 on a screen 1000 wide gives 250 / 1000 * 2 -
    // 1 = -0.5.
    ripple->set("_CenterX", place.x / Screen::size().x * 2 - 1);
    ripple->set("_CenterY", place.y / Screen::size().y * 2 - 1);
    // A fixed time, so that the accepted picture can be met again.
    ripple->set("_EffectTime", 0.5f);

    camera->target = makeAsset<RenderTexture>("image", Screen::width(), Screen::height());
    // Captures by value, because the handler runs after this function has returned and needs the
    // mesh and the material. The copy comes before the square, which it would otherwise paint
    // over.
    camera->imageReady.add([=](Ref<RenderTexture> image) {
        ripple->setMainTexture(image);
        CommandList list;
        list.copy(image, nullptr);
        list.draw(square, {}, ripple);
        list.execute();
    });
}

// The scene in which every part of the engine shows itself.
TEST(Tour, IsDrivenByTouchesAndLooksAsAccepted) {
    TestApp app{Drawing::InMemory};
    app.load("Tour");
    for (int i = 0; i < 4; ++i) app.step(0.25f); // few frames, because drawing takes its time here
    EXPECT_EQ(app.find("Board/Round")->get<ParticleSystem>()->particles().size(), 24); // told by the clip
    expectAccepted(*app.picture(), "tour");

    const auto placeOf = [&](const char* path) {
        return Vector2(Camera::main()->worldToScreen(app.find(path)->transform()->position()));
    };
    int clicks = 0;
    app.find<Button>()->click.add([&] { ++clicks; });
    const Vector2 solve = placeOf("Interface/Case/Solve") + Vector2{0, 30}; // its pivot lies at its lower edge
    app.tap(solve);
    EXPECT_EQ(clicks, 1);

    const Vector2 list = placeOf("Interface/Case/Clues");
    app.press(list);
    app.step();
    // The steps between press, move and release give the scroll view frames in which to see the
    // drag. A drag that begins on the list must not count as a click, so clicks stays at 1.
    app.move(list + Vector2{0, 300});
    app.step();
    app.release();
    for (int i = 0; i < 4; ++i) app.step(0.25f);
    EXPECT_NEAR(app.find<ScrollView>()->normalisedPosition().y, 0, 0.01f); // at its end
    EXPECT_EQ(clicks, 1);

    addRipple(Camera::main(), placeOf("Lens"));
    // Draws once more without letting time pass, so the ripple is what differs.
    app.step(0);
    expectAccepted(*app.picture(), "tour_ripple");
}

// What files bring stays, all else goes with its scene.
TEST(Tour, LeavesNothingBehind) {
    TestApp app;
    const auto visit = [&] {
        app.load("Tour");
        // Lasts ten seconds but gets one, so it is still running when its target goes with the
        // scene.
        Tween::alpha(app.find<SpriteRenderer>(), 0, 10);
        addRipple(Camera::main(), {});
        app.run(1);
        app.load("Empty");
        Resources::unloadUnused();
        EXPECT_TRUE(app.drawn().empty());
        EXPECT_EQ(Tweens::count(), 0);
        return Object::count();
    };
    // The first visit also loads what stays, so its count is the measure for the second and not a
    // count taken before it.
    const int first = visit();
    EXPECT_EQ(visit(), first);
}
