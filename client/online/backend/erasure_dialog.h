#pragma once

#include "client/online/backend/async_service.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

namespace Velcor {

// Tells the player that their account is about to be erased, and lets them call that off. It is made for one showing.
// Once it is disposed, no callback comes any more.
class ErasureDialog : public SessionService {
public:
    enum class ErrorCode : std::int32_t {
        NetworkError = 0,
        NotScheduledError = 1,
        AlreadyErasedError = 2,
        OtherError = 3,
    };
    using InitSuccessCallback = std::function<void()>; // an erasure is scheduled
    using DialogDismissedCallback = std::function<void()>;
    using ErrorCallback = std::function<void(ErrorCode, const std::string& message)>;

    ErasureDialog(const std::shared_ptr<Session>& session, const std::string& locale); // empty: the device's

    static bool IsSupported();
    void Initialize(InitSuccessCallback success, ErrorCallback error);
    void Show(DialogDismissedCallback dismissed);
    bool IsErased() const { return m_isErased; }

private:
    void OnDispose() override;
    void Cancel(DialogDismissedCallback dismissed);
    template<class... Arguments>
    std::function<void(Arguments...)> UnlessDisposed(std::function<void(Arguments...)> callback);

    const std::string m_locale;
    std::int64_t m_scheduledTime = 0; // in seconds since 1970; 0 until it is initialised
    bool m_isErased = false;
    int m_dialog = 0; // while it is open
};
BOOST_DESCRIBE_ENUM(ErasureDialog::ErrorCode, NetworkError, NotScheduledError, AlreadyErasedError, OtherError)

} // namespace Velcor
