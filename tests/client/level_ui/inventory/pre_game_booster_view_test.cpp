/*
 * Taps one booster button on a running WorldApp and reads the outcome from which of its child
 * objects are active. The fixture puts the button on a MessagePopup, so one popup is open from the
 * start and a count of 1 means that no press has opened another. A test calls show first, because
 * it creates the view that the other helpers tap and read. Later changes of stock or time go
 * through the app, and the existing view has to follow them.
 */
#include "client/data/player.h"
#include "client/framework/views/message_popup.h"
#include "client/framework/views/popup_host.h"
#include "client/level_ui/inventory/item_info_popup.h"
#include "client/level_ui/inventory/pre_game_booster_view.h"
#include "client/support/world_app.h"
#include "client/world/hud/main_hud.h"
#include "client/world/world_scene.h"
#include "core/meta/managers/meta_game_cheats.h"
#include "engine/content/assets.h"

#include <gtest/gtest.h>

using namespace Dunmere;
using Kesmar::UI::PopupHost;

namespace {

// The button of the lightning, which level 13 unlocks, on a popup.
struct BoosterButton : testing::Test {
    WorldApp app;
    Ref<PreGameBoosterView> view;

    // Closes what an earlier call left open, so a loop can call it again. Progress is set to one
    // below the level: show(13, 2) sets 12, and that is enough for the unlock at level 13.
    // Progress and stock are in place before the view is made.
    void show(int level, std::int64_t stock, bool isFree = false) {
        PopupHost::CloseAll();
        Player::Instance()->GetMetaGame()->Cheats().SetSagaProgress(level - 1);
        app.hold("BST_Disco", stock);
        view = Engine::instantiate(Engine::Assets::get<PreGameBoosterView>("/templates/inventory/PreGameBooster"),
                                   PopupHost::Show<MessagePopup>()->transform());
        view->SetBooster(WorldScene::Instance(), Player::Instance()->MasterConfig()->staticConfig.preGameBoosters[1],
                         isFree);
        app.run(0.5f);
    }
    void press() {
        tapAt(app, view, "Button");
        app.run(0.5f);
    }
    bool shows(const std::string& path) { return below(view, "Button/" + path)->isActive(); }
    // Without a text to be found it gives an empty string, so callers can compare without a check
    // for null.
    std::string tooltip() {
        const auto text = below(view, "Tooltip")->getInChildren<Engine::SdfText>();
        return text ? text->text() : "";
    }
    // The number is read only while its object is active; a hidden counter gives "", whatever text
    // it still holds.
    std::string amount() { return shows("Selection/Paid/Amount") ? textAt(view, "Button/Selection/Paid/Amount") : ""; }
};

} // namespace

TEST_F(BoosterButton, APressSelectsWhatThePlayerMayTake) {
    const struct {
        const char* what;
        int level, stock;
        bool isFree;
        const char* amount;
        bool afterOnePress, afterTwo;
    } cases[] = {
        {"in stock", 13, 2, false, "2", true, false},
        {"free", 13, 0, true, "", true, true},
        {"locked", 12, 2, false, "", false, false},
        {"locked, and not for sale", 12, 0, false, "", false, false},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.what);
        show(test.level, test.stock, test.isFree);
        EXPECT_EQ(shows("Lock"), test.level < 13);
        EXPECT_EQ(amount(), test.amount);
        // The expected state after the first press, then after the second. Two in stock are
        // selected and then put back, while a free booster stays selected.
        for (const bool isSelected : {test.afterOnePress, test.afterTwo}) {
            press();
            EXPECT_EQ(view->IsSelected(), isSelected);
            EXPECT_EQ(shows("Selection/Checkmark"), isSelected);
            EXPECT_EQ(tooltip(), test.level < 13 ? "Opens at level 13" : "");
        }
        // That one is the popup below the button. Even a locked button with no stock must not lead
        // to a sale.
        EXPECT_EQ(PopupHost::PopupCount(), 1);
    }
}

TEST_F(BoosterButton, WithoutStockItSellsAPack) {
    show(13, 0);
    EXPECT_EQ(amount(), "+");
    // No frame runs between the change of stock and the check, so the view has to react to the
    // change itself.
    app.hold("BST_Disco", 2); // bought elsewhere, as in the shop
    EXPECT_EQ(amount(), "2");
    app.hold("BST_Disco", 0);
    const auto coins = Highfold::MainHud::Instance()->Coin();
    // Sends the bars away first, so that the coins can be on screen below only because the press
    // brought them.
    Highfold::MainHud::Instance()->SetHud(false, false);
    press();
    EXPECT_TRUE(coins->IsOnScreen());
    tapAt(app, PopupHost::Get<ItemInfoPopup>(), "Panel/Buy");
    app.run(0.5f);
    EXPECT_EQ(amount(), "3");
    EXPECT_EQ(app.held("Coins"), 50);
    // Buying does not select. The player presses once more to take the booster along.
    EXPECT_FALSE(view->IsSelected());
    EXPECT_FALSE(coins->IsOnScreen());
    press();
    EXPECT_TRUE(view->IsSelected());
}

TEST_F(BoosterButton, WhileItIsUnlimitedItCountsDown) {
    show(13, 0);
    // The amount counts minutes: 2 gives 120 seconds. Shortly after the start the text begins with
    // "1m 5", after 100 more seconds only seconds are left, and after another 20 the time is over.
    app.hold("UL_UnlimitedDisco", 2);
    app.step();
    press();
    EXPECT_TRUE(view->IsSelected());
    EXPECT_EQ(PopupHost::PopupCount(), 1);
    app.hold("BST_Disco", 1);
    // Ordinary stock that arrives meanwhile must not push the timer aside.
    EXPECT_TRUE(shows("Timer") && !shows("Selection"));
    app.hold("BST_Disco", 0);
    EXPECT_TRUE(textAt(view, "Button/Timer/Text").starts_with("1m 5"));
    app.passTime(100);
    app.step();
    EXPECT_TRUE(textAt(view, "Button/Timer/Text").ends_with(" s"));

    app.passTime(20);
    app.step();
    EXPECT_FALSE(view->IsSelected());
    EXPECT_FALSE(shows("Timer"));
    // With the time over and no stock, the same press that used to select now opens the offer.
    press();
    EXPECT_TRUE(PopupHost::IsOpen<ItemInfoPopup>());
}

TEST_F(BoosterButton, ARewardExplainsItselfUntilTheNextTouchOrForThreeSeconds) {
    show(13, 1);
    view->SetTemporary();
    press();
    // press has already run half a second, so the tooltip is 2.8 seconds old here and 3.2 after
    // the next run, one on either side of the limit.
    app.run(2.3f);
    EXPECT_NE(tooltip(), "");
    app.run(0.4f);
    EXPECT_EQ(tooltip(), "");
    press();
    EXPECT_NE(tooltip(), "");
    // Only half a second has passed since the press, so it is the tap and not the time that ends
    // the tooltip.
    app.tap({20, 300});
    EXPECT_EQ(tooltip(), "");
    EXPECT_FALSE(view->IsSelected());
}
