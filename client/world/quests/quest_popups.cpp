/*
 * Passes the content to the base popup first, then reads the box back from it by key.
 */
#include "client/world/quests/quest_popups.h"

namespace Dunmere {

void ProgressionRewardBoxPopup::SetContent(std::optional<Kesmar::ContentTable> content) {
    Popup::SetContent(std::move(content));
    m_box = GetContent<Box>("box");
    if (!m_box) return Close();
    SetTagContent("levelNumber", m_box->calculatedLevelNumber);
}

} // namespace Dunmere
