// What the server hears of a player's first day.
#include "client/data/player.h"
#include "client/services/analytics/analytics.h"
#include "client/services/events/event_signals.h"
#include "client/story/journal/chapter_completed_popup.h"
#include "client/support/pupil.h"
#include "client/support/reports.h"
#include "client/support/shop_app.h"
#include "client/support/story_reader.h"
#include "client/world/daily_login/daily_login_popup.h"
#include "core/board/config/forced_move.h"

#include <gtest/gtest.h>

using namespace Dunmere;

namespace {

// Of the events that have one of these keys: the name and those values.
std::string heardBy(TestServer& server, Engine::TestApp& app, const std::vector<std::string>& keys) {
    for (int second = 0; second < 62; ++second) app.step(1); // the backend's client posts once a minute
    std::string heard;
    // The events stay on the server after they are read: the purchase test calls heardBy twice and
    // finds the same level_summary both times.
    for (const auto& event : server.responder().AnalyticsEvents()) {
        std::string values;
        // Values stand in the order of keys, and an absent key leaves no gap. A key that is
        // present but empty still adds its space, which gives dialogue_skipped its two spaces in
        // the story test.
        for (const std::string& key : keys) {
            if (event.parameters.contains(key)) values += " " + event.parameters.at(key);
        }
        if (!values.empty()) heard += event.name + values + "\n";
    }
    return heard;
}

} // namespace

TEST(ReportsArrive, OfLevelsWonLostAndLeft) {
    TestServer server;
    SyncedApp app(server);
    const Reports reports;
    app.teachLessons();
    app.run(2);
    enterLevelFromWorld(app);
    // The helper runs before the first check and again after each move, so that makeMove finds the
    // player's turn. HasFailure ends the loop once a helper has failed, since isOver might then
    // stay false for ever.
    for (untilTurnByLessons(app); !app.isOver() && !HasFailure(); untilTurnByLessons(app)) app.makeMove();
    app.waitFor<LevelCompletedPopup>();
    app.answer("Tap");
    untilWorldShowsPlayButton(app);

    enterLevelFromWorld(app);
    // Only the prescribed moves are played here. The first free turn ends the loop, so that
    // useUpMoves can lose the level.
    for (untilTurnByLessons(app); app.engine().GetForcedMove() && !HasFailure(); untilTurnByLessons(app))
        app.makeMove();
    app.useUpMoves();
    app.answer("Panel/GiveUp");
    // Giving up leads back to the start popup, and a level started from there has the origin
    // failed_retry where the two before it have map.
    tapAt(app, app.waitFor<LevelStartPopup>(), "Panel/Play");
    app.run(2);
    untilTurnByLessons(app);
    app.leave();
    untilWorldShowsPlayButton(app);

    // The text fixes the order of the events as well as their values. A level_summary shows
    // origin, exit and vanilla_attempt: "map completed 1" for the win, and 0 at the end for both
    // losses.
    EXPECT_EQ(
        heardBy(server, app,
                {"load_step", "tutorial_step", "event", "origin_screen", "exit_screen", "vanilla_attempt", "currency"}),
        "loading_time_to engine_start\n"
        "tutorial_step_start 001_SplashPressPlay\n"
        "tutorial_step_start 002_StartLevelClicked_undefined\n"
        "level_start map\n"
        "tutorial_step_start 010_FirstSwap\n"
        "tutorial_step_start 020_SecondSwap\n"
        "tutorial_step_start 030_ThirdSwap\n"
        "tutorial_step_start 040_ObjectivesAndMoves\n"
        "tutorial_step_start 045_LevelCompleted_undefined\n"
        "attribution_info tutorial_completed\n"
        "currency_gain Stars\n"
        "currency_gain Coins\n"
        "level_summary map completed 1\n"
        "level_start map\n"
        "tutorial_step_start 050_FourInARow\n"
        "tutorial_step_start 060_UseLineCleaner\n"
        "tutorial_step_start 070_LeftBar\n"
        "attribution_info tutorial_completed\n"
        "level_summary failed_retry_restart failed 0\n"
        "level_start failed_retry\n"
        "tutorial_step_start 050_FourInARow\n" // a lesson that prescribes a move comes again
        "attribution_info tutorial_completed\n"
        "level_summary pause_retry failed 0\n");
    // Each attempt gives a Start and an End, with True only at the End of the win. The last two
    // numbers run 1,1 then 2,1 then 2,2: the retry keeps the first of them and raises the second.
    EXPECT_EQ(Analytics::GetLevelSummaryValidationBytes().value_or(""), "Start,False,0,1,1\nEnd,True,0,1,1\n"
                                                                        "Start,False,0,2,1\nEnd,False,0,2,1\n"
                                                                        "Start,False,0,2,2\nEnd,False,0,2,2\n");
    EXPECT_TRUE(Analytics::GetFunnelLogBytes().value_or("").starts_with("002_StartLevelClicked"));
}

TEST(ReportsArrive, OfAPurchaseTheDailyGiftAndATier) {
    TestServer server;
    ShopApp app(server);
    app.openShop();
    app.order("CoinPack1");
    app.receive();
    app.closeShop();

    while (Player::Instance()->SagaProgress() < 6) app.winAtOnce();
    app.flush();
    app.passTime(24 * 3600);
    app.step();
    app.flush();
    app.land();
    const auto daily = app.waitFor<Highfold::DailyLogin::DailyLoginPopup>();
    // The popup has two stages: the mascot is petted, then the gift is claimed. ASSERT_TRUE leaves
    // the test when a part does not show, so nothing hidden is tapped.
    for (const auto& [shown, button] :
         {std::pair("Panel/Mascot", "Panel/Mascot/Pet"), {"Panel/Claim", "Panel/Claim"}}) {
        const auto part = below(daily, shown);
        ASSERT_TRUE(runUntil(app, [&] { return part->isActive(); }));
        app.run(0.3f);
        tapAt(app, daily, button);
    }
    ASSERT_TRUE(runUntil(app, [&] { return !daily; }));

    app.untilLevel();
    server.fail("operation/", TestServer::gone()); // or it would take this event away, which is none of its own
    app.startEvent(CareerApp::Stake::Reward);
    // The event began after the level had been reached, so the level's own signal came too early
    // for it. Without this line the win would add no points, because only events that are running
    // at LevelStarted are scored.
    Signals::Fire<Highfold::Events::LevelStarted>();
    app.win();
    app.answer("Tap");
    app.waitFor<Highfold::ChapterCompletedPopup>();
    app.answer("Panel/Close");

    EXPECT_EQ(heardBy(server, app, {"iap_product_id", "price", "currency", "action_sub1", "exit_screen"}),
              "iap CoinPack1 1.99\n"
              "currency_gain Coins shop\n"
              "ui_action day1\n"
              "currency_gain Coins daily_login_weekly\n"
              "currency_gain Stars level\n"
              "currency_gain Coins level\n"
              "level_summary completed\n"
              "currency_gain Coins level\n"
              "item_gain boosters\n"
              "item_gain energy\n");
    const std::string events = heardBy(server, app, {"events_info"});
    EXPECT_TRUE(events.starts_with(R"(level_summary [{"event_id":"market",)")) << events;
    // The event begins with 8 points and the win adds 3.
    EXPECT_NE(events.find(R"("player_score":11,)"), events.npos) << "with the points of this win";
}

TEST(ReportsArrive, OfAnActionOfTheStory) {
    TestServer server;
    WorldApp app({.hasStory = true, .server = &server});
    StoryReader reader(app);
    reader.standBefore(309, 3);
    reader.buy(309);
    reader.watch(StoryReader::Pace::Skips);
    // The Stars are spent under action 308, while the dialogue and the coins are reported under
    // 309.
    EXPECT_EQ(heardBy(server, app, {"currency", "episode", "chapter", "action_id"}),
              "currency_use Stars 1 3 308\n"
              "dialogue_skipped  1 3 309\n"
              "dialogue_length 1 3 309\n"
              "currency_gain Coins 1 3 309\n"); // for its lead
}
