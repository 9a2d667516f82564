/*
 * Asks whether to unlink the account, then does the work without the popup. Disconnect gathers the
 * content's settings in a Disconnection, closes and starts it. Start needs an initialized session
 * and otherwise offers a retry; Finish shows a popup with the result, and only when that one
 * closes does "OnDisconnected" or "OnFailed" run.
 */
#include "client/online/accounts/account_disconnect_popup.h"

#include "client/data/player.h"
#include "client/framework/views/popup_host.h"
#include "client/online/accounts/account_login_popup.h"
#include "client/online/accounts/network_provider_manager.h"
#include "client/online/session/session_manager.h"
#include "client/online/sync/game_server_request_policy.h"

namespace Dunmere {

namespace {

// What the popup was asked for; the work goes on after it has closed.
struct Disconnection {
    AccountType accountType;
    bool shouldRestartSession;
    Kesmar::Value onDisconnected, onFailed;

    void Start() const {
        const auto session = SessionManager::Instance();
        if (session->IsSessionInitialized()) {
            // Captures a copy of the whole struct, because the one in Disconnect is a local that
            // may be gone when the answer comes.
            return session->DisconnectAccount(shouldRestartSession, [*this](bool isDone) { Finish(isDone); });
        }
        // A retry checks the session afresh and may end up here again. A refusal counts as a
        // failed disconnect, so "OnFailed" is still reached.
        GameServerRequestPolicy::ShowNetworkErrorPopup([*this](bool retry) { retry ? Start() : Finish(false); });
    }

    void Finish(bool isDisconnected) const {
        if (isDisconnected) {
            Kesmar::UI::PopupHost::Show<AccountLoginPopup>()->onClose.push_back([*this] { onDisconnected.Run(); });
        } else {
            const auto popup = NetworkErrorPopup::Show(NetworkErrorPopup::Message::DisconnectError, accountType);
            popup->onClose.push_back([*this] { onFailed.Run(); });
        }
    }
};

} // namespace

void AccountDisconnectPopup::SetContent(std::optional<Kesmar::ContentTable> content) {
    Popup::SetContent(std::move(content));
    // The player's own account stands in when the content names none.
    m_accountType = GetContentValue("accountType", Player::Instance()->AccountType());
    if (m_accountType == AccountType::None) {
        Engine::Log::error("Showed account disconnect when no account is connected");
        // There is nothing to unlink, so the popup closes by itself, without running "OnCanceled".
        return Close();
    }
    SetTagContent("connectedNetwork", NetworkNameKey(m_accountType));
}

void AccountDisconnectPopup::Disconnect() {
    // Read before Close, so that the work no longer depends on the popup or its content.
    const Disconnection disconnection{m_accountType, GetContent<bool>("shouldRestartSession"),
                                      GetContent<Kesmar::Value>("OnDisconnected"),
                                      GetContent<Kesmar::Value>("OnFailed")};
    Close();
    disconnection.Start();
}

void AccountDisconnectPopup::Cancel() {
    RunCallback("OnCanceled");
    Close();
}

} // namespace Dunmere
