#pragma once

#include "client/common.h"
#include "client/framework/localization/localized_text.h"
#include "client/services/shop/shop_product.h"
#include "client/services/shop/shop_sprite_mapping.h"
#include "engine/interface/button.h"
#include "engine/interface/image.h"
#include "engine/loop/per_run.h"

#include <functional>
#include <string>
#include <vector>

namespace Highfold::Shop {

// A product with its picture and its coins: on offer, or just bought. One that is not valid leaves the view as it is.
class ShopCoin : public Engine::Component {
public:
    using PurchaseAction = std::function<void(const ShopProduct&)>;

    // What praises a product. Its object is the parent of its text.
    struct PromoRibbon {
        struct TupleImage {
            std::string name; // of the colour
            Ref<Engine::Sprite> sprite;
        };

        Ref<Kesmar::UI::LocalizedSdfText> m_ribbonTxt;
        Ref<Engine::Image> m_ribbonImg;
        std::vector<TupleImage> m_ribbonSprite;

        void SetPromoRibbon(const std::string& promoTxt, const std::string& promoColor) const;
    };

    static Engine::Event<const ShopProduct&>& OnPurchase() { return *s_onPurchase; } // by the cheat button

    virtual void InitWithShopProduct(const ShopProduct& product, PurchaseAction onPurchase,
                                     const std::string& promoBanner, const std::string& promoColor);
    // Its button hides the parent and destroys the view before the action runs.
    virtual void InitWithPurchaseProduct(const ShopProduct& product, std::function<void()> onPress);

    void CheatButtonPressed();

private:
    void SetCoinShopItem(const ShopItem* coinShopItem);
    void SetImage(const std::string& id);

    Ref<Engine::SdfText> m_price, m_coinTxt;
    Ref<Engine::Button> m_purchaseButton, m_awesomeBtn; // a template needs only the one for its use
    PromoRibbon m_promoRibbon;
    Ref<Engine::Image> m_image;
    Ref<ShopSpriteMapping> m_spriteMapping;
    ShopProduct m_product;

    static inline Engine::PerRun<Engine::Event<const ShopProduct&>> s_onPurchase;

    BOOST_DESCRIBE_CLASS(ShopCoin, (Engine::Component), (CheatButtonPressed), (),
                         (m_price, m_coinTxt, m_purchaseButton, m_awesomeBtn, m_promoRibbon, m_image, m_spriteMapping))
};
BOOST_DESCRIBE_STRUCT(ShopCoin::PromoRibbon::TupleImage, (), (name, sprite))
BOOST_DESCRIBE_STRUCT(ShopCoin::PromoRibbon, (), (m_ribbonTxt, m_ribbonImg, m_ribbonSprite))

// One of the goods of a bundle.
class ShopItemView : public Engine::Component {
public:
    void InitItem(ShopItem::ItemType type, int amount);

private:
    Ref<Engine::Image> m_image;
    Ref<Kesmar::UI::LocalizedSdfText> m_amount;
    Ref<ShopSpriteMapping> m_mapping;

    BOOST_DESCRIBE_CLASS(ShopItemView, (Engine::Component), (), (), (m_image, m_amount, m_mapping))
};

// A product that also has a title and other goods than coins.
class ShopBundle : public ShopCoin {
public:
    void InitWithShopProduct(const ShopProduct& product, PurchaseAction onPurchase, const std::string& promoBanner,
                             const std::string& promoColor) override;
    void InitWithPurchaseProduct(const ShopProduct& product, std::function<void()> onPress) override;

private:
    void SetTitleAndItems(const ShopProduct& product);

    Ref<Kesmar::UI::LocalizedSdfText> m_title;
    Ref<Engine::Transform> m_itemContainer;
    Ref<ShopItemView> m_itemBlueprint;

    BOOST_DESCRIBE_CLASS(ShopBundle, (ShopCoin), (), (), (m_title, m_itemContainer, m_itemBlueprint))
};

// Two coin packs side by side.
class ShopCoinBundle : public Engine::Component {
public:
    Ref<ShopCoin> Coin1() const { return m_coin1; }
    Ref<ShopCoin> Coin2() const { return m_coin2; }

private:
    Ref<ShopCoin> m_coin1, m_coin2;

    BOOST_DESCRIBE_CLASS(ShopCoinBundle, (Engine::Component), (), (), (m_coin1, m_coin2))
};

// Marks the view of what has just been bought.
class PurchaseComplete : public Engine::Component {
    BOOST_DESCRIBE_CLASS(PurchaseComplete, (Engine::Component), (), (), ())
};

} // namespace Highfold::Shop
