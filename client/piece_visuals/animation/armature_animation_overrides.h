#pragma once

#include "client/common.h"
#include "client/framework/components/behaviour.h"
#include "client/piece_visuals/animation/animation_map.h"
#include "client/piece_visuals/animation/armature_player.h"

#include <string>
#include <string_view>
#include <vector>

namespace Dunmere {

// Beside animation visuals: a skeleton plays their animations in place of clips. The delay before one is still that of
// the visuals' own entry.
class ArmatureAnimationOverrides : public Kesmar::Behaviour {
public:
    using Animation = ArmatureVisualsAnimation;
    using Animations = AnimationMap<Animation>;
    using SkinConfig = ArmatureVisualsSkinConfig;

    void Init() { m_player.Init(object(), m_animator, m_disableAnimatorWhenNotAnimating); }
    void Dispose() { m_player.Dispose(); }

    bool HasAnimation(std::string_view animationName) const;
    // `delay` is what the caller has waited before. Without an animation of that key nothing changes.
    PlayedAnimation Play(std::string_view animationName, bool clearTracks, float delay);
    bool IsAnimating() const { return m_player.IsAnimating(); }

    void SetSkin(const std::string& skinName) { m_player.SetSkin(m_skins, skinName); } // if it is listed
    void SetSpeed(float speed) { m_animator->timeScale = speed; }
    void SetSetupPose() { m_animator->clearState(); }

private:
    // Set by the template
    Ref<DunmereSkeletonAnimation> m_animator;
    Animations m_animations;
    std::vector<SkinConfig> m_skins;
    bool m_disableAnimatorWhenNotAnimating = false;

    ArmaturePlayer m_player;

    BOOST_DESCRIBE_CLASS(ArmatureAnimationOverrides, (Kesmar::Behaviour), (), (),
                         (m_animator, m_animations, m_skins, m_disableAnimatorWhenNotAnimating))
};

} // namespace Dunmere
