#pragma once

#include "client/common.h"
#include "core/board/config/level_configuration.h"

#include <string>
#include <vector>

namespace Dunmere::LevelEditor {

// The levels of the project. A path is counted from its data folder: "levels/saga/07.json". Failures are thrown.
class LevelFiles {
public:
    static constexpr const char* Folder = "levels/";

    static std::vector<std::string> List(); // sorted
    // For what a designer types: a name below the levels' folder, a path, or the file as the shell knows it.
    static std::string ToPath(const std::string& name);

    static bool Exists(const std::string& path);
    static LevelConfiguration Read(const std::string& path);
    static void Write(const LevelConfiguration& level, const std::string& path);

    static LevelConfiguration NewLevel(); // plays as it is
};

} // namespace Dunmere::LevelEditor
