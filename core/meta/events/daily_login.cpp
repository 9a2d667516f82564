/*
 * Counts login days and turns them into reward bundles in the save data. OnBeforeOperationsApplied
 * drives the daily streak: it checks that the player qualifies, holds the streak while a weekly
 * bundle is unclaimed, and otherwise advances the state and then gives the reward for the new
 * state. The long-term count has its own state and functions and grows by one for each new day,
 * whether or not days were missed. In both, the update has to run before the reward is given,
 * because the reward is chosen from the updated counters.
 */
#include "core/meta/events/daily_login.h"

#include "core/board/runtime/bounded_math.h"
#include "core/board/runtime/portable_compatibility.h"
#include "core/meta/config/master_configuration.h"
#include "core/meta/rewards/meta_game_reward_manager.h"
#include "core/meta/state/synced_save_data.h"

#include <algorithm>

namespace Core::GameShared {

// Compares midnights rather than elapsed time: from 23:59 to 00:01 is one day, while from 00:01 to
// 23:59 of the same date is none. The result is negative when `later` falls on an earlier date.
static int64_t DaysBetween(int64_t earlier, int64_t later) {
    const auto day = [](int64_t time) { return PortableCompatibility::DateTimeFromTimeStamp(time).midnight(); };
    return (day(later) - day(earlier)).whole(Base::Day);
}

// The clock may have been ahead. No day would count until it is there again.
static void BringBack(int64_t& lastTime, int64_t now) { lastTime = std::min(lastTime, now); }

static bool CreateBundle(const GenericList<ConsumableBalance>& rewards, const std::string& bundleId,
                         ItemBundle::SourceType source, const std::string& sourceId, IMetaGameSyncedSaveData& saveData,
                         MetaGameLogger& logger) {
    // A day without rewards creates no bundle, which would otherwise stand unclaimed and hold up
    // the streak.
    return !rewards.IsEmpty() &&
           MetaGameRewardManager::CreateBundle({.consumables = rewards}, bundleId, source, sourceId, saveData, logger);
}

// In a row

bool DailyLogin::OnBeforeOperationsApplied(const MasterConfiguration& masterConfig, IMetaGameSyncedSaveData& saveData,
                                           MetaGameLogger& logger, const std::string&, int64_t serverTime) {
    const auto& config = masterConfig.economyConfig.dailyLoginBonusConfig;
    auto& state = saveData.DailyLoginBonusState;
    // The level compared is the progress plus one: with a progress of 9 the player qualifies for a
    // minLevel of 10. BoundedSum keeps the addition from overflowing.
    if (!config || !state || BoundedSum(saveData.SagaProgress, 1) < config->minLevel) return false;
    // Kept for the comparison at the end, which reports a change even when no reward was given, as
    // after a break or when the clock was set back.
    const int64_t before = state->lastClaimTimestamp;
    if (HasUnclaimedBundle(ItemBundle::SourceType::DailyLoginWeekly, saveData)) {
        // No day counts before the last reward is claimed, but who comes every day keeps the streak.
        if (DaysBetween(before, serverTime) == 1) state->lastClaimTimestamp = serverTime;
    } else if (UpdateDailyLoginIncrement(*state, *config, serverTime)) {
        GiveDailyReward(*state, *config, saveData, logger);
    }
    return state->lastClaimTimestamp != before;
}

bool DailyLogin::HasUnclaimedBundle(ItemBundle::SourceType source, const IMetaGameSyncedSaveData& saveData) {
    return saveData.Bundles.FindIndex([&](const auto& bundle) { return bundle->source == source; }) >= 0;
}

// Ends in one of three ways: the same day changes no counter, the next day advances the streak,
// and a longer gap resets it. The time is stored on each new day, even when no reward is due, so
// that a day is not counted twice.
bool DailyLogin::UpdateDailyLoginIncrement(DailyLoginBonusState& state, const DailyLoginBonusConfig& config,
                                           int64_t now) {
    if (!config.enabled) return false;
    // A fresh state already stands at day 0 of cycle 0, so the first login stores the time and
    // leaves the counters alone.
    if (IsFirstLogin(state)) {
        state.lastClaimTimestamp = now;
        return true;
    }
    BringBack(state.lastClaimTimestamp, now);
    const int64_t days = DaysBetween(state.lastClaimTimestamp, now);
    if (days <= 0) return false;
    state.lastClaimTimestamp = now;
    if (days == 1) {
        // The streak runs from 0 to 6. After day 6 comes 7 % 7 = 0, which starts a new week and
        // raises cyclesComplete by one.
        state.currentCycleStreak = BoundedSum(state.currentCycleStreak, 1) % 7;
        if (state.currentCycleStreak == 0) state.cyclesComplete = BoundedSum(state.cyclesComplete, 1);
        return true;
    }
    // After a break the next day that counts is the first of the first cycle: today, or the day after.
    const bool isToday = config.mode == DailyLoginBonusMode::GiveRewardsOnReset;
    // With -1 in both counters, the next day in a row makes the streak -1 + 1 = 0, and reaching 0
    // raises cyclesComplete from -1 to 0. That is day 0 of the first cycle, without a special
    // case.
    state.cyclesComplete = state.currentCycleStreak = isToday ? 0 : -1;
    return isToday;
}

bool DailyLogin::GiveDailyReward(const DailyLoginBonusState& state, const DailyLoginBonusConfig& config,
                                 IMetaGameSyncedSaveData& saveData, MetaGameLogger& logger) {
    const DailyRewardCycle* cycle = DailyLoginBonusConfig::GetCycleForOrder(state.cyclesComplete, config);
    const int32_t day = state.currentCycleStreak;
    // The day is checked against the cycle's real length, because a delivered cycle may have fewer
    // than seven entries.
    if (!cycle || day < 0 || day >= cycle->rewardsCycle.Count()) return false;
    const std::string dayText = "-" + std::to_string(day);
    // The bundle id names the cycle by its place in the pool, the source id by the cycles
    // completed. With three cycles in fixed order, 5 completed and day 3, they are
    // DailyLoginWeekly2-3 and DailyLoginWeekly-5-3.
    return CreateBundle(cycle->rewardsCycle[day].rewards,
                        "DailyLoginWeekly" + std::to_string(GetCycleIndex(config, cycle)) + dayText,
                        ItemBundle::SourceType::DailyLoginWeekly,
                        "DailyLoginWeekly-" + std::to_string(state.cyclesComplete) + dayText, saveData, logger);
}

bool DailyLogin::IsFirstLogin(const DailyLoginBonusState& state) {
    return state.lastClaimTimestamp == 0 && state.cyclesComplete == 0 && state.currentCycleStreak == 0;
}

// Compares addresses, not contents, so `cycle` has to point into this very configuration; a copy
// of a cycle is not found.
int32_t DailyLogin::GetCycleIndex(const DailyLoginBonusConfig& config, const DailyRewardCycle* cycle) {
    const GenericList<DailyRewardCycle>& cycles = config.cyclePool.cycles;
    int32_t index = 0;
    while (index < cycles.Count() && &cycles[index] != cycle) ++index;
    return index;
}

// In all

bool DailyLogin::IsFirstLogin(const LongTermLoginBonusState& state) {
    return state.lastIncrementTimestamp == 0 && state.totalDaysPlayed == 0;
}

bool DailyLogin::IsLoginIncrement(int64_t previousTime, int64_t currentTime) {
    return DaysBetween(previousTime, currentTime) > 0;
}

// Needs no case for the first login: a time of 0 lies in 1970, so the first login is a new day and
// makes the total 1.
bool DailyLogin::UpdateLongTermLoginIncrement(LongTermLoginBonusState& state, const LongTermLoginBonusConfig& config,
                                              int64_t now) {
    if (!config.enabled) return false;
    BringBack(state.lastIncrementTimestamp, now);
    if (!IsLoginIncrement(state.lastIncrementTimestamp, now)) return false;
    state.lastIncrementTimestamp = now;
    state.totalDaysPlayed = BoundedSum(state.totalDaysPlayed, 1);
    return true;
}

bool DailyLogin::GiveLongTermReward(const LongTermLoginBonusState& state, const LongTermLoginBonusConfig& config,
                                    IMetaGameSyncedSaveData& saveData, MetaGameLogger& logger) {
    // Needs an exact match, so a total that has no entry gives nothing. When several entries name
    // the same day, the last one counts.
    const int32_t index =
        config.rewards.FindLastIndex([&](const LongTermReward& reward) { return reward.day == state.totalDaysPlayed; });
    if (index < 0) return false;
    const std::string id = "DailyLoginLongTerm-" + std::to_string(state.totalDaysPlayed);
    return CreateBundle(config.rewards[index].rewards, id, ItemBundle::SourceType::DailyLoginLongTerm, id, saveData,
                        logger);
}

} // namespace Core::GameShared
