/*
 * Takes the backend's terms-of-service consent to the player and the player's acceptance back to
 * the backend. `Initialize` refreshes the consents and hands on a `TosConsent`, which the caller
 * then gives to `Show`. `Show` stores it in the popup's content with the callback, and `Accept`
 * and `OpenInfo` read them from there under the same keys. The sending itself is left to
 * `SessionManager`.
 */
#include "client/online/accounts/consent_popup.h"

#include "base/fields.h"
#include "client/framework/views/popup_host.h"
#include "client/framework/views/spinner_popup.h"
#include "client/online/session/session_manager.h"
#include "client/online/sync/game_server_request_policy.h"
#include "client/services/analytics/analytics.h"
#include "engine/device/browser.h"

#include <algorithm>
#include <stdexcept>

namespace Dunmere {

namespace Terms = Core::Wire::Terms;
using Kesmar::UI::PopupHost;
using Velcor::Consents;

// Sections are matched by id: unknown ones are skipped, a missing one leaves its text empty, and
// of two with the same id the later wins.
ConsentPopup::TosConsent::TosConsent(const Consents::Consent& consent, std::string locale)
    : Version(consent.Version), Answer(consent.Answer), Locale(std::move(locale)) {
    for (const Consents::Section& section : consent.Sections) {
        if (section.Id == Terms::Title) Title = section.Text;
        if (section.Id == Terms::Body) Body = section.Text;
        if (section.Id == Terms::Accept) AcceptButton = section.Text;
        if (section.Id == Terms::Read) {
            InfoButton = section.Text;
            InfoUrl = section.Url;
        }
    }
}

void ConsentPopup::Initialize(std::function<void(std::shared_ptr<TosConsent>)> callback,
                              Velcor::TosDialog::ErrorCallback failureCallback) {
    using enum Velcor::TosDialog::ErrorCode;
    const auto arrived = [callback, failureCallback](const std::vector<Consents::Consent>& consents) {
        const auto tos = std::ranges::find(consents, Terms::Id, &Consents::Consent::Id);
        if (tos == consents.end()) return failureCallback(OtherError, "Missing tos consent!");
        callback(std::make_shared<TosConsent>(*tos, ""));
    };
    const auto failed = [failureCallback](Consents::ErrorCode code, const std::string& message) {
        // Only a network error keeps its kind; each other code becomes `OtherError`, with the
        // message unchanged.
        failureCallback(code == Consents::ErrorCode::NetworkError ? NetworkError : OtherError, message);
    };
    SessionManager::Instance()->RefreshConsents("", arrived, failed);
}

Ref<ConsentPopup> ConsentPopup::Show(const std::shared_ptr<TosConsent>& tos,
                                     std::function<void(Consents::Answer)> callback) {
    // Checked first, because the lines below dereference `tos`.
    if (!tos) throw std::invalid_argument("TosConsent is null");
    // The keys and value types must agree with the `GetContent` calls in `OpenInfo` and `Accept`.
    const auto popup = PopupHost::Show<ConsentPopup>({{"title", tos->Title},
                                                      {"message", tos->Body},
                                                      {"accept", tos->AcceptButton},
                                                      {"info", tos->InfoButton},
                                                      {"url", tos->InfoUrl},
                                                      {"tos", tos},
                                                      {"OnAccept", std::move(callback)}});
    Analytics::GDPR(Analytics::GDPREvent::TosShown, tos->Locale);
    return popup;
}

void ConsentPopup::OpenInfo() {
    Analytics::GDPR(Analytics::GDPREvent::TosUrlOpened);
    Engine::Browser::open(GetContent<std::string>("url"));
}

void ConsentPopup::Accept() {
    const auto tos = GetContent<std::shared_ptr<TosConsent>>("tos");
    tos->Answer = Consents::Answer::Yes;
    const auto spinner = PopupHost::Show<SpinnerPopup>("Giving consent...");
    // The answer may come after either popup has gone, so both are held as references and tested
    // before they are closed. `OnAccept` is read now, while the content is surely there.
    const auto updated = [popup = Ref(this), spinner, onAccept = GetContent<Kesmar::Value>("OnAccept")] {
        Engine::Log::info("Consent answer updated");
        onAccept.Run(Consents::Answer::Yes);
        if (spinner) spinner->Close();
        if (popup) popup->Close();
    };
    // The consent popup stays open and `OnAccept` does not run, so the player can accept again.
    const auto failed = [spinner](Consents::ErrorCode code, const std::string& message) {
        Engine::Log::error("Failed to update consent answer: " + std::string(Base::enumName(code)) + " - " + message);
        if (spinner) spinner->Close();
        GameServerRequestPolicy::ShowNetworkErrorPopup();
    };
    SessionManager::Instance()->UpdateConsentAnswer(Terms::Id, tos->Version, tos->Answer, updated, failed);
    Analytics::GDPR(Analytics::GDPREvent::TosAccepted);
}

} // namespace Dunmere
