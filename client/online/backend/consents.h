#pragma once

#include "client/online/backend/async_service.h"
#include "core/wire/privacy.h"

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

namespace Velcor {

// What the player is asked to agree to, and their answers.
class Consents : public SessionService {
public:
    using Consent = Core::Wire::Consent;
    using Section = Core::Wire::ConsentSection;
    using Answer = Core::Wire::ConsentAnswer;
    enum class ErrorCode : std::int32_t { NetworkError = 0, InvalidParameters = 1, OtherError = 2 };
    using GetConsentsSuccessCallback = std::function<void(const std::vector<Consent>&)>;
    using UpdateAnswerSuccessCallback = std::function<void()>;
    using ErrorCallback = std::function<void(ErrorCode, const std::string& message)>;

    explicit Consents(const std::shared_ptr<Session>& session) : SessionService("Velcor.Consents", session) {}

    // An empty locale is the device's.
    void GetConsents(const std::string& locale, GetConsentsSuccessCallback success, ErrorCallback error);
    void UpdateAnswer(const std::string& id, const std::string& version, Answer answer,
                      UpdateAnswerSuccessCallback success, ErrorCallback error);
};
BOOST_DESCRIBE_ENUM(Consents::ErrorCode, NetworkError, InvalidParameters, OtherError)

class PrivacyWeb {
public:
    // Shows the backend's page in the browser. The address says nothing of the player.
    static void Open(const Session& session, const std::string& locale, const Core::Wire::Texts& arguments = {});
};

// Tells analytics of a step in these matters.
void LogPrivacyEvent(const char* event, Core::Wire::Texts parameters = {});

} // namespace Velcor
