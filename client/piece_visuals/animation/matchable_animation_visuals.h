#pragma once

#include "client/board_view/visuals/tween_visuals.h"
#include "client/common.h"

namespace Dunmere {

// Moves what a player moves: the pieces of the six colours, and boosters. On top of what others do, it breathes while
// it is touched, hops towards the place that a suggested move would give it, and flies to the consumers that wait for
// it.
class MatchableAnimationVisuals : public TweenVisuals {
public:
    void Init(Ref<ElementView> view, Ref<Engine::Transform> visualsRoot, bool isOverlay) override;
    void CreatedBooster() override { m_createdBooster = true; }
    Task CoStartGlow() override;
    Task CoStopGlow() override;
    Task CoMatched(int indexInMatch) override;
    Task CoSuggest(std::optional<Point> target) override;
    void StopSuggest() override;
    Task CoCollected() override;

private:
    Tween Scale(float scale, float seconds, Ease ease);
    Task CoTweenToHud(Ref<HudObjectiveItem> item);
    Task CoConsumed();
    Task CoCleared();

    // Set by the template, in seconds
    float m_matchDuration = 0.2f; // 0: it is silent and still
    float m_clearDuration = 0.15f;
    float m_collectDelay = 0.05f; // between the pieces that leave a new booster

    int m_indexInMatch = 0;
    bool m_createdBooster = false;
    Tween m_hop, m_glow, m_scale;

    BOOST_DESCRIBE_CLASS(MatchableAnimationVisuals, (TweenVisuals), (), (),
                         (m_matchDuration, m_clearDuration, m_collectDelay))
};

} // namespace Dunmere
