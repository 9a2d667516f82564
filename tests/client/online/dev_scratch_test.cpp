/*
 * Draws the startup cover and then the loading screen at three screen sizes and writes the
 * pictures as numbered PNG files for the eye, since nothing here is checked against an
 * expectation.
 */
#include "client/support/world_app.h"
#include "engine/content/files.h"
#include "engine/content/assets.h"
#include "client/online/splash_scene.h"
#include "engine/interface/canvas.h"
#include "engine/text/text.h"
#include "client/online/startup/scene_load_spinner_popup.h"
#include "engine/device/screen.h"
#include <gtest/gtest.h>
using namespace Dunmere;
TEST(Scratch, Cover) {
    int n = 0;
    for (Vector2 size : {Vector2{1334, 750}, Vector2{1000, 750}, Vector2{1666, 750}}) {
        LevelApp app(Engine::Drawing::InMemory, size);
        auto cam = Engine::make("Camera")->add<Engine::Camera>();
        cam->transform()->setPosition({0,0,-10});
        auto cover = Engine::instantiate(Engine::Assets::get<Engine::Canvas>("/templates/startup/Cover"));
        cover->setCamera(cam);
        // Rounds 0 and 1 show the cover with both buttons and no spinner; round 2 leaves the
        // template's parts as they are and fills in the status text instead.
        if (n != 2) { below(cover, "Front/Play")->setActive(true); below(cover, "Front/SignIn")->setActive(true); below(cover, "Front/Spinner")->setActive(false); }
        else below(cover, "Front/Edge/Status")->get<Engine::SdfText>()->setText("Logging in...");
        below(cover, "Front/Edge/Version")->get<Engine::SdfText>()->setText("0.1.0 (1234)");
        for (int i = 0; i < 6; ++i) app.step(0.26f);
        Engine::Files::write("/tmp/dv/cover" + std::to_string(n) + ".png", app.picture()->png());
        SceneLoadSpinnerPopup::ShowBefore(n == 1 ? "World" : "Game");
        for (int i = 0; i < 4; ++i) app.step(0.2f);
        // The number goes up only after this write, so the cover and the loading picture of one
        // size share it.
        Engine::Files::write("/tmp/dv/load" + std::to_string(n++) + ".png", app.picture()->png());
    }
}
