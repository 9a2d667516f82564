#pragma once

namespace GameNotifications {

// Notices that the device shows while the game is closed. There are none yet.
class LocalNotificationManager {
public:
    static void UpdateEnergyNotification() {} // tells when energy will be full
};

} // namespace GameNotifications
