#pragma once

#include "base/date.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace GameNotifications {

// Asks for one of the configured notifications at a later time.
struct NotificationRequestEvent {
    std::string NotificationId;
    std::string TitleOverride = {}, MessageOverride = {}; // empty: the configured ones
    std::int32_t InternalIdOverride = 0;                  // 0: the configured one
    Base::Date DeliveryTime;                              // local

    std::string ToString() const;
};

// Takes a request back.
struct NotificationCancelEvent {
    std::string NotificationId;
    std::int32_t InternalNotificationId = 0; // 0: the configured one
};

// A kind of notifications, as the device's settings list it.
struct GameNotificationChannel {
    enum class NotificationStyle : int { None = 0, NoSound = 2, Default = 3, Popup = 4 };
    enum class PrivacyMode : int { Secret = -1, Private = 0, Public = 1 }; // on the locked screen

    std::string Id, Name, Description;
    bool ShowsBadge = true, ShowLights = false, Vibrates = true, HighPriority = false;
    NotificationStyle Style = NotificationStyle::Popup;
    PrivacyMode Privacy = PrivacyMode::Public;
    std::vector<std::int32_t> VibrationPattern = {};
};

// What a notification says on every platform. Each platform makes its own kind.
struct IGameNotification {
    virtual ~IGameNotification() = default;

    std::optional<std::int32_t> InternalId; // none: the platform chooses one
    std::string Title, Body, Subtitle, Group;
    std::optional<std::int32_t> BadgeNumber;
    std::optional<Base::Date> DeliveryTime; // local
    std::string SmallIcon, LargeIcon;
};

// A notification that waits until the game goes to the background.
struct PendingNotification {
    PendingNotification(std::string id, std::shared_ptr<IGameNotification> notification); // throws without one

    std::string Id; // of its entry in the configuration
    std::shared_ptr<IGameNotification> Notification;

    std::string ToString() const;
};

// The notification service of a kind of device.
class IGameNotificationsPlatform {
public:
    virtual ~IGameNotificationsPlatform() = default;

    virtual std::shared_ptr<IGameNotification> CreateNotification(const std::string& customData) = 0;
    virtual void ScheduleNotification(IGameNotification& gameNotification) = 0; // one that it has made
    virtual void CancelNotification(std::int32_t notificationId) = 0;
    virtual void DismissNotification(std::int32_t notificationId) = 0;
    virtual void CancelAllScheduledNotifications() = 0;
    virtual void DismissAllDisplayedNotifications() = 0;
    virtual void OnForeground() = 0;
    virtual void OnBackground() = 0;

    virtual bool Authorized() const = 0;
    virtual bool UserDenied() const = 0;
    virtual void AskForAuthorization(std::function<void(bool isGranted)> callback) = 0;

    virtual bool StartedFromNotification() const = 0;
    virtual std::string GetStartedNotificationMessage() const = 0;
};

} // namespace GameNotifications
