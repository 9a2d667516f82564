#include "client/services/type_table.h"

#include "client/services/live_events/event_controller.h"
#include "client/services/live_events/event_widgets.h"
#include "client/services/local_notification_permission_popup.h"
#include "client/services/quit_game_popup.h"
#include "client/services/settings_popup.h"

const Engine::Types servicesTypes = {
    Engine::type<SettingsPopup>(),
    Engine::type<Dunmere::QuitGamePopup>(),
    Engine::type<Highfold::Events::EventBadge>(),
    Engine::type<Highfold::Events::EventController>(),
    Engine::type<Highfold::Events::EventProgressBar>(),
    Engine::type<Highfold::Events::EventSkin>(),
    Engine::type<LocalNotifications::LocalNotificationPermissionPopup>(),
};
