#pragma once

#include "client/common.h"
#include "client/piece_visuals/animation/dunmere_skeleton_animation.h"
#include "core/board/config/piece_types.h"

namespace Dunmere {

// Beside sprite visuals: a skeleton draws the piece in their place.
class ArmatureSpriteOverrides : public Kesmar::Behaviour {
public:
    struct HitPointConfig {
        int hp = 1;
        MatchGroup group = MatchGroup::None;
        std::string skin, animation; // none: stays as it is
    };

    void Init();
    void PostInit(MatchGroup group);
    void SetHitPoints(int hp);
    const HitPointConfig* GetHitPointConfig(int hp) const; // null for none
    void SetSkin(const std::string& skinName) { m_animator->SetSkin(skinName); }
    void SetSortingLayer(const std::string& layer) { m_renderer->setSortingLayer(layer); }
    void SetSortingOrder(int order) { m_renderer->setSortingOrder(order); }

private:
    // Set by the template
    Ref<DunmereSkeletonAnimation> m_animator;
    std::vector<HitPointConfig> m_hitPointSkins;
    bool m_skinByMatchGroup = false;  // the group of the piece counts too
    Ref<Engine::Renderer> m_renderer; // none: that of the skeleton

    MatchGroup m_matchGroup = MatchGroup::None;

    BOOST_DESCRIBE_CLASS(ArmatureSpriteOverrides, (Kesmar::Behaviour), (), (),
                         (m_animator, m_hitPointSkins, m_skinByMatchGroup, m_renderer))
};
BOOST_DESCRIBE_STRUCT(ArmatureSpriteOverrides::HitPointConfig, (), (hp, group, skin, animation))

} // namespace Dunmere
