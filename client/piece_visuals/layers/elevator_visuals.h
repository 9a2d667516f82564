#pragma once

#include "client/common.h"
#include "client/piece_visuals/sprites/sprite_visuals.h"
#include "engine/motion/tween.h"

#include <memory>

namespace Dunmere {

class HudObjectiveItem;
class TileView;

// A tile that rises. The engine has put it into its new cell already, and each tile that it has passed one cell lower:
// all of them are drawn where they were, and glide from there.
class ElevatorVisuals : public SpriteVisuals {
public:
    // `index`: how many have risen before it. The task takes as long as one rise; a later one moves on a little longer.
    Running Elevate(Point from, Point to, int index);

    Task CoDamaged(int hitPointsLeft, MatchGroup damageGroup) override;
    Task CoCollected() override;

private:
    float AnimationDelay(int index) const;
    Task CoElevate(Point from, Point to, int index);
    Task CoAnimate(Point from, Point to, int index);
    void DescendTile(Point cell, float delay);

    // Set by the template
    float m_animateDuration = 1.2f;
    float m_dropInterceptedDuration = 0.6f;
    bool m_SimultaenousDropOnIntercept = true; // else each when it is passed

    Tween m_tween;

    BOOST_DESCRIBE_CLASS(ElevatorVisuals, (SpriteVisuals), (), (),
                         (m_animateDuration, m_dropInterceptedDuration, m_SimultaenousDropOnIntercept))
};

} // namespace Dunmere
