#pragma once

#include <optional>
#include <string>

namespace Dunmere {

// Files whose paths were read from an index or a preference. Such a path is outside data: one that leads out of the
// temporary cache folder, also through a link, names no file.
class TemporaryFiles {
public:
    static bool Exists(const std::string& path);
    static std::optional<std::string> Read(const std::string& path);
    static bool Remove(const std::string& path);
};

} // namespace Dunmere
