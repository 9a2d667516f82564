/*
 * Answers questions about a kind of tile or layer by scanning its component list, so an empty list
 * means no component and no booster.
 */
#include "core/board/config/object_config.h"

namespace Core::GameShared {

bool GridObjectConfig::HasComponent(ComponentType type) const {
    return components.FindIndex([&](const ComponentConfig& component) { return component.type == type; }) >= 0;
}

// Inside the class the plain name BoosterType means this method, so the body reaches the enum
// through an alias.
BoosterType GridObjectConfig::BoosterType() const {
    using Booster = GameShared::BoosterType;
    // The first booster component in list order decides: a bomb listed before a lightning gives
    // Bomb.
    for (const ComponentConfig& component : components) {
        switch (component.type) {
        case ComponentType::BoosterLightning:
            return Booster::Lightning;
        case ComponentType::BoosterBomb:
            return Booster::Bomb;
        case ComponentType::BoosterLineCleaner:
            return Booster::LineCleaner;
        case ComponentType::BoosterButterfly:
            return Booster::Butterfly;
        // BoosterCross, BoosterHammer and BoosterLollipop also land here and so do not make the
        // object a booster.
        default:
            break;
        }
    }
    return Booster::None;
}

} // namespace Core::GameShared
