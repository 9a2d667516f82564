/*
 * Fetches the app's configuration, checks its signature, decodes it from Base64 and hands the JSON
 * on. Request failures and damaged text both go through `failed`, which maps them to this
 * service's error codes.
 */
#include "client/online/backend/app_configuration.h"

#include "base/pack/crypto.h"
#include "client/online/backend/session.h"
#include "core/wire/delivery.h"
#include "engine/log/log.h"

namespace Velcor {

void AppConfiguration::Fetch(SuccessCallback success, ErrorCallback error) {
    using enum ErrorCode;
    using Request = Core::Wire::GetConfiguration;
    Require(success, error);
    const auto failed = [error](const RequestFailure& why) {
        if (why.kind != RequestFailure::Kind::Unreadable) {
            return error(why.Choose(ErrorNetwork, ErrorInvalidParameters, ErrorOther), why.message);
        }
        Engine::Log::warning("Parsing configuration failed: " + why.message);
        error(ErrorOther, "Parse error");
    };
    const auto answered = [this, success, error, failed](const Request::Answer& answer) {
        // The session may have ended while the request was under way, and without it the signature
        // cannot be computed.
        const auto session = LiveSession();
        if (!session) return failed(RequestFailure::Disposed());
        // The signature covers the text as sent, so it is checked before decoding. The comparison
        // takes constant time, so its duration does not tell how much matched.
        if (!Base::Pack::equalInConstantTime(answer.signature,
                                             session->Signature(Request::Path, answer.configuration))) {
            return error(ErrorSignatureMismatch, "Signature didn't match");
        }
        std::string json;
        try {
            json = Base::Pack::fromBase64(answer.configuration);
        } catch (const Base::Pack::Error& damage) {
            return failed(RequestFailure::Unreadable(damage.what()));
        }
        // Stored before `success` runs, so the callback can already read `Signature`. A rejected
        // answer leaves the former one in place.
        m_signature = answer.signature;
        success(json);
    };
    Call(Request(), answered, failed);
}

} // namespace Velcor
