#pragma once

#include "client/framework/localization/localization_key.h"
#include "engine/content/asset.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace LocalNotifications {

// The notifications that the game may ask for, with their texts.
class NotificationsConfig : public Engine::DataAsset {
public:
    struct LocalNotificationData {
        std::string Id;
        bool Enabled = true;
        std::int32_t InternalId = 0; // the device keeps one notification for each
        LocalizationKey Title, Message;
    };
    struct NotificationsConfigData {
        std::string Id;
        std::vector<LocalNotificationData> Notifications;

        void SetID(std::string newID) { Id = std::move(newID); }
    };

    std::optional<NotificationsConfigData>& Data() { return m_data; }

    // The first that fits, or none.
    const LocalNotificationData* GetNotificationData(std::string_view id) const;
    const LocalNotificationData* GetNotificationDataFromMessage(std::string_view message) const; // as it was shown

private:
    std::optional<NotificationsConfigData> m_data;

    BOOST_DESCRIBE_CLASS(NotificationsConfig, (Engine::DataAsset), (), (), (m_data))
};
BOOST_DESCRIBE_STRUCT(NotificationsConfig::LocalNotificationData, (), (Id, Enabled, InternalId, Title, Message))
BOOST_DESCRIBE_STRUCT(NotificationsConfig::NotificationsConfigData, (), (Id, Notifications))

} // namespace LocalNotifications
