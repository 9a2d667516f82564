#pragma once

#include "client/common.h"
#include "client/piece_visuals/animation/dunmere_skeleton_animation.h"
#include "client/piece_visuals/sprites/sprite_visuals.h"
#include "core/board/config/piece_types.h"
#include "engine/motion/clip_player.h"

#include <string>
#include <vector>

namespace Dunmere {

class GridView;

// A blocker that goes off when it is worn down. It counts for its objective by itself, without flying there.
class BlockerBombVisuals : public SpriteVisuals {
public:
    struct ActivationFx {
        MatchGroup group{}; // None: for every colour without an entry
        Effects fx;
    };
    struct Animations {
        Ref<Engine::Clip> preCollect; // from its last hit until it goes off; it begins in the pose of rest
    };

    void Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) override;
    Task CoDamaged(int hitPointsLeft, MatchGroup damageGroup) override;
    Task CoActivated(BoosterCombinations combination, bool willActivateAgain) override;
    Task CoCollected() override;

protected:
    void ShowActivation(); // sound and effects

private:
    void Animate(Ref<Engine::Clip> clip);

    std::vector<ActivationFx> m_activationFx;
    std::string m_activatedAudioEvent;
    Ref<Engine::ClipPlayer> m_animator;
    Animations m_animations;

    BOOST_DESCRIBE_CLASS(BlockerBombVisuals, (SpriteVisuals), (), (),
                         (m_activationFx, m_activatedAudioEvent, m_animator, m_animations))
};
BOOST_DESCRIBE_STRUCT(BlockerBombVisuals::ActivationFx, (), (group, fx))
BOOST_DESCRIBE_STRUCT(BlockerBombVisuals::Animations, (), (preCollect))

// A bomb that a skeleton draws, and that sends projectiles along its row and its column.
class BlockerProjectileBombVisuals : public BlockerBombVisuals {
public:
    struct ProjectileFx {
        MatchGroup group{};                 // None: for every colour without an entry
        Ref<Engine::SceneObject> blueprint; // points to the right
    };
    struct ArmatureAnimations {
        std::vector<std::string> hitPoints; // with 0, 1, 2 ... left
        std::string activate;
    };

    void Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) override;
    void PostInit(MatchGroup group) override;
    void SetHitPoints(int hitPointsLeft) override;
    void BoosterQueued() override { SetHitPoints(0); }
    void SetSortingLayer(const std::string& layer) override;
    void SetSortingOrder(int order) override;
    Task CoActivated(BoosterCombinations combination, bool willActivateAgain) override;

private:
    // What is fired from where. It is taken before the delay, after which the view may show another piece.
    struct Volley {
        Ref<Engine::SceneObject> blueprint;
        Ref<GridView> board;
        Point cell;
    };

    Task CoFireProjectiles(Ref<Engine::SceneObject> blueprint, EffectDirection direction);
    void FireProjectile(const Volley& volley, int dx, int dy) const;

    std::vector<ProjectileFx> m_projectileFx;
    float m_projectileSpeed = 23;       // units a second, at the usual pace of boosters
    float m_projectileDestroyDelay = 2; // seconds
    int m_projectileDelayBoosterSteps = 0;
    Ref<DunmereSkeletonAnimation> m_spineAnimator; // with a skin for each colour: "Red", "None"
    ArmatureAnimations m_spineAnimations;

    BOOST_DESCRIBE_CLASS(BlockerProjectileBombVisuals, (BlockerBombVisuals), (), (),
                         (m_projectileFx, m_projectileSpeed, m_projectileDestroyDelay, m_projectileDelayBoosterSteps,
                          m_spineAnimator, m_spineAnimations))
};
BOOST_DESCRIBE_STRUCT(BlockerProjectileBombVisuals::ProjectileFx, (), (group, blueprint))
BOOST_DESCRIBE_STRUCT(BlockerProjectileBombVisuals::ArmatureAnimations, (), (hitPoints, activate))

} // namespace Dunmere
