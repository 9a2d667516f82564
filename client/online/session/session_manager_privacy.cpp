/*
 * Asks the player to accept the terms, shows a scheduled account erasure and keeps the consent
 * answers up to date. Both dialogs are initialized first, shown if needed, and answer with a
 * YesNoResult; showNetworkError chooses whether a broken connection ends quietly or brings a popup
 * and another try. Newly accepted terms are checked once more through RefreshConsents, which also
 * sets the flags for offers and sale. What the dialogs learn stays in the player's local data as
 * isConsentGiven and isScheduledForErasure.
 */
#include "base/fields.h"
#include "client/data/player.h"
#include "client/framework/localization/localizer.h"
#include "client/framework/platform/kesmar_config.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/online/backend/erasure_dialog.h"
#include "client/online/backend/tos_dialog.h"
#include "client/online/session/session_manager.h"
#include "client/online/sync/game_server_request_policy.h"

#include <algorithm>

namespace Dunmere {

namespace Log = Engine::Log;
using Velcor::Consents;

// An id that is not in the list gives nullopt, which differs from a consent that is listed with
// NotAnswered.
static std::optional<Consents::Answer> AnswerTo(const char* id, const std::vector<Consents::Consent>& consents) {
    const auto consent = std::ranges::find(consents, id, &Consents::Consent::Id);
    return consent != consents.end() ? std::optional(consent->Answer) : std::nullopt;
}

// Not a close action: a restart of the session runs none, and the login would wait for ever.
Task SessionManager::CoAfterNetworkError(Action again) {
    const Ref<Kesmar::UI::Popup> popup = Networking::GameServerRequestPolicy::ShowNetworkErrorPopup();
    co_yield Co::Wait(popup);
    again();
}

// The terms

void SessionManager::ShowTermsOfServiceDialog(YesNoCallback callback, bool showNetworkError) {
    using Velcor::TosDialog;
    // An unattended or automated run has nobody to press a button, so it passes as Yes and leaves
    // isConsentGiven alone.
    if (*Kesmar::KesmarConfig::isUnattended || BuildInfo::Get()->enableAutomation) return callback(YesNoResult::Yes);
    if (!m_session) return Later([callback] { callback(YesNoResult::NetworkError); });

    Log::info("Initializing ToS dialog");
    const auto dialog = std::make_shared<TosDialog>(m_session, "");
    const auto dismissed = [this, callback](TosDialog::TosState state) {
        Log::info("ToS dialog result: " + std::string(Base::enumName(state)));
        if (state == TosDialog::TosState::TosStateAccepted) return VerifyTerms(callback);
        // A state other than accepted and not accepted goes out as a network error, so that No is
        // kept for a refusal.
        callback(state == TosDialog::TosState::TosStateNotAccepted ? YesNoResult::No : YesNoResult::NetworkError);
    };
    // Terms that were accepted earlier need no dialog. Otherwise the lambda's share of the dialog
    // keeps it alive until it can be shown.
    const auto initialized = [dialog, callback, dismissed](TosDialog::TosState state) {
        Log::info("ToS dialog initialized with state: " + std::string(Base::enumName(state)));
        const bool isAccepted = state == TosDialog::TosState::TosStateAccepted;
        Player::Instance()->LocalData().isConsentGiven = isAccepted;
        if (isAccepted) return callback(YesNoResult::Yes);
        Log::info("Showing ToS dialog");
        dialog->Show(dismissed);
    };
    // A code other than NetworkError is logged as an error and ends the request. A network error
    // with showNetworkError false counts as Yes, so a quiet check does not hold the player up.
    // With true, the popup comes and the dialog starts again, still with true, so the callback
    // waits until a try ends in another way.
    const auto failed = [this, callback, showNetworkError](TosDialog::ErrorCode code, const std::string& message) {
        if (code != TosDialog::ErrorCode::NetworkError) {
            Log::error("Failed to initialize ToS dialog, code " + std::string(Base::enumName(code)) + ": " + message);
            return callback(YesNoResult::NetworkError);
        }
        Log::info("Consent initialize network error");
        if (!showNetworkError) return callback(YesNoResult::Yes);
        const auto again = [this, callback] { ShowTermsOfServiceDialog(callback, true); };
        Kesmar::RunCoroutine(object(), CoAfterNetworkError(again));
    };
    dialog->Initialize(initialized, failed);
}

// The player has accepted, but that counts only when the backend has it.
void SessionManager::VerifyTerms(YesNoCallback callback) {
    // Reached both when the answer is not Yes and when the request fails. The player sees the
    // network error popup and then goes through the terms again, while the callback stays
    // unanswered.
    const auto askAgain = [this, callback] {
        const auto again = [this, callback] { ShowTermsOfServiceDialog(callback, true); };
        Kesmar::RunCoroutine(object(), CoAfterNetworkError(again));
    };
    const auto arrived = [callback, askAgain](const std::vector<Consents::Consent>& consents) {
        // A consent missing from the list gives nullopt, which is not equal to Yes, so it counts
        // as not verified.
        const bool isVerified = AnswerTo(Core::Wire::Terms::Id, consents) == Consents::Answer::Yes;
        Log::info(std::string("ToS verified: ") + (isVerified ? "True" : "False"));
        Player::Instance()->LocalData().isConsentGiven = isVerified;
        isVerified ? callback(YesNoResult::Yes) : askAgain();
    };
    RefreshConsents("", arrived, [askAgain](Consents::ErrorCode code, const std::string&) {
        Log::info("ToS verification failed due to error: " + std::string(Base::enumName(code)));
        askAgain();
    });
}

// The erasure

void SessionManager::ShowErasureDialog(YesNoCallback callback, bool showNetworkError) {
    using Velcor::ErasureDialog;
    if (!ErasureDialog::IsSupported()) {
        Log::warning("Erasure dialog not supported on this platform, skipping");
        // Yes lets the caller go on, as it does when no erasure is scheduled.
        return callback(YesNoResult::Yes);
    }
    if (!m_session) return Later([callback] { callback(YesNoResult::NetworkError); });

    Log::info("Showing account erasure");
    const auto dialog = std::make_shared<ErasureDialog>(m_session, "");
    const auto dismissed = [dialog, callback] {
        dialog->Dispose();
        if (dialog->IsErased()) {
            // The restart takes the place of the answer: the callback is not called on this path,
            // so a caller must not count on hearing back.
            Player::Instance()->RestartSession(AccountAction::None);
            return;
        }
        Log::info("Account erasure dismissed");
        Player::Instance()->LocalData().isScheduledForErasure = false;
        callback(YesNoResult::Yes);
    };
    const auto scheduled = [dialog, dismissed] {
        // Set before the dialog shows, so the flag is already there if the player leaves with the
        // dialog open.
        Player::Instance()->LocalData().isScheduledForErasure = true;
        Log::info("Account erasure dialog initialized");
        dialog->Show(dismissed);
    };
    const auto failed = [=, this](ErasureDialog::ErrorCode code, const std::string& message) {
        dialog->Dispose();
        // A reference into the local data: cleared when nothing is scheduled, and read when the
        // network fails.
        bool& isScheduled = Player::Instance()->LocalData().isScheduledForErasure;
        if (code == ErasureDialog::ErrorCode::NotScheduledError) {
            Log::info("No erasure scheduled");
            isScheduled = false;
            return callback(YesNoResult::Yes);
        }
        if (code != ErasureDialog::ErrorCode::NetworkError) {
            Log::error("Failed to initialize erasure dialog, code " + std::string(Base::enumName(code)) + ": " +
                       message);
            return callback(YesNoResult::NetworkError);
        }
        Log::info("Erasure initialize network error");
        // Without a connection the last known state decides: if isScheduledForErasure is true the
        // answer is No, if it is false the answer is Yes.
        if (!showNetworkError) return callback(isScheduled ? YesNoResult::No : YesNoResult::Yes);
        const auto again = [this, callback] { ShowErasureDialog(callback, true); };
        Kesmar::RunCoroutine(object(), CoAfterNetworkError(again));
    };
    dialog->Initialize(scheduled, failed);
}

// Consents

void SessionManager::OpenPrivacyWeb() {
    if (m_session) Velcor::PrivacyWeb::Open(*m_session, Kesmar::UI::Localizer::Instance()->CurrentLocale());
}

void SessionManager::RefreshConsents(const std::string& locale, Consents::GetConsentsSuccessCallback callback,
                                     Consents::ErrorCallback failureCallback) {
    // Calls are merged: the first one starts the request, and those that come while it runs just
    // join the list and get the answer for the first caller's locale. Three calls in a row make
    // one GetConsents, whose answer goes to all three.
    m_waitingForConsents.emplace_back(std::move(callback), std::move(failureCallback));
    if (m_waitingForConsents.size() > 1) return;

    const auto arrived = [this](const std::vector<Consents::Consent>& consents) {
        const auto offers = AnswerTo(PERSONALIZED_OFFER_ID, consents), sale = AnswerTo(SELL_PERSONAL_INFO_ID, consents);
        // Offers that are not yet answered are allowed, but a consent missing from the list hides
        // them, because nullopt equals neither value.
        m_canShowPersonalizedOffers = offers == Consents::Answer::NotAnswered || offers == Consents::Answer::Yes;
        // The consent must be listed. NotAnswered then counts as allowed, and No as refused.
        m_canSellPersonalInfo = sale && sale != Consents::Answer::No;
        // The list is emptied before the callbacks run. One that calls RefreshConsents again thus
        // starts a new request, and does not add to the list being walked. Either callback of a
        // pair may be empty.
        for (const auto& waiting : std::exchange(m_waitingForConsents, {})) {
            if (waiting.first) Engine::guarded([&] { waiting.first(consents); });
        }
    };
    const auto failed = [this](Consents::ErrorCode code, const std::string& message) {
        if (code == Consents::ErrorCode::NetworkError) {
            Log::info("Failed to get consents due to a network error: " + message);
        } else {
            Log::error("Failed to get consents, error code: " + std::string(Base::enumName(code)) + "\n" + message);
        }
        // Without an answer the offers stay hidden until a later request succeeds.
        m_canShowPersonalizedOffers = false;
        for (const auto& waiting : std::exchange(m_waitingForConsents, {})) {
            if (waiting.second) Engine::guarded([&] { waiting.second(code, message); });
        }
    };
    // The caller is already in the list, so the failure has to run to empty it. Otherwise later
    // calls would join a request that was never sent.
    if (!m_consents) return Later([failed] { failed(Consents::ErrorCode::NetworkError, OfflineText); });
    m_consents->GetConsents(locale, arrived, failed);
}

void SessionManager::UpdateConsentAnswer(const std::string& id, const std::string& version, Consents::Answer answer,
                                         Consents::UpdateAnswerSuccessCallback callback,
                                         Consents::ErrorCallback failureCallback) {
    if (!m_consents) return Later([=] { failureCallback(Consents::ErrorCode::NetworkError, OfflineText); });
    // Updates are not merged as the requests above are, and they leave the two flags as they were
    // until the next RefreshConsents.
    m_consents->UpdateAnswer(id, version, answer, std::move(callback), std::move(failureCallback));
}

} // namespace Dunmere
