/*
 * Renders notification requests and waiting notifications as text, and makes sure that a waiting
 * entry is never built without a notification.
 */
#include "client/services/notifications/game_notification.h"

#include <stdexcept>

namespace GameNotifications {

std::string NotificationRequestEvent::ToString() const {
    return "NotificationId: " + NotificationId + "\nDeliveryTime: " + Base::isoSeconds(DeliveryTime);
}

PendingNotification::PendingNotification(std::string id, std::shared_ptr<IGameNotification> notification)
    : Id(std::move(id)), Notification(std::move(notification)) {
    // Tests the member, since the parameter has been moved from. ToString relies on this when it
    // dereferences Notification.
    if (!Notification) throw std::invalid_argument("notification");
}

std::string PendingNotification::ToString() const {
    const auto line = [](const std::string& name, const std::string& value) { return name + " : " + value + " \r\n"; };
    // A missing internal id or delivery time leaves its value blank, but the line stays.
    return line("Id", Id) +
           line("Internal Id", Notification->InternalId ? std::to_string(*Notification->InternalId) : "") +
           line("Platform", "Android") +
           line("DeliveryTime", Notification->DeliveryTime ? Base::isoSeconds(*Notification->DeliveryTime) : "") +
           line("Title", Notification->Title) + line("Message", Notification->Body);
}

} // namespace GameNotifications
