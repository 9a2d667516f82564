#pragma once

#include "client/common.h"
#include "client/framework/views/popup.h"
#include "client/online/backend/consents.h"
#include "client/online/backend/tos_dialog.h"

#include <functional>
#include <memory>
#include <string>

namespace Dunmere {

// Asks for the consent to the terms of service in the game's own look; `Velcor::TosDialog` does so in the device's.
// It closes only when the backend has the answer.
class ConsentPopup : public Kesmar::UI::Popup {
public:
    // The terms, ready to be shown.
    struct TosConsent {
        TosConsent(const Velcor::Consents::Consent& consent, std::string locale);

        std::string Version;
        Velcor::Consents::Answer Answer;
        std::string Locale, Title, Body, AcceptButton, InfoButton, InfoUrl;
    };

    static void Initialize(std::function<void(std::shared_ptr<TosConsent>)> callback,
                           Velcor::TosDialog::ErrorCallback failureCallback);
    static Ref<ConsentPopup> Show(const std::shared_ptr<TosConsent>& tos,
                                  std::function<void(Velcor::Consents::Answer)> callback);

    void Accept();
    void OpenInfo();

private:
    BOOST_DESCRIBE_CLASS(ConsentPopup, (Kesmar::UI::Popup), (Accept, OpenInfo), (), ())
};

} // namespace Dunmere
