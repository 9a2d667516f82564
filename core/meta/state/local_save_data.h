#pragma once

#include "base/date.h"
#include "base/describe.h"
#include "core/board/config/session_configuration.h"
#include "core/board/runtime/generic_list.h"
#include "core/meta/config/level_packs.h"

#include <cstdint>
#include <map>
#include <optional>
#include <set>
#include <string>

namespace Core::GameShared {

// The level that was entered last and has not been won.
struct MetaGameLevelSession {
    SessionConfiguration sessionConfig;
    Base::Date startTime;
    bool isCheatSession = false;
};
BOOST_DESCRIBE_STRUCT(MetaGameLevelSession, (), (sessionConfig, startTime, isCheatSession))

// When the timer of that name was started.
struct MetaGameTimer {
    std::string id;
    Base::Date startTime;
};
BOOST_DESCRIBE_STRUCT(MetaGameTimer, (), (id, startTime))

// The part of the player's state that never leaves the device.
struct IMetaGameSaveData {
    int32_t LocalSaveVersion = 0;
    std::optional<MetaGameLevelSession> LevelSession;
    std::set<std::string> UnlockedLocations; // by hand; the others open with the levels
    std::map<std::string, LevelPoolState> LevelPools;
    Base::Date LastEnergySpent;        // where the step that now refills energy began
    bool IsEnergyTimerRunning = false; // stopped: energy is full
    GenericList<MetaGameTimer> Timers;
    Base::Date SessionStartTime;
    Base::Date LastPurchaseTime;              // for real money
    int32_t CurrentLevelFailures = 0;         // since the current level was last won
    int32_t NewDayCurrentLevelFailures = 0;   // those of today
    bool IsNewDayStartAfterLevelFail = false; // the day began while the current level had failures
};
BOOST_DESCRIBE_STRUCT(IMetaGameSaveData, (),
                      (LocalSaveVersion, LevelSession, UnlockedLocations, LevelPools, LastEnergySpent,
                       IsEnergyTimerRunning, Timers, SessionStartTime, LastPurchaseTime, CurrentLevelFailures,
                       NewDayCurrentLevelFailures, IsNewDayStartAfterLevelFail))

} // namespace Core::GameShared
