/*
 * Turns a kind of failure into the content of a popup and, while the popup is open, finds out what
 * is wrong with the connection. A table maps each kind to text keys and flags, GetMessageContent
 * translates an entry into a content table, and Show hands that to the popup host. SetContent then
 * starts a diagnosis with the NetworkStatus object, if there is one, and its code appears once the
 * pings are over.
 */
#include "client/online/sync/network_error_popup.h"

#include "base/fields.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/views/popup_host.h"
#include "client/online/sync/network_status.h"

#include <map>
#include <stdexcept>

namespace Dunmere {

using Kesmar::ContentTable;

namespace {

// The texts are keys.
struct NetworkMessage {
    const char* title;
    const char* message;
    const char* confirm = nullptr;
    bool asksToRetry = false; // with "yes" and "no"
    // Unset differs from false: the key is then missing from GetMessageContent's table. Show fills
    // in false for it, and SetContent treats a missing key the same way.
    std::optional<bool> canRetry{};
    bool liesAboveAll = true;
    bool namesNetwork = false;
};

const std::map<NetworkErrorPopup::Message, NetworkMessage>& NetworkMessages() {
    using enum NetworkErrorPopup::Message;
    constexpr const char *Title = "MESSAGES/connectionErrorTitle", *Text = "MESSAGES/connectionErrorMessage",
                         *Again = "MESSAGES/connectionErrorConfirm", *Download = "ASSET_DOWNLOAD/downloadTitle";
    // A question has two buttons, whose texts GetMessageContent adds, so no confirm text is set
    // here.
    const auto question = [](const char* title, const char* message) {
        return NetworkMessage{.title = title, .message = message, .asksToRetry = true, .canRetry = true};
    };
    const auto ofAccount = [](const char* title, const char* message) {
        return NetworkMessage{.title = title, .message = message, .liesAboveAll = false, .namesNetwork = true};
    };
    // Built on the first call and kept for the rest of the run, so references to its entries stay
    // valid.
    static const std::map<NetworkErrorPopup::Message, NetworkMessage> messages = {
        {ConnectionError, {.title = Title, .message = Text, .confirm = Again, .canRetry = false}},
        {ConnectionErrorWithRetry, question(Title, Text)},
        {DeviceTimeError, {.title = Title, .message = "MESSAGES/connectionDeviceTimeErrorMessage", .confirm = Again}},
        {VelcorPurchaseTimeout,
         {.title = "MESSAGES/velcorPurchaseTimeoutTitle",
          .message = "MESSAGES/velcorPurchaseTimeoutMessage",
          .confirm = "MESSAGES/velcorPurchaseTimeoutConfirm",
          .canRetry = false}},
        {PurchaseSyncError, question("MESSAGES/purchaseSyncErrorTitle", "MESSAGES/purchaseSyncErrorMessage")},
        {LevelPackDownloadError, question(Download, "ASSET_DOWNLOAD/levelPackMessage")},
        {ChapterDownloadError,
         {.title = Download, .message = "ASSET_DOWNLOAD/chapterMessage", .confirm = Again, .canRetry = true}},
        {AccountConnectionError,
         {.title = "ACCOUNT/connectionErrorTitle",
          .message = "ACCOUNT/connectionErrorMessage",
          .confirm = "ACCOUNT/connectionErrorConfirm",
          .liesAboveAll = false}},
        {SignInCancel, ofAccount("ACCOUNT/signInCancelTitle", "ACCOUNT/signInCancelMessage")},
        {SignInError, ofAccount("ACCOUNT/signInErrorTitle", "ACCOUNT/signInErrorMessage")},
        {DisconnectError, ofAccount("ACCOUNT/disconnectFailedTitle", "ACCOUNT/disconnectFailedMessage")},
    };
    return messages;
}

} // namespace

std::optional<ContentTable> NetworkErrorPopup::GetMessageContent(Message kind, AccountType accountType) {
    const auto found = NetworkMessages().find(kind);
    if (found == NetworkMessages().end()) return std::nullopt;
    const NetworkMessage& message = found->second;
    ContentTable content{{"title", message.title},
                         {"message", message.message},
                         {"overrideSortingLayer", std::string(Kesmar::UI::PopupHost::CriticalLayer)}};
    if (message.confirm) content["confirm"] = message.confirm;
    if (message.asksToRetry) {
        content["yes"] = "MESSAGES/connectionErrorConfirm";
        content["no"] = "MESSAGES/connectionErrorCancel";
    }
    if (message.canRetry) content["canRetry"] = *message.canRetry;
    if (message.liesAboveAll) content["sortingOrder"] = 20000;
    // The enumerator's name becomes the end of the key, so renaming one in AccountType changes
    // which text is looked up.
    if (message.namesNetwork) content["network"] = "ACCOUNT/Networks/" + std::string(Base::enumName(accountType));
    return content;
}

Ref<NetworkErrorPopup> NetworkErrorPopup::Show(Message kind, AccountType accountType) {
    std::optional<ContentTable> content = GetMessageContent(kind, accountType);
    // A number cast to Message that has no entry ends here, while GetMessageContent leaves the
    // decision to its caller.
    if (!content) throw std::runtime_error("Missing network error popup content: " + Kesmar::Value(kind).ToText());
    if (!content->Find("canRetry")) (*content)["canRetry"] = false;
    return Kesmar::UI::PopupHost::Show<NetworkErrorPopup>(*content);
}

void NetworkErrorPopup::SetContent(std::optional<ContentTable> content) {
    // The base class comes first, since GetContent below has to read the new content.
    MessagePopup::SetContent(std::move(content));
    SetTagContent("canRetry", GetContent<bool>("canRetry")); // content that does not say it gets the one button
    const auto status = Engine::find<NetworkStatus>();
    SetTagContent("showSpinner", bool(status));
    // Without a NetworkStatus the popup works as usual, with neither spinner nor code.
    if (!status) return;
    // The automatic loop reads this flag before each round and ends. Nothing in this class sets it
    // again when the popup closes.
    status->RunPingAutomatically = false;
    // CoPingServer reads this flag, so it has to be set before the diagnosis starts. It stays set,
    // and later pings probe the outside addresses too.
    status->RunDiagnosticPings = true;
    Kesmar::RunCoroutine(object(), CoDiagnose(status));
}

Task NetworkErrorPopup::CoDiagnose(Ref<NetworkStatus> status) {
    // The code is read after this wait, so that it holds the fresh results and not those from
    // before the failure.
    co_yield Kesmar::RunCoroutine(object(), status->CoPingServer());
    SetTagContent("showSpinner", false);
    SetTagContent("errorCode", status->GetEncodedState());
}

void NetworkErrorPopup::Retry() {
    // The callback runs before the popup closes, so its effects are in place when a task that
    // waits for the popup goes on.
    RunCallback("OnRetry");
    Close();
}

void NetworkErrorPopup::Cancel() {
    RunCallback("OnCancel");
    Close();
}

} // namespace Dunmere
