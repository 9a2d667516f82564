#pragma once

#include "client/services/notifications/game_notification.h"

namespace GameNotifications {

// A notification on one of the device's channels. It shows no subtitle.
struct AndroidGameNotification : IGameNotification {
    std::string Channel, IntentData;
};

// The engine's notifications. Such a device never asks the player for a permission.
class AndroidNotificationsPlatform : public IGameNotificationsPlatform {
public:
    std::string DefaultChannelId; // the first that was registered

    void RegisterChannel(const GameNotificationChannel& channel);

    std::shared_ptr<IGameNotification> CreateNotification(const std::string& customData) override;
    void ScheduleNotification(IGameNotification& gameNotification) override;
    void CancelNotification(std::int32_t notificationId) override;
    void DismissNotification(std::int32_t notificationId) override;
    void CancelAllScheduledNotifications() override;
    void DismissAllDisplayedNotifications() override;
    void OnForeground() override {}
    void OnBackground() override {}

    bool Authorized() const override { return true; }
    bool UserDenied() const override { return false; }
    void AskForAuthorization(std::function<void(bool)> callback) override { callback(true); }

    bool StartedFromNotification() const override;
    std::string GetStartedNotificationMessage() const override;
};

} // namespace GameNotifications
