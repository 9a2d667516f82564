#include "client/level_ui/hud/ingame_left_bar.h"

#include "engine/interface/image.h"
#include "engine/text/text.h"

namespace Dunmere {

void IngameLeftBar::OnStart() {
    const auto look = m_diffContent->GetContentLeftHud();
    m_hudImg->setSprite(look.hud);
    m_frame->setSprite(look.frameContent);
    m_lvltxt->setColour(look.levelTextColor);
}

} // namespace Dunmere
