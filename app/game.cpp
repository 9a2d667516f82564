#include "client/types.h"
#include "engine/log/log.h"
#include "engine/loop/app.h"
#include "engine/objects/scenes.h"

#include <cstdio>
#include <exception>
#include <string>

constexpr const char* Help = R"(Shows the game in a window.

    game [SCENE]
    game --version

The game begins with the scene Splash. Any other one of content/scenes/ can be shown instead.
)";

int main(int count, char** arguments) {
    const std::string scene = count > 1 ? arguments[1] : "Splash";
    if (scene == "--version") {
        std::puts(PROGRAM_VERSION);
        return 0;
    }
    if (scene.starts_with("-")) {
        std::puts(Help);
        return scene == "--help" ? 0 : 1;
    }
    try {
        Engine::App app({.types = clientTypes, .drawing = Engine::Drawing::Window, .hasSound = true});
        Engine::Log::addListener([](const Engine::Log::Line& line) {
            std::fprintf(stderr, "%.*s\n", int(line.text.size()), line.text.data());
        });
        if (!Engine::Scenes::load(scene)) return 1;
        app.run();
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
