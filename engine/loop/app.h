#pragma once

#include "base/callback.h"
#include "engine/content/types.h"

#include <string>
#include <vector>

namespace Engine {

struct AppOptions {
    std::vector<const Types*> types; // that files may name
    std::vector<void (*)()> beforeFirstScene;
    std::string content = "content"; // the folder
    std::string data;                // where the app may write; none: below the user's own folders
    bool isTest = false;             // no window and no sound; steps wait for background work
};

// One run of the engine. Only one exists at a time.
class App {
public:
    explicit App(AppOptions options);
    ~App(); // quits: first the quit hooks, then the end of all objects
    App(const App&) = delete;

    // Shows scene after scene until somebody asks to quit.
    int run(std::string_view firstScene);

    // One frame of that length. The order of its steps is what the game relies on.
    void frame(float seconds);

    static void quit(); // at the end of this frame

    // News from outside.
    void pause(bool paused);
    void focus(bool focused);

private:
    AppOptions m_options;
};

} // namespace Engine
