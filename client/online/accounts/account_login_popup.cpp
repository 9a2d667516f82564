/*
 * Signs the player in with a network, and tells which one is linked. The three sign-in buttons all
 * lead to Authenticate, which hides the popup, switches the back key off and passes the network's
 * manager to the session. Success runs "OnConnect" and closes the popup; failure shows it again.
 * m_isConnecting keeps a second attempt out and tells OnDestroy whether the back key is still to
 * be given back. AccountLoginPopup merely fills in texts.
 */
#include "client/online/accounts/account_login_popup.h"

#include "base/fields.h"
#include "client/data/player.h"
#include "client/framework/input/input_manager.h"
#include "client/framework/localization/localizer.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/online/accounts/apple_sign_in_manager.h"
#include "client/online/accounts/facebook_manager.h"
#include "client/online/accounts/google_sign_in_manager.h"
#include "client/online/session/session_manager.h"
#include "client/online/startup/velcor_login_system.h"
#include "client/online/sync/game_server_request_policy.h"

namespace Dunmere {

using Facebook::FacebookManager;
using Highfold::GoogleSignInManager;

void AccountLoginInfoPopup::SetContent(std::optional<Kesmar::ContentTable> content) {
    Popup::SetContent(std::move(content));
    SetTagContent("signInWithAppleAvailable", AppleSignInManager::Instance()->IsNetworkAvailable());
    SetTagContent("signInWithFacebookAvailable", FacebookManager::Instance()->IsNetworkAvailable());
    SetTagContent("signInWithGoogleAvailable", GoogleSignInManager::Instance()->IsNetworkAvailable());
}

// A connect that ends in a restart of the session reports neither success nor failure.
void AccountLoginInfoPopup::OnDestroy() {
    // With no connect of its own under way the back key may be held off by another popup, and
    // clearing it here would release it too early.
    if (m_isConnecting) SetConnecting(false);
    Popup::OnDestroy();
}

void AccountLoginInfoPopup::SetConnecting(bool isConnecting) {
    m_isConnecting = isConnecting;
    if (const auto input = Kesmar::Managers::InputManager::Instance()) input->DisableBackButton = isConnecting;
}

void AccountLoginInfoPopup::SignInWithFacebook() { Authenticate(*FacebookManager::Instance()); }
void AccountLoginInfoPopup::SignInWithApple() { Authenticate(*AppleSignInManager::Instance()); }
void AccountLoginInfoPopup::SignInWithGoogle() { Authenticate(*GoogleSignInManager::Instance()); }
void AccountLoginInfoPopup::OpenPrivacy() { SessionManager::Instance()->OpenPrivacyWeb(); }

void AccountLoginInfoPopup::Cancel() {
    RunCallback("OnCancel");
    Close();
}

void AccountLoginInfoPopup::Authenticate(INetworkProviderManager& manager) {
    if (m_isConnecting) return;
    const Ref popup = this;
    if (!VelcorLoginSystem::Instance()->DependencyManager().IsSystemInitialized()) {
        // Nothing has been hidden or switched off at this point, so a player who declines the
        // retry finds the popup as it was.
        GameServerRequestPolicy::ShowNetworkErrorPopup([popup, &manager](bool retry) {
            // Starts from the top, so a login system that is still not ready brings the error
            // popup up again. It is handed to Invoke instead of being run inside the error popup's
            // callback.
            const auto again = [popup, &manager] { popup->Authenticate(manager); };
            if (retry && popup) Kesmar::Invoke(popup->object(), again, 0);
        });
        return;
    }

    const auto succeeded = [popup] {
        Engine::Log::info("AccountLoginInfoPopup.Authenticate() success");
        // The popup may have been destroyed while the network was answering; the failure callback
        // checks for the same reason.
        if (!popup) return;
        popup->SetConnecting(false);
        popup->RunCallback("OnConnect");
        // Asked a second time because "OnConnect" may itself have destroyed the popup.
        if (popup) popup->Close();
    };
    const auto failed = [popup] {
        Engine::Log::info("AccountLoginInfoPopup.Authenticate() failure");
        if (!popup) return;
        popup->object()->setActive(true);
        popup->SetConnecting(false);
    };
    // Both steps come before the call: if an answer arrived before ConnectAfterLogin returned,
    // taking them afterwards would leave the popup hidden and the back key off for good.
    SetConnecting(true);
    object()->setActive(false);
    SessionManager::Instance()->ConnectAfterLogin(manager, succeeded, failed,
                                                  GetContentValue("entryPoint", Analytics::LoginEntryPoint::Settings));
}

void AccountLoginPopup::SetContent(std::optional<Kesmar::ContentTable> content) {
    Popup::SetContent(std::move(content));
    // An account type in the content goes before the player's present one.
    const AccountType type = GetContentValue("accountType", Player::Instance()->AccountType());
    SetTagContent("currentNetwork", Kesmar::UI::Localizer::Localize(NetworkNameKey(type)));
    // With a network linked, the template's own title and message stand; without one, both are
    // replaced.
    if (type != AccountType::None) return;
    SetTagContent("title", "ACCOUNT/disconnectedTitle");
    SetTagContent("message", "ACCOUNT/disconnectedMessage");
}

} // namespace Dunmere
