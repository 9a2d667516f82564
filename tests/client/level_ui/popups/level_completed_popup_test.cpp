/*
 * Sets the popup up after a won level and follows it from the reward items through the tap to the
 * callbacks and the way out. The player's holdings already contain the rewards, so the bars first
 * show less and catch up when the items have flown. Where an event takes part, its signals are
 * fired before Setup, because the popup shows the score they lead to. A claimed reward and the
 * question about notifications come in between and hold the popup open until they are answered.
 */
#include "client/data/player.h"
#include "client/level/flows/developer_level_flows.h"
#include "client/level/game_scene.h"
#include "client/scenes/scene_manager.h"
#include "client/services/events/event_signals.h"
#include "client/services/notifications/local_notification_popups.h"
#include "client/story/journal/chapter_completed_popup.h"
#include "client/support/career_app.h"
#include "client/support/reports.h"
#include "client/world/hud/main_hud.h"
#include "client/world/world_scene.h"

#include <gtest/gtest.h>

using namespace Dunmere;
using Kesmar::UI::PopupHost;

namespace {

// A level flow that pays what the test asks for, without a level being played.
struct PayingFlow : CheatLevelFlow {
    explicit PayingFlow(std::int64_t coins) : CheatLevelFlow(LevelId::Make(1, 0), std::nullopt), extraCoins(coins) {}
    Rewards LevelCompletionRewards() const override {
        Rewards rewards;
        // With no extra coins the rewards stay unset, which is not the same as a reward of zero
        // coins.
        if (extraCoins > 0) rewards.emplace().consumables = {{"Coins", extraCoins}};
        return rewards;
    }
    // The test of the notifications sets its trigger to 7, one below this number.
    int SagaLevelNumber() const override { return 8; }

    std::int64_t extraCoins;
};

// Joins the amounts in the order of the items with a space after each, so 15 and 2 become "15 2 "
// and an empty container gives "".
std::string amountsIn(Ref<LevelCompletedPopup> popup, const char* container) {
    std::string amounts;
    for (const auto& item : below(popup, container)->getAllInChildren<Highfold::RewardItemView>()) {
        amounts += textAt(item, "Amount/Text") + " ";
    }
    return amounts;
}

} // namespace

TEST(LevelCompletedPopup, ShowsAndReportsRewardsAndHoldsTheirBarsBack) {
    const LevelCompletedPopup::Rewards rewards = {{"Coins", 10}, {"Stars", 3}, {"Moons", 2}};
    const struct {
        bool isEndOfContent;
        std::int64_t extraCoins;
        const char *main, *others;
        const char* reported;
        // What the bars show before the flight: the 100 coins less 10 and 5 make 85, and the 20
        // stars less 3 make 17. At the end of the content only the coins are shown and reported,
        // so the stars stay at 20.
        std::int64_t coinBar, starsBar;
    } cases[] = {{false, 5, "3 ", "15 2 ", "15; 3; 2", 85, 17},
                 {false, 0, "3 ", "10 2 ", "10; 3; 2", 90, 17},
                 {true, 0, "10 ", "", "10", 90, 20}};
    for (const auto& each : cases) {
        SCOPED_TRACE(&each - cases);
        CareerApp app;
        app.hold("Coins", 100);
        app.hold("Stars", 20);
        const Reports reports;
        // Collects the callbacks in order, so one that came twice or too early would show in the
        // text.
        std::string calls;
        const auto popup = PopupHost::Show<LevelCompletedPopup>();
        popup->Setup(
            WorldScene::Instance(), std::make_shared<PayingFlow>(each.extraCoins), rewards, each.isEndOfContent,
            [&] { calls += "complete "; }, [&] { calls += "map "; });
        app.run(0.5f);
        const auto hud = Highfold::MainHud::Instance();
        EXPECT_EQ(amountsIn(popup, "Stage/Main"), each.main);
        EXPECT_EQ(amountsIn(popup, "Stage/Rewards"), each.others);
        for (const auto& item : popup->getAllInChildren<Highfold::RewardItemView>()) {
            const auto icon = below(item, "Icon")->get<Engine::Image>()->sprite();
            EXPECT_EQ(below(item, "Icon/Shape")->get<Engine::Image>()->sprite(), icon) << "its shine is cut to it";
        }
        EXPECT_EQ(hud->Coin()->Value(), each.coinBar);
        EXPECT_EQ(hud->Stars()->Value(), each.starsBar);
        EXPECT_EQ(reports.of("currency_gain", {"amount_cur_free"}), each.reported);

        // Two taps at once must start a single flight; the callbacks are expected once each at the
        // end.
        app.tapTwiceAtOnce("Tap");
        app.run(1.4f); // they fly
        EXPECT_EQ(hud->Coin()->Value(), 100);
        EXPECT_EQ(hud->Stars()->Value(), 20);
        // The bars are full again before the callbacks run. Leaving earlier would cut the flight
        // short.
        EXPECT_EQ(calls, "");
        app.run(2);
        EXPECT_EQ(calls, "complete map ");
    }
}

TEST(LevelCompletedPopup, WithoutStarsTheNumberOfCoinsLiesClearOfTheTokens) {
    CareerApp app;
    // The tokens and their bonus put an item with a tag into the rewards, below which the check
    // for room looks.
    app.startEvent(CareerApp::Stake::Tokens)->firstAttemptBonus = 5;
    app.untilLevel();
    Signals::Fire<Highfold::Events::EndLevelComplete>();
    const auto popup = PopupHost::Show<LevelCompletedPopup>();
    // 12345 and 10 make 12355, five digits, so the number is wide. At the end of the content the
    // coins take the main place.
    popup->Setup(GameScene::Instance(), std::make_shared<PayingFlow>(12345), {{"Coins", 10}}, true, {}, {});
    app.run(1);
    // Looks the part up among the things really drawn, in one snapshot taken here. A part that is
    // not drawn throws, so that a hidden one cannot pass the comparison.
    const auto placeOf = [all = app.drawn(), &popup](const char* container, const char* part) {
        const auto item = below(popup, container)->getInChildren<Highfold::RewardItemView>();
        const auto found = std::ranges::find(all, below(item, part), &Engine::Drawn::object);
        if (found == all.end()) throw std::runtime_error(std::string(part) + " does not show");
        return found->rect;
    };
    // The smallest y of the number must exceed the largest y of both icon and tag, so the
    // rectangles cannot overlap, however they lie sideways.
    const float number = placeOf("Stage/Main", "Amount/Text").min.y;
    EXPECT_GT(number, placeOf("Stage/Rewards", "Icon").max().y);
    EXPECT_GT(number, placeOf("Stage/Rewards", "Tag").max().y);
}

TEST(LevelCompletedPopup, ClaimsTheRewardOfAnEventAndAsksForNotificationsBeforeItGoes) {
    CareerApp app;
    const auto event = app.startEvent(CareerApp::Stake::Reward);
    // The event has to see the level start and end before the popup is set up, or there would be
    // no score to show.
    Signals::Fire<Highfold::Events::LevelStarted>();
    Signals::Fire<Highfold::Events::EndLevelComplete>();
    app.config().clientConfig.localNotificationConfig->triggerLevels = {7};
    const auto popup = PopupHost::Show<LevelCompletedPopup>();
    popup->Setup(WorldScene::Instance(), std::make_shared<PayingFlow>(0), {{"Stars", 1}}, false, {}, {});
    app.run(0.5f);
    EXPECT_EQ(amountsIn(popup, "Stage/Rewards"), "3 ");
    EXPECT_EQ(textAt(popup, "Stage/Badge/Sign/Progress"), "8/10");

    app.answer("Tap");
    const auto reward = app.waitFor<Highfold::ChapterCompletedPopup>();
    EXPECT_EQ(textAt(reward, "Panel/Title"), "Night Market Reward");
    EXPECT_EQ(textAt(reward, "Panel/Text"), "The owners thank you for their watches.");
    app.answer("Panel/Close");
    app.waitFor<LocalNotifications::LocalNotificationPermissionPopup>();
    app.run(2);
    ASSERT_TRUE(popup);
    // 8 and the 3 just won make 11. The reward takes 10 of them, and 1 is left towards the next.
    EXPECT_EQ(textAt(popup, "Stage/Badge/Sign/Progress"), "1/10");
    EXPECT_GT(event->rewards[0].claimTime, 0);
    // While the question is unanswered, nothing on the popup may lead on to the next level.
    EXPECT_FALSE(popup->NextButton()->IsOnScreen());
    EXPECT_FALSE(Highfold::MainHud::Instance()->Energy()->IsOnScreen());
    app.answer("Panel/No");
    EXPECT_TRUE(PopupHost::Empty());
}

TEST(LevelCompletedPopup, OffersNoNextLevelUntilTheWorldHasToldOfTheEnd) {
    CareerApp app;
    // One past the last level there is, so the player has nothing left to play.
    app.standBefore(app.config().clientConfig.endOfContentLevelLimit + 1);
    app.run(2);
    for (const bool isTold : {false, true}) {
        PopupHost::CloseAll();
        // Set before Setup, which chooses the button. Until the world has told of the end there is
        // neither button; afterwards NextAfterEnd takes the place of Next.
        Player::Instance()->LocalData().isEndOfContentStartShown = isTold;
        const auto popup = PopupHost::Show<LevelCompletedPopup>();
        popup->Setup(WorldScene::Instance(), std::make_shared<PayingFlow>(0), {}, false, {}, {});
        EXPECT_FALSE(below(popup, "Stage/Next")->isActive());
        EXPECT_EQ(below(popup, "Stage/NextAfterEnd")->isActive(), isTold);
    }
}

TEST(LevelCompletedPopup, TheLastLevelOfTheSagaPaysAnEventByItsOwnDifficulty) {
    CareerApp app;
    const Reports reports; // turns cheats on
    app.standBefore(app.config().clientConfig.endOfContentLevelLimit);
    app.untilLevel();
    const auto event = app.startEvent(CareerApp::Stake::Reward);
    Signals::Fire<Highfold::Events::LevelStarted>();
    // Both are read while the last level is still the present one. Winning moves the player on,
    // and from then on the tag is that of the next level.
    const int tag = Player::Instance()->LevelTag();
    const int promised = app.events()->GetLevelCompleteScore(*event);

    GameScene::Instance()->CheatWin();
    app.waitFor<LevelCompletedPopup>();
    ASSERT_NE(Player::Instance()->LevelTag(), tag) << "the next level must differ to show the fault";
    // The score has to come from the level that was played. Taking the tag after the win would
    // give a different sum.
    EXPECT_EQ(event->LastScoreAddition(), promised);

    // The tier's booster has no play button to fly to, because no next level is offered.
    const std::int64_t boosters = app.held("BST_Disco");
    app.answer("Tap");
    app.waitFor<Highfold::ChapterCompletedPopup>();
    app.answer("Panel/Close");
    EXPECT_TRUE(runUntil(
        app, [] { return SceneManager::IsIn<WorldScene>(); }, 15));
    // The booster is given all the same, and the way back to the world does not wait for a flight
    // that cannot take place.
    EXPECT_EQ(app.held("BST_Disco"), boosters + 1);
}
