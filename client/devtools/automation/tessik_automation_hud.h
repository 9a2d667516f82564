#pragma once

namespace Dunmere {

// Lets the bot play the whole game.
// TODO(first version): there never is one.
class TessikAutomationHUD {
public:
    static bool IsInstantiated() { return false; }
};

} // namespace Dunmere
