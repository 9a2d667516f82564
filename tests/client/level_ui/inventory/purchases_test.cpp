/*
 * Buys from the item offer and the energy popup with real presses, then checks that goods, coins,
 * the coin bar, open popups and reports tell the same story. The path runs from the Buy button
 * either to a sale that closes the offer or, with too few coins, to a shop that opens above it.
 * Reports is created before the press whose reports are read. The later tests cover the choice of
 * a pack, the view that follows its amount, and the energy popup's own clock, in the world and in
 * a level.
 */
#include "client/data/player.h"
#include "client/framework/views/popup_host.h"
#include "client/level_ui/inventory/inventory_system.h"
#include "client/level_ui/inventory/item_info_popup.h"
#include "client/level_ui/popups/out_of_energy_popup.h"
#include "client/services/shop/shop_controller.h"
#include "client/support/reports.h"
#include "client/support/world_app.h"
#include "client/world/hud/main_hud.h"
#include "engine/drawing/scene/camera.h"

#include <gtest/gtest.h>

using namespace Dunmere;
using Highfold::MainHud;
using Highfold::OutOfEnergyPopup;
using Kesmar::UI::PopupHost;

namespace {

// TwiceInOneFrame calls the button directly with no frame between the calls; TwiceApart taps the
// same place again 0.3 seconds later.
enum class Presses { Once, TwiceInOneFrame, TwiceApart };

void pressBuy(LevelApp& app, Ref<Kesmar::UI::Popup> popup, Presses presses) {
    const auto button = below(popup, "Panel/Buy")->get<Engine::Button>();
    // The place is worked out before the first press, since a sale may have removed the button by
    // the time of the second tap.
    const Vector2 point = onScreen(button->object());
    if (presses == Presses::TwiceInOneFrame) { // quicker than one finger can
        button->submit();
        button->submit();
    } else {
        app.tap(point);
    }
    app.run(0.3f);
    if (presses == Presses::TwiceApart) app.tapHastily(point);
    app.run(0.5f);
}

// The second argument is how many the player needs in total, not how many are lacking: with 3 held
// and 5 required the popup says "3/5" and looks for a pack of at least 2.
Ref<ItemInfoPopup> offer(const std::string& type, std::int64_t required) {
    const auto popup = PopupHost::Show<ItemInfoPopup>();
    popup->SetConsumable(type, true, ConsumableBalance{type, required});
    return popup;
}

} // namespace

TEST(Purchases, CoinsGoodsBarAndReportsAgree) {
    const struct Goods {
        // The words of reportedUse follow the order of the columns asked for below: currency, free
        // part, paid part, action and so on. Free coins go first, so of a price of 300 the 120
        // free ones are used up and 180 are paid ones; of 200 it is 120 and 80.
        const char *type, *reportedUse;
        std::int64_t price, amount;
        // A plain function pointer, so the lambdas in the table cannot capture anything.
        Ref<Kesmar::UI::Popup> (*open)();
    } allGoods[] = {
        {"PWR_Hammer", "Coins 120 180 purchase powerups 1 pack_hammer", 300, 3,
         []() -> Ref<Kesmar::UI::Popup> {
             const auto popup = offer("PWR_Hammer", 1);
             // It does nothing, but somebody has to listen for the use of currency to be reported.
             // The next test has no listener and expects no such report.
             popup->OnPurchased.push_back([](const SoftIAP&) {});
             return popup;
         }},
        {"Energy", "Coins 120 80 purchase energy 5 energy_refill", 200, 5,
         []() -> Ref<Kesmar::UI::Popup> { return PopupHost::Show<OutOfEnergyPopup>(); }},
    };
    WorldApp app;
    for (const Goods& goods : allGoods) {
        // 700 would pay for a second pack, so a double charge would show. 0 is the exact price and
        // must still sell. -1 is one coin short.
        for (const std::int64_t spare : {700, 0, -1}) {
            for (const Presses presses : {Presses::Once, Presses::TwiceInOneFrame, Presses::TwiceApart}) {
                SCOPED_TRACE(testing::Message() << goods.type << ", spare " << spare << ", presses " << int(presses));
                app.hold(goods.type, 0);
                // Emptied first, so that coins left from the last round, free or paid, do not blur
                // the split.
                app.hold("Coins", 0);
                app.hold("Coins", 120);
                // The 120 held count as free and the rest is gained as paid. For the hammer with
                // one coin short that is 300 - 1 - 120 = 179, which makes 299 together.
                Player::Instance()->GetMetaGame()->GainConsumables("Coins", goods.price + spare - 120,
                                                                   InventorySystem::GainType::Paid);
                // The coins above were gained straight from the meta game, so the change is
                // announced here before the coin bar is compared.
                InventorySystem::Instance()->NotifyConsumablesUpdated();
                const Reports reports;
                const auto popup = goods.open();
                app.run(0.5f);
                pressBuy(app, popup, presses);

                const bool isSold = spare >= 0;
                // However often it was pressed, one price is gone at most: 1000 becomes 700 and
                // not 400. A failed purchase leaves the 299 untouched.
                EXPECT_EQ(app.held("Coins"), isSold ? spare : goods.price + spare);
                EXPECT_EQ(app.held(goods.type), isSold ? goods.amount : 0);
                EXPECT_EQ(MainHud::Instance()->Coin()->Value(), app.held("Coins"));
                // The reference turns false once its popup is destroyed, so this tells whether the
                // offer has closed.
                EXPECT_EQ(bool(popup), !isSold);
                EXPECT_EQ(PopupHost::PopupCount(), isSold ? 0 : 2) << "one shop opens above the offer";
                EXPECT_EQ(reports.of("currency_use", {"currency", "amount_cur_free", "amount_cur_paid", "action",
                                                      "action_sub1", "amount_item", "action_sub2"}),
                          isSold ? goods.reportedUse : "");
                EXPECT_EQ(reports.of("item_gain", {"action_sub2", "amount_item"}),
                          isSold ? goods.type + (" " + std::to_string(goods.amount)) : "");
                PopupHost::CloseAll();
            }
        }
    }
}

TEST(Purchases, AfterTheShopTheOfferStillStands) {
    WorldApp app;
    app.hold("Coins", 0);
    const Reports reports;
    const auto popup = offer("PWR_Glove", 2);
    // Hidden before the shop opens. When the shop closes it must bring back the energy bar, which
    // it sent away, and leave this one hidden.
    MainHud::Instance()->Stars()->ShowBar(false);
    app.run(0.5f);
    pressBuy(app, popup, Presses::Once);
    EXPECT_EQ(reports.of("shop_open", {"origin_element", "detail"}), "inventory Pack_PWR_Glove");
    EXPECT_FALSE(MainHud::Instance()->Energy()->IsOnScreen());

    app.hold("Coins", 300);
    tapAt(app, MainHud::Instance()->Coin(), "Body/Button"); // it lies above the shop, and closes it
    app.run(0.5f);
    EXPECT_FALSE(Highfold::Shop::ShopController::IsOpen());
    EXPECT_TRUE(MainHud::Instance()->Energy()->IsOnScreen());
    EXPECT_FALSE(MainHud::Instance()->Stars()->IsOnScreen()) << "only the bars come back that the shop has sent away";
    // The popup is the one from before the visit to the shop. It has to notice the new coins and
    // sell without being opened again.
    pressBuy(app, popup, Presses::Once);
    EXPECT_EQ(app.held("PWR_Glove"), 4);
    EXPECT_EQ(MainHud::Instance()->Coin()->Value(), 0);
    EXPECT_EQ(reports.of("currency_use", {"currency"}), "") << "nobody listens";
}

TEST(ItemInfo, OffersTheSmallestPackThatHasEnough) {
    WorldApp app;
    // The cast makes the player's configuration writable. The packs have to be in it before the
    // first offer looks for one.
    auto& packs = const_cast<MasterConfiguration&>(*Player::Instance()->MasterConfig())
                      .economyConfig.iapItemConfig.inventoryPackages;
    // The packs are added out of order, so neither the first nor the last that fits is good
    // enough. The large one has 4294967298 pieces, which cut to 32 bits would be 2 and would
    // wrongly win when 2 are lacking.
    for (const std::int64_t amount : {(std::int64_t(1) << 32) + 2, std::int64_t(1), std::int64_t(10)}) {
        packs.Add({{"More", {{"PWR_Hammer", amount}}}, "", ConsumableBalance{"Coins", 900}});
    }
    app.hold("PWR_Hammer", 3);
    // With 3 held, 5 and 6 lack 2 and 3 and get the pack of three, 7 lacks 4 and gets ten, and 14
    // lacks 11, which only the large one covers. Nothing lacking still offers the smallest. 1 <<
    // 33 is more than any pack holds, so there is no button.
    const std::pair<std::int64_t, std::string> cases[] = {{3, "x1"},  {5, "x3"},           {6, "x3"},
                                                          {7, "x10"}, {14, "x4294967298"}, {std::int64_t(1) << 33, ""}};
    for (const auto& [required, pack] : cases) {
        const auto popup = offer("PWR_Hammer", required);
        EXPECT_EQ(textAt(popup, "Panel/Required/Text"), "3/" + std::to_string(required));
        EXPECT_FALSE(below(popup, "Panel/Stock")->isActive());
        EXPECT_EQ(below(popup, "Panel/Buy")->isActive() ? textAt(popup, "Panel/Buy/Amount") : "", pack);
        // Without a pack the button is hidden and cannot be tapped, so the handler is called
        // directly. It must neither charge nor open the shop.
        if (pack.empty()) popup->PurchaseClicked();
        EXPECT_EQ(PopupHost::PopupCount(), 1);
        EXPECT_EQ(app.held("Coins"), 500);
        PopupHost::CloseAll();
    }
}

TEST(ItemInfo, AViewFollowsItsAmountAndOpensItsPopup) {
    WorldApp app;
    const auto view = offer("PWR_Hammer", 1)->getInChildren<ConsumableItemView>();
    int removed = 0;
    std::string bought;
    view->OnRemoved.add([&](Ref<ConsumableItemView>) { ++removed; });
    view->OnPurchasedViaInfoPopup.push_back([&](const SoftIAP& pack) { bought += pack.id; });
    // Going up to 1 removes nothing. Only the fall back to 0 tells the listener, and it does so
    // once.
    app.hold("PWR_Hammer", 1);
    EXPECT_EQ(removed, 0);
    app.hold("PWR_Hammer", 0);
    EXPECT_EQ(removed, 1);

    // The click opens a second popup above the one that holds the view. The purchase there has to
    // find its way back to the listeners of this view and to its amount.
    view->Clicked();
    app.run(0.5f);
    pressBuy(app, PopupHost::TopmostPopup(), Presses::Once);
    EXPECT_EQ(bought, "Pack_PWR_Hammer");
    EXPECT_EQ(view->Amount(), 3);
    EXPECT_EQ(textAt(view, "Stock/Text"), "You have 3");
}

TEST(OutOfEnergy, ClosesWhenEnergyComesBackUnlessItIsKeptOpen) {
    for (const bool keepOpen : {false, true}) {
        WorldApp app;
        app.hold("Energy", 0);
        MainHud::Instance()->Energy()->object()->setActive(false); // as in a level, nobody else watches the time
        int cancelled = 0;
        // The callback keeps a reference to the counter, which is declared first and so is still
        // there while the popup lives.
        const auto popup = PopupHost::Show<OutOfEnergyPopup>(
            Kesmar::ContentTable{{"keepOpen", keepOpen}, {"OnCancel", [&](bool) { ++cancelled; }}});
        // One energy takes 30 minutes. After 29:30 the popup is still waiting, and the 30 seconds
        // below complete the 1800.
        app.passTime(29 * 60 + 30);
        app.run(0.5f);
        ASSERT_TRUE(popup);
        EXPECT_NE(textAt(popup, "Panel/Timer/Text").find("29"), std::string::npos) << textAt(popup, "Panel/Timer/Text");

        app.passTime(30);
        app.run(0.25f);
        ASSERT_EQ(bool(popup), keepOpen);
        if (keepOpen) {
            EXPECT_EQ(textAt(popup, "Panel/Energy/Heart/Amount"), "1");
            pressBuy(app, popup, Presses::Once); // with energy it only closes
        }
        EXPECT_TRUE(PopupHost::Empty());
        // One call whichever way it closes: by itself when the energy comes back, or by the press
        // when it is kept open. Neither way costs coins.
        EXPECT_EQ(cancelled, 1);
        EXPECT_EQ(app.held("Coins"), 500);
    }
}

TEST(OutOfEnergy, ClosesInAnyFrameBetweenTwoRefreshes) {
    WorldApp app;
    app.hold("Energy", 0);
    // Twenty neighbouring frame counts make the closing fall at different moments between two
    // refreshes of the text. A refresh that still ran on the closed popup would leave an error in
    // the log.
    for (int frames = 20; frames < 40; ++frames) {
        const auto popup = PopupHost::Show<OutOfEnergyPopup>();
        for (int i = 0; i < frames; ++i) app.step();
        tapAt(app, popup, "Panel/Close");
        app.run(0.1f);
        EXPECT_TRUE(PopupHost::Empty());
        EXPECT_EQ(app.log().texts(Engine::Log::Type::Error), std::vector<std::string>{});
    }
}

TEST(OutOfEnergy, InALevelItShowsTheCoinsOnlyWhileItSells) {
    LevelApp app;
    app.open("saga/01", 1);
    app.untilTurn();
    const auto hud = MainHud::Instance();
    // With one energy the popup closes by itself and leaves the coins hidden. With none it stays
    // and shows them, until the Back key takes both away.
    for (const std::int64_t energy : {1, 0}) {
        WorldApp::hold("Energy", energy);
        PopupHost::Show<OutOfEnergyPopup>();
        app.run(0.5f);
        EXPECT_EQ(PopupHost::Empty(), energy > 0);
        EXPECT_EQ(hud->Coin()->IsOnScreen(), energy == 0);
    }
    app.key(Engine::Key::Back);
    app.run(0.5f);
    EXPECT_TRUE(PopupHost::Empty());
    EXPECT_FALSE(hud->Coin()->IsOnScreen());
}

TEST(Purchases, APackBoughtInALevelCountsThere) {
    LevelApp app;
    app.open("saga/01", 1);
    app.untilTurn();
    const auto popup = offer("PWR_Hammer", 3);
    app.run(0.5f);
    pressBuy(app, popup, Presses::Once);
    // The pack of 3 comes on top of the 2 that were there, and 500 coins less 300 leave 200. The
    // inventory is asked itself, since that is what the running level sees.
    EXPECT_EQ(InventorySystem::Instance()->GetAmount("PWR_Hammer"), 5);
    EXPECT_EQ(InventorySystem::Instance()->GetAmount("Coins"), 200);
}
