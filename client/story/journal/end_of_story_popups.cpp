#include "client/story/journal/end_of_story_popups.h"

#include "client/data/player.h"

namespace Dunmere {

void EndOfStoryContentNewContentPopup::Close() {
    Popup::Close();
    Player::Instance()->LocalData().endOfStoryContentShownActionId = 0;
}

} // namespace Dunmere
