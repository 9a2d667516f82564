/*
 * Moves a value evenly from 0 to 1 or from 1 to 0 within a period. Each call of keepWaiting moves
 * the value, passes it to the actions through Tell and then says whether the wait goes on.
 */
#include "client/framework/tasks/wait_until_time.h"

#include "engine/loop/time.h"

#include <stdexcept>

void IWaitUntilTime::Setup(Action action, float startValue, float period, Engine::Curve curve) {
    if (!action) throw std::invalid_argument("Missing action for WaitUntilTime1_0");
    m_action = std::move(action);
    m_timeElapsed = startValue;
    m_period = period;
    m_curve = std::move(curve);
    // Pairs left from an earlier Setup would keep Tell from calling the single action.
    m_tuples.clear();
}

void IWaitUntilTime::Setup(Tuples tuples, float startValue, float period) {
    m_tuples = std::move(tuples);
    m_timeElapsed = startValue;
    m_period = period;
}

void IWaitUntilTime::Dispose() {
    m_tuples.clear();
    m_action = nullptr;
    m_curve = {};
}

void IWaitUntilTime::Tell() {
    for (const auto& [curve, action] : m_tuples) action(curve.at(m_timeElapsed));
    if (m_tuples.empty() && m_action) m_action(m_curve ? m_curve.at(m_timeElapsed) : m_timeElapsed);
}

// With a period of 0.5 and frames of 0.2 it tells 0.4, 0.8 and 1.2, and the last of these ends the
// wait.
bool WaitUntilTime0_1::keepWaiting() {
    m_timeElapsed += Engine::Time::delta() / m_period;
    Tell();
    return m_timeElapsed <= 1;
}

WaitUntilTime1_0::WaitUntilTime1_0(SequenceData& data)
    : WaitUntilTime1_0(data.period, data.curve, [&data](float value) { data.action.fire(value); }) {}

bool WaitUntilTime1_0::keepWaiting() {
    m_timeElapsed -= Engine::Time::delta() / m_period;
    Tell();
    return m_timeElapsed >= 0;
}
