#pragma once

#include "client/framework/components/singleton_behaviour.h"
#include "engine/motion/tween.h"
#include "engine/objects/event.h"

#include <string>
#include <vector>

namespace Kesmar::Managers {

// Scaled time. A clock runs at its own scale times those of all clocks above it, and stands still while one of them is
// paused. Clocks exist until the run ends.
class Clock final : public Engine::TimeSource {
public:
    // Gets the product of all scales, or 0 and that the clock is paused.
    Engine::Event<float, bool> OnTimeScaleChanged;

    Clock(std::string name, Clock* parent);
    Clock(const Clock&) = delete;

    const std::string& Name() const { return m_name; }
    Clock* Parent() const { return m_parent; }
    float Dt() const { return m_dt; } // of the last frame
    float delta() const override { return m_dt; }
    float Time() const { return m_time; } // since the clock was made

    float TimeScale() const { return m_timeScale; }
    void SetTimeScale(float timeScale);
    bool IsPaused() const { return m_isPaused; } // not counting the clocks above it
    void SetIsPaused(bool isPaused);
    float GetCumulativeTimeScale(bool& isPaused) const;

    void Update(float dt);

private:
    void TimeScaleChanged();

    const std::string m_name;
    Clock* const m_parent;
    float m_dt = 0;
    float m_time = 0;
    float m_timeScale = 1;
    bool m_isPaused = false;
    std::vector<Clock*> m_children;
};

// Has all clocks and moves them before anything else happens in a frame.
class TimeManager : public SingletonBehaviour<TimeManager, SingletonScopeGame> {
public:
    using Clock = Managers::Clock;

    Clock* NewClock(std::string name, Clock* parent);
    Clock* DefaultClock() const { return m_defaultClock; }
    const std::vector<Clock*>& Clocks() const { return m_clocks; }
    void PrintState() const;

    void OnAwake() override;
    void OnUpdate() override;

private:
    std::vector<Clock*> m_clocks; // in the order of their making
    Clock* m_defaultClock = nullptr;

    BOOST_DESCRIBE_CLASS(TimeManager, (Behaviour), (), (), ())
};

} // namespace Kesmar::Managers
