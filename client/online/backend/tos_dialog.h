#pragma once

#include "client/online/backend/async_service.h"
#include "client/online/backend/consents.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>

namespace Velcor {

// Asks for the consent to the terms of service, in a dialog of the device. It is made for one showing.
class TosDialog : public AsyncService {
public:
    enum class TosState : std::int32_t { TosStateUnknown = 0, TosStateNotAccepted = 1, TosStateAccepted = 2 };
    enum class ErrorCode : std::int32_t { NetworkError = 0, OtherError = 1 };
    using InitSuccessCallback = std::function<void(TosState)>;
    using DialogDismissedCallback = std::function<void(TosState)>;
    using ErrorCallback = std::function<void(ErrorCode, const std::string& message)>;

    TosDialog(const std::shared_ptr<Session>& session, const std::string& locale); // empty: the device's

    void Initialize(InitSuccessCallback success, ErrorCallback error);
    // Accepted is what the player has pressed, even when the backend could not be told. Unknown: it was not shown.
    void Show(DialogDismissedCallback dismissed);

private:
    struct Terms {
        std::string Title, Body, ButtonTos, UrlTos, ButtonAccept, Version;
        Consents::Answer Answer = Consents::Answer::NotAnswered;
    };

    void OnDispose() override;
    static Terms TermsOf(const Consents::Consent& consent);
    TosState State() const;
    void Accept(DialogDismissedCallback dismissed);
    void Deliver(DialogDismissedCallback dismissed, TosState state);

    const std::string m_locale;
    const std::shared_ptr<Consents> m_consents;
    std::optional<Terms> m_terms; // once initialised
    int m_dialog = 0;             // while it is open
    // The open dialog owns it: it may hold this object, which would then never go.
    std::weak_ptr<DialogDismissedCallback> m_dismissed;
};
BOOST_DESCRIBE_ENUM(TosDialog::TosState, TosStateUnknown, TosStateNotAccepted, TosStateAccepted)
BOOST_DESCRIBE_ENUM(TosDialog::ErrorCode, NetworkError, OtherError)

} // namespace Velcor
