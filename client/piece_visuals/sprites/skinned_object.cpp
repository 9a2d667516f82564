/*
 * Remembers the skin name it is given and applies the sprite skin of that name; the armature kind
 * then looks the name up in a second table for the skin of the skeleton.
 */
#include "client/piece_visuals/sprites/skinned_object.h"

#include <algorithm>

namespace Dunmere {

void SkinnedObject::SetSkin(const std::string& skinName) {
    m_skinName = skinName;
    if (const SkinnedSprite::Skin* skin = SkinnedSprite::Skin::Find(m_skins, skinName)) skin->Apply();
}

void SkinnedArmatureObject::SetSkin(const std::string& skinName) {
    SkinnedObject::SetSkin(skinName);
    const auto found =
        std::find_if(m_spineSkins.begin(), m_spineSkins.end(), [&](const Skin& skin) { return skin.name == skinName; });
    if (found != m_spineSkins.end()) m_spineAnimator->SetSkin(found->skin);
}

} // namespace Dunmere
