/*
 * Declares a manager that records when a named timer was started, and by its presence in the
 * host's list whether it is running.
 */
#pragma once

#include "base/date.h"

#include <cstdint>
#include <string>

namespace Core::GameShared {

class MetaGame;
class MetaGameHost;
class MetaGameLogger;
struct MetaGameTimer;

// Named timers of the device.
class MetaGameTimerManager {
public:
    explicit MetaGameTimerManager(MetaGame& metaGame);

    // Null if no timer has this id.
    const MetaGameTimer* GetTimer(const std::string& timerId) const;
    bool IsTimerRunning(const std::string& timerId) const { return GetTimer(timerId) != nullptr; }
    Base::Date GetTimerStartTime(const std::string& timerId) const; // 1970 without such a timer
    void StartTimer(const std::string& timerId);
    void StopTimer(const std::string& timerId);

private:
    int32_t IndexOf(const std::string& timerId) const;

    // Both are references taken from the MetaGame, which has to outlive this object.
    MetaGameHost& m_state;
    MetaGameLogger& m_logger;
};

} // namespace Core::GameShared
