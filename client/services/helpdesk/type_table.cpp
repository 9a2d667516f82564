/*
 * Gathers the four component types of the help desk and its popups in one table for the engine; a
 * new component here needs its own entry.
 */
#include "client/type_table.h"

#include "client/services/helpdesk/help_desk_ui.h"
#include "client/services/helpdesk/kesmar_help_desk.h"
#include "client/services/helpdesk/quit_game_popup.h"
#include "client/services/helpdesk/settings_popup.h"

const Engine::Types helpDeskTypes = {
    Engine::type<HelpDeskUI>(),
    Engine::type<KesmarHelpDesk>(),
    Engine::type<SettingsPopup>(),
    Engine::type<Dunmere::QuitGamePopup>(),
};
