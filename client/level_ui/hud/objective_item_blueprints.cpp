/*
 * Finds the icon and the template of an objective type by a linear search, and makes a counter out
 * of the two.
 */
#include "client/level_ui/hud/objective_item_blueprints.h"

#include <algorithm>

namespace Dunmere {

Ref<Engine::Sprite> ObjectiveSprites::GetSprite(ObjectiveType type) const {
    const auto found = std::ranges::find(m_sprites, type, &Item::type);
    return found != m_sprites.end() ? found->sprite : nullptr;
}

Ref<HudObjectiveItem> ObjectiveItemBlueprints::GetBlueprint(ObjectiveType type) const {
    const auto found = std::ranges::find(m_blueprints, type, &ObjectiveBlueprint::type);
    // The first entry of a type wins. The default steps in only when there is no entry.
    return found != m_blueprints.end() ? found->blueprint : m_defaultBlueprint;
}

Ref<HudObjectiveItem> ObjectiveItemBlueprints::Create(ObjectiveType type, HudObjectiveItem::ModeType mode) const {
    const auto item = Engine::instantiate(GetBlueprint(type));
    item->SetMode(mode);
    item->SetIcon(m_sprites->GetSprite(type));
    return item;
}

} // namespace Dunmere
