#pragma once

#include "client/common.h"
#include "client/services/analytics/analytics.h"
#include "engine/loop/per_run.h"

#include <functional>

namespace Kesmar::UI {
class Popup;
}

namespace Highfold::Shop {

// Opens the shop.
//
// TODO(first version): there is nothing to buy. In its place a message says that the coins are not enough.
class ShopController {
public:
    // None when it is open already; then the action never runs.
    static Ref<Kesmar::UI::Popup> OpenShop(Dunmere::Analytics::ShopOpenSource openSource,
                                           std::function<void()> onClose = {});
    static bool IsOpen() { return bool(*s_popup); }

private:
    static inline Engine::PerRun<Ref<Kesmar::UI::Popup>> s_popup;
};

} // namespace Highfold::Shop
