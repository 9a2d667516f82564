/*
 * Closes the popup first and then quits the engine's app.
 */
#include "client/services/helpdesk/quit_game_popup.h"

#include "engine/app/app.h"

namespace Dunmere {

void QuitGamePopup::Quit() {
    Close();
    Engine::App::quit();
}

} // namespace Dunmere
