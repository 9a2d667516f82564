/*
 * Turns a catalogue entry into the product that the shop shows, and separates its coins from its
 * other goods. An item keeps its type as text and parses it at each question, so a name that the
 * enumeration lacks stays in the list and counts as None.
 */
#include "client/services/shop/shop_product.h"

#include "base/fields.h"
#include "base/text.h"
#include "client/online/backend/billing_records.h"

#include <algorithm>
#include <limits>

namespace Highfold::Shop {

ShopItem::ItemType ShopItem::Parse(std::string_view name) {
    for (const auto& member : Base::enumerationOf<ItemType>().entries()) {
        if (Base::equalIgnoringCase(name, member.name)) return ItemType(member.value);
    }
    return ItemType::None;
}

std::string ShopItem::ToString() const { return TypeName + " - " + Base::toText(Amount) + ", "; }

ShopProduct ShopProduct::Of(const Velcor::Product& product) {
    constexpr std::uint32_t Most = std::numeric_limits<std::int32_t>::max();
    ShopProduct shown{product.VirtualProductId, product.VirtualProductName, product.Price.LocalizedPrice, {}};
    // Catalogue counts are unsigned and amounts here are signed, so a count is capped first:
    // 3000000000 becomes 2147483647 instead of a negative amount.
    for (const auto& [name, count] : product.Items) shown.Items.push_back({name, std::int32_t(std::min(count, Most))});
    return shown;
}

const ShopItem* ShopProduct::CoinShopItem() const {
    const auto found = std::ranges::find(Items, ShopItem::ItemType::Coins, &ShopItem::Type);
    // Points into Items, so it holds only while this product lives and its list is unchanged.
    return found != Items.end() ? &*found : nullptr;
}

std::vector<ShopItem> ShopProduct::ItemsNoCoin() const {
    std::vector<ShopItem> items = Items;
    std::erase_if(items, [](const ShopItem& item) { return item.Type() == ShopItem::ItemType::Coins; });
    return items;
}

std::string ShopProduct::ToString() const {
    std::string text = Id + " - " + Name + " - " + Price + " - Items : ";
    for (const ShopItem& item : Items) text += item.ToString();
    return text;
}

} // namespace Highfold::Shop
