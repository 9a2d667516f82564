/*
 * Lists the services popup that content files may name.
 */
#include "client/services/type_table.h"

#include "client/services/local_notification_permission_popup.h"

const Engine::Types servicesTypes = {
    Engine::type<LocalNotifications::LocalNotificationPermissionPopup>(),
};
