#pragma once

#include "client/common.h"
#include "client/piece_visuals/animation/dunmere_skeleton_animation.h"
#include "client/piece_visuals/sprites/skinned_sprite.h"

namespace Dunmere {

// An object that changes between skins. An unknown name changes nothing, but is remembered.
class SkinnedObject : public Kesmar::Behaviour {
public:
    virtual void SetSkin(const std::string& skinName);
    const std::string& SkinName() const { return m_skinName; }

private:
    std::vector<SkinnedSprite::Skin> m_skins;
    std::string m_skinName;

    BOOST_DESCRIBE_CLASS(SkinnedObject, (Kesmar::Behaviour), (), (), (m_skins))
};

// The same with a skeleton, whose skins have names of their own.
class SkinnedArmatureObject : public SkinnedObject {
public:
    struct Skin {
        std::string name;
        std::string skin; // of the skeleton
    };

    void SetSkin(const std::string& skinName) override;

private:
    Ref<DunmereSkeletonAnimation> m_spineAnimator;
    std::vector<Skin> m_spineSkins;

    BOOST_DESCRIBE_CLASS(SkinnedArmatureObject, (SkinnedObject), (), (), (m_spineAnimator, m_spineSkins))
};
BOOST_DESCRIBE_STRUCT(SkinnedArmatureObject::Skin, (), (name, skin))

} // namespace Dunmere
