#pragma once

#include "engine/drawing/assets/texture.h"

#include <string>

namespace Engine {

// Fails the test unless a picture looks like the accepted one, `tests/pictures/NAME.png`, which is half as large. The
// present one then lies beside it as NAME.now.png: look at both, and if it is right, rename it.
void expectAccepted(const Texture& picture, const std::string& name);

} // namespace Engine
