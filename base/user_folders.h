#pragma once

#include <string>

namespace Base {

// Where the game and its server write. The paths are absolute and have no separator at the end; nothing is made here.
struct UserFolders {
    std::string config; // the settings
    std::string data;   // what must survive
    std::string cache;  // what can be fetched again

    // All three below that folder, as `--data` asks. Without one they are where the desktop has them; then it throws
    // std::runtime_error when the user has no home.
    static UserFolders of(const std::string& oneFolder);
};

} // namespace Base
