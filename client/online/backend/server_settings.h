#pragma once

#include "base/pack/settings.h"
#include "client/framework/platform/build_info.h"

#include <string>

namespace Dunmere {

// Where the servers of an environment are, and who the game is to them.
class ServerSettings {
public:
    // Makes this run one of the environment Local, with the server at that address. Before the first scene.
    static void UseLocalServer(const std::string& address);

    // The game server is at `serverUrl` too, below its own path. Throws std::runtime_error with the name of a setting
    // that is missing, and for Offline.
    static Base::Settings::Backend Of(BuildInfo::Environment environment);
};

} // namespace Dunmere
