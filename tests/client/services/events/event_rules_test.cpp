/*
 * Checks how single-player events are scored, timed, filtered and reported, first on bare event
 * objects and then through a running app. The bare ones come from threeTiers, whose ladder of
 * prices the tables walk along at its edges. The later tests hand events to the player through
 * UpdateSinglePlayerEvents or let CareerApp start one, then read the results from the player or
 * the event controller. Scoring needs two signals in order: LevelStarted settles which events take
 * part, and EndLevelComplete adds the points.
 */
#include "base/fields.h"
#include "client/data/player.h"
#include "client/level/game_scene.h"
#include "client/services/events/event_controller_logic.h"
#include "client/services/events/event_signals.h"
#include "client/support/career_app.h"
#include "support/test_folder.h"

#include <filesystem>
#include <gtest/gtest.h>

using namespace Dunmere;
using namespace Highfold::Events;

namespace {

// Prices are total scores, not steps, and must rise from tier to tier; each tier also needs an
// item. The test of unsound tiers breaks one of these rules at a time.
SinglePlayerEvent threeTiers() {
    SinglePlayerEvent event;
    event.rewards = {{.price = 10, .items = {{"Coins", 1}}},
                     {.price = 25, .items = {{"UL_UnlimitedLives", 120}}},
                     {.price = 50, .items = {{"Coins", 3}, {"PWR_Hammer", 1}}}};
    return event;
}

} // namespace

TEST(EventRules, AScoreThatEqualsAPriceHasReachedItsTier) {
    const struct {
        int score, claimed;
        // The prices on either side of the score, whatever has been claimed: 25 gives {25, 50}
        // with no claim and with one. From the last price on it is {0, 0}.
        TierRange range;
        // The lowest tier that is reached but unclaimed, or -1. At 25 points that is 0 before any
        // claim and 1 after the first.
        int due;
        // True while the last tier is the only one unclaimed, even if its price is not reached
        // yet, as at 49 points.
        bool isLast;
    } cases[] = {{9, 0, {0, 10}, -1, false},  {10, 0, {10, 25}, 0, false}, {25, 0, {25, 50}, 0, false},
                 {25, 1, {25, 50}, 1, false}, {49, 2, {25, 50}, -1, true}, {50, 2, {0, 0}, 2, true},
                 {70, 3, {0, 0}, -1, false}};
    for (const auto& each : cases) {
        SCOPED_TRACE(&each - cases);
        SinglePlayerEvent event = threeTiers();
        event.score = each.score;
        for (int i = 0; i < each.claimed; ++i) event.rewards[std::size_t(i)].claimTime = 1;
        EXPECT_EQ(event.TierProgress(), each.range);
        EXPECT_EQ(event.HasRewardIndex(), each.due);
        EXPECT_EQ(event.IsLastReward(), each.isLast);
        EXPECT_EQ(event.IsCompleted(), each.claimed == 3);
    }
}

TEST(EventRules, DifficultyAndAFirstAttemptEarnMore) {
    SinglePlayerEvent event;
    event.levelEarnings = 10;
    event.levelBonuses = {.hard = 5, .superHard = 8};
    event.firstAttemptBonus = 3;
    // The result is what one level earns, not a running total. Here that is the plain 10; the next
    // two are 10 + 5 + 3 and 10 + 8.
    EXPECT_EQ(event.UpdateScore({.LevelTag = 0, .LevelAttempt = 2}), 10);
    EXPECT_EQ(event.UpdateScore({.LevelTag = 1, .LevelAttempt = 1}), 18);
    EXPECT_EQ(event.UpdateScore({.LevelTag = 2, .LevelAttempt = 2}), 18);
    // Without levelTag the difficulty bonus falls away but the one for a first attempt stays: 10 +
    // 3.
    event.levelTag = false;
    EXPECT_EQ(event.UpdateScore({.LevelTag = 1, .LevelAttempt = 1}), 13);
}

TEST(EventRules, ItRunsOnlyBetweenItsStartAndItsEnd) {
    Engine::TestApp app;
    // Start and end count milliseconds since the epoch. The rows lie as little as one millisecond
    // from this moment, so no step may be taken before they are checked.
    const std::int64_t now = (Base::now() - Base::Epoch).whole(Base::Millisecond);
    const struct {
        int start, end;
        // Both ends are exclusive: an event whose start or end is exactly now does not run. At its
        // exact end it is not over either; that begins one millisecond later.
        bool runs, isOver;
    } cases[] = {{0, 9, false, false}, {-1, 1, true, false}, {-9, 0, false, false}, {-9, -1, false, true}};
    for (const auto& each : cases) {
        SinglePlayerEvent event = threeTiers();
        event.start = now + each.start;
        event.end = now + each.end;
        EXPECT_EQ(event.IsRunning(), each.runs) << &each - cases;
        EXPECT_EQ(event.IsOver(), each.isOver) << &each - cases;
    }
}

TEST(EventRules, ADeliveredEventWithUnsoundTiersIsLeftOut) {
    LevelApp app;
    std::vector<Core::Wire::LiveEvent> answer(3, threeTiers());
    answer[0].eventId = "flat";
    // The prices become 10, 10, 50, so the second tier no longer costs more than the first.
    answer[0].rewards[1].price = 10;
    answer[1].eventId = "bare";
    answer[1].rewards[2].items.Clear();
    answer[2].eventId = "sound";
    Player::Instance()->UpdateSinglePlayerEvents(answer);
    ASSERT_EQ(Player::Instance()->SinglePlayerEvents().size(), 1u);
    EXPECT_EQ(Player::Instance()->SinglePlayerEvents()[0]->EventId(), "sound");
    EXPECT_TRUE(app.log().has(Engine::Log::Warning, "flat") && app.log().has(Engine::Log::Warning, "bare"));
}

TEST(EventRules, ABadgeBeginsBeforeTheLastLevelAndABarStaysFullPastTheLastTier) {
    LevelApp app;
    const auto events = CareerApp::events();
    const auto event = std::make_shared<SinglePlayerEvent>(threeTiers());
    event->theme = "Unheard";
    event->rewards[0].claimTime = 1;
    event->score = 35;
    event->SetLastScoreAddition(15);
    // The badge goes back to the score before the level, 35 - 15 = 20. With the first tier claimed
    // at 10, that is 10 of the 15 points up to 25, where the 120 of unlimited lives wait.
    const auto badge = events->GetBadgeInfoForEvent(event).value();
    EXPECT_EQ(std::tuple(badge.score, badge.tier, badge.amount, badge.timerReward), std::tuple(10, 15, 120, true));
    EXPECT_EQ(badge.skin, events->DefaultSkin());
    const auto bar = [&] {
        const ProgressBarInfo info = events->GetProgressBarInfo(*event);
        return std::tuple(info.score, info.tier, info.rewards.size(), info.timerReward);
    };
    // The bar takes the present score instead: 35 is 10 of the 25 points between 25 and 50, and
    // the last tier has two items.
    EXPECT_EQ(bar(), std::tuple(10, 25, 2u, false));

    // The level now began at 75, past the last price, so there is no badge. The bar stays full at
    // the last tier's width of 25 and shows the single timed reward of the second tier, the lowest
    // unclaimed.
    event->score = 90;
    EXPECT_FALSE(events->GetBadgeInfoForEvent(event));
    EXPECT_EQ(bar(), std::tuple(25, 25, 1u, true));
}

TEST(EventRules, WhatIsAtStakeIsWhatTheLevelBeingPlayedWouldEarn) {
    CareerApp app;
    const auto event = app.startEvent(CareerApp::Stake::Tokens);
    for (const auto& [level, tokens] : {std::pair("saga/15", 5), {"saga/16", 3}, {"saga/30", 7}}) {
        app.standBefore(level);
        untilSceneStands(app);
        EXPECT_EQ(app.events()->GetLevelCompleteScore(*event), tokens) << level;
    }
}

TEST(EventRules, OnlyTheEventsOfTheLevelsStartAreScoredAndReported) {
    LevelApp app;
    std::vector<Core::Wire::LiveEvent> answer(3, *CareerApp::startEvent(CareerApp::Stake::Reward));
    // Midnight UTC on 3 and 6 March 2024, which the report below writes out as dates.
    answer[0].start = 1'709'424'000'000;
    answer[0].end = 1'709'683'200'000;
    answer[1].eventId = "for veterans";
    answer[1].requiredLevel = 2;
    answer[2].eventId = "begins meanwhile";
    // It begins two minutes from its former start, and five pass before the win. It is therefore
    // running at the end of the level but was not at the start, and keeps its 8 points.
    answer[2].start += 120'000;
    Player::Instance()->UpdateSinglePlayerEvents(answer);
    Signals::Fire<LevelStarted>();
    app.passTime(300);
    app.step();
    Signals::Fire<EndLevelComplete>();

    std::vector<int> scores;
    for (const auto& event : Player::Instance()->SinglePlayerEvents()) scores.push_back(event->Score());
    EXPECT_EQ(scores, (std::vector{11, 8, 8}));
    EXPECT_EQ(Base::toJson(CareerApp::events()->GetEventAnalytics()),
              R"([{"event_id":"market","event_type":"SINGLE_PLAYER","event_theme":"NightMarket",)"
              R"("start_date":"2024-03-03 00:00:00","end_date":"2024-03-06 00:00:00","player_score":11,)"
              R"("grand_prize":30,"player_current_tier_score":10,"current_tier_score":20}])");
}

TEST(EventRules, AGameThatIsKilledAfterAWinHasItsPoints) {
    const TestFolder running, killed;
    {
        CareerApp app(GameOptions{.data = running.path()});
        app.startEvent(CareerApp::Stake::Tokens);
        app.untilLevel();
        setCheats(true);
        const int wins = Player::Instance()->SagaProgress();
        Dunmere::GameScene::Instance()->CheatWin();
        ASSERT_TRUE(runUntil(
            app, [&] { return Player::Instance()->SagaProgress() > wins; }, 30));
        // Copied while the app still runs, so the copy holds only what was on disk by then.
        // Whatever the first app writes as it closes goes to the other folder.
        std::filesystem::copy(running.path(), killed.path(), std::filesystem::copy_options::recursive);
    }
    CareerApp app(GameOptions{.data = killed.path()});
    EXPECT_EQ(Player::Instance()->SagaProgress(), 1);
    ASSERT_EQ(Player::Instance()->SinglePlayerEvents().size(), 1u);
    EXPECT_GT(Player::Instance()->SinglePlayerEvents()[0]->Score(), 0);
}
