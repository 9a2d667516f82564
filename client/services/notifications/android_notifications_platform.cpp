/*
 * Passes the game's notifications on to the engine's. Channels are to be registered first, since
 * CreateNotification puts the default channel on each new notification. The caller fills in the
 * rest and hands the object to ScheduleNotification, which writes the id from the engine back into
 * it.
 */
#include "client/services/notifications/android_notifications_platform.h"

#include "engine/device/notifications.h"
#include "engine/log/log.h"

namespace GameNotifications {

using Engine::Notifications;

void AndroidNotificationsPlatform::RegisterChannel(const GameNotificationChannel& channel) {
    // Later channels leave the default as it is. Before any registration it is empty, and so is
    // the channel of a notification created then.
    if (DefaultChannelId.empty()) DefaultChannelId = channel.Id;
    // Style and privacy go over as plain numbers, so the values of their enums matter to the
    // engine and must not be reordered freely.
    Notifications::registerChannel({
        .id = channel.Id,
        .name = channel.Name,
        .description = channel.Description,
        .importance = int(channel.Style),
        .bypassesDoNotDisturb = channel.HighPriority,
        .showsBadge = channel.ShowsBadge,
        .showsLights = channel.ShowLights,
        .vibrates = channel.Vibrates,
        .vibrationPattern = {channel.VibrationPattern.begin(), channel.VibrationPattern.end()},
        .lockScreenVisibility = int(channel.Privacy),
    });
}

std::shared_ptr<IGameNotification> AndroidNotificationsPlatform::CreateNotification(const std::string& customData) {
    const auto notification = std::make_shared<AndroidGameNotification>();
    notification->Channel = DefaultChannelId;
    notification->IntentData = customData;
    return notification;
}

void AndroidNotificationsPlatform::ScheduleNotification(IGameNotification& gameNotification) {
    // Accepts only an AndroidGameNotification, such as CreateNotification makes; the cast of a
    // reference throws std::bad_cast for another kind.
    auto& notification = dynamic_cast<AndroidGameNotification&>(gameNotification);
    // Fields that are not set go over as 0 or a default date. The returned id replaces the old
    // one, so scheduling the same object again passes the id of the first time.
    notification.InternalId = Notifications::schedule({
        .id = notification.InternalId.value_or(0),
        .channel = notification.Channel,
        .title = notification.Title,
        .text = notification.Body,
        .group = notification.Group,
        .number = notification.BadgeNumber.value_or(0),
        .fireTime = notification.DeliveryTime.value_or(Base::Date()),
        .smallIcon = notification.SmallIcon,
        .largeIcon = notification.LargeIcon,
        .data = notification.IntentData,
    });
    Engine::Log::info("[NOTIFICATIONS] Scheduled notification \n\r " + notification.Title);
}

// Cancelling is for notifications still scheduled, dismissing for those already displayed.
void AndroidNotificationsPlatform::CancelNotification(std::int32_t id) { Notifications::cancel(id); }
void AndroidNotificationsPlatform::DismissNotification(std::int32_t id) { Notifications::dismiss(id); }
void AndroidNotificationsPlatform::CancelAllScheduledNotifications() { Notifications::cancelAll(); }
void AndroidNotificationsPlatform::DismissAllDisplayedNotifications() { Notifications::dismissAll(); }

bool AndroidNotificationsPlatform::StartedFromNotification() const { return Notifications::startedFrom().has_value(); }

std::string AndroidNotificationsPlatform::GetStartedNotificationMessage() const {
    // Gives the body text, not the custom data. The check comes first because an empty optional
    // must not be dereferenced; an empty result can also mean a notification without text.
    return StartedFromNotification() ? Notifications::startedFrom()->text : "";
}

} // namespace GameNotifications
