/*
 * Lets the back key press the button on the same object. While enabled, it has HandleBackButton
 * registered with InputManager, which it needs for both adding and removing; the handler returns
 * false when it leaves the key unused.
 */
#include "client/framework/views/back_button_handler.h"

#include "client/framework/input/input_manager.h"
#include "client/framework/views/popup_host.h"
#include "engine/input/event_system.h"
#include "engine/interface/button.h"

namespace Dunmere {

using Kesmar::Managers::InputManager;
using Kesmar::UI::Popup;
using Kesmar::UI::PopupHost;

void BackButtonHandler::OnEnable() {
    if (const auto input = InputManager::Instance()) {
        input->AddBackButtonHandler(InputManager::BackButtonHandler::of<&BackButtonHandler::HandleBackButton>(this));
    }
}

void BackButtonHandler::disable() {
    if (!InputManager::IsInstantiated()) return;
    InputManager::Instance()->RemoveBackButtonHandler(
        InputManager::BackButtonHandler::of<&BackButtonHandler::HandleBackButton>(this));
}

bool BackButtonHandler::HandleBackButton() {
    const auto button = get<Engine::Button>();
    if (!isActive() || !button || !button->isActive() || !button->isInteractable()) return false;
    // A button outside a popup has none to compare, so it passes only while there is no topmost
    // popup either.
    if (m_validatePopup && getInParents<Popup>() != PopupHost::TopmostPopup()) return false;
    return Engine::EventSystem::submit(object());
}

} // namespace Dunmere
