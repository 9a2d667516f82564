/*
 * Plays the cover's opening in memory and compares the final picture with the accepted one.
 */
#include "client/framework/signals/game_events.h"
#include "client/support/world_app.h"
#include "engine/content/assets.h"
#include "engine/drawing/scene/camera.h"
#include "engine/interface/canvas.h"
#include "support/accepted_picture.h"

#include <gtest/gtest.h>

using namespace Dunmere;

TEST(Cover, OpensOnceAndLooksAsAccepted) {
    LevelApp app(Engine::Drawing::InMemory);
    int openings = 0;
    Signals::Register<GameEvents::SplashAnimationEnd>([&] { ++openings; });
    const auto cover = Engine::instantiate(Engine::Assets::get<Engine::Canvas>("/templates/startup/Cover"));
    cover->setCamera(Engine::make("Camera")->add<Engine::Camera>());
    // Buttons and spinner are set by hand to fix the state that the picture shows.
    for (const char* button : {"Front/Play", "Front/SignIn"}) below(cover, button)->setActive(true);
    below(cover, "Front/Spinner")->setActive(false);
    // Runs 3.2 seconds in all, so a repeated end signal would be counted too.
    for (int i = 0; i < 4; ++i) app.step(0.8f);
    EXPECT_EQ(openings, 1);
    Engine::expectAccepted(*app.picture(), "cover");
}
