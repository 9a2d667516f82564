#pragma once

#include "client/common.h"
#include "client/piece_visuals/boosters/booster_animation_visuals.h"
#include "engine/drawing/scene/sprite_renderer.h"

namespace Dunmere {

// The look of a booster that strikes a colour. It wears the colour that it has, and pulses while it waits for its turn.
class LightningBoosterAnimationVisuals : public BoosterAnimationVisuals {
public:
    struct GroupConfig {
        MatchGroup group{};
        Ref<Engine::Material> material; // of the sphere
        Engine::Colour outline;
    };

    void PostInit(MatchGroup group) override;
    void Dispose(bool immediate) override;
    Task CoCharged() override;
    Task CoActivated(BoosterCombinations combination, bool willActivateAgain) override;

private:
    // Set by the template
    std::vector<GroupConfig> m_groupConfigs;
    Ref<Engine::SpriteRenderer> m_outlineRenderer;
    Ref<Engine::Renderer> m_sphereRenderer;

    Tween m_chargedTween;

    BOOST_DESCRIBE_CLASS(LightningBoosterAnimationVisuals, (BoosterAnimationVisuals), (), (),
                         (m_groupConfigs, m_outlineRenderer, m_sphereRenderer))
};
BOOST_DESCRIBE_STRUCT(LightningBoosterAnimationVisuals::GroupConfig, (), (group, material, outline))

} // namespace Dunmere
