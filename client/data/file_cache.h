#pragma once

#include "core/meta/level_packs.h"

#include <optional>
#include <string>

namespace Dunmere {

// The files that were delivered to this device. For now it knows one kind and forgets it when the program ends.
class FileCache {
public:
    using LevelPool = Core::GameShared::LevelFTUEDifficultyPool;

    // The levels after the end of the content; none when no file is registered or it cannot be read.
    static std::optional<LevelPool> GetSecretsLevelPool();
    static void CacheSecretsLevelPool(std::string path, const std::string& hash);
};

} // namespace Dunmere
