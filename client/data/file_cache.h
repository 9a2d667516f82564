#pragma once

#include "client/common.h"
#include "core/board/config/level_configuration.h"
#include "core/meta/config/level_packs.h"

#include <optional>
#include <string>

namespace Dunmere {

// The files that were delivered to this device.
// TODO(first version): knows only the files that ship, and forgets what is registered when the program ends.
class FileCache {
public:
    using LevelPool = Core::GameShared::LevelFTUEDifficultyPool;

    static LevelDifficultyLabel GetLevelDifficultyLabel(int levelId); // as its pack says
    static std::optional<std::string> GetLevelPath(int levelId);      // its file in its pack

    // The levels after the end of the content; none when no file is registered or it cannot be read.
    static std::optional<LevelPool> GetSecretsLevelPool();
    static void CacheSecretsLevelPool(std::string path, const std::string& hash);
};

} // namespace Dunmere
