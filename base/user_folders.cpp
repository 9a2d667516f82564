/*
 * Works out the folders for settings, data and cache, either below one given folder or from the
 * XDG variables with the usual places below the home folder as fallback.
 */
#include "base/user_folders.h"

#include <cstdlib>
#include <filesystem>
#include <pwd.h>
#include <stdexcept>
#include <unistd.h>

namespace Base {

// An XDG variable with a relative path is treated as if it were not set.
static bool isAbsolute(const char* path) { return path && *path == '/'; }

static std::string homeFolder() {
    if (const char* home = std::getenv("HOME"); isAbsolute(home)) return home;
    if (const passwd* user = ::getpwuid(::getuid()); user && isAbsolute(user->pw_dir)) return user->pw_dir;
    throw std::runtime_error("There is no home folder. Name a folder for the game's files with --data.");
}

static std::string desktopFolder(const char* variable, const char* belowHome) {
    const char* shared = std::getenv(variable);
    // The home folder is looked up only when the variable gives no path, so a missing home does no
    // harm if all three are set.
    return std::filesystem::path(isAbsolute(shared) ? std::string(shared) : homeFolder() + belowHome) / "match3";
}

UserFolders UserFolders::of(const std::string& oneFolder) {
    if (oneFolder.empty()) {
        return {.config = desktopFolder("XDG_CONFIG_HOME", "/.config"),
                .data = desktopFolder("XDG_DATA_HOME", "/.local/share"),
                .cache = desktopFolder("XDG_CACHE_HOME", "/.cache")};
    }
    // The empty part makes the path end in a separator, and parent_path() takes just that off:
    // "/srv/a/../game" becomes "/srv/game/" and then "/srv/game".
    const std::filesystem::path folder = (std::filesystem::absolute(oneFolder) / "").lexically_normal().parent_path();
    return {.config = folder / "config", .data = folder, .cache = folder / "cache"};
}

} // namespace Base
