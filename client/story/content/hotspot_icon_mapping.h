#pragma once

#include "client/common.h"
#include "client/framework/signals/cutscene_action_type.h"
#include "engine/drawing/assets/sprite.h"

#include <vector>

namespace Highfold {

// What a hotspot looks like, by the type of its action. "Active" means that the player can pay for it.
class HotspotIconMapping : public Engine::DataAsset {
public:
    // Each list has the active look first, and then the other.
    struct HotspotContent {
        std::vector<Ref<Engine::Sprite>> m_sprites;
        std::vector<Engine::Colour> m_colors;
    };
    struct HotspotIcon {
        CutsceneActionType actionType = CutsceneActionType::Undefined;
        Ref<Engine::Sprite> icon, disabled; // the second may be left out
    };
    struct Look {
        Ref<Engine::Sprite> icon, background;
        Engine::Colour colour; // of the icon
    };

    Ref<Engine::Sprite> FindIcon(CutsceneActionType actionType, bool active) const; // none is an error
    Look GetHotspotContent(CutsceneActionType type, bool isActive) const;

private:
    HotspotContent m_hotspot, m_paraHotspot;
    std::vector<HotspotIcon> m_icons;

    BOOST_DESCRIBE_CLASS(HotspotIconMapping, (Engine::DataAsset), (), (), (m_hotspot, m_paraHotspot, m_icons))
};
BOOST_DESCRIBE_STRUCT(HotspotIconMapping::HotspotContent, (), (m_sprites, m_colors))
BOOST_DESCRIBE_STRUCT(HotspotIconMapping::HotspotIcon, (), (actionType, icon, disabled))

} // namespace Highfold
