/*
 * Gives pushed notifications one shape, whatever the layout of their payload, and declares the
 * manager that holds them. Each payload struct mirrors the nesting of its JSON and answers the
 * INotification getters from it, with none where a part is absent. The manager hands out shared
 * pointers to const, so a notification stays valid for its holder after Consume has taken it off
 * the list. The descriptions at the end name the fields for reflection.
 */
#pragma once

#include "base/fields.h"
#include "client/framework/components/singleton_behaviour.h"

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Kesmar::Managers {

// A notification that a server has pushed. What its payload leaves out is none.
class INotification {
public:
    using Text = std::optional<std::string>;
    // Holds the value as JSON text, so equality compares texts: 1 and 1.0 differ.
    struct CustomValue { // of any kind
        std::string json;
        bool operator==(const CustomValue&) const = default;
    };
    using Custom = std::optional<std::map<std::string, CustomValue>>;

    virtual ~INotification() = default;
    virtual Text Title() const = 0;
    virtual Text Body() const = 0;
    virtual Text CampaignId() const = 0;
    virtual bool IsClicked() const = 0; // the player has opened the app through it
    virtual Custom CustomData() const = 0;
};

// Keeps the pushed notifications that reach the running app, in the order in which they came, until somebody consumes
// them. Each is announced by `RemoteNotificationReceived`.
class RemoteNotificationManager : public SingletonBehaviour<RemoteNotificationManager, SingletonScopeGame> {
public:
    using Notification = std::shared_ptr<const INotification>;
    using Filter = std::function<bool(const INotification&)>;

    // The payloads of the two platforms.
    struct AndroidNotification : INotification {
        struct Message {
            Text title, body;
        };
        // The campaign and the custom values sit inside this part, so both are none when the
        // payload has no data.
        struct Data {
            Custom custom;
            Text campaignId;
        };
        std::optional<Message> notification;
        std::optional<Data> data;
        Text collapseKey, to;
        bool clicked = false;

        // Text() is an empty optional, which means no title, unlike a title that is an empty
        // string.
        Text Title() const override { return notification ? notification->title : Text(); }
        Text Body() const override { return notification ? notification->body : Text(); }
        Text CampaignId() const override { return data ? data->campaignId : Text(); }
        bool IsClicked() const override { return clicked; }
        Custom CustomData() const override { return data ? data->custom : Custom(); }
    };
    struct IOSNotification : INotification {
        struct Alert {
            Text title, body;
        };
        struct Aps {
            std::optional<Alert> alert;
            Text sound;
            int badge;
        };
        std::optional<Aps> aps;
        Text campaignId;
        Custom custom;
        bool clicked = false;

        // Two levels may be missing here, and both are tested before the title is read.
        Text Title() const override { return aps && aps->alert ? aps->alert->title : Text(); }
        Text Body() const override { return aps && aps->alert ? aps->alert->body : Text(); }
        // Read from the top level, so it does not depend on aps being present.
        Text CampaignId() const override { return campaignId; }
        bool IsClicked() const override { return clicked; }
        Custom CustomData() const override { return custom; }
    };

    void OnAwake() override;
    void NotificationReceived(const std::string& payloadJson); // for the platform's bridge

    int Count() const { return int(m_notifications.size()); }
    // Throws std::out_of_range for a bad index; -1 becomes a huge unsigned number and throws too.
    // Indexes shift down when an earlier notification is consumed.
    Notification Get(int index) const { return m_notifications.at(std::size_t(index)); }
    // The filter must not be empty, as calling an empty std::function throws.
    Notification Find(const Filter& filter) const; // the first, or none
    std::vector<Notification> FindAll(const Filter& filter) const;
    void Consume(const INotification& notification);

private:
    std::vector<Notification> m_notifications;

    BOOST_DESCRIBE_CLASS(RemoteNotificationManager, (Behaviour), (), (), ())
};
// A field that is added to one of these structs must be added to its list too, or reflection does
// not see it.
BOOST_DESCRIBE_STRUCT(RemoteNotificationManager::AndroidNotification::Message, (), (title, body))
BOOST_DESCRIBE_STRUCT(RemoteNotificationManager::AndroidNotification::Data, (), (custom, campaignId))
BOOST_DESCRIBE_STRUCT(RemoteNotificationManager::AndroidNotification, (),
                      (notification, data, collapseKey, to, clicked))
BOOST_DESCRIBE_STRUCT(RemoteNotificationManager::IOSNotification::Alert, (), (title, body))
BOOST_DESCRIBE_STRUCT(RemoteNotificationManager::IOSNotification::Aps, (), (alert, sound, badge))
BOOST_DESCRIBE_STRUCT(RemoteNotificationManager::IOSNotification, (), (aps, campaignId, custom, clicked))

} // namespace Kesmar::Managers

// This has to be visible wherever such a value is converted, since a specialization must be
// declared before its first use.
template<> struct Base::CustomField<Kesmar::Managers::INotification::CustomValue> {
    static void read(Kesmar::Managers::INotification::CustomValue& value, JsonView json);
    static void write(const Kesmar::Managers::INotification::CustomValue& value, JsonWriter& json);
};
