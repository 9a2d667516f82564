/*
 * Collects the types of the notification services, two managers, three popups and a configuration,
 * into one constant table, so a type that is to join them needs both its header above and an entry
 * in the list.
 */
#include "client/type_table.h"

#include "client/services/notifications/local_notification_manager.h"
#include "client/services/notifications/local_notification_popups.h"
#include "client/services/notifications/notifications_config.h"
#include "client/services/notifications/remote_notification_manager.h"

const Engine::Types notificationTypes = {
    Engine::type<GameNotifications::LocalNotificationManager>(),
    Engine::type<Kesmar::Managers::RemoteNotificationManager>(),
    Engine::type<LocalNotifications::LocalNotificationConfirmationPopup>(),
    Engine::type<LocalNotifications::LocalNotificationPermissionPopup>(),
    Engine::type<LocalNotifications::LocalNotificationReminderPopup>(),
    Engine::type<LocalNotifications::NotificationsConfig>(),
};
