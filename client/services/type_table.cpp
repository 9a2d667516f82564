#include "client/services/type_table.h"

#include "client/services/local_notification_permission_popup.h"
#include "client/services/quit_game_popup.h"
#include "client/services/settings_popup.h"

const Engine::Types servicesTypes = {
    Engine::type<SettingsPopup>(),
    Engine::type<Dunmere::QuitGamePopup>(),
    Engine::type<LocalNotifications::LocalNotificationPermissionPopup>(),
};
