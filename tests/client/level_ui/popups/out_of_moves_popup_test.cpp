/*
 * Uses up the moves of a level and follows the offer that appears: a purchase, a visit to the
 * shop, giving up, or a stray swipe. useUpMoves needs a level that has been loaded, and an event
 * or win streak has to be started before it, since the offer shows what is at stake. After a
 * purchase the popup closes, the moves arrive and the controls of the level work again. The last
 * tests open the popup without a level, for its sounds and for the steps of a win streak.
 */
#include "client/data/player.h"
#include "client/level_ui/hud/power_up_button_view.h"
#include "client/level_ui/popups/win_streak_reward.h"
#include "client/services/shop/shop_popup.h"
#include "client/support/career_app.h"
#include "client/support/reports.h"
#include "client/world/hud/main_hud.h"
#include "client/world/level_tutorials/ftue.h"
#include "engine/sound/sound_events.h"

#include <algorithm>
#include <gtest/gtest.h>

using namespace Dunmere;
using Kesmar::UI::PopupHost;

TEST(OutOfMovesPopup, SellsMovesOnceHoweverOftenItIsPressed) {
    const struct {
        std::int64_t coins;
        bool hasMaren;
        CareerApp::Stake stake;
    } cases[] = {{1000, true, CareerApp::Stake::Nothing},
                 {1000, false, CareerApp::Stake::Tokens},
                 {500, true, CareerApp::Stake::Reward}};
    for (const auto& each : cases) {
        SCOPED_TRACE(int(each.stake));
        CareerApp app;
        // With her expression on, she cheers before the moves arrive, so there is a stretch of
        // time in which further presses can be tried.
        app.config().economyConfig.showMarenExpression = each.hasMaren;
        app.hold("Coins", each.coins);
        app.standBefore("saga/02");
        app.startEvent(each.stake);
        app.untilLevel();
        app.useUpMoves();
        // The number behind the stake is also the number of times giving up leads to a further
        // offer, so this relies on the order of the enum.
        for (int i = 0; i < int(each.stake); ++i) app.answer("Panel/GiveUp");
        const auto offer = PopupHost::TopmostPopup();
        EXPECT_EQ(textAt(offer, "Panel/Moves/Count"), "+5");
        EXPECT_TRUE(textAt(offer, "Panel/Buy/Price/Text").ends_with(" 500"));
        EXPECT_FALSE(below(offer, "Panel/Watch")->isActive());

        // Created after the moves are used up, so that what is read below belongs to the purchase
        // alone.
        const Reports reports;
        app.tapTwiceAtOnce("Panel/Buy");
        app.run(0.3f);
        if (each.hasMaren) {
            // Neither another press nor the Back key may do anything during the cheer: no second
            // charge, and no closing of an offer that is already paid for.
            app.answer("Panel/Buy");
            app.key(Engine::Key::Back);
            app.step();
            EXPECT_EQ(app.engine().MovesLeft(), 0) << "she cheers first";
        }
        app.run(2);
        EXPECT_TRUE(PopupHost::Empty());
        EXPECT_FALSE(FTUE::IsHidden());
        EXPECT_FALSE(Highfold::MainHud::Instance()->Coin()->IsOnScreen());
        EXPECT_EQ(app.engine().MovesLeft(), 5);
        // The player with exactly 500 can buy as well and ends with 0. The one with 1000 could pay
        // twice and must still have 500.
        EXPECT_EQ(app.held("Coins"), each.coins - 500);
        EXPECT_EQ(reports.of("currency_use", {"currency", "amount_cur_free", "amount_cur_paid", "action", "action_sub1",
                                              "amount_item", "action_sub2"}),
                  "Coins 500 0 purchase moves 5 move_refill");
    }
}

TEST(OutOfMovesPopup, SellsNothingToASwipeThatWasMeantForTheBoard) {
    CareerApp app;
    app.hold("Coins", 1000);
    app.standBefore("saga/02");
    app.untilLevel();
    // The place is kept from the offer as it opened; the second that follows lets it settle before
    // the finger comes down.
    const Vector2 buy = onScreen(below(app.useUpMoves(), "Panel/Buy"));
    app.run(1);
    app.press(buy);
    app.step();
    // The finger goes down and comes up on the button, which would count as a press if the 40
    // between them did not make it a swipe.
    app.move(buy + Vector2(40, 0)); // it is still on the button
    app.step();
    app.release();
    app.run(2);
    EXPECT_EQ(app.held("Coins"), 1000);
}

TEST(OutOfMovesPopup, GivesPowerUpsAndCogBackWithTheMoves) {
    CareerApp app;
    app.hold("Coins", 1000);
    app.hold("PWR_Hammer", 1);
    app.standBefore(22);
    app.untilLevel();
    app.useUpMoves();
    app.answer("Panel/Buy");
    app.run(2.5f);

    const auto bar = app.find("HUD/Safe/Right")->transform();
    // The controls must be released after the purchase. Choosing the power-up then dims the board
    // and locks the settings again, which shows that both work together as before.
    EXPECT_TRUE(below(bar, "Settings")->get<Engine::Button>()->isInteractable());
    tapAt(app, bar->getInChildren<PowerUpButtonView>(), "Paid");
    EXPECT_TRUE(app.find("Dimming")->isActive());
    EXPECT_FALSE(below(bar, "Settings")->get<Engine::Button>()->isInteractable());
}

TEST(OutOfMovesPopup, TooFewCoinsLeadToTheShopAndBackToTheOffer) {
    CareerApp app;
    // 249 is less than the price of 500, so the press has to lead to the shop and take nothing.
    app.hold("Coins", 249);
    app.standBefore("saga/02");
    app.untilLevel();
    const auto offer = app.useUpMoves();
    const Reports reports;
    app.tapTwiceAtOnce("Panel/Buy");
    app.waitFor<Highfold::Shop::ShopPopup>();
    app.answer("Feedback/Panel/Confirm"); // without a server it has nothing to sell
    // The offer below the shop is the same object as before, not a new one, and the player can
    // still give up from it.
    EXPECT_EQ(PopupHost::TopmostPopup(), Ref<Kesmar::UI::Popup>(offer));
    EXPECT_EQ(app.held("Coins"), 249);
    EXPECT_EQ(app.engine().MovesLeft(), 0);
    EXPECT_EQ(reports.of("currency_use", {"currency"}), "");
    EXPECT_EQ(reports.of("shop_open", {"origin_element", "detail"}), "out_of_moves move_refill");
    app.answer("Panel/GiveUp");
    EXPECT_TRUE(PopupHost::IsOpen<LevelStartPopup>());
}

TEST(OutOfMovesPopup, ShowsAWinStreakThatIsAtStake) {
    // No streak, one that has just begun, and one with two wins. Only the last has something to
    // lose.
    for (const std::optional<int> wins : {std::optional<int>(), std::optional(0), std::optional(2)}) {
        CareerApp app;
        app.standBefore("saga/02");
        app.untilLevel();
        if (wins) app.startWinStreak(*wins);
        const auto offer = app.useUpMoves();
        // An empty optional compares as less than a value, so without a streak wins > 0 is false,
        // as it is for 0.
        EXPECT_EQ(below(offer, "Panel/Overlay")->isActive(), wins > 0);
        EXPECT_EQ(below(offer, "Panel/Overlay/Stakes/WinStreak/Reward/Picture")->isActive(), wins > 0);
        EXPECT_EQ(below(offer, "Panel/Overlay/Stakes/Energy")->isActive(), wins > 0);
        EXPECT_FALSE(below(offer, "Panel/Overlay/Stakes/Tokens")->isActive());
    }
}

// The goals that were met sounded when they were.
TEST(OutOfMovesPopup, SoundsLikeAPopupAndNotLikeSuccess) {
    const CareerApp app;
    const auto sounded = [](const char* event) {
        return std::ranges::count(Engine::SoundEvents::current()->posts(), event, &Engine::SoundEvents::Post::event);
    };
    const auto openings = sounded("SFX/UI/PopupOpen");
    OutOfMovesPopup::Objectives goals;
    // A goal already met, 3 of 3, which is what could tempt the popup into the sound of success.
    goals.Add({{.target = 3, .current = 3}, ObjectiveType::Red});
    PopupHost::Show<OutOfMovesPopup>({{"objectives", std::make_shared<OutOfMovesPopup::Objectives>(goals)}});
    EXPECT_EQ(sounded("SFX/UI/PopupOpen"), openings + 1);
    // Zero and not a difference, so that sound must not have been posted at all since the app
    // began.
    EXPECT_EQ(sounded("SFX/UI/LevelgoalReach"), 0);
}

TEST(WinStreakReward, IsOpenOnlyAtThePresentStep) {
    using Status = WinStreakReward::Status;
    CareerApp app;
    // The step lies in an overlay that is hidden without a streak, so hidden children are searched
    // too, and the overlay is switched on by hand.
    const auto step = PopupHost::Show<OutOfMovesPopup>()->getInChildren<WinStreakReward>(Engine::See::All);
    below(PopupHost::TopmostPopup(), "Panel/Overlay")->setActive(true);
    const struct {
        Status status;
        bool check, reward, cloche;
    } cases[] = {{Status::Claimed, true, false, true},
                 {Status::Current, false, true, false},
                 {Status::Forthcoming, false, true, true}};
    // The same step goes through the three states in turn, so each state has to undo what the one
    // before switched on.
    for (const auto& each : cases) {
        step->SetRewardLevel(7, each.status);
        EXPECT_EQ(below(step, "Check")->isActive(), each.check);
        EXPECT_EQ(below(step, "Reward/Picture")->isActive(), each.reward);
        EXPECT_EQ(below(step, "Cloche")->isActive(), each.cloche);
    }
    // Level 7 has no plate of its own and uses that of level 4. The rewards of 3 and 4 still
    // differ, and a level of -1 gives no picture instead of failing.
    EXPECT_EQ(below(step, "Plate")->get<Engine::Image>()->sprite(), step->GetPlateSprite(4, Status::Current));
    EXPECT_NE(step->GetRewardSprite(3), step->GetRewardSprite(4));
    EXPECT_FALSE(step->GetClocheSprite(-1));
}
