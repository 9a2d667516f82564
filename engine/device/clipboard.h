#pragma once

#include <string>

namespace Engine {

// The text that the player has copied. A run without a window has one of its own.
class Clipboard {
public:
    static std::string text();
    static void setText(const std::string& text);
};

} // namespace Engine
