/*
 * Builds ids for tutorial configurations, keys for funnel steps and level paths for triggers, with
 * no state kept between calls.
 */
#include "client/world/level_tutorials/ftue_data.h"

#include "base/pack/crypto.h"

#include <algorithm>
#include <string_view>

namespace Dunmere {

std::string FTUEData::NewId() {
    std::string id = Base::Pack::hex(Base::Pack::randomBytes(16));
    // Each place counts the hyphens put in before it, so the 32 hex digits fall into groups of 8,
    // 4, 4, 4 and 12.
    for (const std::size_t at : {8u, 13u, 18u, 23u}) id.insert(at, "-");
    return id;
}

std::optional<std::string> FTUEData::GetFTUEStepIndexKey(FTUEStep step, int level) {
    switch (step) {
    case FTUEStep::SplashPressPlay:
        return "SPL";
    case FTUEStep::StartLevelClicked:
        return "S" + std::to_string(level);
    case FTUEStep::LevelLoaded:
        return "L" + std::to_string(level);
    case FTUEStep::LevelCompleted:
        return "C" + std::to_string(level);
    case FTUEStep::LevelCompleteClicked:
        return "CC" + std::to_string(level);
    default:
        return std::nullopt;
    }
}

std::string FTUEData::GetTutorialLevelPath(std::string levelAssetPath) {
    constexpr std::string_view Root = "Assets/GameData/";
    std::ranges::replace(levelAssetPath, '\\', '/');
    // The search goes on where the root was cut out; Assets\GameData\A\1.asset gives A/1.asset.
    for (std::size_t at = 0; (at = levelAssetPath.find(Root, at)) != std::string::npos;) {
        levelAssetPath.erase(at, Root.size());
    }
    return levelAssetPath;
}

} // namespace Dunmere
