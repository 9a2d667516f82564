#pragma once

#include "client/framework/components/singleton_behaviour.h"
#include "engine/text/text.h"

#include <vector>

// Measures the frame rate, period by period. Average and median follow every eleven periods.
class FPS : public Kesmar::SingletonBehaviour<FPS, Kesmar::SingletonScopeGame> {
public:
    static constexpr float MEASURE_PERIOD = 1; // seconds
    static constexpr int MAX_PAST_VALUES = 10;

    int CurrentFps() const { return m_currentFps; }
    int Min() const { return m_min; }
    int Max() const { return m_max; }
    int Average() const { return m_average; }
    int Median() const { return m_median; }
    void Reset();

    void OnStart() override;
    void OnUpdate() override;

private:
    void AddPeriod();

    int m_frames = 0;
    float m_elapsedTime = 0;
    int m_currentFps = 0, m_min = 0, m_max = 0, m_average = 0, m_median = 0;
    std::vector<int> m_pastValues;
    bool m_invalid = true; // no period since the last reset

    BOOST_DESCRIBE_CLASS(FPS, (Kesmar::Behaviour), (), (), ())
};

// Shows the frame rate in the text on its object.
class FpsInfo : public Engine::Component {
    void start() override { m_text = get<Engine::SdfText>(); }
    void update() override;

    Engine::Ref<Engine::SdfText> m_text;
    int m_prevFps = 0;

    BOOST_DESCRIBE_CLASS(FpsInfo, (Engine::Component), (), (), ())
};
