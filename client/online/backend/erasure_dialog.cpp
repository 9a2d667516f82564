/*
 * Warns the player of a scheduled erasure of their account and cancels it when they answer.
 * Initialize must succeed first: it asks the backend for the state and keeps the time, without
 * which Show opens nothing. Show turns that time into a local date for the alert, and the answer
 * leads to Cancel. `dismissed` follows whether or not the cancelling worked, and IsErased tells if
 * it came too late.
 */
#include "client/online/backend/erasure_dialog.h"

#include "client/online/backend/consents.h"
#include "core/wire/privacy.h"
#include "engine/device/dialogs.h"
#include "engine/log/log.h"
#include "engine/loop/time.h"

#include <utility>

namespace Velcor {

// It is shown before the game has loaded its own texts.
static Engine::Dialog ErasureAlert(const std::string& locale, Base::Date date) {
    const std::string day = std::to_string(date.day()), year = std::to_string(date.year());
    if (locale.starts_with("de")) {
        return {"Dein Konto wird gelöscht",
                "Am " + day + "." + std::to_string(date.month()) + "." + year +
                    " wird dein Konto mit allem Fortschritt gelöscht. Nimm die Löschung zurück, um weiterzuspielen.",
                "Zurücknehmen"};
    }
    // date.month() counts from 1, so 3 reads Months[2], which is March.
    constexpr const char* Months[] = {"January", "February", "March",     "April",   "May",      "June",
                                      "July",    "August",   "September", "October", "November", "December"};
    return {"Your account will be erased",
            "On " + day + " " + Months[date.month() - 1] + " " + year +
                " your account will be erased with all its progress. Cancel the erasure to go on playing.",
            "Cancel the erasure"};
}

ErasureDialog::ErasureDialog(const std::shared_ptr<Session>& session, const std::string& locale)
    : SessionService("Velcor.ErasureDialog", session), m_locale(BackendLocale(locale)) {}

bool ErasureDialog::IsSupported() { return Engine::Dialogs::areSupported(); }

// The wrapper holds a shared pointer to the dialog, so the object outlives the callback and can
// still be asked whether it was disposed.
template<class... Arguments>
std::function<void(Arguments...)> ErasureDialog::UnlessDisposed(std::function<void(Arguments...)> callback) {
    return [held = shared_from_this(), callback = std::move(callback)](Arguments... arguments) {
        if (!held->IsDisposed()) callback(arguments...);
    };
}

void ErasureDialog::Initialize(InitSuccessCallback success, ErrorCallback error) {
    using enum ErrorCode;
    // Checked before the wrapping, because UnlessDisposed makes a filled function even out of an
    // empty one.
    Require(success, error);
    error = UnlessDisposed(std::move(error));
    if (!IsSupported()) return Queue([error] { error(OtherError, "Not supported"); });
    Call(
        Core::Wire::GetErasure(),
        [this, success, error](const Core::Wire::ErasureState& state) {
            m_isErased = state.isErased;
            if (m_isErased) return error(AlreadyErasedError, "Player was already erased");
            // m_scheduledTime stays 0 here, so a later Show goes straight to `dismissed`.
            if (state.scheduledFor <= 0) return error(NotScheduledError, "Not scheduled");
            m_scheduledTime = state.scheduledFor;
            success();
        },
        [error](const RequestFailure& why) {
            Engine::Log::warning("failed to get erasure state");
            error(why.IsNetwork() ? NetworkError : OtherError, why.message);
        });
}

void ErasureDialog::Show(DialogDismissedCallback dismissed) {
    Require(dismissed);
    dismissed = UnlessDisposed(std::move(dismissed));
    if (m_scheduledTime == 0) Engine::Log::warning("Attempt to show without prior init");
    // A Show while the alert is still open does not open a second one.
    if (m_scheduledTime == 0 || m_dialog != 0) return Queue(dismissed);

    // The alert names the player's own day: 86000 seconds is 23:53:20 on 1 January 1970 in UTC,
    // and an offset of one hour makes it 2 January.
    const Base::Date localTime = Base::Epoch + m_scheduledTime * Base::Second + Engine::Time::utcOffset();
    m_dialog = Engine::Dialogs::show(ErasureAlert(m_locale, localTime),
                                     [this, held = shared_from_this(), dismissed](Engine::Dialog::Answer) {
                                         // Cleared first, so that OnDispose does not dismiss an
                                         // alert that is already gone.
                                         m_dialog = 0;
                                         if (!IsDisposed()) Cancel(dismissed);
                                     });
    if (m_dialog == 0) return Queue(dismissed);
    LogPrivacyEvent("erasure_dialog_shown");
}

void ErasureDialog::Cancel(DialogDismissedCallback dismissed) {
    Call(
        Core::Wire::CancelErasure(),
        [dismissed](const Core::Wire::Done&) {
            Application::Log("Erasure cancelled");
            dismissed();
        },
        [this, dismissed](const RequestFailure& why) {
            Engine::Log::warning("Failed to cancel erasure");
            // `dismissed` carries no result, so the caller learns from IsErased that the account
            // could not be kept.
            if (why.message.find(Core::Wire::CancelErasure::TooLate) != std::string::npos) m_isErased = true;
            dismissed();
        });
}

void ErasureDialog::OnDispose() {
    if (m_dialog != 0) Engine::Dialogs::dismiss(std::exchange(m_dialog, 0));
}

} // namespace Velcor
