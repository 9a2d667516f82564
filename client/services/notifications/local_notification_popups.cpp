/*
 * Runs the dialogue that asks the player about reminders and stores the answer in the player's
 * local data. A button goes through Reply to OnYes or OnNo, which either close the question or put
 * another popup on top of it. That popup records in ClosePermissionPopup how it was left, and its
 * onClose callback then closes the question or leaves it open for another answer. A "yes" also
 * passes through LocalNotificationManager, which has the device's word on it.
 */
#include "client/services/notifications/local_notification_popups.h"

#include "client/data/player.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/services/analytics/analytics.h"
#include "client/services/notifications/local_notification_manager.h"

namespace LocalNotifications {

using GameNotifications::LocalNotificationManager;
using Kesmar::UI::PopupHost;

static Dunmere::LocalData& PlayerSettings() { return Dunmere::Player::Instance()->LocalData(); }

static void CloseQuestion() {
    if (const auto question = PopupHost::Get<LocalNotificationPermissionPopup>()) question->Close();
}

template<class T> static void CloseQuestionAfterOk(Ref<T> popup) {
    // The flag is read only when the popup closes, so it must be set before Close is called. Left
    // without OK, the popup uncovers the question again.
    popup->onClose.push_back([popup] {
        if (popup->ClosePermissionPopup) CloseQuestion();
    });
}

static bool IsQuestionCovered() {
    return PopupHost::IsOpen<LocalNotificationReminderPopup>() ||
           PopupHost::IsOpen<LocalNotificationConfirmationPopup>();
}

// The question

Ref<LocalNotificationPermissionPopup> LocalNotificationPermissionPopup::Show(int level) {
    PlayerSettings().localNotificationQuestionAnsweredLevel = level;
    return PopupHost::Show<LocalNotificationPermissionPopup>(
        Kesmar::ContentTable{{"OnYes", [] { OnYes(); }}, {"OnNo", [] { OnNo(); }}});
}

void LocalNotificationPermissionPopup::OnAwake() {
    Popup::OnAwake();
    // The choice is static and outlives a single popup, so the tick has to be brought in line with
    // it.
    m_notificationToggle->setEnabled(*_dontAskAgain);
}

void LocalNotificationPermissionPopup::ToggleDontAskAgain() {
    *_dontAskAgain = !m_notificationToggle->enabled();
    m_notificationToggle->setEnabled(*_dontAskAgain);
}

// A second finger may come down before the answer to the first one covers the buttons.
void LocalNotificationPermissionPopup::Reply(const char* callback) {
    if (PopupHost::TopmostPopup() == Ref<Popup>(this)) RunCallback(callback);
}

void LocalNotificationPermissionPopup::Report(const char* answer) {
    Dunmere::Analytics::UiAction("click", answer, *_dontAskAgain ? "dont_ask" : "", "notification_popup_closed", "");
}

// The setting is switched on before the device is asked, and EnsureDeviceState overwrites it with
// the device's answer. After a refusal the callback finds it off and the question stays open.
void LocalNotificationPermissionPopup::OnYes() {
    Report("yes");
    PlayerSettings().localNotificationsDontAskAgainEnabled = false;
    const auto manager = LocalNotificationManager::Instance();
    if (manager->UserHasDeniedNotifications()) return CloseQuestionAfterOk(LocalNotificationConfirmationPopup::Show());
    PlayerSettings().localNotificationsEnabled = true;
    manager->EnsureDeviceState([] {
        if (PlayerSettings().localNotificationsEnabled) CloseQuestion();
    });
}

void LocalNotificationPermissionPopup::OnNo() {
    Report("no");
    PlayerSettings().localNotificationsEnabled = false;
    PlayerSettings().localNotificationsDontAskAgainEnabled = *_dontAskAgain;
    if (!*_dontAskAgain) return CloseQuestion();
    // The question stays underneath, so that a player who leaves the reminder without OK can still
    // change the answer.
    CloseQuestionAfterOk(PopupHost::Show<LocalNotificationReminderPopup>());
}

void LocalNotificationPermissionPopup::Close() {
    if (!IsQuestionCovered()) return Popup::Close();
    // CloseQuestion is called from the onClose of a popup that may still count as open, so the
    // closing waits until nothing covers the question.
    Kesmar::RunCoroutine(object(), CoClose());
}

Task LocalNotificationPermissionPopup::CoClose() {
    while (IsQuestionCovered()) co_yield nullptr;
    // The base version, since Close() would test for covering popups again and could start another
    // coroutine.
    Popup::Close();
}

// After a "no" for good

void LocalNotificationReminderPopup::ButtonOk() {
    ClosePermissionPopup = true;
    // Goes past this class's own Close, which would reset the flag to false and leave the question
    // open.
    Popup::Close();
}

void LocalNotificationReminderPopup::Close() {
    ClosePermissionPopup = false;
    Popup::Close();
}

// After a "yes" that the device does not allow

Ref<LocalNotificationConfirmationPopup> LocalNotificationConfirmationPopup::Show() {
    const auto popup = PopupHost::Show<LocalNotificationConfirmationPopup>();
    popup->OpenNativeSettings(true);
    return popup;
}

void LocalNotificationConfirmationPopup::ButtonOk() {
    // While a check is pending, the button is ignored, as CheckNotificationStatus closes the popup
    // itself.
    if (m_notificationEnabledCheckCo) return;
    ClosePermissionPopup = true;
    Close();
}

void LocalNotificationConfirmationPopup::appFocused(bool focused) {
    if (!focused || !m_nativeSettingsOpened) return;
    // Cleared so that one return to the game starts one check only.
    m_nativeSettingsOpened = false;
    const auto check = [this] { CheckNotificationStatus(); };
    m_notificationEnabledCheckCo = Kesmar::Invoke(object(), check, 1);
}

void LocalNotificationConfirmationPopup::CheckNotificationStatus() {
    // Stored before Close, so that the onClose callbacks find the setting up to date.
    PlayerSettings().localNotificationsEnabled = LocalNotificationManager::Instance()->PlatformAuthorized();
    m_openNativeSettingsOnClose = false;
    Close();
}

} // namespace LocalNotifications
