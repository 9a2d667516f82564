/*
 * Declares a countdown to removal with its settings, which can be changed from code. When a change
 * counts depends on which method reads the setting.
 */
#pragma once

#include "client/common.h"
#include "client/framework/tasks/game_time_manager.h"

#include <memory>

namespace Kesmar {
class Coroutine;
}

namespace Dunmere {

// Removes its object a while after it has been enabled.
class DestroyTimer : public Kesmar::Behaviour {
public:
    void OnEnable() override;
    void Dispose(); // now

    float Duration() const { return m_duration; }
    // Read in OnEnable, as is the clock, so set it before enabling.
    void SetDuration(float seconds) { m_duration = seconds; }
    GameTimeManager::Group Clock() const { return m_clock; }
    void SetClock(GameTimeManager::Group clock) { m_clock = clock; }
    bool PoolInsteadOfDestroy() const { return m_poolInsteadOfDestroy; }
    // Read only in Dispose, so it can still change during the countdown.
    void SetPoolInsteadOfDestroy(bool pool) { m_poolInsteadOfDestroy = pool; }

private:
    float m_duration = 0;
    GameTimeManager::Group m_clock = GameTimeManager::Group::Default;
    bool m_poolInsteadOfDestroy = false;
    Running m_invokeCo;

    BOOST_DESCRIBE_CLASS(DestroyTimer, (Kesmar::Behaviour), (), (), (m_duration, m_clock, m_poolInsteadOfDestroy))
};

} // namespace Dunmere
