/*
 * Reduces the difficulty shown to Average unless tagging is switched on, and turns what is left
 * into a tag for popups.
 */
#include "client/level_ui/popups/level_utils.h"

#include "client/data/player.h"

namespace Dunmere {

LevelUtils::LevelDifficulty LevelUtils::GetLevelDifficultyForUI(LevelDifficulty levelDifficulty) {
    // No player yet, or no configuration, counts as tagging off: Extreme then becomes Average and
    // gets no tag.
    const auto config = Player::IsInstantiated() ? Player::Instance()->MasterConfig() : nullptr;
    return config && config->clientConfig.levelTaggingEnabled ? levelDifficulty : LevelDifficulty::Average;
}

std::optional<std::string> LevelUtils::GetLevelDifficultyCustomPopupTag(LevelDifficulty levelDifficulty) {
    switch (GetLevelDifficultyForUI(levelDifficulty)) {
    case LevelDifficulty::Hard:
        return "hardLevel";
    case LevelDifficulty::Extreme:
        return "extremeLevel";
    default:
        return {};
    }
}

} // namespace Dunmere
