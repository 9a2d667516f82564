/*
 * Closing these popups switches the end-of-content state in the player's local data: the first
 * sets the shown flag, ensures a level pool and starts the play buttons' tutorial, the second
 * clears the flag and rewinds the cycle to its first entry.
 */
#include "client/level/flows/end_of_content_popups.h"

#include "client/data/player.h"
#include "client/level/flows/end_of_content_level_handler.h"
#include "client/world/hud/play_button.h"
#include "engine/objects/scenes.h"

namespace Dunmere {

void EndOfContentStartPopUp::Close() {
    Popup::Close();
    const auto player = Player::Instance();
    player->LocalData().isEndOfContentStartShown = true;
    player->EndOfContentLevelHandler().EnsureLevelPoolExists();
    for (const auto& button : Engine::findAll<PlayButton>()) button->ShowTutorial(true);
}

void EndOfContentEndPopUp::Close() {
    Popup::Close();
    LocalData& data = Player::Instance()->LocalData();
    data.isEndOfContentStartShown = false;
    data.endOfLevelContentProgress = 0;
}

} // namespace Dunmere
