/*
 * Switches the help desk's two layers and writes how a request stands into the "status" text.
 * Closing goes through KesmarHelpDesk, which also gives the game its back key again.
 */
#include "client/services/helpdesk/help_desk_ui.h"

#include "client/framework/localization/localizer.h"
#include "client/services/helpdesk/kesmar_help_desk.h"
#include "engine/device/help_desk.h"

void HelpDeskUI::OnAwake() {
    UIView::OnAwake();
    Engine::HelpDesk::initialise();
}

void HelpDeskUI::ShowButtonLayer() {
    using Requests = std::optional<std::vector<Engine::HelpDesk::Request>>;
    m_buttonLayer->setActive(true);
    SetTagContent("status", "HELP_DESK/welcome");
    Engine::HelpDesk::markAllSeen();
    Engine::HelpDesk::fetchRequests([view = Ref(this)](const Requests& requests) {
        // The answer may come when the windows are gone, hence the check. An empty list leaves the
        // welcome standing; no list at all means that the fetch failed.
        if (!view || (requests && requests->empty())) return;
        view->SetTagContent("status", requests ? "HELP_DESK/answer" : "HELP_DESK/unreachable");
    });
}

void HelpDeskUI::Hide() {
    m_buttonLayer->setActive(false);
    HideMainWindow();
}

void HelpDeskUI::SendRequest() {
    Engine::HelpDesk::send(Kesmar::UI::Localizer::Localize("HELP_DESK/request"));
    SetTagContent("status", "HELP_DESK/sent");
    HideMainWindow();
}

void HelpDeskUI::CloseHelpDeskMenu() { KesmarHelpDesk::Instance()->CloseHelpDeskMenu(); }
