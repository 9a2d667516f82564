#pragma once

#include "client/board_view/visuals/visuals.h"
#include "client/common.h"

namespace Dunmere {

// Beside the look of a booster that clears lines: at its activation, effects sweep its row and its column both ways.
class LineClearingBoosterFXVisuals : public Visuals {
public:
    using SceneObject = Ref<Engine::SceneObject>;

    Task CoActivated(BoosterCombinations combination, bool willActivateAgain) override;

private:
    Task CoFireObject(SceneObject blueprint, int x, int y); // to that cell, which may lie outside the board

    float m_moveDuration = 0;
    SceneObject m_horizontalClearFx, m_verticalClearFx; // or none

    BOOST_DESCRIBE_CLASS(LineClearingBoosterFXVisuals, (Visuals), (), (),
                         (m_moveDuration, m_horizontalClearFx, m_verticalClearFx))
};

} // namespace Dunmere
