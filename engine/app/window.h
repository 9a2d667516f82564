#pragma once

#include "engine/math/vector.h"

#include <memory>

struct SDL_Window;

namespace Engine {

class App;
class Gpu;

// The window on a desktop, the whole screen on a phone. A hidden one draws in memory, also where there is no screen.
// Only the engine includes this.
class Window {
public:
    explicit Window(bool isHidden);
    ~Window();
    Window(const Window&) = delete;

    // The game is not made for a screen that is narrower than 4:3. Such a window shows it between two bars.
    static Vector2 screenIn(Vector2 windowPixels);

    void readNews(App& app); // size, focus, pause, touches, keys
    void waitForNews();
    void show(); // what was drawn

private:
    const bool m_isHidden;
    SDL_Window* m_window = nullptr;
    void* m_context = nullptr;
    float m_barHeight = 0;  // in pixels, above and below the screen
    double m_lastInput = 0; // in real time
    std::unique_ptr<Gpu> m_gpu;
};

} // namespace Engine
