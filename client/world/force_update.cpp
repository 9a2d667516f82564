/*
 * Sends the player to the store when the configuration demands an update. The landing sequence
 * shows the popup and waits while it is open, and the popup's own Close does nothing.
 */
#include "client/world/force_update.h"

#include "client/data/player.h"
#include "client/framework/views/popup_host.h"
#include "engine/device/browser.h"
#include "engine/device/device.h"

void Dunmere::ForceUpdatePopup::OpenStorePage() {
    Engine::Browser::open("market://details?id=" + Engine::device().appId);
}

bool ForceUpdateController::RequireSequence() const { return Dunmere::Player::Instance()->MasterConfig()->forceUpdate; }

Engine::Routine ForceUpdateController::LandingSequence() {
    using Kesmar::UI::PopupHost;
    PopupHost::GetOrShow<Dunmere::ForceUpdatePopup>();
    while (PopupHost::IsOpen<Dunmere::ForceUpdatePopup>()) co_yield Engine::NextFrame();
}
