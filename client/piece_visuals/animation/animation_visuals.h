#pragma once

#include "client/board_view/visuals/queued_visuals.h"
#include "client/common.h"
#include "client/piece_visuals/animation/animation_map.h"
#include "client/piece_visuals/animation/armature_animation_overrides.h"
#include "client/piece_visuals/animation/armature_sprite_overrides.h"
#include "client/piece_visuals/sprites/skinned_sprite.h"
#include "engine/motion/animator.h"
#include "engine/motion/clip_player.h"

#include <string>
#include <vector>

namespace Dunmere {

// How a piece plays one clip.
struct ClipAnimation : AnimationTiming {
    ClipAnimation() = default;
    explicit ClipAnimation(bool loop) : AnimationTiming{.loop = loop} {}

    Ref<Engine::Clip> clip; // its name is also that of an animator's state
    float blendWeight = 1;  // against the clips that go on playing

    std::string ClipName() const { return clip ? clip->name() : std::string(); }
};
BOOST_DESCRIBE_STRUCT(ClipAnimation, (AnimationTiming), (clip, blendWeight))

// The look of a piece that answers what happens to it with an animation. These are played by the first that it has of
// - ArmatureAnimationOverrides on the same object,
// - an animator,
// - a clip player, which must list the clips too.
// Clips move children, never this object or the root. A clip leaves its last pose, so "idle" sets all that they move.
//
// It neither counts its piece nor removes the view: a subclass does, or tween visuals beside it.
class AnimationVisuals : public QueuedVisuals<ClipAnimation> {
public:
    using Animation = ClipAnimation;
    using Animations = AnimationMap<Animation>;
    using CollectFX = ArmatureVisualsCollectFX;

    void Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) override;
    void PostInit(MatchGroup group) override;
    void Dispose(bool immediate) override;
    void SetVisible(bool visible) override;
    void SetHitPoints(int hitPointsLeft) override;
    void SetSortingLayer(const std::string& layer) override;
    void SetSortingOrder(int order) override;
    Task CoStartGlow() override;
    Task CoStopGlow() override;
    Task CoMatched(int indexInMatch) override;
    Task CoDamaged(int hitPointsLeft, MatchGroup damageGroup) override;
    Task CoCollected() override;
    Task CoSuggest(std::optional<Point> target) override;
    Task CoReplaced() override;
    Task CoStoppedSpinning() override;
    void CascadeStarted() override;
    Task CoCascaded() override;
    Task CoDetected() override;
    void StopSuggest() override;

    bool HasAnimation(const Animation& animation) const;
    void SetSkin(const std::string& skinName); // an unknown one changes nothing
    const std::vector<SkinnedSprite::Skin>& Skins() const { return m_skins; }
    const Animation& IdleAnimation() const { return *m_idleAnimation; } // what it comes back to
    void SetIdleAnimation(const Animation& animation) { m_idleAnimation = &animation; }
    const std::vector<Ref<Engine::Renderer>>& Renderers(); // those that it shows and sorts

protected:
    // Plays it and waits; then the idle plays again, unless something else has been asked for meanwhile.
    Task CoInterlude(const Animation& animation, bool clearTracks);
    void CancelHop(); // the root is back at once

    // Set by the template
    Animations m_animations;
    Ref<Engine::ClipPlayer> m_animator; // none: the first one below

    Ref<ArmatureAnimationOverrides> m_spineOverrides; // none: there are none, or they are switched off
    bool m_visible = true;                            // false: `SetVisible` does nothing

private:
    void AddAnimations();
    void TakeIdlePose();
    void UpdateTimeScale(float timeScale) override;
    PlayedAnimation Play(const QueuedAnimation& request) override;
    Running PlayClip(const QueuedAnimation& request);
    Task CoWaitAnimation(Ref<Engine::Clip> clip, bool loops);

    // Set by the template
    std::vector<SkinnedSprite::Skin> m_skins;
    std::vector<Ref<Engine::Renderer>> m_renderers; // none: all below
    Ref<Engine::Animator> m_newAnimator;            // none: the first one below

    Ref<ArmatureSpriteOverrides> m_spineSpriteOverrides;
    const Animation* m_idleAnimation = &m_animations.idle;
    bool m_isSuggesting = false;
    Tween m_hop;
    Vector3 m_placeBeforeHop;

    BOOST_DESCRIBE_CLASS(AnimationVisuals, (QueuedVisuals), (), (m_animations, m_animator),
                         (m_skins, m_renderers, m_newAnimator))
};

// A drain stays where it is when it has been collected.
class WaterDrainAnimationVisuals : public AnimationVisuals {
public:
    void Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) override;
    Task CoCollected() override;

private:
    BOOST_DESCRIBE_CLASS(WaterDrainAnimationVisuals, (AnimationVisuals), (), (), ())
};

// A piece that lets particles out when it is collected.
class WispAnimationVisuals : public AnimationVisuals {
public:
    void Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) override;
    Task CoCollected() override;

private:
    Ref<Engine::SceneObject> m_particleFx;

    BOOST_DESCRIBE_CLASS(WispAnimationVisuals, (AnimationVisuals), (), (), (m_particleFx))
};

} // namespace Dunmere
