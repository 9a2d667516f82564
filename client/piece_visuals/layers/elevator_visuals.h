#pragma once

#include "client/common.h"
#include "client/piece_visuals/animation/dunmere_skeleton_animation.h"
#include "client/piece_visuals/sprites/sprite_visuals.h"

#include <map>
#include <string>

namespace Dunmere {

class TileView;

// A tile that rises, drawn by a skeleton. The engine has put it into its new cell already, and each tile that it has
// passed one cell lower: all of them are drawn where they were, and glide from there.
class ElevatorVisuals : public SpriteVisuals {
public:
    enum class AnimationState : int { Idle, Spawn, Hit, WaitingCascade, Elevating, Collecting, Collected };
    BOOST_DESCRIBE_NESTED_ENUM(AnimationState, Idle, Spawn, Hit, WaitingCascade, Elevating, Collecting, Collected)

    // Six different animations of the skeleton.
    struct ArmatureClips {
        std::string collectedClip, elevationLoopClip, idleClip, hitClip, spawnClip, waitingCascadeClip;
    };

    void Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) override;
    void Dispose(bool immediate) override;
    void SetVisible(bool visible) override;
    void SetSortingLayer(const std::string& layer) override;
    void SetSortingOrder(int order) override;
    Task CoDamaged(int hitPointsLeft, MatchGroup damageGroup) override;
    Task CoCollected() override;

    // `index`: how many have risen before it. The task takes as long as one rise; a later one moves on a little longer.
    Running Elevate(Point from, Point to, int index);

private:
    static bool IsBlocking(AnimationState state); // nothing may cut it short
    AnimationState StateOf(const std::string& name);
    void ResetState();
    Engine::TrackEntry::Ptr RunAnimation(const std::string& name, bool loop); // none when it is refused
    bool MustWait() const;
    Task CoPlayAndLoop(std::string once, std::string loop);

    float AnimationDelay() const;
    float AnimationDuration() const { return m_animateDuration - AnimationDelay() / 2; }
    Task CoElevate();
    Task CoAnimate();
    Ref<TileView> TileAtOffset(int tileOffset) const; // above where it has set out
    void DescendTileAtOffset(int tileOffset, float delay, float duration) const;
    int ResolveMoveDistance(int tileOffset) const;
    void MoveByY(int deltaCells, Ref<Engine::Transform> transform) const; // downwards
    static Tween TweenToOrigin(Ref<Engine::Transform> transform, float delay, float duration, Ease easing);
    void TellClouds() const;

    // Set by the template
    float m_animateDuration = 1.2f;
    float m_dropInterceptedDuration = 0.6f;
    bool m_SimultaenousDropOnIntercept = true; // else each when it is passed
    Ref<DunmereSkeletonAnimation> m_animator;
    ArmatureClips m_animationClips;

    std::map<std::string, AnimationState> m_animationStateMappings;
    AnimationState m_animationState = AnimationState::Idle;

    // The present rise
    Point m_from, m_to;
    int m_index = 0;
    Running m_rise;

    BOOST_DESCRIBE_CLASS(ElevatorVisuals, (SpriteVisuals), (), (),
                         (m_animateDuration, m_dropInterceptedDuration, m_SimultaenousDropOnIntercept, m_animator,
                          m_animationClips))
};
BOOST_DESCRIBE_STRUCT(ElevatorVisuals::ArmatureClips, (),
                      (collectedClip, elevationLoopClip, idleClip, hitClip, spawnClip, waitingCascadeClip))

} // namespace Dunmere
