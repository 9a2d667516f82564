/*
 * Fills the settings popup and answers its buttons. Init draws the account and the reminder
 * switch, wires four of the buttons and hides what the environment or the help desk cannot offer.
 * The popups for signing in and disconnecting call UpdateAccountState back, so the account buttons
 * follow the player's data. The reminder setting lives in the player's local data:
 * ToggleNotifications changes it there, and SetNotificationButton redraws the switch from it.
 */
#include "client/services/helpdesk/settings_popup.h"

#include "client/data/player.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/views/popup_host.h"
#include "client/online/accounts/account_disconnect_popup.h"
#include "client/online/accounts/account_login_popup.h"
#include "client/online/accounts/network_provider_manager.h"
#include "client/online/backend/server_settings.h"
#include "client/online/session/session_manager.h"
#include "client/services/helpdesk/kesmar_help_desk.h"
#include "client/services/notifications/local_notification_manager.h"
#include "client/world/hud/credits_popup.h"
#include "client/world/level_tutorials/ftue.h"
#include "client/world/world_scene.h"
#include "engine/device/browser.h"

using Dunmere::Player;
using Dunmere::SessionManager;
using GameNotifications::LocalNotificationManager;
using Kesmar::UI::PopupHost;
using SettingsAction = Base::Callback<void()>;

// Time between switching reminders on and reading the setting once more.
static constexpr float NotificationCheckSeconds = 1;

void SettingsPopup::Init(Ref<PopupHost> host, Kesmar::ContentTable content) {
    Popup::Init(host, std::move(content));
    UpdateAccountState();
    SetNotificationButton();
    SetButton(m_creditsBtn, SettingsAction::of<&SettingsPopup::OnCreditPress>(this));
    SetButton(m_rightsBtn, SettingsAction::of<&SettingsPopup::OnRightsPress>(this));
    SetButton(m_ossBtn, SettingsAction::of<&SettingsPopup::OnOssPress>(this));
    SetButton(m_helpDeskBtn, SettingsAction::of<&SettingsPopup::OnShowSupport>(this));

    const bool hasServer = Player::Environment() != BuildInfo::Environment::Offline; // both pages are the server's
    m_rightsBtn->object()->setActive(hasServer);
    m_ossBtn->object()->setActive(hasServer);

    // Without a known login there is no customer ID to put into the text, so the text is switched
    // off instead.
    if (const auto session = SessionManager::Instance();
        session->LoginStatus != SessionManager::UserLoginStatus::Unknown) {
        m_customerTxt->SetArgument("id", session->GetCustomerID());
    } else {
        m_customerTxt->setEnabled(false);
    }
    m_versionTxt->SetArgument("version", BuildInfo::Get()->Version());

    // Leaves before Instance() is used, so the news check below runs only where there is a help
    // desk.
    if (!KesmarHelpDesk::IsHelpDeskAvailable()) return m_helpDeskBtn->object()->setActive(false);
    // The answer holds the blip and not this popup, and tests it before use, since the popup may
    // be gone by then. It only ever switches the blip on; OnShowSupport switches it off.
    KesmarHelpDesk::Instance()->CheckForNewMessages([blip = m_helpDeskNotificationBlip](bool hasNew) {
        if (blip && hasNew) blip->setActive(true);
    });
}

void SettingsPopup::OnDestroy() {
    Dunmere::FTUE::Restore("SettingsPopup");
    Popup::OnDestroy();
}

// Old listeners go first, so a second Init on the same popup still leaves one action for each
// press.
void SettingsPopup::SetButton(Ref<Engine::Button> button, SettingsAction action) {
    button->click.removeAll();
    button->click.add(std::move(action));
}

// The account

void SettingsPopup::UpdateAccountState() {
    const bool isAvailable = Player::Instance()->AnySignInAvailable();
    SetTagContent("signInEnabled", isAvailable);
    // With a sign-in available, SetAccountType shows exactly one of the two buttons. Without one,
    // both are hidden below, whatever the account is.
    if (isAvailable) return SetAccountType(Player::Instance()->AccountType());
    m_accountConnectButton->setActive(false);
    m_accountDisconnectButton->setActive(false);
}

void SettingsPopup::SetAccountType(Dunmere::AccountType accountType) {
    const bool isConnected = accountType != Dunmere::AccountType::None;
    // AccountType::None gives connect on and disconnect off; any other type gives the reverse.
    m_accountConnectButton->setActive(!isConnected);
    m_accountDisconnectButton->setActive(isConnected);
    SetTagContent("accountStateText",
                  isConnected ? "ACCOUNT/accountStateConnected" : "ACCOUNT/accountStateDisconnected");
    if (isConnected) SetTagContent("connectedNetwork", Dunmere::NetworkNameKey(accountType)); // its tag translates it
}

void SettingsPopup::SignIn() {
    const auto popup = PopupHost::Show<Dunmere::AccountLoginInfoPopup>(
        {{"entryPoint", Dunmere::Analytics::LoginEntryPoint::Settings}});
    // Runs however the login popup was closed, so the state is read afresh from the player and no
    // result has to be passed.
    popup->onClose.push_back(SettingsAction::of<&SettingsPopup::UpdateAccountState>(this));
}

void SettingsPopup::Disconnect() {
    PopupHost::Show<Dunmere::AccountDisconnectPopup>(
        {{"OnDisconnected", SettingsAction::of<&SettingsPopup::UpdateAccountState>(this)}});
}

// Reminders

void SettingsPopup::SetNotificationButton() {
    // The whole switch depends on the feature being enabled; the "off" picture depends on the
    // player's own setting.
    m_notificationButton->setActive(LocalNotificationManager::IsEnabledInVelcor());
    m_notificationToggle->setActive(!Player::Instance()->LocalData().localNotificationsEnabled);
}

void SettingsPopup::ToggleNotifications() {
    // A check left from an earlier press must not run into the new state. The exchange empties the
    // handle as it is stopped, so switching off leaves none behind.
    if (m_notificationEnabledCheckCo) Kesmar::StopCoroutine(object(), std::exchange(m_notificationEnabledCheckCo, {}));
    // A reference into the player's data: the flip is stored at once, and a later change of the
    // flag elsewhere is seen by SetNotificationButton.
    bool& isEnabled = Player::Instance()->LocalData().localNotificationsEnabled;
    isEnabled = !isEnabled;
    if (isEnabled) {
        // The switch is redrawn when the manager calls back, and the delayed check below looks at
        // the setting again after one second.
        LocalNotificationManager::Instance()->EnsureDeviceState(
            SettingsAction::of<&SettingsPopup::SetNotificationButton>(this));
        const auto check = [this] { CheckNotificationEnabled(); };
        m_notificationEnabledCheckCo = Kesmar::Invoke(object(), check, NotificationCheckSeconds);
    }
    // Redraws at once for both directions, without waiting for the device.
    SetNotificationButton();
}

// The device may have refused.
void SettingsPopup::CheckNotificationEnabled() {
    // ToggleNotifications has already drawn the switch as on, so a redraw is needed only if the
    // flag has gone back to false since.
    if (!Player::Instance()->LocalData().localNotificationsEnabled) SetNotificationButton();
}

// The other buttons

void SettingsPopup::OnShowSupport() {
    m_helpDeskNotificationBlip->setActive(false);
    // The settings can be open without a world, which then has no notification to clear.
    if (const auto world = Dunmere::WorldScene::Instance()) world->ClearSupportNotification();
    const auto helpDesk = KesmarHelpDesk::Instance();
    helpDesk ? helpDesk->ShowHelpCenter(false) : KesmarHelpDesk::LogContext();
}

void SettingsPopup::OnCreditPress() { PopupHost::Show<CreditsPopup>(); }
void SettingsPopup::OnRightsPress() { SessionManager::Instance()->OpenPrivacyWeb(); }

void SettingsPopup::OnOssPress() {
    const Kesmar::UI::Localizer::Locale locale(Kesmar::UI::Localizer::Instance()->CurrentLocale());
    // OSS_URL ends in "locale=", so the language code must come last: for "de" the address ends in
    // "/pages/licences?locale=de".
    Engine::Browser::open(Dunmere::ServerSettings::Of(Player::Environment()).serverUrl + OSS_URL + locale.languageCode);
}
