/*
 * Takes in pushed notifications as JSON, keeps them in order of arrival and lets others search and
 * consume them. NotificationReceived parses a payload, stores it and then announces it by a
 * signal. Custom values of any type pass through as JSON text, which the two converters at the top
 * read and write.
 */
#include "client/services/notifications/remote_notification_manager.h"

#include "base/json_forms.h"
#include "client/framework/signals/kesmar_events.h"

#include <algorithm>
#include <iterator>

using Kesmar::Managers::INotification;

void Base::CustomField<INotification::CustomValue>::read(INotification::CustomValue& value, JsonView json) {
    value.json.clear();
    JsonWriter writer(value.json);
    writeValue(json, writer);
}

void Base::CustomField<INotification::CustomValue>::write(const INotification::CustomValue& value, JsonWriter& json) {
    // Parsed again so that it comes out as the value it was: the text 5 is written as a number,
    // not as a quoted string.
    writeValue(JsonDocument(value.json).root(), json);
}

namespace Kesmar::Managers {

void RemoteNotificationManager::OnAwake() {
    Engine::keep(object());
    Engine::Log::info("Listening KesmarNotifications");
}

void RemoteNotificationManager::NotificationReceived(const std::string& payloadJson) {
    Engine::Log::info("Notification received:\n" + payloadJson);
    Notification notification;
    try {
        notification = std::make_shared<AndroidNotification>(Base::fromJson<AndroidNotification>(payloadJson));
    } catch (const Base::JsonError& error) {
        // A payload that cannot be parsed is dropped here, neither stored nor announced.
        return Engine::Log::info(std::string("Failed to deserialize remote notification: ") + error.what());
    }
    // Stored before the signal, so that a listener can already find or consume it. The local
    // pointer keeps it alive if one does.
    m_notifications.push_back(notification);
    Engine::Log::info("Added notification: " + notification->Title().value_or(""));
    Signals::Fire<KesmarEvents::RemoteNotificationReceived>(*notification);
}

RemoteNotificationManager::Notification RemoteNotificationManager::Find(const Filter& filter) const {
    const auto found = std::ranges::find_if(m_notifications, [&](const Notification& one) { return filter(*one); });
    return found != m_notifications.end() ? *found : nullptr;
}

std::vector<RemoteNotificationManager::Notification> RemoteNotificationManager::FindAll(const Filter& filter) const {
    std::vector<Notification> found;
    std::ranges::copy_if(m_notifications, std::back_inserter(found),
                         [&](const Notification& one) { return filter(*one); });
    return found;
}

void RemoteNotificationManager::Consume(const INotification& notification) {
    // Logged before the erasure, which may destroy the notification that the reference points to.
    Engine::Log::info("Consumed notification: " + notification.Title().value_or(""));
    // Matches by address, so an equal copy removes nothing.
    std::erase_if(m_notifications, [&](const Notification& one) { return one.get() == &notification; });
}

} // namespace Kesmar::Managers
