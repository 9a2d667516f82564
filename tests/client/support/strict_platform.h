#pragma once

#include "client/services/notifications/android_notifications_platform.h"
#include "client/services/notifications/local_notification_manager.h"

#include <memory>

// A device that lets no reminder through. Its owner has said so already, or says so when he is asked.
class StrictPlatform : public GameNotifications::AndroidNotificationsPlatform {
public:
    enum class Refusal { Earlier, WhenAsked };

    static void install(Refusal refusal) {
        GameNotifications::LocalNotificationManager::Instance()->Platform = std::make_unique<StrictPlatform>(refusal);
    }

    explicit StrictPlatform(Refusal refusal) : m_refusal(refusal) {}
    bool Authorized() const override { return false; }
    bool UserDenied() const override { return m_refusal == Refusal::Earlier; }
    void AskForAuthorization(std::function<void(bool)> callback) override { callback(false); }

private:
    Refusal m_refusal;
};
