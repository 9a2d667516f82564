#pragma once

#include "core/board/config/level_configuration.h"

#include <optional>
#include <string>

namespace Dunmere {

// How difficult the interface says that a level is. The configuration can make them all look alike.
class LevelUtils {
public:
    using LevelDifficulty = Core::GameShared::LevelDifficulty;

    static LevelDifficulty GetLevelDifficultyForUI(LevelDifficulty levelDifficulty);
    static std::optional<std::string> GetLevelDifficultyCustomPopupTag(LevelDifficulty levelDifficulty);
};

} // namespace Dunmere
