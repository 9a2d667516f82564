#pragma once

#include "client/common.h"
#include "client/framework/views/popup_host.h"

namespace LocalNotifications {

// Asks after a won level whether the game may send notices.
// TODO(first version): both answers only close it.
class LocalNotificationPermissionPopup : public Kesmar::UI::Popup {
public:
    static Ref<LocalNotificationPermissionPopup> Show(int /*level*/) {
        return Kesmar::UI::PopupHost::Show<LocalNotificationPermissionPopup>();
    }

private:
    BOOST_DESCRIBE_CLASS(LocalNotificationPermissionPopup, (Kesmar::UI::Popup), (), (), ())
};

} // namespace LocalNotifications
