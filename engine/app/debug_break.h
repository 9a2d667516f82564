#pragma once

namespace Engine {

// Holds the frames behind this one, until P is pressed.
void debugBreak();

} // namespace Engine
