/*
 * Gathers the shop's component, popup and asset classes in one table. A class that content files
 * are to name needs its entry here besides its own description.
 */
#include "client/type_table.h"

#include "client/services/shop/shop_landing_item.h"
#include "client/services/shop/shop_popup.h"

const Engine::Types shopTypes = {
    Engine::type<Highfold::Shop::PurchaseComplete>(),  Engine::type<Highfold::Shop::ShopBundle>(),
    Engine::type<Highfold::Shop::ShopCoin>(),          Engine::type<Highfold::Shop::ShopCoinBundle>(),
    Engine::type<Highfold::Shop::ShopFeedback>(),      Engine::type<Highfold::Shop::ShopItemView>(),
    Engine::type<Highfold::Shop::ShopLandingItem>(),   Engine::type<Highfold::Shop::ShopPopup>(),
    Engine::type<Highfold::Shop::ShopSpriteMapping>(),
};
