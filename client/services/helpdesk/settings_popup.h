#pragma once

#include "client/common.h"
#include "client/data/account_type.h"
#include "client/framework/localization/localized_text.h"
#include "client/framework/views/popup.h"

// The settings of the game, opened from the world: sound, reminders, the account, help, and what the law asks for.
class SettingsPopup : public Kesmar::UI::Popup {
public:
    static constexpr const char* OSS_URL = "/pages/licences?locale="; // below the server's address, before the language

    void Init(Ref<Kesmar::UI::PopupHost> host, Kesmar::ContentTable content) override;
    void OnDestroy() override;

    void UpdateAccountState();
    void SignIn();
    void Disconnect();

    void ToggleNotifications();

    void OnShowSupport();
    void OnCreditPress();
    void OnRightsPress();
    void OnOssPress();

private:
    static void SetButton(Ref<Engine::Button> button, Base::Callback<void()> action);
    void SetAccountType(Dunmere::AccountType accountType);
    void SetNotificationButton();
    void CheckNotificationEnabled();

    Ref<Engine::Button> m_creditsBtn, m_rightsBtn, m_ossBtn, m_helpDeskBtn;
    Ref<Engine::SceneObject> m_helpDeskNotificationBlip;
    Ref<Kesmar::UI::LocalizedSdfText> m_customerTxt, m_versionTxt;
    Ref<Engine::SceneObject> m_accountDisconnectButton, m_accountConnectButton;
    Ref<Engine::SceneObject> m_notificationButton, m_notificationToggle; // the switch, and its picture for "off"
    Running m_notificationEnabledCheckCo;

    BOOST_DESCRIBE_CLASS(SettingsPopup, (Kesmar::UI::Popup), (SignIn, Disconnect, ToggleNotifications), (),
                         (m_creditsBtn, m_rightsBtn, m_ossBtn, m_helpDeskBtn, m_helpDeskNotificationBlip, m_customerTxt,
                          m_versionTxt, m_accountDisconnectButton, m_accountConnectButton, m_notificationButton,
                          m_notificationToggle))
};
