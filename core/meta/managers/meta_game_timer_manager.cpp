/*
 * Keeps named start times in the host's Timers list and holds no timer data itself. Each method
 * finds its entry by id through IndexOf, where a negative index means that there is none.
 */
#include "core/meta/managers/meta_game_timer_manager.h"

#include "core/meta/meta_game.h"
#include "core/meta/meta_game_host.h"
#include "core/meta/meta_game_logger.h"

namespace Core::GameShared {

MetaGameTimerManager::MetaGameTimerManager(MetaGame& metaGame)
    : m_state(metaGame.State()), m_logger(metaGame.Logger()) {}

int32_t MetaGameTimerManager::IndexOf(const std::string& timerId) const {
    return m_state.Timers.FindIndex([&](const MetaGameTimer& timer) { return timer.id == timerId; });
}

const MetaGameTimer* MetaGameTimerManager::GetTimer(const std::string& timerId) const {
    const int32_t index = IndexOf(timerId);
    // Points into the host's list, so it should not be kept across StartTimer or StopTimer.
    return index < 0 ? nullptr : &m_state.Timers[index];
}

Base::Date MetaGameTimerManager::GetTimerStartTime(const std::string& timerId) const {
    const MetaGameTimer* timer = GetTimer(timerId);
    return timer ? timer->startTime : Base::Epoch;
}

void MetaGameTimerManager::StartTimer(const std::string& timerId) {
    const int32_t index = IndexOf(timerId);
    if (index < 0) {
        m_state.Timers.Add({timerId, m_state.Now()});
    } else {
        // Restarts the existing entry in place, which keeps one entry per id.
        m_state.Timers[index].startTime = m_state.Now();
    }
    m_logger.Log("Started timer: " + timerId);
}

void MetaGameTimerManager::StopTimer(const std::string& timerId) {
    const int32_t index = IndexOf(timerId);
    // Stopping an unknown timer does nothing and logs nothing.
    if (index < 0) return;
    m_state.Timers.RemoveAt(index);
    m_logger.Log("Stopped timer: " + timerId);
}

} // namespace Core::GameShared
