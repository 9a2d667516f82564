#pragma once

#include "client/common.h"
#include "client/framework/views/popup_host.h"
#include "engine/interface/image.h"
#include "engine/loop/per_run.h"

namespace LocalNotifications {

// Asks after a won level whether the game may send reminders. The two other popups come on top of it.
class LocalNotificationPermissionPopup : public Kesmar::UI::Popup {
public:
    static Ref<LocalNotificationPermissionPopup> Show(int level);

    void OnAwake() override;
    void Close() override; // after what lies on top of it
    void ReplyYes() { Reply("OnYes"); }
    void ReplyNo() { Reply("OnNo"); }
    void ToggleDontAskAgain();

private:
    static void OnYes();
    static void OnNo();
    static void Report(const char* answer);
    void Reply(const char* callback);
    Task CoClose();

    Ref<Engine::Image> m_notificationToggle; // the tick in the box
    static inline Engine::PerRun<bool> _dontAskAgain;

    BOOST_DESCRIBE_CLASS(LocalNotificationPermissionPopup, (Kesmar::UI::Popup), (ReplyYes, ReplyNo, ToggleDontAskAgain),
                         (), (m_notificationToggle))
};

// Tells a player who wants no further question that the settings have a switch.
class LocalNotificationReminderPopup : public Kesmar::UI::Popup {
public:
    bool ClosePermissionPopup = false; // it was left with its OK button

    void ButtonOk();
    void Close() override;

private:
    BOOST_DESCRIBE_CLASS(LocalNotificationReminderPopup, (Kesmar::UI::Popup), (ButtonOk), (), ())
};

// Tells that the device does not let reminders through. No device that the game runs on lets it open its settings;
// where one does, `m_nativeSettingsOpened` makes the popup look again when the player is back.
class LocalNotificationConfirmationPopup : public Kesmar::UI::Popup {
public:
    bool ClosePermissionPopup = false; // it was left with its OK button

    static Ref<LocalNotificationConfirmationPopup> Show();

    void ButtonOk();
    void OpenNativeSettings(bool open) { m_openNativeSettingsOnClose = open; }
    void CheckNotificationStatus();

private:
    void appFocused(bool focused) override;

    Running m_notificationEnabledCheckCo;
    bool m_openNativeSettingsOnClose = false;
    bool m_nativeSettingsOpened = false;

    BOOST_DESCRIBE_CLASS(LocalNotificationConfirmationPopup, (Kesmar::UI::Popup), (ButtonOk, OpenNativeSettings), (),
                         (m_openNativeSettingsOnClose, m_nativeSettingsOpened))
};

} // namespace LocalNotifications
