/*
 * Puts together the look of a hotspot from its action type and whether it is active. The icon
 * comes from the list of icons, and the background from one of two styles, ordinary or paranormal.
 */
#include "client/story/content/hotspot_icon_mapping.h"

#include "base/fields.h"

#include <algorithm>

namespace Highfold {

static bool HasParanormalLook(CutsceneActionType type) {
    using enum CutsceneActionType;
    return type == ParanormalUse || type == ParanormalLook || type == ParanormalTalk || type == ParanormalGo ||
           type == Dog;
}

Ref<Engine::Sprite> HotspotIconMapping::FindIcon(CutsceneActionType actionType, bool active) const {
    const auto entry = std::ranges::find(m_icons, actionType, &HotspotIcon::actionType);
    // An entry without a disabled picture shows its normal icon in both states.
    if (entry != m_icons.end()) return active || !entry->disabled ? entry->icon : entry->disabled;
    const auto name = Base::enumerationOf<CutsceneActionType>().name(std::int64_t(actionType));
    Engine::Log::error("Icon not found for " + std::string(name));
    return nullptr;
}

HotspotIconMapping::Look HotspotIconMapping::GetHotspotContent(CutsceneActionType type, bool isActive) const {
    // at() throws std::out_of_range when a list is too short, so both styles need two sprites, and
    // the ordinary one two colours. Paranormal icons have one fixed colour, and the colours of
    // m_paraHotspot are not read.
    const std::size_t index = isActive ? 0 : 1;
    const auto icon = FindIcon(type, isActive);
    if (HasParanormalLook(type)) return {icon, m_paraHotspot.m_sprites.at(index), {1, 1, 1, 1}};
    return {icon, m_hotspot.m_sprites.at(index), m_hotspot.m_colors.at(index)};
}

} // namespace Highfold
