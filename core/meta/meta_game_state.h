#pragma once

#include "base/date.h"

#include <cstdint>

namespace Core::GameShared {

// What the meta game needs of its host.
class IMetaGameState {
public:
    virtual ~IMetaGameState() = default;

    virtual Base::Date Now() const = 0; // UTC
};

// The part of the player's state that never leaves the device.
struct IMetaGameSaveData {
    Base::Date LastPurchaseTime;              // for real money
    int32_t CurrentLevelFailures = 0;         // since the current level was last won
    int32_t NewDayCurrentLevelFailures = 0;   // those of today
    bool IsNewDayStartAfterLevelFail = false; // the day began while the current level had failures
};

} // namespace Core::GameShared
