#pragma once

#include "base/describe.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Velcor {
struct Product;
}

namespace Highfold::Shop {

// One of the things that a product gives.
struct ShopItem {
    // What the shop has a picture for: goods, and the products themselves.
    enum class ItemType : std::int32_t {
        None = -1,
        Coins = 0,
        BST_Disco = 1,
        BST_DoubleButterfly = 2,
        BST_RocketBomb = 3,
        PWR_Glove = 4,
        PWR_Hammer = 5,
        PWR_Sledgehammer = 6,
        Bundle1 = 7,
        Bundle2 = 8,
        Bundle3 = 9,
        Bundle4 = 10,
        Bundle5 = 11,
        Bundle6 = 12,
        CoinPack1 = 13,
        CoinPack2 = 14,
        CoinPack3 = 15,
        CoinPack4 = 16,
        CoinPack5 = 17,
        CoinPack6 = 18,
    };

    std::string TypeName; // as the catalogue spells it
    std::int32_t Amount = 0;

    static ItemType Parse(std::string_view name); // in any case; None for what is no type
    ItemType Type() const { return Parse(TypeName); }
    std::string ToString() const;
};
BOOST_DESCRIBE_ENUM(ShopItem::ItemType, None, Coins, BST_Disco, BST_DoubleButterfly, BST_RocketBomb, PWR_Glove,
                    PWR_Hammer, PWR_Sledgehammer, Bundle1, Bundle2, Bundle3, Bundle4, Bundle5, Bundle6, CoinPack1,
                    CoinPack2, CoinPack3, CoinPack4, CoinPack5, CoinPack6)

// An entry of the catalogue as the shop shows it.
struct ShopProduct {
    std::string Id;
    std::string Name;  // also the id of the bundle in which the game server hands it over
    std::string Price; // the store's text
    std::vector<ShopItem> Items;

    static ShopProduct Of(const Velcor::Product& product);

    bool IsValid() const { return !Name.empty() && !Price.empty() && !Items.empty(); }
    std::string LocalizedName() const { return "SHOP/HardIAPs/" + Name; }
    const ShopItem* CoinShopItem() const;
    std::vector<ShopItem> ItemsNoCoin() const;
    std::string ToString() const;
};

} // namespace Highfold::Shop
