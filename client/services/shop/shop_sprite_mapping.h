#pragma once

#include "client/common.h"
#include "client/services/shop/shop_product.h"
#include "engine/content/asset.h"
#include "engine/drawing/assets/sprite.h"

#include <functional>
#include <string_view>
#include <vector>

namespace Highfold::Shop {

// Finds the picture of an item or of a product; none when it has none.
class IShopSpriteMapping {
public:
    virtual ~IShopSpriteMapping() = default;
    virtual Ref<Engine::Sprite> GetSprite(ShopItem::ItemType type) const = 0;
    virtual Ref<Engine::Sprite> GetSprite(const ShopItem& item) const = 0;
    virtual Ref<Engine::Sprite> GetSprite(std::string_view itemName) const = 0;
};

// The shop's pictures, as content lists them.
class ShopSpriteMapping : public Engine::DataAsset, public IShopSpriteMapping {
public:
    struct Tuple {
        ShopItem::ItemType Name = ShopItem::ItemType::None;
        Ref<Engine::Sprite> Sprite;

        bool IsMissingData() const { return Name == ShopItem::ItemType::None || !Sprite; }
    };

    Ref<Engine::Sprite> GetSprite(ShopItem::ItemType type) const override;
    Ref<Engine::Sprite> GetSprite(const ShopItem& item) const override { return GetSprite(item.Type()); }
    Ref<Engine::Sprite> GetSprite(std::string_view itemName) const override {
        return GetSprite(ShopItem::Parse(itemName));
    }

    // For whoever edits the list: one logs the entries that lack something, the other removes them.
    void Validate() const;
    void Clear() { std::erase_if(m_items, std::mem_fn(&Tuple::IsMissingData)); }

private:
    std::vector<Tuple> m_items;

    BOOST_DESCRIBE_CLASS(ShopSpriteMapping, (Engine::DataAsset), (), (), (m_items))
};
BOOST_DESCRIBE_STRUCT(ShopSpriteMapping::Tuple, (), (Name, Sprite))

} // namespace Highfold::Shop
