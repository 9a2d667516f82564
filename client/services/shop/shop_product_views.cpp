/*
 * Fills the shop's product views, either with an offer or with a finished purchase. An offer's
 * button hands the product to the caller's action, while a purchase's button removes the view and
 * then runs its action. A bundle lets the coin view do the common part and then adds its title and
 * goods. Validity is checked before a view is touched.
 */
#include "client/services/shop/shop_product_views.h"

#include "client/data/player.h"
#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/localization/formatting.h"
#include "client/framework/platform/build_info.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "core/meta/managers/meta_game_cheats.h"

#include <algorithm>

namespace Highfold::Shop {

using AudioWrappers::Core::AudioWrapper;

void ShopCoin::PromoRibbon::SetPromoRibbon(const std::string& promoTxt, const std::string& promoColor) const {
    // Without a ribbon text there is no ribbon to show or hide, and the product is shown without
    // one.
    if (!m_ribbonTxt) return;
    m_ribbonTxt->transform()->parent()->object()->setActive(!promoTxt.empty());
    if (promoTxt.empty()) return;
    m_ribbonTxt->setText(promoTxt);
    const auto look = std::ranges::find(m_ribbonSprite, promoColor, &TupleImage::name);
    // A colour that the list lacks leaves the ribbon's sprite as it was; the text has changed all
    // the same.
    if (look != m_ribbonSprite.end()) m_ribbonImg->setSprite(look->sprite);
}

// ShopCoin

void ShopCoin::InitWithShopProduct(const ShopProduct& product, PurchaseAction onPurchase,
                                   const std::string& promoBanner, const std::string& promoColor) {
    if (!product.IsValid()) return;
    // CheatButtonPressed works from this copy, which InitWithPurchaseProduct does not set.
    m_product = product;
    if (m_awesomeBtn) m_awesomeBtn->object()->setActive(false);
    m_purchaseButton->object()->setActive(true);
    m_price->setText(product.Price);
    SetCoinShopItem(product.CoinShopItem());
    m_promoRibbon.SetPromoRibbon(promoBanner, promoColor);
    SetImage(product.Name);
    // A view may be filled again; if the old action stayed, one press would start both purchases.
    m_purchaseButton->click.removeAll();
    m_purchaseButton->click.add([onPurchase, product] { onPurchase(product); });
}

void ShopCoin::InitWithPurchaseProduct(const ShopProduct& product, std::function<void()> onPress) {
    if (!product.IsValid()) return;
    m_awesomeBtn->object()->setActive(true);
    SetCoinShopItem(product.CoinShopItem());
    SetImage(product.Name);
    m_awesomeBtn->click.removeAll();
    m_awesomeBtn->click.add([this, onPress] {
        transform()->parent()->object()->setActive(false);
        Engine::destroy(object());
        onPress();
    });
}

void ShopCoin::SetCoinShopItem(const ShopItem* coinShopItem) {
    // The parent goes with the text, so a product without coins shows no coin display at all
    // rather than a zero.
    m_coinTxt->transform()->parent()->object()->setActive(coinShopItem != nullptr);
    if (coinShopItem) m_coinTxt->setText(Kesmar::Formatting::FormatScore(coinShopItem->Amount));
}

void ShopCoin::SetImage(const std::string& id) {
    // The id is a product name and is parsed like an item type: "coinpack2" finds the picture of
    // CoinPack2. Without a match the image stays as it is.
    if (const auto sprite = m_spriteMapping->GetSprite(id)) m_image->setSprite(sprite);
}

void ShopCoin::CheatButtonPressed() {
    if (!BuildInfo::HasCheats("CheatButtonPressed") || !m_product.IsValid()) return;
    Dunmere::Player::Instance()->GetMetaGame()->Cheats().PurchaseHardIAP(m_product.Id);
    AudioWrapper::Post("sfx/ui/ui_purchase");
    // The level is told only when there is a game scene, as the shop can also be used outside one.
    if (const auto level = Dunmere::GameScene::Instance()) level->GameStateManager()->HardIAPPurchased(m_product.Id);
    OnPurchase().fire(m_product);
}

// ShopBundle

void ShopItemView::InitItem(ShopItem::ItemType type, int amount) {
    if (const auto sprite = m_mapping->GetSprite(type)) m_image->setSprite(sprite);
    m_amount->SetArgument("n", amount);
}

void ShopBundle::InitWithShopProduct(const ShopProduct& product, PurchaseAction onPurchase,
                                     const std::string& promoBanner, const std::string& promoColor) {
    // The coin view checks this too, but its return would not keep SetTitleAndItems from running.
    if (!product.IsValid()) return;
    ShopCoin::InitWithShopProduct(product, std::move(onPurchase), promoBanner, promoColor);
    SetTitleAndItems(product);
}

void ShopBundle::InitWithPurchaseProduct(const ShopProduct& product, std::function<void()> onPress) {
    if (!product.IsValid()) return;
    ShopCoin::InitWithPurchaseProduct(product, std::move(onPress));
    SetTitleAndItems(product);
    AudioWrapper::Post("SFX/UI/Purchase");
}

void ShopBundle::SetTitleAndItems(const ShopProduct& product) {
    m_title->setText(product.LocalizedName());
    // Coins already have their own text in the coin view: 500 coins and 2 gloves make one item
    // view, with the amount 2.
    for (const ShopItem& item : product.ItemsNoCoin()) {
        Engine::instantiate(m_itemBlueprint, m_itemContainer)->InitItem(item.Type(), item.Amount);
    }
}

} // namespace Highfold::Shop
