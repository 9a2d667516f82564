#pragma once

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

    void readNews(App& app); // size, focus, pause, touches, keys
    void waitForNews();
    void show(); // what was drawn

private:
    const bool m_isHidden;
    SDL_Window* m_window = nullptr;
    void* m_context = nullptr;
    double m_lastInput = 0; // in real time
    std::unique_ptr<Gpu> m_gpu;
};

} // namespace Engine
