#pragma once

union SDL_Event;

namespace Engine {

// Hands touches, the mouse and keys on to `Input`. Only the engine includes this.
// On some desktops a unit of the window has several pixels. There may be bars above and below the screen.
void readInput(const SDL_Event& event, float pixelsPerUnit, float barHeight);

} // namespace Engine
