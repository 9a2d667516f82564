#pragma once

#include "client/common.h"
#include "client/piece_visuals/boosters/lightning_booster_view.h"

namespace Dunmere {

class BoosterAnimationVisuals;

// A booster whose bolts are creatures: all of them leave it at once and fly until the hits.
class ButterflyBoosterView : public LightningBoosterView {
public:
    enum class AnimationType : int { Circling = 0, Straight = 1 }; // once around the middle of the board, or not
    BOOST_DESCRIBE_NESTED_ENUM(AnimationType, Circling, Straight)
    struct AnimationConfig { // in units of the board
        AnimationType type = AnimationType::Circling;
        float circleRadius = 0;
        float lift = 0.5f;
        float liftTiming = 0.1f; // the part of the flight after which it is highest
    };

    void PostInit(MatchGroup group) override;
    Task CoActivated(BoosterCombinations combination, bool willActivateAgain) override;
    int ExplodeDelaySteps() const override;

protected:
    int HitDelaySteps() const override;
    float BoltDuration() const override { return ActivationDuration(); }
    Task CoFireLightning(const LightningFX* fx, Point point, bool colorizeHits, float duration,
                         BoosterCombinations combination) override;

private:
    Task CoStraightToTarget(SceneObject creature, Vector3 start, Vector3 target, float duration) const;
    Task CoCircleToTarget(SceneObject creature, Vector3 start, Vector3 target, float duration) const;

    AnimationConfig m_animationConfig;
    Ref<BoosterAnimationVisuals> m_animationVisuals; // or none

    BOOST_DESCRIBE_CLASS(ButterflyBoosterView, (LightningBoosterView), (), (), (m_animationConfig))
};
BOOST_DESCRIBE_STRUCT(ButterflyBoosterView::AnimationConfig, (), (type, circleRadius, lift, liftTiming))

} // namespace Dunmere
