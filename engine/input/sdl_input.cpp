/*
 * Translates SDL events into calls of `Input`, with places in pixels from the lower left of the
 * screen, where SDL counts from the upper left. Two things outlast a single event: the table of
 * finger numbers and the mask of held mouse buttons. Other types of events are ignored.
 */
#include "engine/input/sdl_input.h"

#include "engine/device/screen.h"
#include "engine/input/input.h"

#include <SDL.h>
#include <algorithm>
#include <optional>
#include <vector>

namespace Engine {

// The device counts its fingers as it likes; the game knows them as 0, 1 and so on.
static int fingerOf(SDL_FingerID id, bool isUp) {
    // The index is the number the game sees, and an empty entry is a free number. With 0 and 1
    // down, lifting 0 empties its entry, so the next new finger becomes 0 while 1 keeps its
    // number.
    static std::vector<std::optional<SDL_FingerID>> down;
    auto found = std::find(down.begin(), down.end(), id);
    if (found == down.end()) found = std::find(down.begin(), down.end(), std::nullopt);
    if (found == down.end()) found = down.emplace(found);
    *found = isUp ? std::nullopt : std::optional(id);
    return int(found - down.begin());
}

static std::optional<Key> commandOf(SDL_Keycode code) {
    switch (code) {
    case SDLK_a:
        return Key::SelectAll;
    case SDLK_c:
        return Key::Copy;
    case SDLK_x:
        return Key::Cut;
    case SDLK_v:
        return Key::Paste;
    default:
        return std::nullopt;
    }
}

static std::optional<Key> keyOf(const SDL_Keysym& key) {
    // With Control held only the four commands count, so Control and O does not give `Key::O`.
    // Without it A, C, X and V give no key here.
    if (key.mod & KMOD_CTRL) return commandOf(key.sym);
    switch (key.sym) {
    case SDLK_AC_BACK:
    case SDLK_ESCAPE:
        return Key::Back;
    case SDLK_BACKSPACE:
        return Key::Backspace;
    case SDLK_o:
        return Key::O;
    case SDLK_p:
        return Key::P;
    case SDLK_KP_PLUS:
        return Key::KeypadPlus;
    case SDLK_KP_MINUS:
        return Key::KeypadMinus;
    case SDLK_KP_MULTIPLY:
        return Key::KeypadMultiply;
    case SDLK_KP_DIVIDE:
        return Key::KeypadDivide;
    case SDLK_LEFT:
        return Key::Left;
    case SDLK_RIGHT:
        return Key::Right;
    case SDLK_HOME:
        return Key::Home;
    case SDLK_END:
        return Key::End;
    case SDLK_DELETE:
        return Key::Delete;
    case SDLK_RETURN:
    case SDLK_KP_ENTER:
        return Key::Enter;
    default:
        return std::nullopt;
    }
}

void readInput(const SDL_Event& event, float pixelsPerUnit, float barHeight) {
    const Vector2 window = Screen::size() + Vector2{0, 2 * barHeight};
    switch (event.type) {
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP: {
        const int finger = fingerOf(event.tfinger.fingerId, event.type == SDL_FINGERUP);
        // SDL gives shares of the whole window, bars included. With a screen 1000 high and bars of
        // 100, a y of 0.25 becomes 0.75 * 1200 - 100 = 800. A finger on a bar lands outside the
        // screen's range.
        const Vector2 place = window * Vector2{event.tfinger.x, 1 - event.tfinger.y} - Vector2{0, barHeight};
        if (event.type == SDL_FINGERDOWN) {
            Input::press(finger, place);
        } else {
            Input::move(finger, place);
        }
        // `release` takes no position, so the move above has to bring the last one first.
        if (event.type == SDL_FINGERUP) Input::release(finger);
        break;
    }
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
    case SDL_MOUSEMOTION: {
        // A button event names only the button that changed, but `Input::mouse` wants the state of
        // both.
        static Uint32 buttons = 0;
        const bool isMotion = event.type == SDL_MOUSEMOTION;
        if (event.type == SDL_MOUSEBUTTONDOWN) buttons |= SDL_BUTTON(event.button.button);
        if (event.type == SDL_MOUSEBUTTONUP) buttons &= ~SDL_BUTTON(event.button.button);
        const Vector2 place = Vector2{float(isMotion ? event.motion.x : event.button.x),
                                      float(isMotion ? event.motion.y : event.button.y)} *
                              pixelsPerUnit;
        Input::mouse({place.x, window.y - barHeight - place.y}, buttons & SDL_BUTTON_LMASK, buttons & SDL_BUTTON_RMASK);
        break;
    }
    case SDL_MOUSEWHEEL:
        Input::turnWheel(event.wheel.preciseY);
        break;
    case SDL_KEYDOWN:
    case SDL_KEYUP:
        // Shift is told before the key, and also for releases and for keys that `keyOf` does not
        // know.
        Input::holdShift(event.key.keysym.mod & KMOD_SHIFT);
        if (const auto key = keyOf(event.key.keysym); key && event.type == SDL_KEYDOWN) {
            event.key.repeat ? Input::repeat(*key) : Input::press(*key);
        }
        break;
    case SDL_TEXTINPUT:
        Input::type(event.text.text);
        break;
    }
}

} // namespace Engine
