/*
 * Finds an animation by its key and has the skeleton play it; a key that is not listed, or that
 * has no clip, gives an empty result and changes nothing.
 */
#include "client/piece_visuals/animation/armature_animation_overrides.h"

namespace Dunmere {

bool ArmatureAnimationOverrides::HasAnimation(std::string_view animationName) const {
    const Animation* animation = m_animations.Find(animationName);
    return animation && !animation->clip.empty();
}

PlayedAnimation ArmatureAnimationOverrides::Play(std::string_view animationName, bool clearTracks, float delay) {
    if (!HasAnimation(animationName)) return {};
    m_animator->setEnabled(true); // sprite overrides leave it off
    return m_player.Play(*m_animations.Find(animationName), clearTracks, delay);
}

} // namespace Dunmere
