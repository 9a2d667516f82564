/*
 * Dresses a popup's frame on waking: boxes and colours come from the level-exit look, the header
 * from the level-start look.
 */
#include "client/level_ui/popups/difficulty_frame.h"

namespace Dunmere {

void DifficultyFrame::wake() {
    const auto look = m_difficultyContent->GetContentLevelExit();
    m_panel->setSprite(look.frameBox);
    m_card->setSprite(look.frameContent);
    m_header->setSprite(m_difficultyContent->GetContentLevelStart().header);
    m_border->setColour(look.arrowColor);
    m_title->setColour(look.textColor);
}

} // namespace Dunmere
