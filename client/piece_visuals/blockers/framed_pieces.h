#pragma once

#include "client/board_view/visuals/tween_visuals.h"
#include "client/common.h"
#include "client/piece_visuals/animation/dunmere_skeleton_animation.h"
#include "client/piece_visuals/sprites/frame_sprite_visuals.h"

#include <string>

namespace Dunmere {

// A cover over another tile. While the level asks for more covers it flies to its objective; else it opens where it is.
class CateringCoverVisuals : public FrameSpriteVisuals {
public:
    void Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) override;
    void PostInit(MatchGroup group) override;
    Task CoCollected() override;

    bool IsObjectiveItem() const;

private:
    // Set by the template
    Ref<DunmereSkeletonAnimation> m_animator;
    std::string collectedClip, collectedSkin;
    Ref<TweenVisuals> tweenToHud;

    Ref<Visuals> m_tweenToHudInstance;

    BOOST_DESCRIBE_CLASS(CateringCoverVisuals, (FrameSpriteVisuals), (), (),
                         (m_animator, collectedClip, collectedSkin, tweenToHud))
};

// A soft frame, which wobbles when it is hit.
class JellyAnimationVisuals : public FrameSpriteVisuals {
public:
    void Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) override;
    void PostInit(MatchGroup group) override;
    Task CoDamaged(int hitPointsLeft, MatchGroup damageGroup) override;

private:
    Task CoWaitAnimation(Engine::TrackEntry::Ptr trackEntry);

    Ref<DunmereSkeletonAnimation> animator;
    std::string idle, damaged;

    BOOST_DESCRIBE_CLASS(JellyAnimationVisuals, (FrameSpriteVisuals), (), (), (animator, idle, damaged))
};

} // namespace Dunmere
