#include "base/text.h"
#include "client/level/flows/radadedor_game_launcher.h"
#include "client/type_table.h"
#include "engine/app/app.h"
#include "engine/log/log.h"
#include "engine/objects/scenes.h"

#include <cstdio>
#include <exception>
#include <string>

constexpr const char* Help = R"(Shows the game in a window.

    game [LEVEL]
    game SCENE
    game --version

The game goes on where the player is. In builds with cheats it can begin with any other level, by its number. Any scene
of content/scenes/ can be shown by itself.
)";

int main(int count, char** arguments) {
    const std::string argument = count > 1 ? arguments[1] : "";
    if (argument == "--version") {
        std::puts(PROGRAM_VERSION);
        return 0;
    }
    if (argument.starts_with("-")) {
        std::puts(Help);
        return argument == "--help" ? 0 : 1;
    }
    const auto level = Base::toNumber<int>(argument);
    try {
        Engine::App app({.types = clientTypes, .drawing = Engine::Drawing::Window, .hasSound = true});
        Engine::Log::addListener([](const Engine::Log::Line& line) {
            std::fprintf(stderr, "%.*s\n", int(line.text.size()), line.text.data());
        });
        if (!Engine::Scenes::load(argument.empty() || level ? "Splash" : argument)) return 1;
        if (level) RadadedorGameLauncher::Launch(*level);
        app.run();
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
