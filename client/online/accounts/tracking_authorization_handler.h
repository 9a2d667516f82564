#pragma once

#include "client/common.h"
#include "core/meta/config/client_configuration.h"

#include <functional>
#include <memory>

namespace Velcor {
class TrackingAuthorization;
}

namespace Highfold {

// Asks for the device's permission to track the player, where and as often as the configuration allows. The save
// counts the requests.
class TrackingAuthorizationHandler {
public:
    using Placement = Core::GameShared::TrackingAuthorizationParameters::PermissionRequestPlacement;

    static constexpr bool CUSTOM_POPUP_TOGGLE = false; // no popup of the game comes before the device's dialog

    TrackingAuthorizationHandler();

    Task TrackingAuthorizationCheck(Placement placement) const; // the task may outlive the handler
    static void ShowTrackingPermissionPopup(bool showCloseButton, const std::function<void(bool)>& responseAction);
    void Dispose();

private:
    const std::shared_ptr<Velcor::TrackingAuthorization> m_trackingAuthorization;
};

} // namespace Highfold
