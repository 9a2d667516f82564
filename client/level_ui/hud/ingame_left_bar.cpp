/*
 * Dresses the left bar when it wakes, after its base class, in the sprites and colours that its
 * difficulty content supplies.
 */
#include "client/level_ui/hud/ingame_left_bar.h"

#include "client/level_ui/hud/moves_bar.h"

namespace Dunmere {

void IngameLeftBar::OnAwake() {
    IngameBar::OnAwake();
    const auto look = m_diffContent->GetContentLeftHud();
    m_hudImg->setSprite(look.hud);
    m_frame->setSprite(look.frameContent);
    m_moveIcon->setColour(look.arrowColor);
    m_lvltxt->setColour(look.levelTextColor);
    getInChildren<MovesBar>()->SetNormalColor(look.textColor, true);
}

} // namespace Dunmere
