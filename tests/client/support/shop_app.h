#pragma once

#include "client/services/shop/shop_popup.h"
#include "client/support/synced_app.h"

#include <string>

namespace Dunmere {

// A game in the world whose player buys things, and a store that sells them at once.
class ShopApp : public SyncedApp {
public:
    explicit ShopApp(TestServer& server, GameOptions options = {});

    static Ref<Highfold::Shop::ShopPopup> shop();
    static bool shows(std::string_view path); // the shop is open, and that part of it is active
    void untilShown(std::string_view path);   // throws when it does not come
    void touch(std::string_view path);        // waits for it too

    void openShop();                        // by the coin bar
    void order(const std::string& product); // one of those in front
    void confirm();                         // the display of what was bought
    void receive();                         // confirms, and waits until the goods have landed
    void closeShop();
    void land(); // comes to the world anew, and receives whatever the shop shows there

    int confirmed = 0; // displays
};

} // namespace Dunmere
