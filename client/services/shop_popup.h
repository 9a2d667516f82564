#pragma once

#include "client/framework/views/popup.h"

namespace Highfold::Shop {

// Where coins are bought.
// TODO(first version): it has no template, and the shop controller does not show it.
class ShopPopup : public Kesmar::UI::Popup {
    BOOST_DESCRIBE_CLASS(ShopPopup, (Kesmar::UI::Popup), (), (), ())
};

} // namespace Highfold::Shop
