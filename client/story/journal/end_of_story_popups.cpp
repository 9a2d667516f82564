#include "client/story/journal/end_of_story_popups.h"

#include "client/data/player.h"
#include "client/story/content/story_manager.h"

namespace Dunmere {

void EndOfStoryContentPopup::Close() {
    Popup::Close();
    const auto player = Player::Instance();
    const auto chapter = player->StoryManager().LastChapter();
    if (chapter) player->LocalData().endOfStoryContentShownActionId = chapter->LastAction()->Id();
}

void EndOfStoryContentNewContentPopup::Close() {
    Popup::Close();
    Player::Instance()->LocalData().endOfStoryContentShownActionId = 0;
}

} // namespace Dunmere
