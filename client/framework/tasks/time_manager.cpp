/*
 * Keeps a tree of clocks and moves each of them once a frame by the frame's time, times its own
 * scale and those above it. TimeManager makes the clocks and lists their addresses, while their
 * storage lies outside it. A new scale or pause changes the time only from the next Update on, but
 * is told at once to the listeners of that clock and of those below it.
 */
#include "client/framework/tasks/time_manager.h"

#include "base/text.h"
#include "engine/loop/time.h"
#include "engine/math/vector.h"

#include <deque>

namespace Kesmar::Managers {

// Not in the manager: at the end of a run, views still take their listeners away when it is gone.
static Engine::PerRun<std::deque<Clock>> clocks;

Clock::Clock(std::string name, Clock* parent) : m_name(std::move(name)), m_parent(parent) {
    if (parent) parent->m_children.push_back(this);
}

void Clock::SetTimeScale(float timeScale) {
    // A nearly equal scale is neither stored nor told.
    if (Engine::nearly(timeScale, m_timeScale)) return;
    m_timeScale = timeScale;
    TimeScaleChanged();
}

void Clock::SetIsPaused(bool isPaused) {
    if (isPaused == m_isPaused) return;
    m_isPaused = isPaused;
    TimeScaleChanged();
}

float Clock::GetCumulativeTimeScale(bool& isPaused) const {
    float scale = 1;
    for (const Clock* clock = this; clock; clock = clock->m_parent) {
        // The first paused clock on the way up ends the walk with 0. Scales of 0.5 below 0.5 below
        // 1 give 0.25.
        isPaused = clock->m_isPaused;
        if (isPaused) return 0;
        scale *= clock->m_timeScale;
    }
    return scale;
}

void Clock::Update(float dt) {
    bool isPaused = false;
    // Reads the scales up the tree afresh, so it does not matter in which order the clocks are
    // updated.
    m_dt = GetCumulativeTimeScale(isPaused) * dt;
    m_time += m_dt;
}

void Clock::TimeScaleChanged() {
    // The clocks below tell their listeners first. An index stays valid if a listener adds a child
    // here, where an iterator might not.
    for (std::size_t i = 0; i < m_children.size(); ++i) m_children[i]->TimeScaleChanged();
    bool isPaused = false;
    const float scale = GetCumulativeTimeScale(isPaused);
    OnTimeScaleChanged.fire(scale, isPaused);
}

void TimeManager::OnAwake() {
    m_defaultClock = NewClock("Default", nullptr);
    RegisterHighPriorityUpdate();
}

Clock* TimeManager::NewClock(std::string name, Clock* parent) {
    // A deque does not move its elements when it grows at the end, so pointers to older clocks
    // stay valid.
    return m_clocks.emplace_back(&clocks->emplace_back(std::move(name), parent));
}

void TimeManager::OnUpdate() {
    for (std::size_t i = 0; i < m_clocks.size(); ++i) m_clocks[i]->Update(Engine::Time::delta());
    Engine::Tweens::step(); // before the tasks that wait for them
}

void TimeManager::PrintState() const {
    std::string text;
    for (const Clock* clock : m_clocks) {
        if (!text.empty()) text += '\n';
        text += "Clock " + clock->Name() + " - Paused: " + (clock->IsPaused() ? "True" : "False") +
                " - Time scale: " + Base::toText(clock->TimeScale());
    }
    Engine::Log::info(text);
}

} // namespace Kesmar::Managers
