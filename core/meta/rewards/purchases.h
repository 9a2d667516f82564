#pragma once

#include "base/describe.h"
#include "core/board/config/consumable_balance.h"
#include "core/board/runtime/generic_list.h"

#include <cstdint>
#include <optional>
#include <string>

namespace Core::GameShared {

// Where the player's inventory shows a consumable.
enum class InventoryGroup : int32_t { Currency = 0, Energy = 2, Booster = 6, PowerUp = 7 };
BOOST_DESCRIBE_ENUM(InventoryGroup, Currency, Energy, Booster, PowerUp)

// What all products have in common.
struct BaseIAP {
    std::string id;
    GenericList<ConsumableBalance> items; // what the purchase gives
};
BOOST_DESCRIBE_STRUCT(BaseIAP, (), (id, items))

// A product for real money.
struct HardIAP : BaseIAP {
    std::string productId; // the store's id
    int64_t referencePriceMicros = 0;
};
BOOST_DESCRIBE_STRUCT(HardIAP, (BaseIAP), (productId, referencePriceMicros))

// A product for in-game currency. Without a price it cannot be bought.
struct SoftIAP : BaseIAP {
    std::string analyticsAlias;
    std::optional<ConsumableBalance> price;
    InventoryGroup group = InventoryGroup::Currency;
};
BOOST_DESCRIBE_STRUCT(SoftIAP, (BaseIAP), (analyticsAlias, price, group))

} // namespace Core::GameShared
