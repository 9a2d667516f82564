/*
 * Fetches consent texts, sends the player's answers, and opens the privacy page in the browser.
 * Requests go through the service's Call with failures reduced to three codes, while the page
 * needs only the session's server address. Privacy steps are logged through the static entry of
 * Analytics, so no instance has to be passed in.
 */
#include "client/online/backend/consents.h"

#include "base/pack/crypto.h"
#include "client/online/backend/backend_analytics.h"
#include "client/online/backend/session.h"
#include "engine/device/browser.h"

namespace Velcor {

void LogPrivacyEvent(const char* event, Core::Wire::Texts parameters) {
    // Overwrites a "gdpr_event" that the caller may have put in.
    parameters["gdpr_event"] = event;
    Analytics::LogOwn("gdpr_api", std::move(parameters));
}

static auto AsConsentError(Consents::ErrorCallback error) {
    return [error = std::move(error)](const RequestFailure& why) {
        using enum Consents::ErrorCode;
        error(why.Choose(NetworkError, InvalidParameters, OtherError), why.message);
    };
}

void Consents::GetConsents(const std::string& locale, GetConsentsSuccessCallback success, ErrorCallback error) {
    Require(success, error);
    Call(
        Core::Wire::GetConsents{BackendLocale(locale)},
        [success](const Core::Wire::ConsentList& list) { success(list.consents); }, AsConsentError(error));
}

void Consents::UpdateAnswer(const std::string& id, const std::string& version, Answer answer,
                            UpdateAnswerSuccessCallback success, ErrorCallback error) {
    Require(success, error);
    // Logged only after the backend has accepted the answer, so a failed update leaves no event.
    const auto stored = [id, version, answer, success](const Core::Wire::Done&) {
        LogPrivacyEvent("consent_answer_updated",
                        {{"id", id}, {"version", version}, {"answer", std::string(Core::Wire::AnswerText(answer))}});
        success();
    };
    Call(Core::Wire::AnswerConsent{id, version, answer}, stored, AsConsentError(error));
}

// Keeps ASCII letters, digits and hyphens and turns any other byte into % and its hex code: "a b"
// becomes "a%20b". A letter of several UTF-8 bytes gives several such codes.
static std::string EscapedForAddress(std::string_view text) {
    std::string escaped;
    for (const char c : text) {
        const bool isPlain = (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '-';
        escaped += isPlain ? std::string(1, c) : "%" + Base::Pack::hex({&c, 1});
    }
    return escaped;
}

void PrivacyWeb::Open(const Session& session, const std::string& locale, const Core::Wire::Texts& arguments) {
    std::string address = session.Parameters().ServerUrl + Core::Wire::PagesPath +
                          "privacy?locale=" + EscapedForAddress(BackendLocale(locale));
    // Names and values are escaped separately, so an & or = inside them cannot be taken for a
    // separator.
    for (const auto& [name, value] : arguments)
        address += "&" + EscapedForAddress(name) + "=" + EscapedForAddress(value);
    Engine::Browser::open(address);
}

} // namespace Velcor
