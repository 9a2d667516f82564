#pragma once

#include "client/common.h"
#include "client/framework/components/singleton_behaviour.h"
#include "client/online/startup/system_dependency_manager.h"
#include "client/services/notifications/game_notification.h"

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace LocalNotifications {
class NotificationsConfig;
}

namespace GameNotifications {

// The reminders that the device shows while the game is away. Anybody asks for one, or takes it back, by a signal. They
// wait here as long as the game is in front, and go to the device when it loses the focus or quits.
class LocalNotificationManager
    : public Kesmar::SingletonBehaviour<LocalNotificationManager, Kesmar::SingletonScopeGame>,
      public Dunmere::ISystem {
public:
    static constexpr int NO_LEVEL = -1;
    static constexpr Base::TimeSpan MinimumNotificationTime = Base::Minute; // what is due sooner is dropped
    static constexpr const char* DEFAULT_NOTIFICATION_CHANNEL_ID = "Default Priority Channel";
    static constexpr const char* DEFAULT_NOTIFICATION_CHANNEL_NAME = "Default Channel";
    static constexpr const char* DEFAULT_NOTIFICATION_CHANNEL_DESC = "Emberwick City";

    std::unique_ptr<IGameNotificationsPlatform> Platform; // from the initialisation on

    void OnAwake() override { m_dependencyManager.emplace(*this); }
    void OnShutdown() override;
    Dunmere::SystemDependencyManager& DependencyManager() override { return m_dependencyManager.value(); }
    void Initialize(Dunmere::SystemDependencyManager& gate) override;
    void Initialize(const std::vector<GameNotificationChannel>& channels); // throws the second time

    // Both the configuration and the player must want them.
    static bool IsEnabledInVelcor();
    static bool IsEnabledInSettings();
    static bool IsEnabled() { return IsEnabledInVelcor() && IsEnabledInSettings(); }

    bool PlatformAuthorized() const { return Initialized && Platform->Authorized(); }
    bool UserHasAuthorizedNotifications() const { return PlatformAuthorized() && IsEnabledInSettings(); }
    bool UserHasDeniedNotifications() const { return !Initialized || Platform->UserDenied(); }

    // That level, if the player is to be asked after it whether reminders are welcome; else `NO_LEVEL`.
    static int GetPermissionPopUpLevel(int levelFlowSagaLevelNumber);
    // After the player has switched them on: makes that setting agree with what the device allows.
    void EnsureDeviceState(std::function<void()> callback);

    static void UpdateEnergyNotification(); // for the time at which energy will be full
    static void ScheduleTestNotification();
    void CreateStartAnalytics() const; // if the player has come by pressing a reminder

private:
    void disable() override;
    void appFocused(bool focused) override;
    void OnForegrounding();
    void OnNotificationRequested(const NotificationRequestEvent& notificationRequest);
    void OnNotificationCancelled(const NotificationCancelEvent& notificationCancel);
    std::optional<PendingNotification> CreateNotification(const NotificationRequestEvent& request) const;
    void ScheduleNotification(const PendingNotification& notification, bool forceSchedule);
    void CancelNotification(const std::string& notificationId, std::int32_t internalNotificationId);
    void ScheduleAllPendingNotifications();

    std::map<std::int32_t, PendingNotification> PendingNotifications; // by their internal ids
    bool Initialized = false;
    Ref<LocalNotifications::NotificationsConfig> m_notificationsConfig;
    std::optional<Dunmere::SystemDependencyManager> m_dependencyManager;

    BOOST_DESCRIBE_CLASS(LocalNotificationManager, (Kesmar::Behaviour), (), (), ())
};

} // namespace GameNotifications
