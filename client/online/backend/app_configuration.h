#pragma once

#include "client/online/backend/async_service.h"

#include <cstdint>
#include <functional>
#include <string>

namespace Velcor {

// Fetches the configuration that the backend has for this app. One whose signature fails is never handed on.
class AppConfiguration : public SessionService {
public:
    enum class ErrorCode : std::int32_t {
        ErrorSignatureMismatch = 0,
        ErrorOther = 1,
        ErrorInvalidParameters = 2,
        ErrorNetwork = 3,
    };
    using SuccessCallback = std::function<void(const std::string& json)>;
    using ErrorCallback = std::function<void(ErrorCode, const std::string& message)>;

    explicit AppConfiguration(const std::shared_ptr<Session>& session)
        : SessionService("Velcor.AppConfiguration", session) {}

    void Fetch(SuccessCallback success, ErrorCallback error);
    const std::string& Signature() const { return m_signature; } // of the last one

private:
    std::string m_signature;
};
BOOST_DESCRIBE_ENUM(AppConfiguration::ErrorCode, ErrorSignatureMismatch, ErrorOther, ErrorInvalidParameters,
                    ErrorNetwork)

} // namespace Velcor
