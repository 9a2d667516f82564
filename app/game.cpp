/*
 * Starts the game in a window and runs it to its end. main first reads the command line, so that a
 * word it does not understand ends the program before anything is set up. It then builds the app,
 * takes the build settings, chooses the environment by them and loads the first scene, in that
 * order, before it hands control to the app's loop. Whatever goes wrong on the way is thrown, and
 * main prints the message and returns 1.
 */
#include "base/fields.h"
#include "base/text.h"
#include "client/data/saves/game_settings.h"
#include "client/devtools/cheats/input_runner.h"
#include "client/devtools/level_editor/level_editor_scene.h"
#include "client/devtools/logs/log_collector.h"
#include "client/framework/platform/build_info.h"
#include "client/level/flows/radadedor_game_launcher.h"
#include "client/online/backend/server_settings.h"
#include "client/online/startup/player_login_system.h"
#include "client/online/startup/start_without_splash.h"
#include "client/type_table.h"
#include "engine/app/app.h"
#include "engine/content/files.h"
#include "engine/device/network.h"
#include "engine/device/notifications.h"
#include "engine/log/log.h"
#include "engine/objects/scenes.h"

#include <cstdio>
#include <exception>
#include <stdexcept>
#include <string>

constexpr const char* Help = R"(Shows the game in a window.

    ./play                        goes on where the player is
    ./play --dev                  the same with the developer tools, on saves of their own; so are all below
    ./play LEVEL                  begins with that level, by its number
    ./play --replay FILE [LEVEL]  plays an input log, on that level if the log brings none
    ./play --automate [RUN]       a new player plays by itself: Story, Bot, Endless or Monkey; 0 if it ends without an error
    ./play LevelEditor [FILE]     the level editor, offline, with a level of content/levels/ or a new one
    ./play SCENE                  shows a scene of content/scenes/ by itself

    --offline          without the local server
    --server ADDRESS   of a local server that runs already
    --data FOLDER      settings, progress and cache lie below this folder, and not in the user's own
    --reminder         as if the player had started it by pressing its newest reminder

The program itself does not know --dev, --automate and --offline: ./play starts its server, and gives it --settings TEXT,
the build settings of this start.
)";

// Throws when the settings lack what the environment needs.
static void ChooseEnvironment(const std::string& localServer) {
    const BuildInfo* build = BuildInfo::Get();
    if (!build) throw std::runtime_error("The build settings cannot be read: " + Engine::Folders::content());
    // An address from --server wins over the environment in the build settings, but those have to
    // be readable even then, because the check for null comes first.
    if (!localServer.empty()) return Dunmere::ServerSettings::UseLocalServer(localServer);
    // Offline leaves both the folders' environment and the server address as they are.
    if (build->serverEnvironment == BuildInfo::Environment::Offline) return;
    Engine::Folders::setEnvironment(std::string(Base::enumName(build->serverEnvironment)));
    Engine::Network::setServerAddress(Dunmere::ServerSettings::Of(build->serverEnvironment).serverUrl);
}

// Only the first scene knows how to wait for the player.
static void Begin(const std::string& scene, const std::string& levelFile) {
    if (scene != "Splash") Dunmere::StartWithoutSplash();
    if (scene == "Splash") {
        Engine::Scenes::load(scene);
    } else if (scene == "LevelEditor") {
        Dunmere::LevelEditor::LevelEditorScene::Launch(levelFile);
    } else if (Engine::Files::below("", scene) &&
               Engine::Files::exists(Engine::Folders::content() + "/scenes/" + scene + ".scene.json")) {
        // The scene's file is looked for at once, so a wrong name fails here and not after the
        // login. The lambda copies the name, because scene is a reference that may be gone when
        // the login finishes.
        Dunmere::PlayerLoginSystem::WhenFinished([scene] { Engine::Scenes::load(scene); });
    } else {
        throw std::runtime_error("There is no scene " + scene);
    }
}

// Gives back the text and not the parsed log, since that is what the launcher takes. A file that
// cannot be read throws, and so ends the start.
static std::string ReadInputLog(const std::string& file) {
    const auto text = Engine::Files::read(file);
    if (!text) throw std::runtime_error("Cannot read " + file);
    Dunmere::InputRunner::Read(*text); // so that a wrong file stops the start
    return *text;
}

int main(int count, char** arguments) {
    std::string argument, levelFile, data, settings, server, replay;
    bool isFromReminder = false;
    for (int i = 1; i < count; ++i) {
        const std::string word = arguments[i];
        if (word == "--version") {
            std::puts(PROGRAM_VERSION);
            return 0;
        } else if (word == "--data" && i + 1 < count && *arguments[i + 1]) {
            data = arguments[++i];
        } else if (word == "--settings" && i + 1 < count) {
            // Other than --data and --server, this accepts an empty value, which later counts as
            // no settings at all.
            settings = arguments[++i];
        } else if (word == "--server" && i + 1 < count && *arguments[i + 1]) {
            server = arguments[++i];
        } else if (word == "--reminder") {
            isFromReminder = true;
        } else if (argument == "LevelEditor" && levelFile.empty() && !word.starts_with("-")) {
            // Takes one plain word after LevelEditor as the level's file. A second one finds
            // levelFile filled and goes on to the error below.
            levelFile = word;
        } else if (word == "--replay" && i + 1 < count && *arguments[i + 1]) {
            replay = arguments[++i];
        } else if (word == "--help") {
            std::puts(Help);
            return 0;
        } else if (word.starts_with("-") || !argument.empty()) {
            // An option without its value ends here too, such as --data as the last word, and so
            // does a second plain word: in "12 13" the 13 is refused.
            std::fprintf(stderr, "The game does not understand %s. See ./play --help\n", word.c_str());
            return 1;
        } else {
            argument = word;
        }
    }
    // A log without an argument begins with level 1. Otherwise the argument decides: 12 gives
    // level 12, while the name of a scene is no number and leaves level empty.
    const auto level = argument.empty() && !replay.empty() ? 1 : Base::toNumber<int>(argument);
    try {
        Engine::App app({.types = clientTypes, .data = data, .drawing = Engine::Drawing::Window, .hasSound = true});
        // The text is printed by its length, so it need not end with a zero.
        Engine::Log::addListener([](const Engine::Log::Line& line) {
            std::fprintf(stderr, "%.*s\n", int(line.text.size()), line.text.data());
        });
        Dunmere::GameSettings(); // without them no save can be read or written
        // This has to come before the log collector and ChooseEnvironment, as both go by the build
        // settings.
        if (!settings.empty()) BuildInfo::Use(settings);
        Engine::guarded(LogCollector::RuntimeInitialize); // these tell whether the run keeps a log
        ChooseEnvironment(server);
        if (isFromReminder) Engine::Notifications::pressNewest();
        // A level starts from Splash like a start without arguments; its number goes to the
        // launcher in the next step.
        Begin(argument.empty() || level ? "Splash" : argument, levelFile);
        // The log is read before the loop runs, so a missing or wrong one still ends the start
        // with its message.
        if (level) RadadedorGameLauncher::Launch(*level, replay.empty() ? "" : ReadInputLog(replay));
        app.run();
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
