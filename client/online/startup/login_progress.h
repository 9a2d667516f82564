#pragma once

#include "engine/objects/event.h"

#include <string>

namespace Dunmere {

// What a start-up system tells the splash scene: a text, and a progress from 0 to 1.
using LoginProgressEvent = Engine::Event<const std::string&, float>;

} // namespace Dunmere
