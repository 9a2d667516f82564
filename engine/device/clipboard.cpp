/*
 * Reads and writes the text of the system's clipboard through SDL, or a string of the run when the
 * outside is not real.
 */
#include "engine/device/clipboard.h"

#include "engine/device/outside.h"
#include "engine/loop/per_run.h"

#include <SDL.h>
#include <memory>

namespace Engine {

static PerRun<std::string> ownClipboard;

std::string Clipboard::text() {
    if (!Outside::isReal()) return *ownClipboard;
    // SDL leaves this memory to the caller, and it must go back through `SDL_free`.
    const std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), SDL_free);
    return text ? text.get() : "";
}

void Clipboard::setText(const std::string& text) {
    if (Outside::isReal()) {
        SDL_SetClipboardText(text.c_str());
    } else {
        *ownClipboard = text;
    }
}

} // namespace Engine
