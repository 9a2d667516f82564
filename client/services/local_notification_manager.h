#pragma once

namespace GameNotifications {

// Notices that the device shows while the game is closed.
// TODO(first version): there are none yet.
class LocalNotificationManager {
public:
    static void UpdateEnergyNotification() {} // tells when energy will be full
};

} // namespace GameNotifications
