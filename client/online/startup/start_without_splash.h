#pragma once

namespace Dunmere {

// For a run that begins with another scene: what "Splash" does before the player starts, and levels and world rely on.
void StartWithoutSplash();

} // namespace Dunmere
