#pragma once

#include "client/common.h"
#include "client/data/account_type.h"
#include "client/framework/views/message_popup.h"

#include <optional>

namespace Dunmere {

class NetworkStatus;

// Tells the player of a failure of the network or of an account, with a code for the support below it.
// Its content may hold the actions "OnRetry" and "OnCancel", and the flag "backgroundVisible".
class NetworkErrorPopup : public MessagePopup {
public:
    enum class Message : int {
        ConnectionError = 0,
        ConnectionErrorWithRetry = 1,
        DeviceTimeError = 2,
        VelcorPurchaseTimeout = 3,
        PurchaseSyncError = 4,
        LevelPackDownloadError = 5,
        ChapterDownloadError = 6,
        AccountConnectionError = 7,
        SignInCancel = 8,
        SignInError = 9,
        DisconnectError = 10
    };
    BOOST_DESCRIBE_NESTED_ENUM(Message, ConnectionError, ConnectionErrorWithRetry, DeviceTimeError,
                               VelcorPurchaseTimeout, PurchaseSyncError, LevelPackDownloadError, ChapterDownloadError,
                               AccountConnectionError, SignInCancel, SignInError, DisconnectError)

    static std::optional<Kesmar::ContentTable> GetMessageContent(Message kind,
                                                                 AccountType accountType = AccountType::None);
    // Throws where there is no content for it.
    static Ref<NetworkErrorPopup> Show(Message kind, AccountType accountType = AccountType::None);

    void SetContent(std::optional<Kesmar::ContentTable> content) override;

    void Retry();
    void Cancel();

private:
    Task CoDiagnose(Ref<NetworkStatus> status);

    BOOST_DESCRIBE_CLASS(NetworkErrorPopup, (MessagePopup), (Retry, Cancel), (), ())
};

} // namespace Dunmere
