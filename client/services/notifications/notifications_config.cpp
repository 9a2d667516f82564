/*
 * Finds a configured notification by its id or by its displayed message, with a linear search that
 * yields null when no data is loaded.
 */
#include "client/services/notifications/notifications_config.h"

#include "client/framework/localization/localizer.h"

namespace LocalNotifications {

auto NotificationsConfig::GetNotificationData(std::string_view id) const -> const LocalNotificationData* {
    if (!m_data) return nullptr;
    for (const LocalNotificationData& entry : m_data->Notifications) {
        if (entry.Id == id) return &entry;
    }
    return nullptr;
}

auto NotificationsConfig::GetNotificationDataFromMessage(std::string_view message) const
    -> const LocalNotificationData* {
    if (!m_data) return nullptr;
    for (const LocalNotificationData& entry : m_data->Notifications) {
        // Compares with the text as the Localizer gives it now, so a message shown in another
        // language may not be found.
        if (Kesmar::UI::Localizer::Localize(entry.Message.Value) == message) return &entry;
    }
    return nullptr;
}

} // namespace LocalNotifications
