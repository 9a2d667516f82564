#include "engine/app/window.h"

#include "engine/app/app.h"
#include "engine/device/screen.h"
#include "engine/drawing/gpu/gpu.h"
#include "engine/input/input.h"
#include "engine/input/sdl_input.h"
#include "engine/loop/time.h"

#include <GLES3/gl3.h>
#include <SDL.h>
#include <algorithm>
#include <cmath>
#include <dlfcn.h>
#include <link.h>
#include <stdexcept>
#include <string>

namespace Engine {

// The graphics driver unloads its libraries at the end. Then a leak checker cannot name what they keep, and no
// suppression fits. So all libraries stay until the process is gone.
static void keepLibraries() {
    dl_iterate_phdr(
        [](dl_phdr_info* library, std::size_t, void*) {
            if (*library->dlpi_name) dlopen(library->dlpi_name, RTLD_LAZY | RTLD_NOLOAD | RTLD_NODELETE);
            return 0;
        },
        nullptr);
}

[[noreturn]] static void fail(const char* what) { throw std::runtime_error(std::string(what) + ": " + SDL_GetError()); }

// A window that is larger than the desktop has its edges, with the buttons there, out of reach.
static Vector2 sizeOnDesktop() {
    const Vector2 size = Screen::size();
    SDL_Rect desktop{};
    if (SDL_GetDisplayUsableBounds(0, &desktop) != 0) return size;
    return size * std::min({1.f, float(desktop.w) / size.x, float(desktop.h) / size.y});
}

Window::Window(bool isHidden) : m_isHidden(isHidden) {
    if (isHidden) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) fail("There is no screen");
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
    const Vector2 size = isHidden ? Screen::size() : sizeOnDesktop();
    m_window = SDL_CreateWindow("Maren's Casebook", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                                int(std::lround(size.x)), int(std::lround(size.y)),
                                SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI |
                                    (isHidden ? SDL_WINDOW_HIDDEN : 0));
    if (!m_window) fail("No window can be opened");
    m_context = SDL_GL_CreateContext(m_window);
    if (!m_context) fail("Nothing can be drawn");
    if (!isHidden) SDL_GL_SetSwapInterval(1);
    keepLibraries();
    m_gpu = std::make_unique<Gpu>(isHidden);
}

Window::~Window() {
    m_gpu.reset();
    SDL_GL_DeleteContext(m_context);
    SDL_DestroyWindow(m_window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

Vector2 Window::screenIn(Vector2 windowPixels) {
    return {windowPixels.x, std::min(windowPixels.y, std::ceil(windowPixels.x * 3 / 4))};
}

void Window::readNews(App& app) {
    if (m_isHidden) return; // a test sets the size of the screen and touches it
    int windowWidth = 0, windowHeight = 0;
    SDL_GetWindowSize(m_window, &windowWidth, &windowHeight);
    const float pixelsPerUnit = Screen::size().x / float(std::max(1, windowWidth));
    // On a phone this brings the keyboard.
    if (Input::isTyping() != (SDL_IsTextInputActive() == SDL_TRUE)) {
        Input::isTyping() ? SDL_StartTextInput() : SDL_StopTextInput();
    }
    for (SDL_Event event; SDL_PollEvent(&event);) {
        readInput(event, pixelsPerUnit, m_barHeight);
        if (event.type >= SDL_KEYDOWN && event.type <= SDL_FINGERMOTION) m_lastInput = Time::real();
        if (event.type == SDL_QUIT) App::quit();
        if (event.type == SDL_APP_LOWMEMORY) App::lowMemory().fire();
        if (event.type != SDL_WINDOWEVENT) continue;
        switch (event.window.event) {
        case SDL_WINDOWEVENT_FOCUS_GAINED:
            app.focus(true);
            break;
        case SDL_WINDOWEVENT_FOCUS_LOST:
            app.focus(false);
            break;
        case SDL_WINDOWEVENT_MINIMIZED:
            app.pause(true);
            break;
        case SDL_WINDOWEVENT_RESTORED:
            app.pause(false);
            break;
        }
    }
    // From then on the screen may go dark, when the device says so.
    const bool isIdle = Time::real() - m_lastInput > double(Screen::sleepTimeout);
    if (isIdle != (SDL_IsScreenSaverEnabled() == SDL_TRUE)) isIdle ? SDL_EnableScreenSaver() : SDL_DisableScreenSaver();

    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(m_window, &width, &height);
    const Vector2 screen = screenIn({float(width), float(height)});
    if (screen != Screen::size()) Screen::set(screen);
    m_barHeight = (float(height) - screen.y) / 2;
    m_gpu->setScreenInMemory(m_barHeight > 0);
}

void Window::waitForNews() { SDL_WaitEvent(nullptr); }

void Window::show() {
    if (m_isHidden) return;
    if (m_barHeight > 0) m_gpu->copyScreenToWindow(int(m_barHeight));
    glFlush(); // a window without a screen swaps nothing, and would keep the commands of all frames
    SDL_GL_SwapWindow(m_window);
}

} // namespace Engine
