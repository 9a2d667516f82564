#pragma once

#include "client/common.h"
#include "client/level_ui/hud/hud_objective_item.h"
#include "engine/content/asset.h"
#include "engine/drawing/assets/sprite.h"

#include <vector>

namespace Dunmere {

// The icons of the objectives.
class ObjectiveSprites : public Engine::DataAsset {
public:
    struct Item {
        ObjectiveType type{};
        Ref<Engine::Sprite> sprite;
    };

    Ref<Engine::Sprite> GetSprite(ObjectiveType type) const; // none for a type without an entry

private:
    std::vector<Item> m_sprites;

    BOOST_DESCRIBE_CLASS(ObjectiveSprites, (Engine::DataAsset), (), (), (m_sprites))
};
BOOST_DESCRIBE_STRUCT(ObjectiveSprites::Item, (), (type, sprite))

// Makes the counters of one place: the HUD, the banner or the popups.
class ObjectiveItemBlueprints : public Engine::DataAsset {
public:
    struct ObjectiveBlueprint {
        ObjectiveType type{};
        Ref<HudObjectiveItem> blueprint;
    };

    Ref<HudObjectiveItem> GetBlueprint(ObjectiveType type) const;
    Ref<HudObjectiveItem> Create(ObjectiveType type, HudObjectiveItem::ModeType mode) const; // with icon, no parent

private:
    std::vector<ObjectiveBlueprint> m_blueprints;
    Ref<HudObjectiveItem> m_defaultBlueprint; // for all other types
    Ref<ObjectiveSprites> m_sprites;

    BOOST_DESCRIBE_CLASS(ObjectiveItemBlueprints, (Engine::DataAsset), (), (),
                         (m_blueprints, m_defaultBlueprint, m_sprites))
};
BOOST_DESCRIBE_STRUCT(ObjectiveItemBlueprints::ObjectiveBlueprint, (), (type, blueprint))

} // namespace Dunmere
