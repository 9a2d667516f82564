#include "engine/drawing/camera.h"
#include "engine/interface/button.h"
#include "engine/interface/scroll_view.h"
#include "support/accepted_picture.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using namespace Engine;

// The scene in which every part of the engine shows itself.
TEST(Tour, IsDrivenByTouchesAndLooksAsAccepted) {
    TestApp app{Drawing::InMemory};
    app.load("Tour");
    for (int i = 0; i < 4; ++i) app.step(0.25f); // few frames, because drawing takes its time here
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
    app.move(list + Vector2{0, 300});
    app.step();
    app.release();
    for (int i = 0; i < 4; ++i) app.step(0.25f);
    EXPECT_NEAR(app.find<ScrollView>()->normalisedPosition().y, 0, 0.01f); // at its end
    EXPECT_EQ(clicks, 1);
}
