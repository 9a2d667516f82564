#pragma once

#include "base/date.h"
#include "client/data/player.h"
#include "engine/device/notifications.h"
#include "engine/loop/per_run.h"

#include <cstdint>
#include <functional>
#include <set>
#include <string>

namespace GameNotifications {

// Asks for one of the configured notices at a later time.
struct NotificationRequestEvent {
    std::string NotificationId;
    std::string TitleOverride = {}, MessageOverride = {}; // empty: the configured ones
    std::int32_t InternalIdOverride = 0;                  // the same
    Base::Date DeliveryTime;                              // local
};

// Notices that the device shows while the game is closed.
// TODO(first version): there are none yet, and the player is asked for them only after the levels that a test names.
class LocalNotificationManager {
public:
    static constexpr int NO_LEVEL = -1;

    static bool IsEnabledInVelcor() {
        const auto& config = Dunmere::Player::Instance()->MasterConfig()->clientConfig.localNotificationConfig;
        return config && config->notificationsEnabled;
    }
    static void EnsureDeviceState(std::function<void()> callback) {
        Dunmere::Player::Instance()->LocalData().localNotificationsEnabled = Engine::Notifications::areAllowed();
        callback();
    }
    static void CreateStartAnalytics() {}
    static void UpdateEnergyNotification() {} // tells when energy will be full

    // That level, if the player is to be asked after it whether notices are welcome.
    static int GetPermissionPopUpLevel(int sagaLevelNumber) {
        return s_permissionLevels->contains(sagaLevelNumber) ? sagaLevelNumber : NO_LEVEL;
    }
    static void AskPermissionAfter(int sagaLevelNumber) { s_permissionLevels->insert(sagaLevelNumber); }

private:
    static inline Engine::PerRun<std::set<int>> s_permissionLevels;
};

} // namespace GameNotifications
