#pragma once

#include "client/framework/views/popup_host.h"
#include "client/online/sync/network_error_popup.h"

#include <functional>

namespace Dunmere::Networking {

// TODO(first version): only the popup that tells of a broken connection.
class GameServerRequestPolicy {
public:
    static Ref<NetworkErrorPopup> ShowNetworkErrorPopup(std::function<void(bool retry)> optionalCallback = {}) {
        using enum NetworkErrorPopup::Message;
        auto content =
            *NetworkErrorPopup::GetMessageContent(optionalCallback ? ConnectionErrorWithRetry : ConnectionError);
        content["backgroundVisible"] = true;
        if (optionalCallback) {
            content["OnRetry"] = std::function<void()>([=] { optionalCallback(true); });
            content["OnCancel"] = std::function<void()>([=] { optionalCallback(false); });
        }
        return Kesmar::UI::PopupHost::Show<NetworkErrorPopup>(content);
    }
};

} // namespace Dunmere::Networking
