#pragma once

#include "client/board_view/visuals/tween_visuals.h"
#include "client/common.h"

namespace Dunmere {

// Moves a booster that is a plain drawing: at its last activation it recoils and shrinks away. It flies to no counter.
class BoosterTweenVisuals : public TweenVisuals {
public:
    Task CoCollected() override { co_return; }
    Task CoActivated(BoosterCombinations combination, bool willActivateAgain) override;

private:
    BOOST_DESCRIBE_CLASS(BoosterTweenVisuals, (TweenVisuals), (), (), ())
};

} // namespace Dunmere
