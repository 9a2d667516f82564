/*
 * Keeps the reminders in one list, sorted by time and saved in a file. Nothing moves a reminder
 * from scheduled to displayed: `isDue` compares its time with the local clock at each call, and
 * both views are filtered copies of the list. Channels and the reminder that started the app are
 * not part of that file, and a channel has to be registered before `schedule` accepts reminders
 * for it.
 */
#include "engine/device/notifications.h"

#include "base/describe.h"
#include "engine/device/outside.h"
#include "engine/loop/per_run.h"
#include "engine/loop/time.h"

#include <algorithm>

namespace Engine {

BOOST_DESCRIBE_STRUCT(Notification, (), (id, channel, title, text, group, number, fireTime, smallIcon, largeIcon, data))

namespace {

struct Tray {
    std::vector<Notification> notifications; // by time
};
BOOST_DESCRIBE_STRUCT(Tray, (), (notifications))

struct NotificationsState {
    KeptByDevice<Tray> tray{"notifications.json"};
    std::vector<NotificationChannel> channels;
    std::optional<Notification> startedFrom;
};
PerRun<NotificationsState> reminders;

} // namespace

// A reminder whose time is exactly now is already due.
static bool isDue(const Notification& notification) { return notification.fireTime <= Time::local(); }

// Writes the file only when something was removed.
template<class Test> static void removeNotifications(Test test) {
    if (std::erase_if(reminders->tray.notifications, test)) reminders->tray.save();
}

void Notifications::registerChannel(NotificationChannel channel) {
    std::erase_if(reminders->channels, [&](const NotificationChannel& other) { return other.id == channel.id; });
    reminders->channels.push_back(std::move(channel));
}

const std::vector<NotificationChannel>& Notifications::channels() { return reminders->channels; }

int Notifications::schedule(Notification notification) {
    if (!std::ranges::count(reminders->channels, notification.channel, &NotificationChannel::id)) {
        Log::error("There is no notification channel \"" + notification.channel + '"');
        return 0;
    }
    std::vector<Notification>& all = reminders->tray.notifications;
    // Finds the lowest free id: with 1, 2 and 4 taken it gives 3. Displayed reminders hold their
    // ids too. An id chosen by the caller skips the loop.
    for (int id = 1; notification.id == 0; ++id) {
        if (!std::ranges::count(all, id, &Notification::id)) notification.id = id;
    }
    // Has to come before the search for the place, since erasing would make that iterator invalid.
    std::erase_if(all, [&](const Notification& other) { return other.id == notification.id; });
    // Looks for the first one that is strictly later, so equal times keep the order in which they
    // were scheduled: a new 20 among 10, 20 and 30 goes just before the 30.
    const auto later = std::find_if(all.begin(), all.end(),
                                    [&](const Notification& other) { return notification.fireTime < other.fireTime; });
    all.insert(later, notification);
    reminders->tray.save();
    return notification.id;
}

void Notifications::cancel(int id) {
    // Leaves a displayed reminder with this id alone; that one is for `dismiss`.
    removeNotifications([id](const Notification& one) { return one.id == id && !isDue(one); });
}
void Notifications::cancelAll() { removeNotifications(std::not_fn(isDue)); }

void Notifications::dismiss(int id) {
    removeNotifications([id](const Notification& one) { return one.id == id && isDue(one); });
}
void Notifications::dismissAll() { removeNotifications(isDue); }

std::vector<Notification> Notifications::scheduled() {
    std::vector<Notification> list = reminders->tray.notifications;
    std::erase_if(list, isDue);
    return list;
}

std::vector<Notification> Notifications::displayed() {
    std::vector<Notification> list = reminders->tray.notifications;
    std::erase_if(list, std::not_fn(isDue));
    return list;
}

const std::optional<Notification>& Notifications::startedFrom() { return reminders->startedFrom; }

void Notifications::pressNewest() {
    const std::vector<Notification> shown = displayed(), waiting = scheduled();
    if (shown.empty() && waiting.empty()) return;
    // Rests on the order of the list: the last displayed one is the newest, and the first waiting
    // one is the next due.
    reminders->startedFrom = shown.empty() ? waiting.front() : shown.back();
    // The copy in `startedFrom` is made first, because the test reads the id from it and the app
    // still needs it after the removal.
    removeNotifications([](const Notification& one) { return one.id == startedFrom()->id; });
}

} // namespace Engine
