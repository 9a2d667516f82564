/*
 * Reads or removes a file only after Exists has found it to be a regular file inside the temporary
 * cache folder.
 */
#include "client/data/cache/temporary_files.h"

#include "engine/content/files.h"

#include <filesystem>

namespace Dunmere {

bool TemporaryFiles::Exists(const std::string& path) {
    namespace fs = std::filesystem;
    std::error_code error;
    if (path.find('\0') != path.npos || !fs::is_regular_file(path, error)) return false;
    // Both paths are canonical, so links are resolved before comparing: cache/a/b gives "a/b",
    // while a file beside the folder starts with "..".
    const fs::path inside =
        fs::canonical(path, error).lexically_relative(fs::canonical(Engine::Folders::temporaryCache(), error));
    return !inside.empty() && *inside.begin() != ".." && !error;
}

std::optional<std::string> TemporaryFiles::Read(const std::string& path) {
    return Exists(path) ? Engine::Files::read(path) : std::nullopt;
}

bool TemporaryFiles::Remove(const std::string& path) {
    std::error_code error;
    return Exists(path) && Engine::Files::remove(std::filesystem::canonical(path, error));
}

} // namespace Dunmere
