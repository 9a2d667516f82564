/*
 * Plays a level through touches and signals and checks what the power-up buttons, the settings cog
 * and the left bar make of them. Most tests begin with enterWithStock, which sets progress and
 * stock before the level opens; press then taps a button, and expectAimed compares glow, dimming
 * and cog with the one power-up that should be in hand. The same HudApp runs from the first touch
 * to the last check of a test, so each step starts from the state the step before it left.
 */
#include "client/framework/signals/ingame_events.h"
#include "client/framework/views/popup_host.h"
#include "client/level_ui/hud/hud_app.h"
#include "client/level_ui/hud/level_hud.h"
#include "client/level_ui/hud/power_up_button_view.h"
#include "client/level_ui/hud/setting_controller.h"
#include "client/level_ui/inventory/item_info_popup.h"
#include "client/level_ui/popups/level_exit_popup.h"
#include "client/support/world_app.h"

#include <gtest/gtest.h>

using namespace Dunmere;
using Kesmar::UI::PopupHost;

class HudButtons : public testing::Test {
protected:
    using enum Core::GameShared::PowerUpType;

    // Only the hammers vary: the glove is held once in any case, so a test can switch to it even
    // when it asks for no hammers.
    void enterWithStock(int hammers) {
        HudApp::reachLevel(21); // all power-ups are open
        WorldApp::hold("PWR_Hammer", hammers);
        WorldApp::hold("PWR_Glove", 1);
        app.enter(HudApp::plainLevel());
    }
    // The value of the type less one is the index among the button children, so enum and scene
    // must keep the same order. A type of value 0 would wrap around in std::size_t, and at would
    // throw.
    Ref<PowerUpButtonView> button(PowerUpType type) {
        return app.hud("Right/PowerUps")->getAllInChildren<PowerUpButtonView>().at(std::size_t(type) - 1);
    }
    void press(PowerUpType type) { app.touch(button(type)->object()); }
    std::string stock(PowerUpType type) { return textAt(button(type), "Paid/Count/Text"); }
    Ref<SettingController> cog() { return app.hud("Right/Settings")->get<SettingController>(); }

    // None stands for an empty hand: no glow, no dimming, and a cog that can be pressed. With a
    // power-up in hand exactly its own button glows, so a switch that left the old glow on would
    // fail too.
    void expectAimed(PowerUpType aimed) {
        for (const PowerUpType type : {Hammer, Sledgehammer, Glove}) {
            EXPECT_EQ(below(button(type), "Glow")->isActive(), type == aimed) << int(type);
        }
        EXPECT_EQ(app.find("Dimming")->isActive(), aimed != None);
        EXPECT_EQ(cog()->get<Engine::Button>()->isInteractable(), aimed == None);
    }

    HudApp app;
};

TEST_F(HudButtons, APowerUpIsAimedSwitchedPutAwayAndUsed) {
    enterWithStock(2);
    press(Hammer);
    expectAimed(Hammer);
    press(Glove);
    expectAimed(Glove);
    EXPECT_EQ(app.find("Dimming/Safe/PowerUpInfo/Name")->get<Engine::SdfText>()->text(), "Glove");
    // A second press on the button in hand puts the power-up back; its stock is untouched, as the
    // counts below still start from two.
    press(Glove);
    expectAimed(None);
    press(Hammer);
    app.tap({250, 375}); // beside the board
    expectAimed(None);

    // Two hammers are held: the first use leaves "1", the second leaves none, which the button
    // writes as "+" and not as "0".
    for (const char* left : {"1", "+"}) {
        press(Hammer);
        app.tap(app.on({0, 0}));
        app.untilTurn();
        expectAimed(None);
        EXPECT_EQ(stock(Hammer), left);
    }
}

TEST_F(HudButtons, APowerUpUsedWhileTheBoardMovesShowsItsNewCount) {
    enterWithStock(1);
    press(Hammer);
    // The move is given straight to the state manager, because swipe would step up to 60 frames
    // until the rules have it. After a single step the board is still busy when the hammer
    // strikes.
    GameScene::Instance()->GameStateManager()->Move({3, 3}, {2, 3});
    app.step();
    ASSERT_TRUE(GameScene::Instance()->GameStateManager()->PowerUpTargeted({7, 0}));
    app.untilTurn();
    EXPECT_EQ(stock(Hammer), "+");
}

TEST_F(HudButtons, WithoutStockAPackIsOffered) {
    WorldApp::hold(ConsumableType::Coins, 100'000);
    enterWithStock(0);
    // The glove goes into the hand first, so the empty hand expected below shows that pressing a
    // button without stock also puts away what was held.
    press(Glove);
    press(Hammer);
    expectAimed(None);
    app.run(0.6f);
    const auto popup = PopupHost::Get<ItemInfoPopup>();
    ASSERT_TRUE(popup);
    // The coin bar is on screen while the pack is on offer and has to leave again once the popup
    // has closed.
    const auto coins = app.hud("Bars/Coins")->get<UIBar>();
    EXPECT_TRUE(coins->IsOnScreen());

    tapAt(app, popup, "Panel/Buy");
    app.run(1.5f);
    EXPECT_TRUE(PopupHost::Empty());
    EXPECT_FALSE(coins->IsOnScreen());
    // The size of the pack is not written here: the label must have left "+" and agree with what
    // the player now holds.
    EXPECT_NE(stock(Hammer), "+");
    EXPECT_EQ(stock(Hammer), std::to_string(WorldApp::held("PWR_Hammer")));
    press(Hammer);
    expectAimed(Hammer);
}

TEST_F(HudButtons, RestWithoutMovesAndUnderALockAndThenWorkAgain) {
    enterWithStock(1);
    // Between OutOfMoves and MovesPurchased both the buttons and the cog must ignore touches. The
    // later presses, which do work, show that the pause was lifted.
    Signals::Fire<GameEvents::Ingame::OutOfMoves>(21);
    press(Hammer);
    app.touch(cog()->object());
    EXPECT_FALSE(app.find("Dimming")->isActive());
    EXPECT_FALSE(cog()->IsOpen());
    Signals::Fire<GameEvents::Ingame::MovesPurchased>();

    // The lock goes by its name, so it has to be removed with the same one.
    GameScene::Instance()->SetInputLock("test");
    press(Hammer);
    EXPECT_FALSE(app.find("Dimming")->isActive());
    GameScene::Instance()->RemoveInputLock("test");

    app.touch(cog()->object());
    EXPECT_TRUE(cog()->IsOpen());
    // The open tray and an aimed power-up exclude each other: taking the hammer folds the cog.
    press(Hammer);
    expectAimed(Hammer);
    EXPECT_FALSE(cog()->IsOpen());
}

TEST_F(HudButtons, ANewPlayerHasOnlyWhatAScriptGivesForFree) {
    // Progress is not raised here and both stocks are empty, so whatever can be used below comes
    // from the script of the level.
    for (const char* type : {"PWR_Hammer", "PWR_Glove"}) WorldApp::hold(type, 0);
    app.open("mechanics/scripted_moves", 1);
    app.untilBannerHasGone();
    app.swipe({2, 2}, {2, 3});
    app.untilBannerHasGone();
    press(Hammer); // its turn has not come
    expectAimed(None);
    press(Glove);
    press(Glove); // what is forced stays in the hand
    expectAimed(Glove);
    app.swipe({0, 0}, {1, 0});
    app.untilBannerHasGone();
    press(Hammer);
    app.tap(app.on({3, 0}));
    app.untilBannerHasGone();
    EXPECT_FALSE(GameScene::Instance()->GameStateManager()->ForcedMove()); // the script is through

    // The hammer is free although none is held, while the sledgehammer stays locked.
    EXPECT_TRUE(below(button(Hammer), "Free")->isActive());
    EXPECT_FALSE(below(button(Hammer), "Paid/Lock")->isActive());
    EXPECT_TRUE(below(button(Sledgehammer), "Paid/Lock")->isActive());
    // A locked button answers with a tooltip naming its level. It neither aims nor opens the popup
    // that an open button without stock brings.
    press(Sledgehammer);
    expectAimed(None);
    EXPECT_TRUE(PopupHost::Empty());
    EXPECT_TRUE(textAt(button(Sledgehammer), "LockTooltip(Clone)/Bubble/Text").starts_with("Opens at level "));
}

TEST_F(HudButtons, TheCogFoldsOutSoundMusicAndTheWayOut) {
    enterWithStock(1);
    const auto tray = below(cog(), "Tray");
    // Folding takes time, so the tray is looked at 0.7 seconds after the touch.
    const auto toggle = [this] {
        app.touch(cog()->object());
        app.run(0.7f);
    };
    toggle();
    ASSERT_TRUE(tray->isActive());
    tapAt(app, cog(), "Tray/Music");
    // The sign may be hidden by switching off its object or just its graphic; either will do, so
    // the check fails only if both are on.
    EXPECT_FALSE(below(cog(), "Tray/Music/On")->get<Engine::Graphic>()->isActive() &&
                 below(cog(), "Tray/Music/On")->get<Engine::Graphic>()->enabled());
    EXPECT_TRUE(cog()->IsOpen());
    toggle();
    EXPECT_FALSE(tray->isActive());

    // The tray also folds without the cog being touched: here through a move, below through the
    // exit button.
    toggle();
    app.makeMove();
    app.untilBannerHasGone();
    EXPECT_FALSE(tray->isActive());

    toggle();
    tapAt(app, cog(), "Tray/Exit");
    app.run(0.5f);
    EXPECT_TRUE(PopupHost::IsOpen<LevelExitPopup>());
    EXPECT_FALSE(tray->isActive());
}

TEST_F(HudButtons, TheLeftBarIsExchangedOnlyForAnotherDifficulty) {
    using Core::GameShared::LevelDifficulty;
    enterWithStock(1);
    const auto hud = GameScene::Instance()->UIManager();
    // A Ref tests false once its object is gone. That tells a badge that was replaced from one
    // that merely got another look: the same difficulty keeps it, another one destroys it within a
    // frame.
    const auto first = hud->LevelNumberBadge();
    hud->InitializeUI(LevelDifficulty::Average);
    EXPECT_TRUE(hud->LevelNumberBadge() == first);
    hud->InitializeUI(LevelDifficulty::Hard);
    app.step();
    EXPECT_FALSE(first);
    EXPECT_EQ(textAt(hud->LevelNumberBadge(), "Text"), "21");
}
