#pragma once

#include "client/common.h"
#include "client/data/account_type.h"
#include "client/framework/views/popup.h"

namespace Dunmere {

// Asks whether the linked network is to be unlinked. Its content may hold the "accountType", the flag
// "shouldRestartSession", and the actions "OnDisconnected", "OnCanceled" and "OnFailed".
class AccountDisconnectPopup : public Kesmar::UI::Popup {
public:
    void SetContent(std::optional<Kesmar::ContentTable> content) override;

    void Disconnect();
    void Cancel();

private:
    AccountType m_accountType = AccountType::None;

    BOOST_DESCRIBE_CLASS(AccountDisconnectPopup, (Kesmar::UI::Popup), (Disconnect, Cancel), (), ())
};

} // namespace Dunmere
