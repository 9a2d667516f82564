#pragma once

#include "base/describe.h"
#include "core/board/config/consumable_balance.h"
#include "core/board/runtime/generic_list.h"

#include <cstdint>
#include <string>

namespace Core::GameShared {

class GameRandom;

// What a day without a login does to the streak.
enum class DailyLoginBonusMode : int32_t {
    None = 0,               // the next login only ends the streak, the one after it begins a new one
    GiveRewardsOnReset = 1, // the next login begins a new one at once
};
BOOST_DESCRIBE_ENUM(DailyLoginBonusMode, None, GiveRewardsOnReset)

// What one day of a cycle gives.
struct DailyReward {
    GenericList<ConsumableBalance> rewards;
};
BOOST_DESCRIBE_STRUCT(DailyReward, (), (rewards))

// A week of daily rewards.
struct DailyRewardCycle {
    GenericList<DailyReward> rewardsCycle; // of seven days
};
BOOST_DESCRIBE_STRUCT(DailyRewardCycle, (), (rewardsCycle))

// The weeks that follow each other, and begin again after the last.
struct CyclePool {
    bool randomizedCycles = true; // from the second pass on
    GenericList<DailyRewardCycle> cycles;
};
BOOST_DESCRIBE_STRUCT(CyclePool, (), (randomizedCycles, cycles))

// The headlines that may be shown on one day of the week.
struct HeadlineDailyPool {
    GenericList<std::string> headlineIds;
};
BOOST_DESCRIBE_STRUCT(HeadlineDailyPool, (), (headlineIds))

// The headlines of the daily bonus, by day of the week.
struct HeadlinesConfig {
    GenericList<HeadlineDailyPool> weekdays;
};
BOOST_DESCRIBE_STRUCT(HeadlinesConfig, (), (weekdays))

// A reward for each day in a row on which the player logs in.
struct DailyLoginBonusConfig {
    bool enabled = false;
    int32_t minLevel = -1;
    DailyLoginBonusMode mode = DailyLoginBonusMode::None;
    CyclePool cyclePool;
    HeadlinesConfig headlinesConfig;

    // `order` counts the cycles that the player has completed. None when there are no cycles.
    static const DailyRewardCycle* GetCycleForOrder(int32_t order, const DailyLoginBonusConfig& config);
    // The order of the cycles in a pass after the first, the same on every machine.
    static GenericList<int32_t> GetRandomIndicesOrder(int32_t count, int32_t pass);
    static void FisherYatesShuffle(GenericList<int32_t>& values, GameRandom& random);
};
BOOST_DESCRIBE_STRUCT(DailyLoginBonusConfig, (), (enabled, minLevel, mode, cyclePool, headlinesConfig))

// What the player gets on reaching a number of days played.
struct LongTermReward {
    int32_t day = 0;
    GenericList<ConsumableBalance> rewards;
};
BOOST_DESCRIBE_STRUCT(LongTermReward, (), (day, rewards))

// Rewards for all the days on which the player logged in, in a row or not.
struct LongTermLoginBonusConfig {
    bool enabled = false;
    GenericList<LongTermReward> rewards;
};
BOOST_DESCRIBE_STRUCT(LongTermLoginBonusConfig, (), (enabled, rewards))

} // namespace Core::GameShared
