/*
 * Replays logins at chosen hours and checks which login rewards then wait as bundles in the host.
 * The daily bonus walks through cycles of seven days, first in their given order and then in
 * shuffled passes that must be the same everywhere; a long-term bonus counts the days played. The
 * logins of a sequence share one host, because each result depends on the last claim and on what
 * still waits.
 */
#include "core/board/runtime/game_random.h"
#include "core/meta/events/daily_login.h"
#include "core/meta/game_server_logic.h"
#include "core/support/test_host.h"

#include <gtest/gtest.h>

namespace Core::GameShared {
namespace {

constexpr int64_t Hour = 3'600'000;
// Exactly 19,676 days after the epoch, so hour 23 is still the same UTC day and hour 24 the next.
constexpr int64_t Midnight = 1'700'006'400'000; // 2023-11-15

// Three cycles whose every day gives something.
DailyLoginBonusConfig Daily(DailyLoginBonusMode mode) {
    DailyRewardCycle week;
    // Day n gives n coins in every cycle. As the cycles are alike, the tests tell them apart by
    // index and bundle id.
    for (int64_t day = 1; day <= 7; ++day) week.rewardsCycle.Add({{{"Coins", day}}});
    return {.enabled = true, .minLevel = 6, .mode = mode, .cyclePool = {.cycles = {week, week, week}}};
}

TEST(LoginBonus, CyclesGoOnInTheSameOrderEverywhere) {
    const std::pair<int32_t, GenericList<int32_t>> orders[] = {
        {1, {2, 0, 1}}, {2, {2, 0, 1}}, {3, {2, 1, 0}}, {4, {1, 2, 0}}};
    for (const auto& [pass, order] : orders) EXPECT_EQ(DailyLoginBonusConfig::GetRandomIndicesOrder(3, pass), order);

    DailyLoginBonusConfig config = Daily(DailyLoginBonusMode::None);
    const auto cycle = [&](int32_t order) {
        return DailyLogin::GetCycleIndex(config, DailyLoginBonusConfig::GetCycleForOrder(order, config));
    };
    EXPECT_EQ(cycle(-1), 0);
    // Order 2 is still in the first pass, which is not shuffled. Later, order / 3 is the pass and
    // order % 3 the place in it: 12 is the first place of pass 4, whose order is 1, 2, 0.
    EXPECT_EQ(cycle(2), 2);
    EXPECT_EQ(cycle(3), 2); // the first of the first shuffled pass
    EXPECT_EQ(cycle(12), 1);
    config.cyclePool.randomizedCycles = false;
    // Without shuffling it is 4 % 3 = 1; the shuffled pass 1 would give 0 here.
    EXPECT_EQ(cycle(4), 1);
    config.cyclePool.cycles = {config.cyclePool.cycles[0]};
    config.cyclePool.randomizedCycles = true;
    EXPECT_EQ(cycle(std::numeric_limits<int32_t>::max()), 0);
    config.cyclePool.cycles.Clear();
    EXPECT_EQ(DailyLoginBonusConfig::GetCycleForOrder(0, config), nullptr);
}

// A player who logs in at some hours since the first midnight. Each login claims what the one before it gave, unless it
// is said to leave it.
TEST(LoginBonus, DaysInARowGiveTheirRewards) {
    struct Login {
        int64_t hour;
        std::string gives; // what waits afterwards
        bool leavesIt = false;
    };
    const auto play = [](DailyLoginBonusMode mode, const std::vector<Login>& logins) {
        TestHost host;
        RecordingLogger logger;
        host.Init();
        host.SagaProgress = 5;
        host.config->economyConfig.dailyLoginBonusConfig = Daily(mode);
        for (const Login& login : logins) {
            SCOPED_TRACE(login.hour);
            // Emptying the bundles stands for claiming them.
            if (!login.leavesIt) host.Bundles.Clear();
            const int64_t before = host.DailyLoginBonusState->lastClaimTimestamp;
            const bool hasChanged = GameServerLogic::OnBeforeOperationsApplied(*host.config, host, logger, "1.0.0",
                                                                               Midnight + login.hour * Hour);
            // The returned flag has to tell exactly whether the claim time was changed, also when
            // the clock went back.
            EXPECT_EQ(hasChanged, host.DailyLoginBonusState->lastClaimTimestamp != before);
            std::string waiting;
            // A second waiting bundle would lengthen the text and fail the comparison, so this
            // also checks that at most one waits.
            for (const auto& bundle : host.Bundles) waiting += bundle->id + " " + bundle->sourceId;
            EXPECT_EQ(waiting, login.gives);
        }
    };

    std::vector<Login> threeWeeks;
    // Three full cycles and one more day. On day 21 the id names the shuffled cycle, 2-0, while
    // the sourceId goes on counting with 3-0.
    for (int64_t day = 0; day < 22; ++day) {
        const std::string place = std::to_string(day / 7) + "-" + std::to_string(day % 7);
        const std::string cycle = day == 21 ? "2-0" : place; // from the fourth week on they are shuffled
        threeWeeks.push_back({day * 24 + 12, "DailyLoginWeekly" + cycle + " DailyLoginWeekly-" + place});
    }
    play(DailyLoginBonusMode::None, threeWeeks);

    const std::string first = "DailyLoginWeekly0-0 DailyLoginWeekly-0-0";
    const std::string second = "DailyLoginWeekly0-1 DailyLoginWeekly-0-1";
    const std::vector<Login> start = {{0, first}, {23, ""}, {24, second}, {23, ""}}; // the clock went back
    const auto after = [&](std::vector<Login> logins) {
        logins.insert(logins.begin(), start.begin(), start.end());
        return logins;
    };
    // Day 2 is missed. In this mode the first login after a gap, on day 3, gives nothing, and the
    // cycle begins again on day 4. With GiveRewardsOnReset the first reward comes on day 3 itself.
    play(DailyLoginBonusMode::None, after({{72, ""}, {95, ""}, {96, first}, {120, second}}));
    play(DailyLoginBonusMode::GiveRewardsOnReset, after({{72, first}, {96, second}}));
    // After a login on day 10 the clock returns to day 1, which gives nothing, but day 2 goes on
    // with the second reward instead of starting over.
    play(DailyLoginBonusMode::None, {{240, first}, {24, ""}, {48, second}}); // the clock was ahead
    // As long as a reward waits, no day counts, and only one without a login breaks the streak.
    play(DailyLoginBonusMode::GiveRewardsOnReset, {{0, first}, {24, first, true}, {48, first, true}, {72, second}});
    play(DailyLoginBonusMode::GiveRewardsOnReset, {{0, first}, {24, second}, {72, second, true}, {96, first}});
}

// Adds the conditions one by one, and until the last is met nothing may be given. A SagaProgress
// of 5 is enough for a minLevel of 6, and 4 is not.
TEST(LoginBonus, BeginsWithItsLevel) {
    TestHost host;
    RecordingLogger logger;
    const auto login = [&] { return DailyLogin::OnBeforeOperationsApplied(*host.config, host, logger, "", Midnight); };
    host.SagaProgress = 5;
    EXPECT_FALSE(login()); // neither configuration nor state
    host.config->economyConfig.dailyLoginBonusConfig = Daily(DailyLoginBonusMode::None);
    EXPECT_FALSE(login());
    host.Init();
    host.SagaProgress = 4;
    EXPECT_FALSE(login());
    host.SagaProgress = 5;
    host.config->economyConfig.dailyLoginBonusConfig->enabled = false;
    EXPECT_FALSE(login());
    host.config->economyConfig.dailyLoginBonusConfig->enabled = true;
    EXPECT_TRUE(login());
}

TEST(LoginBonus, AllDaysCountForTheLongTerm) {
    TestHost host;
    RecordingLogger logger;
    const LongTermLoginBonusConfig config{true, {{2, {{"Coins", 1}}}, {2, {{"Coins", 2}}}, {3, {}}}};
    LongTermLoginBonusState state;
    // The hours fall on days 0, 0, 16, 3 and 8. The repeat on day 0 does not count, and of the
    // three after it two do, which makes 3.
    for (const int64_t hour : {0, 23, 400, 80, 200}) { // two on one day, and one with the clock ahead
        DailyLogin::UpdateLongTermLoginIncrement(state, config, Midnight + hour * Hour);
        DailyLogin::GiveLongTermReward(state, config, host, logger);
    }
    EXPECT_EQ(state.totalDaysPlayed, 3);
    // Two entries ask for 2 days and only the later one, with 2 coins, is given. The entry for 3
    // days has no items and makes no bundle.
    ASSERT_EQ(host.Bundles.Count(), 1);
    EXPECT_EQ(host.Bundles[0]->id, "DailyLoginLongTerm-2");
    EXPECT_EQ(host.Bundles[0]->consumables->operator[](0).amount, 2);
}

} // namespace
} // namespace Core::GameShared
