#pragma once

#include "base/pack/settings.h"

namespace Dunmere {

// The settings of this installation, read once a run. Throws when they cannot be read, so the program asks at its
// start.
const Base::Settings& GameSettings();

} // namespace Dunmere
