#pragma once

#include "engine/content/types.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

class World;

struct AppOptions {
    std::vector<const Types*> types;          // that files may name
    std::vector<void (*)()> beforeFirstScene; // each is called once
    std::string content = "content";          // the folder of what is shown and played
    std::string data;                         // the folder for what the app writes; none: the user's own
    bool waitsForBackground = false;          // then the number of frames does not depend on the machine
};

// One run of the engine. There is only one at a time.
class App {
public:
    explicit App(AppOptions options);
    ~App(); // quits: the quit hooks, then the end of all objects
    App(const App&) = delete;

    // One frame of that length in seconds. What happens in which order is part of what the game relies on: see `frame`
    // in app.cpp.
    void frame(float seconds);

    // Frame after frame, at the wanted rate, until somebody quits.
    void run();

    static void quit(); // behind this frame
    static bool isQuitting();

    // News from outside. No frame runs while the app is paused.
    void pause(bool paused);
    void focus(bool focused);

private:
    AppOptions m_options;
    std::unique_ptr<World> m_world;
};

} // namespace Engine
