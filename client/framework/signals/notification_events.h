/*
 * Declares two signals, one to request a notification and one to cancel it. Each lends its event
 * by constant reference for the call.
 */
#pragma once

#include "client/framework/signals/signals.h"

namespace GameNotifications {
struct NotificationRequestEvent;
struct NotificationCancelEvent;
} // namespace GameNotifications

namespace Dunmere::GameEvents::Notifications {

using Kesmar::Signal;

struct NotificationRequest : Signal<void(const GameNotifications::NotificationRequestEvent&)> {};
struct NotificationCancel : Signal<void(const GameNotifications::NotificationCancelEvent&)> {};

} // namespace Dunmere::GameEvents::Notifications
