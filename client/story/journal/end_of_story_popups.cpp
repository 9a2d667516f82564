/*
 * Both popups keep their note in the player's local data when they close: one stores the id of the
 * end action, if there is one, the other resets it to 0.
 */
#include "client/story/journal/end_of_story_popups.h"

#include "client/data/player.h"
#include "client/story/content/story_manager.h"

namespace Dunmere {

void EndOfStoryContentPopup::Close() {
    Popup::Close();
    const auto player = Player::Instance();
    const auto end = player->StoryManager().EndOfStoryAction();
    if (end) player->LocalData().endOfStoryContentShownActionId = end->Id();
}

void EndOfStoryContentNewContentPopup::Close() {
    Popup::Close();
    Player::Instance()->LocalData().endOfStoryContentShownActionId = 0;
}

} // namespace Dunmere
