#pragma once

#include "client/common.h"
#include "client/support/splash_app.h"
#include "client/world/hud/play_button.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace Dunmere {

// What lies at a path below a component, active or not. Throws when nothing does.
Ref<Engine::SceneObject> below(Ref<Engine::Component> root, std::string_view path);
const std::string& textAt(Ref<Engine::Component> root, std::string_view path);
Vector2 onScreen(Ref<Engine::SceneObject> object); // its middle, through the camera of its canvas or the main one
void tapAt(Engine::TestApp& app, Ref<Engine::Component> root, std::string_view path); // with a finger, on its middle

void untilSceneStands(Engine::TestApp& app);                     // no change runs
Ref<PlayButton> untilWorldShowsPlayButton(Engine::TestApp& app); // from the splash scene too
void pressPlayInWorld(Engine::TestApp& app);                     // waits for it too
void enterLevelFromWorld(Engine::TestApp& app);                  // and then the one of the start popup

// A game that stands in the world, with its bars on the screen. With the story, an action may be playing instead.
class WorldApp : public SplashApp {
public:
    explicit WorldApp(Engine::Drawing drawing = Engine::Drawing::Off, Vector2 screen = {1334, 750});
    explicit WorldApp(GameOptions options); // it begins as the program does, so the splash scene logs the player in

    static void hold(const std::string& type, std::int64_t amount); // free units
    static std::int64_t held(const std::string& type);
};

} // namespace Dunmere
