/*
 * Fetches the terms of service as one of the backend's consents, shows them in a device dialog and
 * sends back the player's acceptance. Initialize must have succeeded before Show, because it fills
 * m_terms, from which the dialog's texts, the link and the reported state are taken. A nonzero
 * m_dialog marks the dialog as open; whoever sets it back to zero, the player's answer or
 * OnDispose, is the one that reports the result. The callbacks hold the object itself, so it
 * outlives its owner while an answer is outstanding.
 */
#include "client/online/backend/tos_dialog.h"

#include "engine/device/browser.h"
#include "engine/device/dialogs.h"
#include "engine/log/log.h"

#include <algorithm>
#include <utility>

namespace Velcor {

TosDialog::TosDialog(const std::shared_ptr<Session>& session, const std::string& locale)
    : AsyncService("Velcor.TosDialog"), m_locale(BackendLocale(locale)),
      m_consents(std::make_shared<Consents>(session)) {}

// Sorts the sections into named fields by their id. Unknown ids are skipped, and a section that is
// absent leaves its text empty.
TosDialog::Terms TosDialog::TermsOf(const Consents::Consent& consent) {
    namespace Id = Core::Wire::Terms;
    Terms terms{.Version = consent.Version, .Answer = consent.Answer};
    for (const Consents::Section& section : consent.Sections) {
        if (section.Id == Id::Title) terms.Title = section.Text;
        if (section.Id == Id::Body) terms.Body = section.Text;
        if (section.Id == Id::Accept) terms.ButtonAccept = section.Text;
        if (section.Id == Id::Read) {
            terms.ButtonTos = section.Text;
            terms.UrlTos = section.Url;
        }
    }
    return terms;
}

TosDialog::TosState TosDialog::State() const {
    // Needs m_terms to be set. Only a Yes counts as accepted, so a consent that was never answered
    // reports NotAccepted.
    return m_terms->Answer == Consents::Answer::Yes ? TosState::TosStateAccepted : TosState::TosStateNotAccepted;
}

void TosDialog::Initialize(InitSuccessCallback success, ErrorCallback error) {
    Require(success, error);
    if (!Engine::Dialogs::areSupported()) {
        Engine::Log::warning("Not supported on this platform");
        return Queue([error] { error(ErrorCode::OtherError, "Not supported"); });
    }
    const auto fetched = [this, held = shared_from_this(), success, error](const std::vector<Consents::Consent>& all) {
        const auto consent = std::ranges::find(all, Core::Wire::Terms::Id, &Consents::Consent::Id);
        // m_terms stays as it was here, so after a first failed Initialize a call to Show reports
        // Unknown.
        if (consent == all.end()) return error(ErrorCode::OtherError, "Missing tos consent!");
        m_terms = TermsOf(*consent);
        success(State());
    };
    m_consents->GetConsents(m_locale, fetched, [error](Consents::ErrorCode code, const std::string& message) {
        error(code == Consents::ErrorCode::NetworkError ? ErrorCode::NetworkError : ErrorCode::OtherError, message);
    });
}

void TosDialog::Deliver(DialogDismissedCallback dismissed, TosState state) {
    Queue([dismissed = std::move(dismissed), state] { dismissed(state); });
}

void TosDialog::Show(DialogDismissedCallback dismissed) {
    Require(dismissed);
    if (!m_terms) Engine::Log::warning("Attempt to show without prior init");
    // A second Show while the dialog is open gets Unknown at once and leaves the open dialog and
    // its callback alone.
    if (!m_terms || m_dialog != 0) return Deliver(dismissed, TosState::TosStateUnknown);

    const auto callback = std::make_shared<DialogDismissedCallback>(dismissed);
    const auto answered = [this, held = shared_from_this(), callback](Engine::Dialog::Answer answer) {
        // Zeroing the handle while testing it lets only one side report: after OnDispose has taken
        // it, a late answer ends here.
        if (std::exchange(m_dialog, 0) == 0) return; // disposed meanwhile
        if (answer == Engine::Dialog::Answer::Confirm) return Accept(*callback);
        LogPrivacyEvent("tos_dialog_url_opened");
        // Opening the link closes this showing without an acceptance, so the state reported is the
        // one m_terms already had.
        Engine::Browser::open(m_terms->UrlTos, [this, held, callback] { Deliver(*callback, State()); });
    };
    m_dialog =
        Engine::Dialogs::show({m_terms->Title, m_terms->Body, m_terms->ButtonAccept, m_terms->ButtonTos}, answered);
    if (m_dialog == 0) return Deliver(dismissed, TosState::TosStateUnknown);
    m_dismissed = callback;
    LogPrivacyEvent("tos_dialog_shown", {{"locale", m_locale}});
}

void TosDialog::Accept(DialogDismissedCallback dismissed) {
    // Set before the backend is told, so that State() agrees with what the player pressed even if
    // the update fails.
    m_terms->Answer = Consents::Answer::Yes;
    LogPrivacyEvent("tos_dialog_accepted");
    const auto accepted = [held = shared_from_this(), dismissed] { dismissed(TosState::TosStateAccepted); };
    m_consents->UpdateAnswer(Core::Wire::Terms::Id, m_terms->Version, Consents::Answer::Yes, accepted,
                             [accepted](Consents::ErrorCode, const std::string& message) {
                                 Engine::Log::error("Failed to update answer: " + message);
                                 accepted();
                             });
}

void TosDialog::OnDispose() {
    m_consents->Dispose();
    if (m_dialog == 0) return;
    // The callback is locked before the dialog is dismissed, since the dialog's handler owns it
    // and may release it on closing.
    if (const auto dismissed = m_dismissed.lock()) Deliver(*dismissed, State());
    Engine::Dialogs::dismiss(std::exchange(m_dialog, 0));
}

} // namespace Velcor
