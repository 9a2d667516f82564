/*
 * Checks cameras that are dragged and zoomed by fingers, fitted to the shape of the screen, or
 * made to follow another camera. The first test plays touches through the input and event system
 * and steps a frame after the moves, since the view reacts to input from frame to frame. The
 * others change the screen or use a prepared scene and read the resulting sizes.
 */
#include "client/framework/graphics/camera_view.h"
#include "client/framework/input/input_manager.h"
#include "client/framework/input/pan_and_zoom.h"
#include "client/framework/tasks/time_manager.h"
#include "client/framework/widgets/basic_button.h"
#include "client/framework/widgets/safe_area_adjust.h"
#include "client/support/small_components.h"
#include "client/type_table.h"
#include "engine/content/resources.h"
#include "engine/drawing/scene/camera.h"
#include "engine/input/event_system.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using namespace Kesmar;
using Engine::Vector2;

namespace {
struct CameraViews : ::testing::Test {
    Engine::TestApp app{{.types = {&frameworkTypes}, .content = "tests/client/content"}};
};
} // namespace

TEST_F(CameraViews, AreMovedByFingersWithinTheirArea) {
    // Asking for the instances brings both managers to life before the map needs them.
    Managers::TimeManager::Instance();
    Managers::InputManager::Instance();
    Engine::make("Events")->add<Engine::EventSystem>();
    const auto map = Engine::instantiate(Engine::Resources::blueprint("Map"));
    const auto view = map->getInChildren<Camera::PanAndZoom>();
    const auto button = map->getInChildren<Dunmere::BasicButton>();
    int clicks = 0;
    button->click.add([&] { ++clicks; });
    app.step();
    view->SetArea({{-50, -50}, {100, 100}});
    const auto x = [&] { return view->Position().x; };

    app.tap({667, 375});
    EXPECT_EQ(clicks, 1);
    app.press({667, 375}); // on the button
    app.step();
    // The finger goes left by 200 pixels in ten steps, and the view moves to the right.
    for (int i = 1; i <= 10; ++i) {
        app.move({667 - 20.f * float(i), 375});
        app.step();
    }
    EXPECT_GT(x(), 5);
    app.move({667, 375}); // back to where it began
    app.step();
    app.release();
    app.step();
    // The finger was lifted on the button where it was pressed, yet no second click counts,
    // because it was a drag in between.
    EXPECT_EQ(clicks, 1);

    // Ends what movement the drag left over, so that it cannot shift the position set next.
    view->StopMovement();
    view->SetPosition({1000, -1000, -10});
    // The area reaches from -50 to 50 and the view shows 5 units up and down from its centre, so y
    // stops at -45. Sideways it shows 5 * 1334 / 750, about 8.89, so x stops near 41.11.
    EXPECT_NEAR(view->Position().y, -45, 1e-3f);
    EXPECT_NEAR(x(), 50 - 5 * 1334 / 750.f, 1e-3f);

    view->SetZoom(0.5f);
    EXPECT_FLOAT_EQ(view->Zoom(), 0.5f);
    const float before = view->ActiveCamera()->orthographicSize;
    app.press({300, 300});
    app.press({600, 300}, 1);
    app.step();
    app.move({900, 300}, 1); // twice as far apart
    app.step();
    // The fingers were 300 pixels apart and are now 600, so the view shows half as much.
    EXPECT_FLOAT_EQ(view->ActiveCamera()->orthographicSize, before / 2);
}

TEST_F(CameraViews, FitTheScreen) {
    using Camera::AspectRatioHandler;
    int changes = 0;
    Signals::Register<Camera::CameraParametersChanged>([&](auto) { ++changes; });
    Engine::Screen::set({1000, 750}, {{100, 0}, {800, 750}});
    const auto object = Engine::make("camera");
    const auto camera = object->add<Engine::Camera>();
    const auto handler = object->add<AspectRatioHandler>(); // 4:3 shows as much from left to right
    // The shape comes from the whole screen, 1000 by 750, not from its safe area. It is narrower
    // than 1334 by 750, so the size grows from 5 to 6.67 and the width stays about 17.79.
    EXPECT_FLOAT_EQ(camera->orthographicSize, 5 * (1334 / 750.f) / (4 / 3.f));
    EXPECT_NEAR(GetOrthographicBounds(*camera).size.x, 10 * 1334 / 750.f, 1e-4f);
    handler->ScalingBehaviour = AspectRatioHandler::Behaviour::ScaleUp;
    handler->UpdateCameraParameters();
    // Adding the handler and updating it by hand tell listeners of one change in total.
    EXPECT_EQ(changes, 1);

    const auto canvas = Engine::make<Engine::UiRect>("canvas");
    canvas->add<Engine::Canvas>();
    const auto hud = Engine::make<Engine::UiRect>("hud", canvas->transform());
    hud->add<UI::SafeAreaAdjust>();
    app.step();
    const auto size = [&] { return hud->get<Engine::UiRect>()->size(); };
    EXPECT_NEAR((size() - Vector2(800, 750)).length(), 0, 1e-3f);
    Engine::Screen::set({750, 1000}, {{0, 0}, {750, 900}});
    app.step();
    // A change of the screen gets two frames to reach the element.
    app.step();
    EXPECT_NEAR((size() - Vector2(750, 900)).length(), 0, 1e-3f);
}

TEST(FollowCameras, TakePlaceAndSizeOfAnother) {
    const SmallComponents small;
    // The scene comes ready from the helper, and what the following camera has taken over is read
    // here.
    EXPECT_EQ(small.at("Effects")->position(), Engine::Vector3(3, 4, -10));
    EXPECT_EQ(small.at("Effects")->angles().z, 0);
    EXPECT_EQ(small.at("Effects")->get<Engine::Camera>()->orthographicSize, 7);
}
