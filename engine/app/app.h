#pragma once

#include "base/clock.h"
#include "base/disk.h"
#include "engine/content/type_table.h"
#include "engine/objects/event.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

class Speakers;
class Window;
class World;

extern const char* const builtContent; // the folder in which the build has put the content

enum class Drawing {
    Off,
    InMemory, // also without a screen
    Window
};

struct AppOptions {
    Base::Clock clock = Base::systemTime; // the wall clock of all rooms while the engine runs
    std::vector<const Types*> types;      // that files may name
    std::string content;                  // the folder of what is shown and played; none: what was built
    std::string data;                     // the folder for what the app writes; none: the user's own
    Drawing drawing = Drawing::Off;
    bool hasSound = false;           // without it, only nothing is heard
    bool waitsForBackground = false; // then the number of frames does not depend on the machine
};

// One run of the engine. There is only one at a time.
class App {
public:
    explicit App(AppOptions options); // throws when another program uses the data folder
    ~App();                           // quits: the quit hooks, then the end of all objects
    App(const App&) = delete;

    // One frame of that length in seconds. What happens in which order is part of what the game relies on: see `frame`
    // in app.cpp.
    void frame(float seconds) { frame(seconds, double(seconds)); }

    // Frame after frame, at the wanted rate, until somebody quits.
    void run();

    static void quit(); // behind this frame
    static bool isQuitting();

    // News from outside. No frame runs while the app is paused.
    void pause(bool paused);
    void focus(bool focused);
    static Event<>& lowMemory(); // the one who hears of it fires it

private:
    void frame(float seconds, double realSeconds);

    AppOptions m_options;
    Base::Disk::Lock m_lock; // of the data folder
    Base::Clock m_clockBefore;
    std::unique_ptr<Window> m_window;     // none: nothing is drawn
    std::unique_ptr<Speakers> m_speakers; // none: nothing is heard
    bool m_isPaused = false;
    bool m_wasPaused = false; // since the last frame
    std::unique_ptr<World> m_world;
};

} // namespace Engine
