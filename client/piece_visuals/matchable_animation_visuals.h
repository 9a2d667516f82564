#pragma once

#include "client/board_view/visuals/tween_visuals.h"

namespace Dunmere {

// Moves the pieces of the six colours. On top of what others do, it hops towards the place that a suggested move would
// give it, and flies to the consumers that wait for it. It has no animations of its own yet.
class MatchableAnimationVisuals : public TweenVisuals {
public:
    Task CoStartGlow() override;
    Task CoStopGlow() override;
    Task CoMatched(int indexInMatch) override;
    Task CoSuggest(std::optional<Point> target) override;
    void StopSuggest() override;
    Task CoCollected() override;

private:
    Task CoConsumed();

    Engine::Tween m_hop, m_glow;

    BOOST_DESCRIBE_CLASS(MatchableAnimationVisuals, (TweenVisuals), (), (), ())
};

} // namespace Dunmere
