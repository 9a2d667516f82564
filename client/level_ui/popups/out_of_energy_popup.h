#pragma once

#include "client/framework/views/popup.h"

namespace Highfold {

// Offers energy when there is none. For now it gives it.
class OutOfEnergyPopup : public Kesmar::UI::Popup {
public:
    void PurchaseClicked();

private:
    BOOST_DESCRIBE_CLASS(OutOfEnergyPopup, (Kesmar::UI::Popup), (PurchaseClicked), (), ())
};

} // namespace Highfold
