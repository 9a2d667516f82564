#pragma once

#include "base/date.h"

namespace Dunmere {

// The game server, as the client sees it.
// TODO(first version): nobody is logged in to it.
class GameServer {
public:
    static bool IsLoggedIn() { return false; }
    static Base::TimeSpan TimeOffset() { return {}; } // from the device's clock to the server's
};

} // namespace Dunmere
