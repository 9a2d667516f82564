#pragma once

#include "core/meta/events/login_bonus_configuration.h"
#include "core/meta/rewards/rewards.h"

#include <cstdint>
#include <string>

namespace Core::GameShared {

class MetaGameLogger;
struct DailyLoginBonusState;
struct IMetaGameSyncedSaveData;
struct LongTermLoginBonusState;
struct MasterConfiguration;

// Rewards for logging in. Days are those of the calendar in UTC, times are in milliseconds since 1970.
class DailyLogin {
public:
    // Counts the login of this moment, on the game server. True when the daily state has changed.
    static bool OnBeforeOperationsApplied(const MasterConfiguration& masterConfig, IMetaGameSyncedSaveData& saveData,
                                          MetaGameLogger& logger, const std::string& clientVersion, int64_t serverTime);
    static bool HasUnclaimedBundle(ItemBundle::SourceType source, const IMetaGameSyncedSaveData& saveData);

    // True when a reward is due.
    static bool UpdateDailyLoginIncrement(DailyLoginBonusState& state, const DailyLoginBonusConfig& config,
                                          int64_t now);
    static bool GiveDailyReward(const DailyLoginBonusState& state, const DailyLoginBonusConfig& config,
                                IMetaGameSyncedSaveData& saveData, MetaGameLogger& logger);
    static bool IsFirstLogin(const DailyLoginBonusState& state);
    static bool IsFirstLogin(const LongTermLoginBonusState& state);
    // The number of cycles for one that is not among them.
    static int32_t GetCycleIndex(const DailyLoginBonusConfig& config, const DailyRewardCycle* cycle);

    static bool UpdateLongTermLoginIncrement(LongTermLoginBonusState& state, const LongTermLoginBonusConfig& config,
                                             int64_t now);
    static bool IsLoginIncrement(int64_t previousTime, int64_t currentTime);
    static bool GiveLongTermReward(const LongTermLoginBonusState& state, const LongTermLoginBonusConfig& config,
                                   IMetaGameSyncedSaveData& saveData, MetaGameLogger& logger);
};

} // namespace Core::GameShared
