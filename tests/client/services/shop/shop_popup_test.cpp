/*
 * Plays the shop through its interface and compares what a player would see with what was asked of
 * the store, the server and the log. Three of the tests open the popup through an app, by the coin
 * counter or openShop; the one with the odd catalogue builds popup and controller itself, around a
 * billing that answers without a store. Where a test server is used it is made before the app that
 * refers to it, and so outlives it.
 */
#include "client/support/shop_app.h"
#include "client/world/hud/main_hud.h"
#include "engine/device/store.h"
#include "engine/interface/scroll_view.h"

#include <gtest/gtest.h>

using namespace Dunmere;
using namespace Highfold::Shop;
using Kesmar::UI::PopupHost;

namespace {

// A catalogue of the test's own, whose store refuses inside the call.
struct OddBilling : IBilling {
    // GetProducts hands out this vector's address, and a push_back may move the elements, so the
    // catalogue must be filled before a controller gets it.
    std::vector<Velcor::Product> products;
    PromoRibbons ribbons;

    // The price sits in a nested struct that the designated initialisers cannot reach, so it is
    // set on the stored element. An empty price is allowed and stands for a product without one.
    void add(const std::string& name, const std::string& price, Velcor::Product::ItemCounts items) {
        products.push_back({.VirtualProductName = name, .Items = std::move(items)});
        products.back().Price.LocalizedPrice = price;
    }

    bool IsInitialized() const override { return true; }
    const std::vector<Velcor::Product>* GetProducts() const override { return &products; }
    // Null even for names that are in the list, so what the shop shows here has to come from the
    // list itself.
    const Velcor::Product* GetProductWithName(const std::string&) const override { return nullptr; }
    const PromoRibbons& PromoRibbonValues() const override { return ribbons; }
    // The error arrives before Purchase returns, so whatever a caller does after the call comes
    // after the failure. Success is never reported.
    void Purchase(const std::string&, Billing::PurchaseSuccessCallback, Billing::PurchaseErrorCallback error) override {
        error(Billing::ErrorCode::ErrorOther, std::nullopt);
    }
    void Consume(const Velcor::Consumable&, Billing::ConsumeSuccessCallback, Billing::ErrorCallback) override {}
    std::vector<Velcor::Consumable> GetConsumables() const override { return {}; }
};

// The texts of each card in the list of all deals.
std::vector<std::string> cardsOfDeals() {
    std::vector<std::string> cards;
    for (const auto& card : below(ShopApp::shop(), "Deals")->getAllInChildren<ShopCoin>()) {
        std::string& line = cards.emplace_back();
        // The bar follows each text, so a card with "10" and "1 €" gives "10|1 €|" and one without
        // texts gives an empty string, which still counts as a card.
        for (const auto& text : card->getAllInChildren<Engine::SdfText>()) line += text->text() + "|";
    }
    return cards;
}

} // namespace

TEST(Shop, WithoutAServerItSaysSoAndCloses) {
    CareerApp app;
    tapAt(app, Highfold::MainHud::Instance()->Coin(), "Body/Button");
    const auto shop = app.waitFor<ShopPopup>();
    EXPECT_EQ(textAt(shop, "Feedback/Panel/Title"), "No connection");
    // The close button is hidden as well, which is why the Back key is what closes the popup
    // below.
    for (const auto part : {"Front", "Deals", "Safe/Close"}) EXPECT_FALSE(ShopApp::shows(part)) << part;
    app.key(Engine::Key::Back);
    app.run(0.5f);
    EXPECT_TRUE(PopupHost::Empty());
    untilWorldShowsPlayButton(app);
}

TEST(Shop, MoreDealsScrollToTheLastPack) {
    TestServer server;
    ShopApp app(server);
    app.openShop();
    app.touch("Front/MoreDeals");
    app.untilShown("Deals/Right");
    EXPECT_FALSE(app.shows("Deals/Left"));
    const auto cards = cardsOfDeals();
    ASSERT_EQ(cards.size(), 12);
    EXPECT_EQ(cards[2], "Sleuth's Satchel|3,000|x2|x2|x2|x1|x1|x1|$12.99|Most popular|");
    EXPECT_EQ(cards[10], "14,000|$39.99|Great value|");

    app.touch("Deals/Right");
    app.untilShown("Deals/Left");
    app.run(1);
    for (int swipe = 0; swipe < 2; ++swipe) {
        app.press({1200, 190}); // on a button, which must not buy
        // Ten moves, from 1200 down to 300, with a step after each so that the drag is seen as
        // movement and not as one jump.
        for (float x = 1200; x > 200; x -= 100) {
            app.move({x, 190});
            app.step();
        }
        app.release();
        app.run(1);
    }
    EXPECT_TRUE(app.shows("Deals/Left"));
    tapAt(app, below(app.shop(), "Deals")->getAllInChildren<ShopCoin>().back(), "Buy");
    // Exactly one request proves two things: the swipes that began on a button bought nothing, and
    // the tap on the last card did.
    ASSERT_EQ(Engine::Store::asked().size(), 1);
    EXPECT_EQ(Engine::Store::asked()[0].price, "$79.99");
}

TEST(Shop, AnOddCatalogueIsShownAsFarAsItMakesSense) {
    WorldApp app;
    auto billing = std::make_unique<OddBilling>();
    billing->add("coinpack3", "3 €", {{"coins", 3000}});
    billing->add("CoinPack2", "2 €", {{"PWR_Glove", 1}});
    billing->add("Bundle2", "", {{"Coins", 1}});
    billing->add("CoinPack1", "1 €", {{"Coins", 10}});
    // Differs from the entry before it only in case. The earlier one wins: the list below shows 10
    // coins for 1 € and nowhere 90.
    billing->add("COINPACK1", "9 €", {{"Coins", 90}});
    billing->add("Bundle1", "5 €", {{"pwr_hammer", 2}, {"Energy", 4}, {"Coins", 50}});
    billing->ribbons.Add({"coinpack1", "greatValue", "Purple"});
    billing->ribbons.Add({"CoinPack2", "greatValue", "Red"}); // the second of a pair has none
    const auto shop = PopupHost::Show<ShopPopup>();
    // The controller takes the billing over, so all products and ribbons have to be in it by now.
    shop->Setup(std::make_shared<ShopController>(shop, std::move(billing)), nullptr);
    app.run(0.5f);
    EXPECT_FALSE(ShopApp::shows("Front/Bundle2/Buy")) << "it has no price";
    EXPECT_FALSE(ShopApp::shows("Front/CoinPack3/Buy")) << "a slot needs the exact name";
    EXPECT_EQ(below(shop, "Front/Bundle1/Items/Item(Clone)/Picture")->get<Engine::Image>()->sprite()->name(), "Hammer");

    tapAt(app, shop, "Front/Bundle1/Buy");
    EXPECT_TRUE(app.log().has(Engine::Log::Error, "----- Error with ErrorOther"));
    // As the refusal comes inside the call, a loading sign put up after it would have nothing left
    // to take it down.
    EXPECT_FALSE(ShopApp::shows("Loading"));
    app.run(0.5f);
    tapAt(app, shop, "Feedback/Panel/Confirm");

    tapAt(app, shop, "Front/MoreDeals");
    // The order is by name and not by when a product was added. Bundle2, without a price, reads
    // "Sold out", and coinpack3 gets a card here though its lower-case name filled no slot in
    // front.
    EXPECT_EQ(cardsOfDeals(), (std::vector<std::string>{"Sealed Envelope|50|x2|x4|5 €|", "Sold out|",
                                                        "10|1 €|Great value|", "2 €|", "3,000|3 €|", ""}));
}

TEST(Shop, TheCheatGivesCoinsWithoutStoreOrServer) {
    TestServer server(true);
    ShopApp app(server, {.showsCheats = true});
    const auto coins = app.held("Coins");
    app.openShop();
    // Opening the shop may have asked the server for things, so the count at the end covers only
    // what the cheat causes.
    server.forgetRequests();
    app.touch("Front/CoinPack1/Cheat");
    app.receive();
    EXPECT_EQ(app.held("Coins"), coins + 1000);
    EXPECT_EQ(Highfold::MainHud::Instance()->Coin()->Value(), coins + 1000);
    EXPECT_TRUE(Engine::Store::asked().empty());
    EXPECT_EQ(server.count("operation/"), 0);
}
