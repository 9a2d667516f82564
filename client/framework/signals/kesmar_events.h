/*
 * Declares the framework's own signals, about popups, language, remote notifications and server
 * calls. The types they carry are only declared here, so a listener that looks inside one must
 * include its definition.
 */
#pragma once

#include "client/framework/signals/signals.h"
#include "engine/objects/ref.h"

namespace Kesmar {

namespace UI {
class Popup;
}
namespace Managers {
class INotification; // of the remote notification manager
}

namespace KesmarEvents {

struct PopupOpened : Signal<void(Engine::Ref<UI::Popup>)> {};
struct PopupClosed : Signal<void(Engine::Ref<UI::Popup>)> {};
struct LocalizationChanged : Signal<void()> {};
struct RemoteNotificationReceived : Signal<void(const Managers::INotification&)> {};
struct ServerCallSucceeded : Signal<void()> {};
struct ServerRequestsInProgressUpdated : Signal<void()> {};
struct ServerCallDeviceTimeError : Signal<void()> {};

} // namespace KesmarEvents
} // namespace Kesmar
