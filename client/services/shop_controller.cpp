/*
 * Shows a message in place of the shop and remembers it, so that a second request is turned away
 * while the first popup stands.
 */
#include "client/services/shop_controller.h"

#include "client/framework/views/message_popup.h"
#include "client/framework/views/popup_host.h"

namespace Highfold::Shop {

Ref<Kesmar::UI::Popup> ShopController::OpenShop(Dunmere::Analytics::ShopOpenSource, std::function<void()> onClose) {
    // A popup that is already disappearing does not block the next one.
    if (*s_popup && !(*s_popup)->IsDisappearing()) return nullptr;
    const auto popup = Kesmar::UI::PopupHost::Show<MessagePopup>("SHOP/notEnoughCoins", "SHOP/notEnoughCoinsMessage");
    if (popup && onClose) popup->onClose.push_back(std::move(onClose));
    *s_popup = popup;
    return popup;
}

} // namespace Highfold::Shop
