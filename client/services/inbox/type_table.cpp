/*
 * Gathers four classes of the inbox folder into one constant table of engine types; a further
 * class needs its own entry here before files can name it.
 */
#include "client/type_table.h"

#include "client/services/inbox/nimbus_controller.h"
#include "client/services/inbox/player_comm_controller.h"
#include "client/services/inbox/player_comm_popups.h"

const Engine::Types inboxTypes = {
    Engine::type<Highfold::NimbusSystem::NimbusController>(),
    Engine::type<Puzzle::PlayerCommunication::PlayerCommController>(),
    Engine::type<Puzzle::PlayerCommunication::PlayerCommErrorPopup>(),
    Engine::type<Puzzle::PlayerCommunication::PlayerCommGenericPopup>(),
};
