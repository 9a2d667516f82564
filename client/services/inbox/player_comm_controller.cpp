/*
 * Joins the inbox to the landing loop. Init starts the sync early, LandingSequence later shows
 * what it brought, and the logic calls back here to open its popups through PopupHost.
 */
#include "client/services/inbox/player_comm_controller.h"

#include "client/framework/views/popup_host.h"
#include "client/services/inbox/player_comm_popups.h"

namespace Puzzle::PlayerCommunication {

Ref<IPlayerCommPopup> PlayerCommController::CreateMessagePopup() {
    return Kesmar::UI::PopupHost::Show<PlayerCommGenericPopup>();
}

Ref<IPlayerCommErrorPopup> PlayerCommController::CreateErrorPopup() {
    return Kesmar::UI::PopupHost::Show<PlayerCommErrorPopup>();
}

void PlayerCommController::Init() {
    // The sync begun below reads its feeds from this controller.
    InitController();
    m_logic->InitPlayerComm();
}

Engine::Routine PlayerCommController::LandingSequence() { co_yield m_logic->ProcessMessagesSequence(); }

} // namespace Puzzle::PlayerCommunication
