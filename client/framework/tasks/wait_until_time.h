#pragma once

#include "base/describe.h"
#include "engine/loop/wait.h"
#include "engine/math/curve.h"
#include "engine/objects/event.h"

#include <functional>
#include <utility>
#include <vector>

// Waits of engine routines that drive a value for a time and tell it each frame, as it is or through a curve. The last
// value told is the first one beyond the end.
//     co_yield WaitUntilTime0_1(0.5f, [this](float t) { SetAlpha(t); });
class IWaitUntilTime : public Engine::Wait {
public:
    using Action = std::function<void(float)>;
    using Tuples = std::vector<std::pair<Engine::Curve, Action>>;

    void Dispose();

protected:
    IWaitUntilTime() = default;
    void Setup(Action action, float startValue, float period, Engine::Curve curve); // throws without an action
    void Setup(Tuples tuples, float startValue, float period);
    void Tell();

    Action m_action;
    float m_period = 1;
    float m_timeElapsed = 0;
    Engine::Curve m_curve;
    Tuples m_tuples;
};

// From 0 to 1.
class WaitUntilTime0_1 final : public IWaitUntilTime {
public:
    explicit WaitUntilTime0_1(Action action) : WaitUntilTime0_1(1, std::move(action)) {}
    WaitUntilTime0_1(float period, Action action) : WaitUntilTime0_1(period, {}, std::move(action)) {}
    WaitUntilTime0_1(float period, Engine::Curve curve, Action action) {
        Setup(std::move(action), 0, period, std::move(curve));
    }
    WaitUntilTime0_1(float period, Tuples tuples) { Setup(std::move(tuples), 0, period); }

    void ResetElapsed() { m_timeElapsed = 0; }
    bool keepWaiting() override;
};

// From 1 to 0.
class WaitUntilTime1_0 final : public IWaitUntilTime {
public:
    // Set in a file.
    struct SequenceData {
        float period = 0;
        Engine::Curve curve;
        Engine::Event<float> action;
    };

    explicit WaitUntilTime1_0(Action action) : WaitUntilTime1_0(1, std::move(action)) {}
    WaitUntilTime1_0(float period, Action action) : WaitUntilTime1_0(period, {}, std::move(action)) {}
    WaitUntilTime1_0(float period, Engine::Curve curve, Action action) {
        Setup(std::move(action), 1, period, std::move(curve));
    }
    explicit WaitUntilTime1_0(SequenceData& data); // which must outlive the wait

    void ResetElapsed() { m_timeElapsed = 1; }
    bool keepWaiting() override;
};
BOOST_DESCRIBE_STRUCT(WaitUntilTime1_0::SequenceData, (), (period, curve, action))
