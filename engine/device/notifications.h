#pragma once

#include "base/date.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace Engine {

struct NotificationChannel {
    std::string id, name, description;
    int importance = 3; // 0 none, 2 without sound, 3 usual, 4 pops up
    bool bypassesDoNotDisturb = false, showsBadge = true, showsLights = false, vibrates = true;
    std::vector<std::int64_t> vibrationPattern;
    int lockScreenVisibility = 1; // -1 secret, 0 private, 1 public
};

struct Notification {
    int id = 0;
    std::string channel, title, text, group;
    int number = 0;      // on the app's badge
    Base::Date fireTime; // on the local clock
    std::string smallIcon, largeIcon;
    std::string data; // for the app, when it is started from this
};

// The reminders that the device shows for the app. Here they are a list in a file: one is scheduled until its time has
// come, and from then on displayed until it is dismissed.
class Notifications {
public:
    static void registerChannel(NotificationChannel channel); // one with the same id is replaced
    static const std::vector<NotificationChannel>& channels();

    // Replaces one with the same id, and gives the id: for 0 it chooses a free one. One on an unknown channel is
    // refused with an error in the log, and gives 0.
    static int schedule(Notification notification);
    static void cancel(int id); // a scheduled one
    static void cancelAll();
    static void dismiss(int id); // a displayed one
    static void dismissAll();

    static std::vector<Notification> scheduled(); // both by time
    static std::vector<Notification> displayed();

    // The one that the player has pressed to start the app.
    static const std::optional<Notification>& startedFrom();
    static void pressNewest(); // plays that, before the first scene; without a displayed one, the next that is due
};

} // namespace Engine
